/*
 * Measures path searches across three kinds of 64 x 64 grid and a crowd of 50 followers that avoid
 * each other. Across builds a grid from a predicate and times one search from corner to corner,
 * and Crowd times whole seconds of a world on a ManualTime. The slowest of the three searches must
 * stay under 0.2 ms and the bytes of all four measurements must be 0. The crowd's time is reported
 * but not judged.
 */
using System.Numerics;
using Kelvarin.Engine;

namespace Kelvarin.Bench;

static class Paths
{
    const int Size = 64;

    [Benchmark("paths")]
    static Figure Searching()
    {
        // The fixed seed gives the same rubble in each run, as Across asks once for each node in a
        // fixed order.
        var random = new Random(1);
        // A fifth of the nodes are blocked, except where x + y is at most 8 or at least 118, which
        // keeps both ends of the path open.
        var rubble = Across((x, y) => random.Next(100) < 20 && x + y is > 8 and < 2 * Size - 10);
        // Walls stand at x = 4, 12, 20 and so on, with a gap of two nodes in each 16, and the
        // cross walls leave x % 8 = 0 and 7 open.
        var rooms = Across((x, y) => (x % 8 == 4 && (y + x) % 16 > 1) || (y % 16 == 8 && x % 8 is > 0 and < 7));
        // The worst case for A*: the way winds through nearly every node.
        var winding = Across((x, y) => y % 4 == 2 && x != (y % 8 == 2 ? Size - 1 : 0));
        var crowd = Crowd(50);

        double slowest = Math.Max(rubble.Seconds, Math.Max(rooms.Seconds, winding.Seconds));
        long bytes = rubble.Bytes + rooms.Bytes + winding.Bytes + crowd.Bytes;
        string ours = $"across {Size} x {Size} nodes: rubble {rubble.Seconds * 1e3:0.000} ms, rooms {rooms.Seconds * 1e3:0.000} ms, "
            + $"a winding corridor {winding.Seconds * 1e3:0.000} ms; 50 avoiding followers {crowd.Seconds * 1e3:0.000} ms a frame; "
            + $"{bytes} bytes";
        return new Figure(slowest < 0.0002 && bytes == 0, ours, null, "a path under 0.2 ms, 0 bytes");
    }

    /// <summary>From the lower left corner to the upper right one, with its corners cut.</summary>
    static (double Seconds, long Bytes) Across(Func<int, int, bool> isBlocked)
    {
        var grid = new PathGrid();
        grid.Resize(Size, Size, 1, new(Size / 2));
        for (int y = 0; y < Size; y++)
            for (int x = 0; x < Size; x++)
                grid.SetWalkable(x, y, !isBlocked(x, y));
        var search = new PathSearch(grid);
        var path = new List<Vector2>();

        void Find()
        {
            // A search that gives up early would look fast, so anything but a complete path ends
            // the benchmark. The list is reused, so it has grown to its full size during the
            // warm-up.
            if (search.Find(new(0.5f), new(Size - 0.5f), 0.4f, path) != PathResult.Complete) throw new InvalidOperationException("no path");
        }

        return (Measure.Median(5000, Find), Measure.Allocated(100, Find));
    }

    /// <summary>The mean time of a frame in which a crowd chases a target that circles a wall.</summary>
    static (double Seconds, long Bytes) Crowd(int count)
    {
        const int frames = 60;
        var time = new ManualTime();
        using var world = new World(time);
        var graph = (PathGraph)new SceneObject("graph").Add(new PathGraph { Width = Size, Depth = Size });
        graph.Object.Add(new BoxCollider2D { Size = new(16, 2) });
        graph.Object.Add<RVOSimulator>();
        graph.Object.Add<RVONavmesh>();
        var prey = new SceneObject("prey").Transform;
        for (int i = 0; i < count; i++)
        {
            var hunter = new SceneObject("hunter") { Transform = { Position = new(i % 10 - 5, i / 10 + 3, 0) } };
            hunter.Add<RVOController>();
            hunter.Add(new PathSteer { Target = prey, ConstrainInsideGraph = true });
        }

        void Second()
        {
            // Timing a second of 60 frames at once evens out frames that differ. The caller
            // divides the time by 60, but the bytes stay those of a whole second.
            for (int i = 0; i < frames; i++)
            {
                // At 0.4 radians a second one round takes about 15.7 s. The radius of 12 keeps the
                // target clear of the wall, which reaches 8 to either side.
                var (sin, cos) = MathF.SinCos((float)world.Clock.Time * 0.4f);
                prey.Position = new(12 * cos, 12 * sin, 0);
                time.Advance(1.0 / frames);
                world.NextFrame();
            }
        }

        return (Measure.Median(60, Second) / frames, Measure.Allocated(10, Second));
    }
}
