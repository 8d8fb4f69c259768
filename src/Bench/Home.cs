/*
 * Measures frame time and managed allocation on the home page while its pages are swiped, plus how
 * long the first window of each app takes. Measured starts the run named "home" through Measure
 * and reads the three figures back in the order in which Run reports them. Run swipes and drags
 * twice on the same phone, first with the wallpaper it starts with and then with the character,
 * and finally steps a page left alone.
 */
using System.Numerics;
using Kelvarin.Engine;
using Kelvarin.Game;

namespace Kelvarin.Bench;

/// <summary>The phone's home page in its window, with real services behind it.</summary>
static class Home
{
    const double Frame = 1 / 60.0, MaxOpening = 0.15;
    const int CharacterWallpaper = 2;

    [Benchmark("home")]
    static Figure Measured()
    {
        double[] run = Measure.InNewProcess("home");
        var (frame, characterFrame, bytes) = (run[0], run[1], run[2]);
        var windows = AppWindows.MeasureAll();
        string openings = string.Join(", ", windows.Select(window => $"{window.App} {window.Seconds * 1000:0} ms"));
        // The slower of the two frame times decides, so a fast plain page can't hide a slow
        // character.
        return new(Math.Max(frame, characterFrame) <= Frame && bytes == 0 && windows.TrueForAll(window => window.Seconds <= MaxOpening),
            $"{frame * 1000:0.0} ms ({characterFrame * 1000:0.0} ms with the character) and {bytes:0} bytes a frame "
                + $"while the pages are swiped; first windows: {openings}", null,
            "60 frames a second in a window of 540 × 960, nothing allocated, each app's first window within 150 ms");
    }

    [Run("home")]
    static void Run()
    {
        using var phone = new LoggedInPhone();
        double frame = MeasureSwipes(phone);
        long bytes = MeasureDragAllocation(phone);

        HomePage.Instance!.ChangeWallpaper(CharacterWallpaper);
        // Without this check the second round could measure a page without a character and still
        // report its time as the character's.
        if (CharacterProxy.Instance?.GetVisible() != true) throw new InvalidOperationException("the wallpaper shows no character");
        double characterFrame = MeasureSwipes(phone);
        bytes += MeasureDragAllocation(phone);
        // These frames let the last drag run out, so that the next 600 count only a page at rest.
        for (int i = 0; i < 200; i++) phone.Step();
        bytes += Measure.Allocated(600, phone.Step);
        Measure.Report(frame, characterFrame, bytes);
    }

    /// <summary>The median frame time while swiping there and back, one page in half a second.</summary>
    static double MeasureSwipes(LoggedInPhone phone)
    {
        int time = 0;
        return Measure.Median(600, () =>
        {
            int at = time++ % 60;
            bool isBack = time / 60 % 2 == 1;
            // One swipe takes 60 frames: press at 0, moves until 25, release at 26, then 33 frames
            // without input. Forward goes from x 880 to 256, back from 200 to 824. The direction
            // turns at step 59, where nothing is fed.
            var place = new Vector2(isBack ? 200 + at * 24 : 880 - at * 24, 900);
            if (at == 0) phone.World.Input.Feed(InputEvent.Press(place));
            else if (at < 26) phone.World.Input.Feed(InputEvent.Move(place));
            else if (at == 26) phone.World.Input.Feed(InputEvent.Release(place));
            phone.Step();
        });
    }

    /// <summary>A press allocates one event, which serves until the release; only the moves in between count.</summary>
    static long MeasureDragAllocation(LoggedInPhone phone)
    {
        int time = 0;
        phone.World.Input.Feed(InputEvent.Press(new(880, 900)));
        long bytes = Measure.Allocated(600, () =>
        {
            // The finger swings between x 240 and 840, about once in 63 frames, so it keeps moving
            // through the whole count.
            phone.World.Input.Feed(InputEvent.Move(new(540 + 300 * MathF.Sin(time++ * 0.1f), 900)));
            phone.Step();
        });
        phone.World.Input.Feed(InputEvent.Release(new(540, 900)));
        return bytes;
    }
}
