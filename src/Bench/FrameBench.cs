/*
 * Measures an idle frame of the client's core and the bytes that posts, timers and coroutine tasks
 * allocate. Everything runs in a World on a manual clock, without a window, and Pump stands for
 * one frame by updating dispatcher, timers and notifier.
 */
using Kelvarin.Engine;
using Kelvarin.Game;

namespace Kelvarin.Bench;

/// <summary>What the client's core costs in a frame, and whether its everyday work allocates.</summary>
static class FrameBench
{
    [Benchmark("frame")]
    static Figure Frame()
    {
        var time = new ManualTime();
        using var world = new World(time);
        TimerManager.Initialize();
        var owner = new SceneObject("owner");
        int ran = 0;
        // Made once, so that creating the delegate isn't counted in the loops below.
        Action count = () => ran++;

        double idle = Measure.Median(20_000, Pump) * 1e6;
        long posting = Measure.Allocated(10_000, () =>
        {
            FrameDispatcher.Post(count);
            Pump();
        });
        long timers = Measure.Allocated(10_000, () =>
        {
            new DelayAwaiter(owner, 0.001f).OnCompleted(count);
            // Moves 2 ms, past the timer's 1 ms, so that it is due in the next Pump and none pile
            // up.
            time.Advance(0.002);
            Pump();
        });
        long tasks = Measure.Allocated(10_000, () =>
        {
            // Two yields once inside One and once itself, hence the two pumps.
            _ = Two();
            Pump();
            Pump();
        });
        return new(idle < 20 && posting + timers + tasks == 0,
            $"{idle:0.00} µs for an idle frame; bytes for a post {posting}, an awaited timer {timers}, awaited tasks {tasks}",
            null, "under 20 µs and 0 bytes");

        async CoroutineTask Two()
        {
            ran += await One();
            await AwaiterHelper.Yield;
        }

        static async CoroutineTask<int> One()
        {
            await AwaiterHelper.Yield;
            return 1;
        }

        static void Pump()
        {
            FrameDispatcher.Update();
            TimerManager.Update();
            Notifier.Update();
        }
    }
}
