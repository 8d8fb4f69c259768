using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Where an object stands: position, rotation and scale relative to its parent. World values are worked out when they are
/// asked for and kept until something above moves. Matrices multiply row vectors from the left.
/// </summary>
public partial class Transform : Component
{
    Vector3 _position, _scale = Vector3.One;
    Quaternion _rotation = Quaternion.Identity;
    Matrix4x4 _toWorld = Matrix4x4.Identity;
    bool _isStale = true;

    public Transform? Parent => Object.Parent?.Transform;

    /// <summary>The distance from <see cref="AnchorPoint"/>, which is what stays when a parent changes its size.</summary>
    [Stored, StoredName("Position")]
    private protected Vector3 Offset
    {
        get => _position;
        set
        {
            if (value == _position) return;
            _position = value;
            MarkMoved();
        }
    }

    /// <summary>Relative to the parent's pivot.</summary>
    public Vector3 LocalPosition
    {
        get => AnchorPoint + _position;
        set => Offset = value - AnchorPoint;
    }

    [Stored, StoredName("Rotation")]
    public Quaternion LocalRotation
    {
        get => _rotation;
        set
        {
            if (value == _rotation) return;
            _rotation = value;
            MarkMoved();
        }
    }

    [Stored, StoredName("Scale")]
    public Vector3 LocalScale
    {
        get => _scale;
        set
        {
            if (value == _scale) return;
            _scale = value;
            MarkMoved();
        }
    }

    /// <summary>Degrees about x, y and z; turned about z first, then x, then y.</summary>
    public Vector3 LocalAngles
    {
        get => Angles.FromRotation(_rotation);
        set => LocalRotation = Angles.ToRotation(value);
    }

    public Matrix4x4 ToWorld
    {
        get
        {
            Refresh();
            return _toWorld;
        }
    }

    public Matrix4x4 FromWorld => Matrix4x4.Invert(ToWorld, out var inverse) ? inverse : default;

    public Vector3 Position
    {
        get => ToWorld.Translation;
        set => LocalPosition = Parent is { } parent ? Vector3.Transform(value, parent.FromWorld) : value;
    }

    public Quaternion Rotation
    {
        get => Parent is { } parent ? parent.Rotation * _rotation : _rotation;
        set => LocalRotation = Parent is { } parent ? Quaternion.Inverse(parent.Rotation) * value : value;
    }

    /// <summary><see cref="Rotation"/> in degrees, as <see cref="LocalAngles"/> has them.</summary>
    public Vector3 WorldAngles
    {
        get => Angles.FromRotation(Rotation);
        set => Rotation = Angles.ToRotation(value);
    }

    /// <summary>The scale that all parents together give; exact as long as none of them is skewed.</summary>
    public Vector3 Scale => Parent is { } parent ? parent.Scale * _scale : _scale;

    /// <summary>Setting it aims a flat thing that points to the right.</summary>
    public Vector3 Right
    {
        get => Vector3.Transform(Vector3.UnitX, Rotation);
        set => Rotation = Angles.FromTo(Vector3.UnitX, value);
    }

    public Vector3 Up => Vector3.Transform(Vector3.UnitY, Rotation);

    /// <summary>The way it looks: along z.</summary>
    public Vector3 Forward => Vector3.Transform(Vector3.UnitZ, Rotation);

    /// <summary>From its own space to the world.</summary>
    public Vector3 ToWorldPoint(Vector3 local) => Vector3.Transform(local, ToWorld);

    public Vector3 ToLocalPoint(Vector3 world) => Vector3.Transform(world, FromWorld);

    /// <summary>Turns about its own axes, in degrees.</summary>
    public void Rotate(Vector3 angles) => LocalRotation = _rotation * Angles.ToRotation(angles);

    /// <summary>Moves along its own axes.</summary>
    public void Move(Vector3 way) => Position += Vector3.Transform(way, Rotation);

    public void LookAt(Vector3 target, Vector3? up = null)
    {
        var way = target - Position;
        if (way.LengthSquared() > 1e-12f) Rotation = Angles.LookRotation(way, up ?? Vector3.UnitY);
    }

    /// <summary>Another one than before when <see cref="ToWorld"/> or the size, asked for then, may have changed since.</summary>
    public int Version { get; private set; }

    internal (Vector3 Position, Quaternion Rotation, Vector3 Scale) WorldPlace
    {
        get => (Position, Rotation, Scale);
        set
        {
            (Position, Rotation) = (value.Position, value.Rotation);
            LocalScale = Parent is { } parent ? value.Scale / parent.Scale : value.Scale;
        }
    }

    /// <summary>
    /// The place in the parent from which the kept position counts: its pivot, or a point between anchors,
    /// so that a parent's new size moves its children along.
    /// </summary>
    private protected virtual Vector3 AnchorPoint => default;

    /// <summary>Works out what depends on the parent's size, before the matrix.</summary>
    private protected virtual void RefreshSize() { }

    /// <summary>It stands below another parent now.</summary>
    internal virtual void OnParentChanged() { }

    /// <summary>A child came, went, was switched or changed its place among the others.</summary>
    internal virtual void OnChildrenChanged() { }

    private protected void Refresh()
    {
        if (!_isStale) return;
        _isStale = false;
        var parent = Parent;
        parent?.Refresh();
        RefreshSize();
        var local = Matrix4x4.CreateScale(_scale) * Matrix4x4.CreateFromQuaternion(_rotation);
        local.Translation = AnchorPoint + _position;
        _toWorld = parent is null ? local : local * parent._toWorld;
    }

    /// <summary>
    /// Forgets what was worked out, here and below. A stale transform has only stale ones below it, so the walk ends there.
    /// </summary>
    internal void MarkMoved()
    {
        if (_isStale) return;
        _isStale = true;
        Version++;
        World.MoveVersion++;
        foreach (var child in Object.ChildSpan) child.Transform.MarkMoved();
    }

    internal void Replace(Transform other)
    {
        (_position, _rotation, _scale, _isStale) = (other._position, other._rotation, other._scale, other._isStale);
        other.IsDestroyed = true;
    }
}
