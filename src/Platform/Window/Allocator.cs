using System.Runtime.InteropServices;

namespace Kelvarin.Platform;

public static partial class Allocator
{
    const int TrimThreshold = -1, MapThreshold = -3, ArenaLimit = -8, HugePageAdvice = 14, HugePage = 2 << 20;

    [LibraryImport("libc", EntryPoint = "mallopt")]
    private static partial int SetOption(int what, int value);

    [LibraryImport("libc", EntryPoint = "malloc_trim")]
    private static partial int Trim(nint keep);

    [LibraryImport("libc", EntryPoint = "madvise")]
    private static partial int Advise(nint start, nint length, int advice);

    /// <summary>
    /// Marks the memory that this thread's next allocation of this size will get as suitable for huge pages. A software driver
    /// otherwise spends most of the time of creating a texture in page faults.
    /// </summary>
    internal static unsafe void PreferHugePages(int bytes)
    {
        if (!OperatingSystem.IsLinux()) return;
        // Only whole aligned ranges become huge pages, so the block is padded. Nothing is touched, so that costs no memory yet.
        int padded = bytes + 2 * HugePage;
        void* block = NativeMemory.Alloc((nuint)padded);
        Advise((nint)block & -Environment.SystemPageSize, padded, HugePageAdvice);
        NativeMemory.Free(block);
    }

    /// <summary>
    /// Software drivers give a frame's memory back to the system and ask for it again in the next one, which doubles the time of a
    /// frame. This lets the process keep it. It has to happen before the driver is loaded.
    /// </summary>
    internal static void KeepMemory()
    {
        if (!OperatingSystem.IsLinux()) return;
        try
        {
            SetOption(MapThreshold, 32 << 20);
            SetOption(TrimThreshold, 512 << 20);
            // Every thread would otherwise have a heap of its own, each with gaps. Two save some 40 MB after an hour.
            SetOption(ArenaLimit, 2);
        }
        catch (EntryPointNotFoundException)
        {
            // A different C library: keep its defaults.
        }
    }

    /// <summary>Returns freed memory to the system. Callable from any thread; blocks all threads for about 50 ms.</summary>
    public static void Trim()
    {
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive);
        if (!OperatingSystem.IsLinux()) return;
        try
        {
            _ = Trim(0);
        }
        catch (EntryPointNotFoundException)
        {
            // As above.
        }
    }
}
