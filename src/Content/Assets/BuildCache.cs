using System.Security.Cryptography;
using System.Text;

namespace Kelvarin.Content;

/// <summary>
/// A per-machine cache of slow results (pictures, sounds, films), keyed by their inputs. A clean build, another configuration or another
/// branch only computes what none of them has built before. The keys don't cover the compiler's rules, so validate a source before asking
/// the cache where that is cheap; the full "./test" starts with an empty cache of its own (KELVARIN_BUILD_CACHE).
/// </summary>
static class BuildCache
{
    static readonly TimeSpan Kept = TimeSpan.FromDays(14);

    static readonly Lazy<string> Folder = new(() =>
    {
        string folder = Environment.GetEnvironmentVariable("KELVARIN_BUILD_CACHE") is { Length: > 0 } own ? own : Path.Combine(
            Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create),
            "Kelvarin.BuildCache");
        foreach (var file in Directory.CreateDirectory(folder).EnumerateFiles())
            if (DateTime.UtcNow - file.LastWriteTimeUtc > Kept) file.Delete();
        return folder;
    });

    /// <param name="source">Everything that the result depends on.</param>
    public static byte[] Get(string source, Func<byte[]> make)
    {
        string name = Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(source)));
        byte[]? made = null;
        // Without a writable cache, everything is computed each time.
        Try(() =>
        {
            string file = Path.Combine(Folder.Value, name);
            if (!File.Exists(file)) return;
            File.SetLastWriteTimeUtc(file, DateTime.UtcNow);
            made = File.ReadAllBytes(file);
        });
        if (made is not null) return made;
        made = make();
        Try(() =>
        {
            // Write to a temporary file, so that no other process reads a partial one.
            string file = Path.Combine(Folder.Value, name), half = $"{file}.{Guid.NewGuid():N}";
            File.WriteAllBytes(half, made);
            File.Move(half, file, overwrite: true);
        });
        return made;
    }

    static void Try(Action work)
    {
        try
        {
            work();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { }
    }
}
