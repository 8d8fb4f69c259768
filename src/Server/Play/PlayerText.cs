namespace Kelvarin.Server;

/// <summary>What players write for others to read. Whoever keeps or passes on such a text cleans it first.</summary>
static class PlayerText
{
    static readonly BannedWords _banned = Banned();

    static BannedWords Banned()
    {
        var words = new BannedWords();
        words.Add(typeof(PlayerText).Assembly.GetManifestResourceStream(BannedWords.Asset)!);
        return words;
    }

    /// <summary>One line, no longer than that, with stars in place of banned words; empty when there is nothing to read.</summary>
    public static string Sanitize(string text, int longest)
    {
        // The game's labels read tags such as <size=300>.
        text = VisibleText.Of(text).Replace('<', '＜');
        if (text.Length > longest) text = text[..(char.IsHighSurrogate(text[longest - 1]) ? longest - 1 : longest)].TrimEnd();
        return _banned.Filter(text);
    }
}
