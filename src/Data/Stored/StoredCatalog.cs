using System.Collections.Concurrent;
using System.ComponentModel;

namespace Kelvarin.Data;

/// <summary>
/// The stored types of one assembly. The build writes one and registers it when the assembly is first used. It looks names up in
/// small groups, each compiled at its first use, so that hundreds of types cost nothing at the start.
/// </summary>
[EditorBrowsable(EditorBrowsableState.Never)]
public abstract class StoredCatalog
{
    /// <summary>Begins the key of a type whose name in code differs from its stored one.</summary>
    public const char TypeMark = '@';

    static readonly ConcurrentDictionary<string, StoredType> Found = new();
    static volatile StoredCatalog[] _all = [];

    /// <summary>Names in alphabetical order, separated by commas.</summary>
    protected abstract string Names { get; }

    protected abstract StoredType? Find(string key);

    public static void Add(StoredCatalog catalog)
    {
        lock (Found) _all = [.. _all, catalog];
    }

    internal static IEnumerable<string> AllNames => _all.SelectMany(c => c.Names.Split(',', StringSplitOptions.RemoveEmptyEntries));

    internal static StoredType? FindKey(string key)
    {
        if (Found.TryGetValue(key, out var type)) return type;
        foreach (var catalog in _all)
            if (catalog.Find(key) is { } made) return Found.GetOrAdd(key, Found.GetOrAdd(made.Name, made));
        return null;
    }

    /// <summary>The group of a key. The generator groups the names by the same sum.</summary>
    protected static int Group(string key, int groups)
    {
        uint sum = 0;
        foreach (char letter in key) sum = sum * 31 + letter;
        return (int)(sum % (uint)groups);
    }
}
