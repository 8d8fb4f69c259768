/*
 * Measures a frame of the chat window's square page in a process of its own. The run logs in,
 * opens the window, hides the recent contacts, shows the square, and reports the median frame time
 * and the bytes allocated.
 */
using Kelvarin.Game;
using NetMsg.App;

namespace Kelvarin.Bench;

/// <summary>The barrage square, with its bubbles drifting and its dragon turning.</summary>
static class SquareFrames
{
    [Benchmark("chat")]
    static Figure Measured()
    {
        double[] run = Measure.InNewProcess("square-frames");
        var (frame, bytes) = (run[0], run[1]);
        return new(frame <= 1 / 60.0 && bytes == 0, $"the square takes {frame * 1000:0.0} ms a frame, {bytes:0} bytes", null,
            "60 frames a second in a window of 540 × 960, nothing allocated until a bubble is replaced");
    }

    [Run("square-frames")]
    static void Run()
    {
        using var phone = new LoggedInPhone();
        var window = (ChatManager)WindowManager.Show(AppType.Chat)!;
        while (!window.IsVisible) phone.Step();
        window.RecentContact.Hide();
        window.Object.GetAllInChildren<LazyPage>().Single(page => page.Object.Name == "squarePage").Show();
        double frame = Measure.Median(300, phone.Step);
        // The least of five stretches counts, so one stretch without a replaced bubble is enough
        // to show zero.
        Measure.Report(frame, Enumerable.Range(0, 5).Min(_ => Measure.Allocated(30, phone.Step)));
    }
}
