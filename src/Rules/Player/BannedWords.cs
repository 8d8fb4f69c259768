using System.Text;

namespace Kelvarin.Rules;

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
/// Words banned from text that other players read, matched exactly as listed. The game masks them during input, and the server in
/// everything it receives.
/// </summary>
public sealed class BannedWords
{
    /// <summary>The list that ships with the game: words between white space.</summary>
    public const string Asset = "BanWord";

    readonly TrieNode _root = new();

    public void Add(string word)
    {
        if (word.Length == 0) return;
        var at = _root;
        foreach (char c in word) at = at.AddChild(c);
        at.IsLeaf = true;
    }

    /// <summary>Adds a list of words between white space.</summary>
    public void Add(Stream list)
    {
        using var reader = new StreamReader(list, Encoding.UTF8, detectEncodingFromByteOrderMarks: true);
        foreach (string word in reader.ReadToEnd().Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries)) Add(word);
    }

    /// <summary>The text with stars in place of banned words; the same object when there are none.</summary>
    public string Filter(string text)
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

    /// <summary>The end of the longest banned word that starts at this index; -1 if there is no match.</summary>
    public int FindMaxMatch(string content, int start)
    {
        int end = -1;
        var at = _root;
        for (int i = start; i < content.Length && at.GetChild(content[i]) is { } next; i++)
        {
            at = next;
            if (at.IsLeaf) end = i;
        }
        return end;
    }
}
