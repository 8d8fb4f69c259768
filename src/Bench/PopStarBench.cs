/*
 * Times the frames in which a full board of 100 stars bursts after a single tap. Measured runs
 * this in a new process and gets back the mean and the longest frame, in that order, of which only
 * the mean is judged. Run opens the game and plays two levels through Burst, the first of them as
 * a warm-up.
 */
using System.Diagnostics;
using Kelvarin.Engine;
using Kelvarin.Game;
using NetMsg.App;

namespace Kelvarin.Bench;

/// <summary>The star game in its window, while all stars of a full board burst.</summary>
static class PopStarBench
{
    const double FrameBudget = 1 / 60.0;

    [Benchmark("popstar")]
    static Figure Measured()
    {
        double[] run = Measure.InNewProcess("popstar");
        var (mean, longest) = (run[0], run[1]);
        return new(mean <= FrameBudget, $"{mean * 1000:0.0} ms a frame while a whole board bursts, {longest * 1000:0.0} ms at most", null,
            "60 frames a second in a window of 540 × 960");
    }

    [Run("popstar")]
    static void Run()
    {
        using var phone = new LoggedInPhone();
        WindowManager.Show(AppType.ParallelWorld);
        while (ParallelWorldManager.Instance is not { IsVisible: true }) phone.Step();
        var game = ParallelWorldManager.Instance.StarPanel;
        game.Show();
        game.Object.Get<Animator>()!.SetTrigger("GameStart");
        Burst(phone, game, level: 1);
        var frames = Burst(phone, game, level: 2);
        // Average and Max throw on an empty list, so the burst has to last at least one frame.
        Measure.Report(frames.Average(), frames.Max());
    }

    /// <summary>Plays a level whose stars are all alike, and times the frames from the tap until the last one has gone.</summary>
    static List<double> Burst(LoggedInPhone phone, PopStarPanel game, int level)
    {
        // The flag may still be set from the level before, so the loops wait for it to clear
        // first, then for it to be set again and the corner star to rest.
        game.CurLevel = level;
        while (game.StarInitFinish) phone.Step();
        while (!game.StarInitFinish || !game.Board[9, 9]!.IsAtRest) phone.Step();
        // With one colour on the whole board, a tap on one corner takes the stars right up to the
        // opposite one.
        for (int i = 0; i < 10; i++)
            for (int j = 0; j < 10; j++) game.Board[i, j]!.Color = 0;

        List<double> frames = [];
        game.OnStarClick(game.Board[0, 0]!);
        while (game.Board[9, 9] is not null)
        {
            long start = Stopwatch.GetTimestamp();
            phone.Step();
            frames.Add(Stopwatch.GetElapsedTime(start).TotalSeconds);
        }
        return frames;
    }
}
