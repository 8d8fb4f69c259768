using System.Text;

namespace Kelvarin.Game;

/// <summary>One character of the banned words, with those that may follow.</summary>
sealed class TrieNode
{
    Dictionary<char, TrieNode>? _children;

    /// <summary>A word ends here.</summary>
    public bool IsLeaf { get; set; }

    public TrieNode AddChild(char c)
    {
        _children ??= [];
        if (!_children.TryGetValue(c, out var child)) _children.Add(c, child = new TrieNode());
        return child;
    }

    public TrieNode? GetChild(char c) => _children?.GetValueOrDefault(c);
}

/// <summary>
/// Replaces banned words in what players write for others to read. The list is the asset "BanWord": words between white space, matched
/// exactly as they stand there.
/// </summary>
public static class WordFilter
{
    static readonly VirtualAssetRoot _assetRoot = new();
    static TrieNode? _root;

    /// <summary>Read at the first use, and again if that failed.</summary>
    static TrieNode Root
    {
        get
        {
            if (_root is not null) return _root;
            var root = new TrieNode();
            AddWords(root, new MemoryStream("BanWord".LoadMemoryAsset(_assetRoot)));
            return _root = root;
        }
    }

    /// <summary>The text with stars in place of banned words; the same object when there are none.</summary>
    public static string Filter(string text)
    {
        char[]? changed = null;
        for (int i = 0; i < text.Length; i++)
        {
            int end = FindMaxMatch(text, i);
            if (end < 0) continue;
            changed ??= text.ToCharArray();
            changed.AsSpan(i..(end + 1)).Fill('*');
            i = end;
        }
        return changed is null ? text : new string(changed);
    }

    /// <summary>Where the longest banned word ends that begins at this place; -1 when none does.</summary>
    public static int FindMaxMatch(string content, int start)
    {
        int end = -1;
        var at = Root;
        for (int i = start; i < content.Length && at.GetChild(content[i]) is { } next; i++)
        {
            at = next;
            if (at.IsLeaf) end = i;
        }
        return end;
    }

    public static void AddWord(string word) => AddWord(Root, word);

    public static void LoadFromStream(Stream stream) => AddWords(Root, stream);

    static void AddWords(TrieNode root, Stream stream)
    {
        using var reader = new StreamReader(stream, Encoding.UTF8, detectEncodingFromByteOrderMarks: true);
        foreach (string word in reader.ReadToEnd().Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries)) AddWord(root, word);
    }

    static void AddWord(TrieNode root, string word)
    {
        if (word.Length == 0) return;
        var at = root;
        foreach (char c in word) at = at.AddChild(c);
        at.IsLeaf = true;
    }
}
