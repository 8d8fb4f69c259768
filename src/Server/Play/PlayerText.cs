namespace Kelvarin.Server;

/// <summary>Sanitizes player-written text. Use it before storing or forwarding any such text.</summary>
static class PlayerText
{
    static readonly BannedWords _banned = Banned();

    static BannedWords Banned()
    {
        var words = new BannedWords();
        words.Add(typeof(PlayerText).Assembly.GetManifestResourceStream(BannedWords.Asset)!);
        return words;
    }

    /// <summary>Returns one line of limited length, with banned words replaced by asterisks; empty if nothing visible remains.</summary>
    public static string Sanitize(string text, int longest)
    {
        // The game's labels read tags such as <size=300>.
        text = VisibleText.Of(text).Replace('<', '＜');
        return _banned.Filter(Truncate(text, longest));
    }

    /// <summary>Cuts a text to a length without splitting a character.</summary>
    public static string Truncate(string text, int longest) =>
        text.Length <= longest ? text : Characters.Shorten(text, longest).TrimEnd();
}
