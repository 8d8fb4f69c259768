using Kelvarin.Data;

namespace Kelvarin.Desktop.Drive;

/// <summary>Fills the disk that the player's data lie on, so that the game and its services meet a real refusal.</summary>
static class SmallDisk
{
    /// <summary>A larger one is somebody's own.</summary>
    const long MostBytes = 256 << 20;

    static string Filler => Path.Combine(DataFolder.Root, "filler");

    public static void Fill()
    {
        if (new DriveInfo(DataFolder.Root).TotalSize > MostBytes)
            throw new StepException("the data lie on a real disk: play this with scripts/drive-small-disk");
        using var filler = new FileStream(Filler, FileMode.Append, FileAccess.Write, FileShare.None, bufferSize: 0);
        byte[] block = new byte[1 << 16];
        try
        {
            while (true) filler.Write(block);
        }
        catch (IOException e) when (StoreException.ErrorOf(e) == StoreError.DiskFull) { }
    }

    public static void Free() => File.Delete(Filler);
}
