using System.Collections.Concurrent;
using System.Security.Cryptography;
using System.Text;

namespace Kelvarin.Content;

/// <summary>The source files on disk. Paths are relative to the content folder and use "/".</summary>
public sealed class ContentFolder(string root)
{
    readonly ConcurrentDictionary<string, string> _texts = [], _prints = [];
    readonly ConcurrentDictionary<string, bool> _asked = [], _exists = [];

    public string Root { get; } = Path.GetFullPath(root);

    public string FullPath(string file) => Path.Combine(Root, file);

    public bool Has(string file)
    {
        _asked[file] = true;
        return _exists.GetOrAdd(file, f => File.Exists(FullPath(f)));
    }

    /// <summary>The files in a folder and its subfolders, in alphabetical order.</summary>
    public IReadOnlyList<string> Files(string folder, string pattern)
    {
        var files = Find(folder, pattern);
        foreach (string file in files) _asked[file] = _exists[file] = true;
        return files;
    }

    /// <summary>The files not requested so far, excluding notes and editors' temporary files.</summary>
    public IEnumerable<string> UnusedFiles() => Find("", "*").Where(file => !_asked.ContainsKey(file)
        && Path.GetFileName(file) is not (['.' or '#', ..] or [.., '~'])
        && Path.GetExtension(file) is not (".md" or ".bak" or ".orig" or ".tmp"));

    IReadOnlyList<string> Find(string folder, string pattern)
    {
        string full = FullPath(folder);
        if (!Directory.Exists(full)) return [];
        return [.. Directory.EnumerateFiles(full, pattern, SearchOption.AllDirectories)
            .Select(file => Path.GetRelativePath(Root, file).Replace('\\', '/')).Order(StringComparer.Ordinal)];
    }

    public string ReadText(string file) => _texts.GetOrAdd(file, f => File.ReadAllText(FullPath(f)));

    /// <summary>A hash of the file's contents.</summary>
    public string Hash(string file) => _prints.GetOrAdd(file, f => Convert.ToHexString(SHA1.HashData(File.ReadAllBytes(FullPath(f)))));

    /// <summary>A combined hash of those files that exist and of the extra values.</summary>
    public string Hash(IEnumerable<string> files, params string?[] besides) =>
        Convert.ToHexString(SHA1.HashData(Encoding.UTF8.GetBytes(string.Join('\n', [.. files.Where(Has).Select(Hash), .. besides]))));

    public byte[] ReadBytes(string file) => File.ReadAllBytes(FullPath(file));
}
