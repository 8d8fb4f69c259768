/*
 * Measures processor time and allocation while the app store stands still. Run opens the store,
 * lets 300 frames pass, takes a sample, and takes another when the window has closed after 300
 * more. Measured gets the share and the bytes from that process and compares them with the limits.
 */
using System.Diagnostics;
using Kelvarin.Game;
using NetMsg.App;

namespace Kelvarin.Bench;

/// <summary>The processor time of the whole process, the driver's threads and the services included, while nothing moves.</summary>
static class Idle
{
    const double MaxShare = 0.1;
    const int WarmUpFrames = 300, MeasuredFrames = 300;

    [Benchmark("idle")]
    static Figure Measured()
    {
        double[] run = Measure.InNewProcess("idle");
        var (share, bytes) = (run[0], run[1]);
        return new(share < MaxShare && bytes == 0, $"{share * 100:0.0} % of a core and {bytes:0} bytes a frame in the app store", null,
            "under 10 % of a core on a still screen, nothing allocated");
    }

    [Run("idle")]
    static void Run()
    {
        using var phone = new LoggedInPhone();
        WindowManager.Show(AppType.AppStore);
        int frames = 0;
        (long Time, TimeSpan Cpu, long Bytes) start = default;
        // The window's own loop drives the frames here, because phone.Step doesn't wait between
        // them and would keep the processor busy.
        phone.Window.Run(queue =>
        {
            phone.Frame(queue);
            if (++frames == WarmUpFrames) start = Sample();
            if (frames == WarmUpFrames + MeasuredFrames) phone.Window.Close();
        });
        var end = Sample();
        // Processor time over elapsed time gives the share of one core: 0.5 s within 5 s is 0.1.
        // The bytes are divided as whole numbers, so 600 over 300 frames give 2.
        Measure.Report((end.Cpu - start.Cpu) / Stopwatch.GetElapsedTime(start.Time, end.Time), (end.Bytes - start.Bytes) / MeasuredFrames);
    }

    /// <summary>
    /// The processor time covers the process but the bytes only the calling thread, so both samples
    /// have to be taken on the same thread.
    /// </summary>
    static (long Time, TimeSpan Cpu, long Bytes) Sample() =>
        (Stopwatch.GetTimestamp(), Environment.CpuUsage.TotalTime, GC.GetAllocatedBytesForCurrentThread());
}
