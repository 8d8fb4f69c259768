namespace Kelvarin.Game;

/// <summary>Reads the text of a chat line. An emoji travels as a line of its own: "#emoji_007".</summary>
public static class ChatText
{
    const string EmojiPrefix = "#emoji_";
    const int EmojiDigits = 3;

    /// <summary>Returns the id of the emoji that the whole line stands for, or 0 if it is plain text.</summary>
    public static int EmojiOf(string line, int emojiCount)
    {
        if (line.Length != EmojiPrefix.Length + EmojiDigits || !line.StartsWith(EmojiPrefix, StringComparison.Ordinal)) return 0;
        var digits = line.AsSpan(EmojiPrefix.Length);
        if (digits.ContainsAnyExceptInRange('0', '9')) return 0;
        int id = int.Parse(digits);
        return id <= emojiCount ? id : 0;
    }

    /// <summary>The line as a list of conversations shows it.</summary>
    public static string Preview(string line, int emojiCount) => EmojiOf(line, emojiCount) > 0 ? "[表情]" : line;
}
