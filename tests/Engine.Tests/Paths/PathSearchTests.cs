/*
 * Tests PathSearch over grids written as rows of text, without a world. Results on random grids
 * are compared with those of a slow but simple search in DistancesFrom; the other tests pin down
 * ends that are blocked or far away and grids without a size.
 */
using System.Numerics;

namespace Kelvarin.Engine.Tests;

public sealed class PathSearchTests
{
    /// <summary>
    /// The first string is the top row, so y is flipped: of three rows it becomes y = 2. Centring
    /// on half the size puts the middle of node (0, 0) at (0.5, 0.5).
    /// </summary>
    static PathGrid GridOf(params string[] rows)
    {
        var grid = new PathGrid();
        grid.Resize(rows[0].Length, rows.Length, 1, new Vector2(rows[0].Length, rows.Length) / 2);
        for (int y = 0; y < rows.Length; y++)
            for (int x = 0; x < rows[y].Length; x++)
                grid.SetWalkable(x, rows.Length - 1 - y, rows[y][x] != '#');
        return grid;
    }

    /// <summary>The length of the shortest way from node to node, by plain relaxation.</summary>
    static float[,] DistancesFrom(PathGrid grid, int startX, int startY)
    {
        // The start counts as 1 so that 0 can mean never reached; whoever compares lengths has to
        // subtract 1.
        var distances = new float[grid.Width, grid.Depth];
        var queue = new Queue<(int X, int Y, float Distance)>([(startX, startY, 1)]);
        while (queue.TryDequeue(out var at))
        {
            if (distances[at.X, at.Y] > 0 && distances[at.X, at.Y] <= at.Distance + 0.001f) continue;
            distances[at.X, at.Y] = at.Distance;
            for (int i = 0; i < 9; i++)
            {
                // Goes over the 3 by 3 block around the node, from (-1, -1) at 0 to (1, 1) at 8.
                // At 4 it is the node itself, which the check above drops again.
                var (x, y) = (at.X + i % 3 - 1, at.Y + i / 3 - 1);
                // A diagonal step needs both nodes beside it open, so no way squeezes through
                // between two corners.
                if (grid.IsWalkable(x, y) && grid.IsWalkable(x, at.Y) && grid.IsWalkable(at.X, y))
                    queue.Enqueue((x, y, at.Distance + float.Hypot(x - at.X, y - at.Y)));
            }
        }
        return distances;
    }

    /// <summary>
    /// Manhattan counts a diagonal step of 1.41 as 2, so its paths may be up to about 1.41 times
    /// the shortest. The other heuristics do not overestimate and get only 1 % of slack.
    /// </summary>
    [Theory]
    [InlineData(PathHeuristic.DiagonalManhattan, 1.01f)]
    [InlineData(PathHeuristic.Euclidean, 1.01f)]
    [InlineData(PathHeuristic.None, 1.01f)]
    [InlineData(PathHeuristic.Manhattan, 1.42f)]
    public void Paths_through_random_grids_are_short_keep_clear_of_walls_and_exist_when_they_can(PathHeuristic heuristic, float tolerance)
    {
        var random = new Random(5);
        var path = new List<Vector2>();
        for (int round = 0; round < 40; round++)
        {
            string Row() => string.Concat(Enumerable.Range(0, 20).Select(_ => random.Next(100) < 30 ? '#' : '.'));
            var grid = GridOf([.. Enumerable.Range(0, 16).Select(_ => Row())]);
            grid.SetWalkable(9, 8, true);
            var distances = DistancesFrom(grid, 9, 8);
            var search = new PathSearch(grid) { Heuristic = heuristic };
            for (int i = 0; i < 10; i++)
            {
                var (x, y) = (random.Next(20), random.Next(16));
                var result = search.Find(new(9.5f, 8.5f), grid.CenterOf(new(x, y)), 0.4f, path);
                // A goal that is blocked or cut off has the distance 0 and must give a partial
                // path.
                Assert.Equal(distances[x, y] > 0 ? PathResult.Complete : PathResult.Partial, result);
                var legs = path.Zip(path.Skip(1)).ToList();
                if (result == PathResult.Complete)
                    Assert.True(legs.Sum(leg => Vector2.Distance(leg.First, leg.Second)) <= (distances[x, y] - 1) * tolerance + 0.001f);
                // Takes 201 points on each leg and looks 0.39 away from them, just inside the
                // radius of 0.4. The step doubles as an angle in radians, so the probe circles
                // many times on its way.
                foreach (var (from, to) in legs)
                    for (int step = 0; step <= 200; step++)
                        Assert.True(grid.IsWalkable(Vector2.Lerp(from, to, step / 200f) + 0.39f * Direction(step)));
            }
        }

        static Vector2 Direction(float radians) => new(MathF.Cos(radians), MathF.Sin(radians));
    }

    [Fact]
    public void Ends_that_are_blocked_walled_off_or_far_away_give_the_nearest_point_or_fail()
    {
        // Ends keep the radius of 0.25 from walls: the blocked node (2, 0) begins at x = 2, so a
        // path towards it stops at 1.75.
        var search = new PathSearch(GridOf("...#.", "..#..", "..###")) { MaxNearestNodeDistance = 3 };
        var path = new List<Vector2>();
        (Vector2 From, Vector2 To, PathResult Result, Vector2 End)[] cases =
        [
            (new(0.5f, 0.5f), new(0.7f, 0.2f), PathResult.Complete, new(0.7f, 0.2f)),
            (new(0.5f, 0.5f), new(2.2f, 0.5f), PathResult.Partial, new(1.75f, 0.5f)),
            // The gap between two blocked corners is no way through.
            (new(2.5f, 2.5f), new(3.5f, 1.5f), PathResult.Partial, new(2.75f, 2.25f)),
            (new(2.3f, 0.5f), new(0.5f, 2.5f), PathResult.Complete, new(0.5f, 2.5f)),
            (new(-2, 1), new(0.5f, 0.5f), PathResult.Complete, new(0.5f, 0.5f)),
            (new(0.5f, 0.5f), new(50, 1), PathResult.Failed, default),
            (new(0.5f, 0.5f), new(float.NaN, 1), PathResult.Failed, default),
            (new(float.PositiveInfinity), new(0.5f, 0.5f), PathResult.Failed, default),
        ];
        foreach (var (from, to, result, end) in cases)
        {
            Assert.Equal(result, search.Find(from, to, 0.25f, path));
            // The list is reused, so a failed search must empty it: LastOrDefault then gives (0,
            // 0) and not the end of the case before.
            Assert.True(Vector2.Distance(end, path.LastOrDefault()) < 0.01f, $"{from} to {to} ends at {path.LastOrDefault()}");
        }
    }

    [Theory]
    [InlineData(0, 5, 1)]
    [InlineData(-4, -4, 1)]
    [InlineData(5, 5, 0)]
    [InlineData(5, 5, float.NaN)]
    public void A_grid_without_a_size_has_no_paths(int width, int depth, float nodeSize)
    {
        var grid = new PathGrid();
        grid.Resize(width, depth, nodeSize, default);
        Assert.Equal(PathResult.Failed, new PathSearch(grid).Find(default, Vector2.One, 0.3f, []));
    }
}
