using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// An object's position, rotation and scale relative to its parent. World values are computed on demand and cached until an ancestor moves.
/// Matrices use the row-vector convention.
/// </summary>
public partial class Transform : Component
{
    Vector3 _position, _scale = Vector3.One;
    Quaternion _rotation = Quaternion.Identity;
    Matrix4x4 _toWorld = Matrix4x4.Identity;
    bool _isStale = true;

    public Transform? Parent => Object.Parent?.Transform;

    /// <summary>The offset from <see cref="AnchorPoint"/>, which stays constant when the parent is resized.</summary>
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

    /// <summary>The position relative to the parent's pivot.</summary>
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
            OnScaled();
        }
    }

    /// <summary>Euler angles in degrees, applied in the order z, x, y.</summary>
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

    /// <summary>The accumulated world scale; exact unless an ancestor is skewed.</summary>
    public Vector3 Scale => Parent is { } parent ? parent.Scale * _scale : _scale;

    /// <summary>The local x axis in world space. Setting it aims a 2D object that faces right.</summary>
    public Vector3 Right
    {
        get => Vector3.Transform(Vector3.UnitX, Rotation);
        set => Rotation = Angles.FromTo(Vector3.UnitX, value);
    }

    public Vector3 Up => Vector3.Transform(Vector3.UnitY, Rotation);

    /// <summary>The local z axis in world space.</summary>
    public Vector3 Forward => Vector3.Transform(Vector3.UnitZ, Rotation);

    /// <summary>Transforms a point from local to world space.</summary>
    public Vector3 ToWorldPoint(Vector3 local) => Vector3.Transform(local, ToWorld);

    public Vector3 ToLocalPoint(Vector3 world) => Vector3.Transform(world, FromWorld);

    /// <summary>Rotates about the local axes, in degrees.</summary>
    public void Rotate(Vector3 angles) => LocalRotation = _rotation * Angles.ToRotation(angles);

    /// <summary>Translates along the local axes.</summary>
    public void Move(Vector3 offset) => Position += Vector3.Transform(offset, Rotation);

    public void LookAt(Vector3 target, Vector3? up = null)
    {
        var direction = target - Position;
        if (direction.LengthSquared() > 1e-12f) Rotation = Angles.LookRotation(direction, up ?? Vector3.UnitY);
    }

    /// <summary>Changes whenever <see cref="ToWorld"/> or the size may have changed since they were last read.</summary>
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
    /// The point in the parent that <see cref="Offset"/> is relative to: the parent's pivot, or a point between the anchors, so that
    /// children follow when the parent is resized.
    /// </summary>
    private protected virtual Vector3 AnchorPoint => default;

    /// <summary>Recomputes whatever depends on the parent's size; called before the matrix is computed.</summary>
    private protected virtual void RefreshSize() { }

    private protected virtual void OnScaled() { }

    /// <summary>Called after the object has moved to another parent.</summary>
    internal virtual void OnParentChanged() { }

    /// <summary>Called after a child was added, removed, activated, deactivated or reordered.</summary>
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
    /// Invalidates the cached values here and in all descendants. The descendants of a stale transform are always stale, so the walk stops
    /// at one.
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
