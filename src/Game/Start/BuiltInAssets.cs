using System.IO.Compression;

namespace Kelvarin.Game;

/// <summary>The assets that ship with the program, as one archive, and their copy in the player's data.</summary>
public static class BuiltInAssets
{
    const string Archive = "assets";

    /// <summary>Pictures also shipped outside the archive, for the screen shown while it is unpacked.</summary>
    public static readonly string[] LoosePictures = ["loading_valley", "loading_lantern", "loading_track", "loading_fill", "logo_large"];

    /// <summary>False for a program that was built without its content, such as a test.</summary>
    public static bool IsShipped => File.Exists(Path.Combine(AssetsDescription.BuiltInPath, Archive));

    static string Beside => AssetManager.RootPath + ".new";

    /// <summary>Any difference counts, also an older archive.</summary>
    public static bool IsInstalled =>
        AssetsDescription.LoadFromOriginal()?.LastUpdateTime == AssetsDescription.LoadFromResource().LastUpdateTime
        && LoginConfig.IsInstalled;

    /// <summary>
    /// Unpacks the archive beside the old assets, then replaces them. If interrupted, the next start repeats it. Callable from any thread.
    /// </summary>
    /// <param name="progress">From 0 to 1.</param>
    public static void Install(Action<float> progress)
    {
        Unpack(progress);
        MarkInstalled();
    }

    /// <summary>The slow part of <see cref="Install"/>. It doesn't use the player's database, so it may outlive the game.</summary>
    public static void Unpack(Action<float> progress)
    {
        string beside = Beside;
        if (Directory.Exists(beside)) Directory.Delete(beside, recursive: true);
        using (var archive = ZipFile.OpenRead(Path.Combine(AssetsDescription.BuiltInPath, Archive))) Extract(archive, beside, progress);

        // A database belongs together with its journal, so the old one goes as a whole.
        if (Directory.Exists(AssetManager.ResourcePath)) Directory.Delete(AssetManager.ResourcePath, recursive: true);
        foreach (string file in Directory.EnumerateFiles(beside, "*", SearchOption.AllDirectories))
        {
            string place = Path.Combine(AssetManager.RootPath, Path.GetRelativePath(beside, file));
            Directory.CreateDirectory(Path.GetDirectoryName(place)!);
            File.Move(file, place, overwrite: true);
        }
        Directory.Delete(beside, recursive: true);
    }

    /// <summary>Completes <see cref="Unpack"/>.</summary>
    public static void MarkInstalled()
    {
        // Downloaded updates were deleted with the old database.
        Database.UpdateGameUtils(GameUtils.Version, 0L);
        AssetsDescription.LoadFromResource().Save();
    }

    /// <summary>
    /// After a failure, makes the next installation start from scratch, even if the old database is corrupt, and deletes partly unpacked
    /// files.
    /// </summary>
    public static void Forget()
    {
        AssetManager.CloseDatabase();
        RepairAtNextStart();
        if (Directory.Exists(Beside)) Directory.Delete(Beside, recursive: true);
    }

    /// <summary>
    /// Has the assets unpacked again at the next start if this failure came from a missing or damaged one. False for any other failure,
    /// such as a full disk.
    /// </summary>
    public static bool RepairAfter(Exception failure)
    {
        bool isDamage = failure is KeyNotFoundException or InvalidDataException or StoredException
            or StoreException { Error: StoreError.Damaged };
        if (isDamage) RepairAtNextStart();
        return isDamage;
    }

    static void RepairAtNextStart()
    {
        if (File.Exists(AssetsDescription.InstalledFile)) File.Delete(AssetsDescription.InstalledFile);
    }

    static void Extract(ZipArchive archive, string folder, Action<float> progress)
    {
        byte[] buffer = new byte[1 << 20];
        long all = Math.Max(1, archive.Entries.Sum(entry => entry.Length)), done = 0;
        string inside = Path.GetFullPath(folder) + Path.DirectorySeparatorChar;
        foreach (var entry in archive.Entries)
        {
            string place = Path.GetFullPath(Path.Combine(folder, entry.FullName));
            if (!place.StartsWith(inside, StringComparison.Ordinal))
                throw new InvalidDataException($"the archive wants to write outside its folder: {entry.FullName}");
            if (entry.Name == "") continue;
            Directory.CreateDirectory(Path.GetDirectoryName(place)!);
            using var from = entry.Open();
            using var to = File.Create(place);
            for (int read; (read = from.Read(buffer)) > 0; progress((float)(done += read) / all)) to.Write(buffer, 0, read);
        }
    }
}
