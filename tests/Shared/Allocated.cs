namespace Kelvarin.Tests;

static class Allocated
{
    /// <summary>
    /// Bytes that a call allocates on this thread once it is warm. A collection that another thread starts meanwhile counts the unused
    /// rest of this thread's buffer as well, so a figure above 0 is asked for again; what the call really allocates comes every time.
    /// </summary>
    public static long By(Action call)
    {
        call();
        long least = long.MaxValue;
        for (int attempt = 0; attempt < 20 && least > 0; attempt++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            call();
            least = Math.Min(least, GC.GetAllocatedBytesForCurrentThread() - before);
        }
        return least;
    }
}
