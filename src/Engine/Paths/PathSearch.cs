using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>How A* estimates the rest of the way.</summary>
public enum PathHeuristic
{
    /// <summary>Exact on an open grid, and so the fastest that always finds a shortest path.</summary>
    DiagonalManhattan,

    /// <summary>Overestimates diagonals: faster, with paths that may be a little longer.</summary>
    Manhattan,
    Euclidean,

    /// <summary>No estimate: the search spreads evenly.</summary>
    None,
}

public enum PathResult
{
    /// <summary>The start or the destination is too far from any usable node. The path is empty.</summary>
    Failed,

    /// <summary>The destination is blocked or walled off. The path ends as near to it as one can get.</summary>
    Partial,
    Complete,
}

/// <summary>A* on a <see cref="PathGrid"/>. It keeps its buffers, so only the first searches allocate.</summary>
public sealed class PathSearch(PathGrid grid)
{
    const int StraightCost = 100, DiagonalCost = 141;

    // An entry of the open list is one number that sorts by total cost, then by the estimate, and ends with the node.
    const int NodeBits = 20, EstimateBits = 16;

    readonly List<Vector2> _nodePoints = new(256);
    NodeState[] _states = [];
    ulong[] _open = new ulong[256];
    int _openCount, _search;

    struct NodeState
    {
        /// <summary>The search that the other fields belong to, so that nothing has to be cleared between searches.</summary>
        public int Search;
        public int Cost;
        public int Parent;
        public bool IsClosed;
    }

    public PathHeuristic Heuristic { get; set; }

    /// <summary>Multiplies the estimate. Above 1 the search is faster and its paths may be longer.</summary>
    public float HeuristicScale { get; set; } = 1;

    /// <summary>How far the start and the destination may lie from the nodes that stand in for them.</summary>
    public float MaxNearestNodeDistance { get; set; } = 100;

    /// <summary>How many nodes the last search expanded.</summary>
    public int SearchedNodes { get; private set; }

    /// <summary>
    /// Fills <paramref name="path"/> with the corners of the way, beginning with <paramref name="from"/>. Corners are cut where a body of
    /// that radius has room.
    /// </summary>
    public PathResult Find(Vector2 from, Vector2 to, float radius, List<Vector2> path)
    {
        path.Clear();
        SearchedNodes = 0;
        if (grid.FindNearest(from, MaxNearestNodeDistance) is not { } start) return PathResult.Failed;
        if (grid.FindNearest(to, MaxNearestNodeDistance, grid.AreaOf(start)) is not { } goal) return PathResult.Failed;
        bool isComplete = grid.NodeAt(to) == goal;
        var end = isComplete ? to : grid.ClampToNode(to, goal, radius);

        path.Add(from);
        if (start != goal && !grid.IsClear(from, end, radius))
        {
            Expand(start, goal);
            CollectNodePoints(start, goal, end);
            AddCorners(path, radius);
        }
        path.Add(end);
        return isComplete ? PathResult.Complete : PathResult.Partial;
    }

    /// <summary>Both nodes lie in one area, so the search always arrives.</summary>
    void Expand(Vector2i start, Vector2i goal)
    {
        int width = grid.Width;
        if (_states.Length < width * grid.Depth) _states = new NodeState[width * grid.Depth];
        var states = _states;
        var connections = grid.Connections;
        int search = ++_search;
        int goalNode = goal.Y * width + goal.X;
        int node = start.Y * width + start.X;
        float scale = HeuristicScale > 0 ? Math.Min(HeuristicScale, 100) : 0;
        states[node] = new NodeState { Search = search };
        _openCount = 0;

        while (node != goalNode)
        {
            states[node].IsClosed = true;
            SearchedNodes++;
            var (y, x) = Math.DivRem(node, width);
            for (int steps = connections[node]; steps != 0; steps &= steps - 1)
            {
                int step = BitOperations.TrailingZeroCount(steps);
                var (stepX, stepY) = (PathGrid.StepX[step], PathGrid.StepY[step]);
                int next = node + stepY * width + stepX;
                int cost = states[node].Cost + (step < 4 ? StraightCost : DiagonalCost);
                ref var state = ref states[next];
                if (state.Search == search && (state.Cost <= cost || state.IsClosed)) continue;
                state = new NodeState { Search = search, Cost = cost, Parent = node };
                int estimate = (int)(Estimate(Math.Abs(x + stepX - goal.X), Math.Abs(y + stepY - goal.Y)) * scale);
                ulong rank = (ulong)(cost + estimate) << EstimateBits | (uint)Math.Min(estimate, (1 << EstimateBits) - 1);
                Push(rank << NodeBits | (uint)next);
            }
            // A node that was reached more cheaply later is in the list twice.
            while (states[node].IsClosed) node = (int)(Pop() & ((1 << NodeBits) - 1));
        }
    }

    float Estimate(int x, int y) => Heuristic switch
    {
        PathHeuristic.DiagonalManhattan => StraightCost * Math.Max(x, y) + (DiagonalCost - StraightCost) * Math.Min(x, y),
        PathHeuristic.Manhattan => StraightCost * (x + y),
        PathHeuristic.Euclidean => DiagonalCost / MathF.Sqrt(2) * MathF.Sqrt(x * x + y * y),
        _ => 0,
    };

    /// <summary>The centres of the path's nodes from start to goal, and its end.</summary>
    void CollectNodePoints(Vector2i start, Vector2i goal, Vector2 end)
    {
        int width = grid.Width;
        _nodePoints.Clear();
        _nodePoints.Add(end);
        for (int node = goal.Y * width + goal.X; node != start.Y * width + start.X; node = _states[node].Parent)
            _nodePoints.Add(grid.CenterOf(new(node % width, node / width)));
        _nodePoints.Add(grid.CenterOf(start));
        _nodePoints.Reverse();
    }

    /// <summary>Keeps only the points that can't be passed in a straight line.</summary>
    void AddCorners(List<Vector2> path, float radius)
    {
        int last = _nodePoints.Count - 1;
        // The centre of the start's own node is passed over where possible, or each new path would begin with a step back.
        for (int reached = grid.IsClear(path[0], _nodePoints[1], 0) ? 1 : 0; ; reached++)
        {
            var corner = path[^1];
            // In strides first: a test costs as much as its line is long.
            for (int stride = 8; stride > 0; stride /= 8)
                while (reached + stride <= last && grid.IsClear(corner, _nodePoints[reached + stride], radius)) reached += stride;
            if (reached == last) return;
            path.Add(_nodePoints[reached]);
        }
    }

    void Push(ulong entry)
    {
        if (_openCount == _open.Length) Array.Resize(ref _open, _openCount * 2);
        var open = _open;
        int at = _openCount++;
        for (; at > 0 && open[(at - 1) / 2] > entry; at = (at - 1) / 2) open[at] = open[(at - 1) / 2];
        open[at] = entry;
    }

    ulong Pop()
    {
        var open = _open;
        int count = --_openCount;
        ulong first = open[0], moved = open[count];
        int at = 0;
        for (int child = 1; child < count; child = 2 * at + 1)
        {
            // The moved entry still lies behind the last one, so the right child can always be read.
            child += open[child + 1] < open[child] ? 1 : 0;
            if (open[child] >= moved) break;
            open[at] = open[child];
            at = child;
        }
        open[at] = moved;
        return first;
    }
}
