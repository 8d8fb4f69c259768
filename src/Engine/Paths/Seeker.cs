using System.Numerics;

namespace Kelvarin.Engine;

/// <summary>Asks the scene's <see cref="PathGraph"/> for paths, one at a time, and holds the last one.</summary>
public sealed class Seeker : Component
{
    /// <summary>Paths have room for this many corners from the start, so that a longer one rarely allocates.</summary>
    internal const int UsualCorners = 32;

    readonly List<Vector2> _path = new(UsualCorners);
    Vector2 _destination;
    float _radius;
    bool _isQueued;

    /// <summary>Raised when a search has ended, whatever its result.</summary>
    public Signal<PathResult> PathCompleted { get; } = new();

    /// <summary>The corners of the last path, from its start to its end.</summary>
    public IReadOnlyList<Vector2> Path => _path;

    public bool IsSearching { get; private set; }

    /// <summary>
    /// Queues a search from wherever the object is when its turn comes; it replaces one that still waits. Without a scanned graph the
    /// path is a straight line and completes inside this call.
    /// </summary>
    public void StartPath(Vector2 destination, float radius = 0)
    {
        (_destination, _radius, IsSearching) = (destination, radius, true);
        if (_isQueued) return;
        if (World.Part<Navigation>().Graph is { IsScanned: true } graph)
        {
            _isQueued = true;
            graph.Enqueue(this);
        }
        else Serve(null);
    }

    /// <summary>Drops the search that is waiting; the last path stays.</summary>
    public void Cancel() => IsSearching = false;

    protected override void OnDisable() => Cancel();

    internal void Serve(PathGraph? graph)
    {
        _isQueued = false;
        if (!IsSearching) return;
        IsSearching = false;
        var from = Transform.Position.AsVector2();
        PathCompleted.Invoke(graph?.FindPath(from, _destination, _radius, _path) ?? StraightPath(from));
    }

    PathResult StraightPath(Vector2 from)
    {
        _path.Clear();
        if (!float.IsFinite(_destination.X + _destination.Y)) return PathResult.Failed;
        _path.Add(from);
        _path.Add(_destination);
        return PathResult.Complete;
    }
}
