using System.Security.Cryptography;
using System.Text;

namespace Kelvarin.Content;

/// <summary>
/// Keeps on this machine what takes long to make (pictures, sounds, films), under what it was made from. So a clean build, another
/// configuration or another branch makes only what is new to all of them.
/// </summary>
static class BuildCache
{
    static readonly TimeSpan Kept = TimeSpan.FromDays(14);

    static readonly Lazy<string> Folder = new(() =>
    {
        string folder = Path.Combine(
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
        // Where nothing can be kept, everything is made each time.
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
            // Nobody else may see half of it.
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
