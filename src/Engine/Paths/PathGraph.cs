using System.Diagnostics;
using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum PathLog { None, OnlyErrors, Normal }

/// <summary>
/// The scene's path finder: a grid scanned from 2D colliders, and the queue of searches on it. Followers use the graph that was enabled
/// last; without one they walk straight. See docs/paths.md.
/// </summary>
public sealed partial class PathGraph : Component
{
    readonly Queue<Seeker> _requests = [];
    readonly List<Collider2D> _overlaps = [];
    readonly PathSearch _search;
    Rect? _pendingArea;
    double _nextAreaUpdate;

    public PathGraph() => _search = new PathSearch(Grid);

    /// <summary>Nodes along x. Like the other measures of the grid, it takes effect with the next <see cref="Scan"/>.</summary>
    [Stored] public int Width { get; set; } = 10;

    /// <summary>Nodes along y.</summary>
    [Stored] public int Depth { get; set; } = 10;

    [Stored] public float NodeSize { get; set; } = 1;

    /// <summary>In the world, wherever the graph's own object is.</summary>
    [Stored] public Vector2 Center { get; set; }

    /// <summary>The layers whose colliders block nodes. Triggers and colliders of dynamic bodies never do.</summary>
    [Stored] public int ObstacleMask { get; set; } = -1;

    /// <summary>A node is blocked when a circle of this diameter, in nodes, touches an obstacle.</summary>
    [Stored] public float CollisionDiameter { get; set; } = 0.9f;

    /// <summary>Scans in its first frame, unless code has scanned before.</summary>
    [Stored] public bool ScanOnStartup { get; set; } = true;

    /// <inheritdoc cref="PathSearch.MaxNearestNodeDistance"/>
    [Stored]
    public float MaxNearestNodeDistance
    {
        get => _search.MaxNearestNodeDistance;
        set => _search.MaxNearestNodeDistance = value;
    }

    [Stored]
    public PathHeuristic Heuristic
    {
        get => _search.Heuristic;
        set => _search.Heuristic = value;
    }

    /// <inheritdoc cref="PathSearch.HeuristicScale"/>
    [Stored]
    public float HeuristicScale
    {
        get => _search.HeuristicScale;
        set => _search.HeuristicScale = value;
    }

    /// <summary>Milliseconds of searching a frame. Requests beyond it wait for the next frame; one is always served.</summary>
    [Stored] public float MaxFrameTime { get; set; } = 1;

    /// <summary>Collects the calls of <see cref="UpdateArea"/> and rescans at most once per interval.</summary>
    [Stored] public bool BatchGraphUpdates { get; set; }

    [Stored] public float GraphUpdateBatchingInterval { get; set; } = 0.2f;

    [Stored] public PathLog LogPathResults { get; set; }

    /// <summary>The result of the last scan.</summary>
    public PathGrid Grid { get; } = new();

    public bool IsScanned { get; private set; }

    public void SetDimensions(int width, int depth, float nodeSize) => (Width, Depth, NodeSize) = (width, depth, nodeSize);

    /// <summary>Builds the grid anew from the colliders as they are now. It works while the graph is disabled too.</summary>
    public void Scan()
    {
        Grid.Resize(Width, Depth, NodeSize, Center);
        (IsScanned, _pendingArea) = (true, null);
        ScanNodes(new(0, 0), new(Grid.Width - 1, Grid.Depth - 1));
    }

    /// <summary>
    /// Rescans the nodes in a part of the world before the next search: for a door that opens or an obstacle that breaks.
    /// </summary>
    public void UpdateArea(Rect area) => _pendingArea = _pendingArea is { } other
        ? Rect.FromMinMax(Vector2.Min(area.Min, other.Min), Vector2.Max(area.Max, other.Max))
        : area;

    /// <summary>Searches at once, without the queue.</summary>
    /// <inheritdoc cref="PathSearch.Find"/>
    public PathResult FindPath(Vector2 from, Vector2 to, float radius, List<Vector2> path)
    {
        var result = _search.Find(from, to, radius, path);
        if (LogPathResults == PathLog.Normal || (LogPathResults == PathLog.OnlyErrors && result == PathResult.Failed))
            Log.Info($"Path from {from} to {to}: {result}, {path.Count} points, {_search.SearchedNodes} nodes searched");
        return result;
    }

    protected override void OnEnable() => World.Part<Navigation>().Graphs.Add(this);

    protected override void OnFirstFrame()
    {
        if (ScanOnStartup && !IsScanned) Scan();
    }

    protected override void OnDisable()
    {
        World.Part<Navigation>().Graphs.Remove(this);
        while (_requests.TryDequeue(out var seeker)) seeker.Serve(null);
    }

    internal void Enqueue(Seeker seeker) => _requests.Enqueue(seeker);

    internal void ServeRequests()
    {
        if (_pendingArea is { } area && (!BatchGraphUpdates || World.Clock.Time >= _nextAreaUpdate))
        {
            (_pendingArea, _nextAreaUpdate) = (null, World.Clock.Time + GraphUpdateBatchingInterval);
            var reach = new Vector2(CollisionDiameter * Grid.NodeSize / 2);
            ScanNodes(Grid.NodeAt(area.Min - reach), Grid.NodeAt(area.Max + reach));
        }
        long start = Stopwatch.GetTimestamp();
        // Counted first, because a listener may ask for its next path at once.
        for (int count = _requests.Count; count > 0 && _requests.TryDequeue(out var seeker); count--)
        {
            seeker.Serve(this);
            if (Stopwatch.GetElapsedTime(start).TotalMilliseconds >= MaxFrameTime) break;
        }
    }

    void ScanNodes(Vector2i min, Vector2i max)
    {
        for (int y = min.Y; y <= max.Y; y++)
            for (int x = min.X; x <= max.X; x++)
                Grid.SetWalkable(x, y, !IsBlocked(Grid.CenterOf(new(x, y))));
    }

    bool IsBlocked(Vector2 point)
    {
        World.Part<Physics2D>().OverlapCircle(point, CollisionDiameter * Grid.NodeSize / 2, _overlaps, ObstacleMask, triggers: false);
        foreach (var collider in _overlaps)
            if (collider.Body is not { Type: BodyType.Dynamic }) return true;
        return false;
    }
}
