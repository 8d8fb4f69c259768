namespace Kelvarin.Content;

/// <summary>
/// Keeps what was drawn on this machine, under what it was drawn from. So a clean build, another configuration or another branch draws
/// only what is new to all of them.
/// </summary>
static class DrawnPictures
{
    static readonly TimeSpan Kept = TimeSpan.FromDays(14);

    static readonly Lazy<string> Folder = new(() =>
    {
        string folder = Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create), "kelvarin", "pictures");
        foreach (var file in Directory.CreateDirectory(folder).EnumerateFiles())
            if (DateTime.UtcNow - file.LastWriteTimeUtc > Kept) file.Delete();
        return folder;
    });

    public static byte[] Get(string name, Func<byte[]> draw)
    {
        try
        {
            string file = Path.Combine(Folder.Value, name);
            if (File.Exists(file))
            {
                File.SetLastWriteTimeUtc(file, DateTime.UtcNow);
                return File.ReadAllBytes(file);
            }
            byte[] drawn = draw();
            // Nobody else may see half of it.
            string half = $"{file}.{Guid.NewGuid():N}";
            File.WriteAllBytes(half, drawn);
            File.Move(half, file, overwrite: true);
            return drawn;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return draw();
        }
    }
}
