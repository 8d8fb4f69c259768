using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>The axis of a follower's object that points where it walks.</summary>
public enum FollowerOrientation { YAxisForward, XAxisForward, ZAxisForward }

/// <summary>Moves its object to a destination along paths of its <see cref="Seeker"/>, in the XY plane. Its z stays as it is.</summary>
public abstract partial class PathFollower : Component, IDrawsGizmos
{
    readonly List<Vector2> _path = new(Seeker.UsualCorners);
    Seeker? _seeker;
    Vector2? _searchedDestination;
    double _nextSearch;
    int _gridVersion;

    /// <summary>Where it walks. With null it stands; a point that is no number counts as null.</summary>
    [Stored]
    public Vector2? Destination
    {
        get;
        set
        {
            field = value is { } point && float.IsFinite(point.X + point.Y) ? point : null;
            if (field is null) ClearPath();
        }
    }

    /// <summary>While set, the destination follows it.</summary>
    [Stored] public Transform? Target { get; set; }

    /// <summary>Halts on its path, and goes on when this is cleared.</summary>
    [Stored] public bool IsStopped { get; set; }

    /// <summary>The least time between two searches while it walks, in seconds.</summary>
    [Stored] public float RepathRate { get; set; } = 0.5f;

    /// <summary>When off, only <see cref="SearchPath"/> asks for a path.</summary>
    [Stored] public bool CanSearch { get; set; } = true;

    /// <summary>When off, it leaves its object and its body alone.</summary>
    [Stored] public bool CanMove { get; set; } = true;

    [Stored] public bool EnableRotation { get; set; }
    [Stored] public FollowerOrientation Orientation { get; set; }

    /// <summary>Degrees a second.</summary>
    [Stored] public float RotationSpeed { get; set; } = 360;

    /// <summary>World units a second in the last frame.</summary>
    public Vector2 Velocity { get; protected set; }

    /// <summary>The result of the last search.</summary>
    public PathResult Result { get; private set; }

    /// <summary>
    /// It has come as near to its destination as it can, which may be nowhere near. A new destination clears it at once.
    /// </summary>
    public bool ReachedEndOfPath => Destination is not null && Destination == _searchedDestination && !Seeker.IsSearching && IsAtEnd;

    /// <summary>It has reached the end of a path that leads all the way.</summary>
    public bool ReachedDestination => ReachedEndOfPath && Result == PathResult.Complete;

    /// <summary>The length of the rest of its path; 0 without one.</summary>
    public float RemainingDistance
    {
        get
        {
            float distance = 0;
            var from = PositionOnPath;
            for (int i = NextCorner; i < _path.Count; i++)
            {
                distance += Vector2.Distance(from, _path[i]);
                from = _path[i];
            }
            return distance;
        }
    }

    /// <summary>The corners of the path that it follows.</summary>
    protected IReadOnlyList<Vector2> Path => _path;

    /// <summary>The index in <see cref="Path"/> of the corner that it is heading for.</summary>
    protected int NextCorner { get; set; }

    protected Vector2 Position
    {
        get => Transform.Position.AsVector2();
        set => Transform.Position = new(value, Transform.Position.Z);
    }

    protected virtual Vector2 PositionOnPath => Position;

    /// <summary>True at the end of the path, and without one.</summary>
    protected abstract bool IsAtEnd { get; }

    /// <summary>The distance that its paths keep from blocked nodes where they cut corners.</summary>
    protected abstract float Clearance { get; }

    /// <summary>Something else may move it off its path, so it searches again although nothing has changed.</summary>
    protected virtual bool CanBePushed => false;

    protected PathGrid? Grid => World.Part<Navigation>().Graph is { IsScanned: true } graph ? graph.Grid : null;

    Seeker Seeker
    {
        get
        {
            if (_seeker.Live() is { } known) return known;
            _seeker = Object.Require<Seeker>();
            _seeker.PathCompleted.Add(TakePath);
            return _seeker;
        }
    }

    /// <summary>Asks for a path to the destination now, whatever <see cref="RepathRate"/> says.</summary>
    public void SearchPath()
    {
        if (Destination is not { } destination) return;
        _searchedDestination = destination;
        _nextSearch = World.Clock.Time + RepathRate;
        _gridVersion = Grid?.Version ?? 0;
        Seeker.StartPath(destination, Clearance);
    }

    /// <summary>Puts the object there at once and drops its path. The destination stays.</summary>
    public virtual void Teleport(Vector2 position)
    {
        if (!float.IsFinite(position.X + position.Y)) return;
        Position = position;
        Velocity = default;
        ClearPath();
    }

    public void DrawGizmos(Gizmos gizmos)
    {
        gizmos.Color = new(1, 0.7f, 0.33f);
        for (int i = NextCorner; i < _path.Count; i++)
            gizmos.Line(new(i == NextCorner ? Position : _path[i - 1], 0), new Vector3(_path[i], 0));
    }

    protected override void OnEnable() => World.Part<Navigation>().Add(this);

    protected override void OnDisable()
    {
        World.Part<Navigation>().Remove(this);
        Velocity = default;
        ClearPath();
    }

    /// <summary>A path has replaced the last one. It begins where the object is, and may be empty.</summary>
    protected virtual void OnNewPath() { }

    /// <summary>Moves the object and sets <see cref="Velocity"/>; <paramref name="seconds"/> is above 0.</summary>
    protected abstract void Move(float seconds);

    /// <summary>Turns the object towards a direction, if rotation is enabled. Returns the cosine of the angle that is left.</summary>
    protected float TurnTowards(Vector2 direction, float seconds)
    {
        if (!EnableRotation || direction.LengthSquared() < 1e-8f) return 1;
        var way = new Vector3(Vector2.Normalize(direction), 0);
        var (axis, wanted) = Orientation switch
        {
            FollowerOrientation.XAxisForward => (Vector3.UnitX, Angles.FromTo(Vector3.UnitX, way)),
            FollowerOrientation.YAxisForward => (Vector3.UnitY, Angles.FromTo(Vector3.UnitY, way)),
            _ => (Vector3.UnitZ, Angles.LookRotation(way, -Vector3.UnitZ)),
        };
        Transform.Rotation = Angles.RotateTowards(Transform.Rotation, wanted, RotationSpeed * seconds);
        return Vector3.Dot(Vector3.Transform(axis, Transform.Rotation), way);
    }

    internal void Plan()
    {
        if (Target.Live() is { } target) Destination = target.Position.AsVector2();
        if (!CanSearch || Destination is null || Seeker.IsSearching) return;
        bool hasChanged = Destination != _searchedDestination || _gridVersion != (Grid?.Version ?? 0);
        bool isDue = World.Clock.Time >= _nextSearch;
        if (IsAtEnd ? hasChanged : isDue && (hasChanged || CanBePushed)) SearchPath();
    }

    internal void Advance()
    {
        if (CanMove && World.Clock.Delta > 0) Move(World.Clock.Delta);
        else Velocity = default;
    }

    void TakePath(PathResult result)
    {
        if (!IsRunning) return;
        Result = result;
        _path.Clear();
        for (int i = 0; i < Seeker.Path.Count; i++) _path.Add(Seeker.Path[i]);
        NextCorner = 1;
        OnNewPath();
    }

    void ClearPath()
    {
        _path.Clear();
        _searchedDestination = null;
        _seeker?.Cancel();
    }
}
