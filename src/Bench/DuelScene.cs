/*
 * Measures how long the duel app takes to become usable and what a frame costs while its album
 * scrolls past. Measured runs the scene in three new processes and judges the medians. Run logs a
 * phone in, opens the app, steps until a tap would reach the tutorial button, and then has
 * ScrollAlbum go through the list of each element. The three reported numbers are read by
 * position.
 */
using System.Diagnostics;
using Kelvarin.Engine;
using Kelvarin.Game;
using Kelvarin.Rules;
using NetMsg.App;

namespace Kelvarin.Bench;

/// <summary>The duel app in its window: opening it, and scrolling through the whole album for the first time.</summary>
static class DuelScene
{
    const double Frame = 1 / 60.0, MaxFrame = 0.033, MaxOpening = 0.5;
    const int Rounds = 3;

    /// <summary>A quick swipe: each element's list passes in about a second.</summary>
    const int FramesPerElement = 60;

    [Benchmark("duel")]
    static Figure Measured()
    {
        var runs = Enumerable.Range(0, Rounds).Select(_ => Measure.InNewProcess("duel")).ToList();
        // Takes the middle value of each figure on its own, so the three may come from different
        // runs: openings of 0.3, 0.5 and 0.4 s give 0.4.
        double Median(int figure) => runs.Select(run => run[figure]).Order().ElementAt(Rounds / 2);
        var (opening, mean, longest) = (Median(0), Median(1), Median(2));
        return new(opening <= MaxOpening && mean <= Frame && longest <= MaxFrame,
            $"usable after {opening * 1000:0} ms; the album scrolls at {mean * 1000:0.0} ms a frame, {longest * 1000:0.0} ms at most", null,
            "0.5 s from the icon to the scene; 60 frames a second through the whole album in a window of 540 × 960, none over 33 ms");
    }

    [Run("duel")]
    static void Run()
    {
        using var phone = new LoggedInPhone();
        long start = Stopwatch.GetTimestamp();
        WindowManager.Show(AppType.Duel);
        while (!IsUsable()) phone.Step();
        // This further frame still counts towards the opening.
        phone.Step();
        double opening = Stopwatch.GetElapsedTime(start).TotalSeconds;

        var frames = ScrollAlbum(phone);
        Measure.Report(opening, frames.Average(), frames.Max());
    }

    /// <summary>The server has answered, and a tap reaches the lessons' entry.</summary>
    static bool IsUsable()
    {
        List<SceneObject> hits = [];
        World.Current.Part<PointerEvents>().UnderPoint(new(540, 400), hits);
        // Only the first hit matters: with no hit, or with another object ahead of the button, the
        // app isn't usable yet.
        return hits is [{ Name: "_tutorialBtn" }, ..];
    }

    static List<double> ScrollAlbum(LoggedInPhone phone)
    {
        var window = DuelManager.Current.Object;
        var gallery = window.GetInChildren<GalleryPanel>()!;
        var tabs = window.GetInChildren<TabBar>()!;
        tabs.NotifySelected(tabs.Object.GetAllInChildren<TabItem>().First(tab => tab.Widget == gallery));
        var list = gallery.Object.GetInChildren<ListView>()!;
        while (list.Count == 0) phone.Step();

        List<double> frames = [];
        foreach (var element in Enum.GetValues<CardProperty>())
        {
            gallery.LastSelectorType = element;
            // The frame that switches to another element is stepped outside the timing.
            phone.Step();
            for (int i = 1; i <= FramesPerElement; i++)
            {
                long start = Stopwatch.GetTimestamp();
                // Runs from just under 1 down to 0: step 30 gives 0.5 and step 60 gives 0. The
                // cast is needed, as whole-number division would give 0 until the last step.
                list.VerticalNormalizedPosition = 1 - (float)i / FramesPerElement;
                phone.Step();
                frames.Add(Stopwatch.GetElapsedTime(start).TotalSeconds);
            }
            // Without this check a list that stayed where it was would pass with good frame times.
            if (list.ShownItem(list.Count - 1) is null) throw new InvalidOperationException("the album didn't scroll to its end");
        }
        return frames;
    }
}
