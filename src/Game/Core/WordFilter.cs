namespace Kelvarin.Game;

/// <summary>Masks the <see cref="BannedWords"/> in text that the player writes for others.</summary>
public static class WordFilter
{
    static readonly WorldLocal<VirtualAssetRoot> _assetRoot = new(() => new());
    static readonly WorldLocal<BannedWords?> _words = new();

    /// <summary>Loaded on first use, and again if that failed.</summary>
    static BannedWords Words
    {
        get
        {
            if (_words.Value is not null) return _words.Value;
            var words = new BannedWords();
            words.Add(new MemoryStream(BannedWords.Asset.LoadMemoryAsset(_assetRoot.Value)));
            return _words.Value = words;
        }
    }

    /// <inheritdoc cref="BannedWords.Filter"/>
    public static string Filter(string text) => Words.Filter(text);

    /// <inheritdoc cref="BannedWords.FindMaxMatch"/>
    public static int FindMaxMatch(string content, int start) => Words.FindMaxMatch(content, start);

    public static void AddWord(string word) => Words.Add(word);

    public static void LoadFromStream(Stream stream) => Words.Add(stream);
}
