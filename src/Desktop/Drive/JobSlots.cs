using Kelvarin.Data;

namespace Kelvarin.Desktop.Drive;

/// <summary>
/// Limits how many visits one user runs at once, across all checkouts. A slot is a locked file, so a killed process frees its slots.
/// </summary>
static class JobSlots
{
    /// <summary>The environment variable KELVARIN_JOBS, or three quarters of the processors.</summary>
    public static int Count { get; } = int.TryParse(Environment.GetEnvironmentVariable("KELVARIN_JOBS"), out int jobs) && jobs > 0
        ? jobs
        : Math.Max(1, Environment.ProcessorCount * 3 / 4);

    /// <summary>Waits for a free slot and holds it until the result is disposed.</summary>
    public static async Task<IDisposable> Acquire()
    {
        string folder = Path.Combine(Path.GetTempPath(), $"kelvarin-jobs-{Environment.UserName}");
        DataFolder.Create(folder);
        while (true)
        {
            for (int slot = 0; slot < Count; slot++)
                if (TryLock(Path.Combine(folder, $"{slot}.lock")) is { } locked) return locked;
            await Task.Delay(200);
        }
    }

    static FileStream? TryLock(string file)
    {
        try
        {
            return new FileStream(file, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
        }
        catch (IOException) when (File.Exists(file))
        {
            return null;
        }
    }
}
