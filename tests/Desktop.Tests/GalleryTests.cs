/*
 * Throws seeded random input at the gallery screen in a world run by a manual clock, and fails on
 * the first error logged. The test feeds the events from Anything, moves the clock, then runs and
 * draws a frame. The finger's position carries over between frames, so a press, its moves and its
 * release can lie many frames apart.
 */
using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Desktop.Gallery;
using Kelvarin.Engine;
using Kelvarin.Tests;

namespace Kelvarin.Desktop.Tests;

public sealed class GalleryTests
{
    static readonly Key[] Keys =
    [
        Key.Backspace, Key.Delete, Key.Left, Key.Right, Key.Up, Key.Down, Key.Home, Key.End, Key.Enter, Key.A, Key.C, Key.V, Key.X,
    ];
    static readonly string[] Texts = ["字", "😀", "a b", "<b>", "\n", "e\u0301", "", "一段长一点的话，中间有标点。"];

    /// <summary>A child with the phone: whatever is tapped, dragged and typed in whatever order, no control ever fails.</summary>
    [Fact]
    [Trait("soak", "controls")]
    public void Nothing_breaks_whatever_the_player_does()
    {
        var errors = new List<string>();
        int thread = Environment.CurrentManagedThreadId;
        void Hear(LogEntry entry)
        {
            // The log is shared by the process, so entries from other threads are left out. The
            // list is thereby also touched by the test's thread alone.
            if (entry.Type is LogType.Exception or LogType.Error && Environment.CurrentManagedThreadId == thread)
                errors.Add($"{entry.Message}\n{entry.StackTrace}");
        }
        Log.MessageLogged += Hear;
        var time = new ManualTime();
        using var world = new World(time);
        var random = new Random(Soak.Seed);
        var queue = new DrawQueue();
        int frames = Soak.Count(6000, 500_000);
        try
        {
            GalleryScreen.Show();
            var finger = Vector2.Zero;
            for (int i = 0; i < frames && errors.Count == 0; i++)
            {
                // Most things lie still for some frames, and most moves are short.
                if (random.Next(4) == 0) finger = new(random.Next(-20, Screen.Width + 20), random.Next(-20, Screen.Height + 20));
                else finger += new Vector2(random.Next(-60, 61), random.Next(-60, 61));
                foreach (var input in Anything(random, finger)) world.Input.Feed(input);
                // One frame in ten lasts up to a second, the others a sixtieth.
                time.Advance(random.Next(10) == 0 ? random.NextDouble() : 1 / 60.0);
                world.NextFrame();
                queue.Reset();
                world.Draw(queue);
            }
        }
        finally
        {
            // The log outlives the test and would go on calling the handler.
            Log.MessageLogged -= Hear;
        }
        Assert.True(errors.Count == 0, $"Seed {Soak.Seed}: {errors.FirstOrDefault()}");
    }

    /// <summary>
    /// The cases needn't match up: a press may have no release, and a release no press. An 8 whose
    /// second draw isn't 0 falls through to a move, so the focus is lost in one call of 240.
    /// </summary>
    static IEnumerable<InputEvent> Anything(Random random, Vector2 finger) => random.Next(12) switch
    {
        0 or 1 => [InputEvent.Press(finger), InputEvent.Release(finger)],
        2 => [InputEvent.Press(finger)],
        3 => [InputEvent.Release(finger)],
        4 => [InputEvent.Typed(Texts[random.Next(Texts.Length)])],
        5 => [InputEvent.Compose(Texts[random.Next(Texts.Length)], 0, random.Next(2))],
        6 => [InputEvent.Wheel(finger, new(random.Next(-2, 3), random.Next(-9, 10)))],
        7 => [InputEvent.KeyDown(Keys[random.Next(Keys.Length)], (KeyModifiers)random.Next(4))],
        8 when random.Next(20) == 0 => [InputEvent.FocusLost],
        _ => [InputEvent.Move(finger)],
    };
}
