/*
 * Compares how many moving quads the game's own window and Raylib can each draw in a sixtieth of a
 * second. Run asks AtSixty for both sides in turn, and AtSixty measures two counts and draws a
 * line through them. Each measurement is a new process that runs Ours or Peer with the count as
 * its argument and reports the median frame time first. Both sides get the same quads from Movers
 * and move them inside the timed frame, so that work weighs on both alike.
 */
using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Platform;
using Raylib_cs;
using Color = Raylib_cs.Color;
using TextureFilter = Kelvarin.Engine.TextureFilter;

namespace Kelvarin.Bench;

/// <summary>How many moving textured quads both sides draw in a sixtieth of a second, in windows of one size.</summary>
static class Quads
{
    const int Width = 540, Height = 960, Side = 8, Rounds = 3;
    const double Frame = 1 / 60.0;

    /// <summary>The settings that <see cref="GameWindow"/> gives itself.</summary>
    internal static readonly Dictionary<string, string> PeerSettings = new()
    {
        ["MALLOC_MMAP_THRESHOLD_"] = $"{32 << 20}",
        ["MALLOC_TRIM_THRESHOLD_"] = $"{512 << 20}",
    };

    struct Mover
    {
        public Vector2 Place, Way;

        public void Move()
        {
            Place += Way;
            // The way turns only after the edge has been passed, so a quad may stand up to 2
            // pixels outside for a frame: from -1 with a way of -1.5 it next goes to 0.5.
            if (Place.X < 0 || Place.X > Width - Side) Way.X = -Way.X;
            if (Place.Y < 0 || Place.Y > Height - Side) Way.Y = -Way.Y;
        }
    }

    [Benchmark("quads")]
    static Figure Run()
    {
        // Each count has a process of its own: the driver's memory depends on what was drawn before.
        var (ours, peers) = (new List<double>(), new List<double>());
        long allocated = 0;
        for (int i = 0; i < Rounds; i++)
        {
            ours.Add(AtSixty(count =>
            {
                double[] run = Measure.InNewProcess("quads", null, $"{count}");
                // The highest figure of all runs is kept, so a single run that allocates fails the
                // benchmark.
                allocated = Math.Max(allocated, (long)run[1]);
                return run[0];
            }));
            peers.Add(AtSixty(count => Measure.InNewProcess("quads-peer", PeerSettings, $"{count}")[0]));
        }
        double our = ours.Order().ElementAt(Rounds / 2), peer = peers.Order().ElementAt(Rounds / 2);
        return new Figure(our >= peer && allocated == 0, $"{our:N0} quads at 60 frames a second, {allocated} bytes allocated a frame",
            $"{peer:N0} (Raylib-cs, same allocator settings)", "as many, nothing allocated");
    }

    /// <summary>The count at which a frame takes a sixtieth of a second, between the two that were measured last.</summary>
    static double AtSixty(Func<int, double> seconds)
    {
        int low = 10_000;
        double before = seconds(low);
        // Assumes that time grows in proportion to the count: if 10,000 quads take 2 ms, the
        // second try is about 83,333. The lower limit of 15,000 keeps the two counts apart.
        int high = (int)Math.Clamp(low * Frame / before, low * 1.5, 500_000);
        double after = seconds(high);
        // If 83,333 quads then take 12 ms, the result is 10,000 + 73,333 × 14.67 / 10, about
        // 117,600, so it can lie beyond both counts. The floor of 1e-6 prevents a division by zero
        // or less when more quads took no longer.
        return low + (high - low) * (Frame - before) / Math.Max(after - before, 1e-6);
    }

    static Mover[] Movers(int count)
    {
        // The fixed seed gives both sides the same places and ways.
        var random = new Random(1);
        var movers = new Mover[count];
        foreach (ref var mover in movers.AsSpan())
        {
            mover.Place = new(random.Next(Width - Side), random.Next(Height - Side));
            mover.Way = new(random.NextSingle() * 4 - 2, random.NextSingle() * 4 - 2);
        }
        return movers;
    }

    [Run("quads")]
    static void Ours(string[] args)
    {
        var movers = Movers(int.Parse(args[0]));
        using var window = new GameWindow(Width, Height);
        var texture = new Texture("quad", Side, Side) { Filter = TextureFilter.Sharp };
        texture.Pixels.AsSpan().Fill(200);
        var view = View.OfArea(new Rect(0, 0, Width, Height));
        // Kept in a variable, so the delegate is made once and doesn't count as allocation in each
        // frame.
        Action<DrawQueue> draw = queue =>
        {
            queue.Begin(view);
            var quads = queue.Quads(texture, null, movers.Length);
            for (int i = 0; i < movers.Length; i++)
            {
                ref var mover = ref movers[i];
                mover.Move();
                var (from, to) = (mover.Place, mover.Place + new Vector2(Side));
                // Each mover owns four vertices in a row, so quad 2 fills 8 to 11. The corners go
                // round the square, and v falls from 1 to 0 as y grows.
                Set(ref quads[i * 4], from.X, from.Y, 0, 1);
                Set(ref quads[i * 4 + 1], from.X, to.Y, 0, 0);
                Set(ref quads[i * 4 + 2], to.X, to.Y, 1, 0);
                Set(ref quads[i * 4 + 3], to.X, from.Y, 1, 1);
            }
        };
        void Step() => window.Step(draw);
        // The 150 timed frames run first, so what is allocated only in the earliest frames isn't
        // counted.
        Measure.Report(Measure.Median(150, Step), Measure.Allocated(60, Step));

        static void Set(ref Vertex vertex, float x, float y, float u, float v) =>
            (vertex.Position, vertex.Uv, vertex.Color) = (new(x, y, 0), new(u, v), uint.MaxValue);
    }

    [Run("quads-peer")]
    static void Peer(string[] args)
    {
        var movers = Movers(int.Parse(args[0]));
        Raylib.SetTraceLogLevel(TraceLogLevel.None);
        Raylib.InitWindow(Width, Height, "peer");
        // Needs the open window, since Raylib loads textures into its graphics context.
        var texture = Raylib.LoadTextureFromImage(Raylib.GenImageColor(Side, Side, new Color(200, 200, 200, 200)));
        void Step()
        {
            Raylib.BeginDrawing();
            Raylib.ClearBackground(Color.Black);
            for (int i = 0; i < movers.Length; i++)
            {
                ref var mover = ref movers[i];
                mover.Move();
                Raylib.DrawTextureV(texture, mover.Place, Color.White);
            }
            Raylib.EndDrawing();
        }
        Measure.Report(Measure.Median(150, Step));
        Raylib.CloseWindow();
    }
}
