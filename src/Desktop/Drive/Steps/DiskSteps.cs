using Kelvarin.Data;

namespace Kelvarin.Desktop.Drive;

/// <summary>Fills the disk that holds the player's data, so that the game and its services meet a real "disk full".</summary>
static class DiskSteps
{
    /// <summary>A larger disk is taken for a real one, and is never filled.</summary>
    const long MaxDiskBytes = 256 << 20;

    static string Filler => Path.Combine(DataFolder.Root, "filler");

    [Step("disk full", "fills the disk; only under scripts/drive-small-disk")]
    public static void Fill()
    {
        if (new DriveInfo(DataFolder.Root).TotalSize > MaxDiskBytes)
            throw new StepException("the data are on a real disk: play this with scripts/drive-small-disk");
        using var filler = new FileStream(Filler, FileMode.Append, FileAccess.Write, FileShare.None, bufferSize: 0);
        byte[] block = new byte[1 << 16];
        try
        {
            while (true) filler.Write(block);
        }
        catch (IOException e) when (StoreException.ErrorOf(e) == StoreError.DiskFull) { }
    }

    [Step("disk free", "frees the space again")]
    public static void Free() => File.Delete(Filler);
}
