using System.Diagnostics;
using Kelvarin.Game;
using NetMsg.App;

namespace Kelvarin.Bench;

/// <summary>The dragon's app: how long its scene takes to open, and what a frame costs while an evolved dragon idles.</summary>
static class Stage
{
    const double FrameBudget = 1 / 60.0, OpenBudget = 0.5;
    const int Frames = 300;

    [Benchmark("stage")]
    static Figure Measured()
    {
        double[] run = Measure.InNewProcess("stage");
        var (opening, frame, bytes) = (run[0], run[1], run[2]);
        return new(opening <= OpenBudget && frame <= FrameBudget && bytes == 0,
            $"{opening:0.00} s until the dragon is drawn, then {frame * 1000:0.0} ms and {bytes:0} bytes a frame",
            null, "0.5 seconds, 60 frames a second in a window of 540 × 960, and nothing allocated");
    }

    [Run("stage")]
    static void Run()
    {
        using var phone = new LoggedInPhone();
        long start = Stopwatch.GetTimestamp();
        WindowManager.Show(Player.Current.AppSets.GetAppByCfgId((int)AppType.Breed)!);
        while (phone.World.Scenes.Find("PropertyPanel") is not { IsActiveInTree: true }) phone.Step();
        phone.Step();
        double opening = Stopwatch.GetElapsedTime(start).TotalSeconds;

        // Evolved dragons have the most triangles.
        var window = BreedManager.Instance;
        window.DragonInfo.Evolve(window.DragonInfo.Cfg.EvoId);
        window.Refresh();
        // The greeting ends, and the particles reach their usual number.
        var settling = Stopwatch.StartNew();
        while (settling.Elapsed.TotalSeconds < 5) phone.Step();
        Action step = phone.Step;
        Measure.Report(opening, Measure.Median(Frames, step), Measure.Allocated(Frames, step));
    }
}
