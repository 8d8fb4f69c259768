using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// A shape that blocks bodies or, as a trigger, only notices them. It belongs to the nearest body on its object or above, and is static
/// without one. Switching it off suspends its contacts; deactivating or destroying its object ends them.
/// </summary>
public abstract partial class Collider : Component, IDrawsGizmos
{
    PhysicsPart? _physics;
    Matrix4x4 _placement;
    int _transformVersion, _layer;
    bool _isInvalid = true;

    private protected Collider() { }

    [Stored] public bool IsTrigger { get; set => Change(ref field, value); }

    internal int Id { get; private set; }
    internal List<ContactPair> Pairs { get; } = [];

    /// <summary>The body that carries its shapes in the simulation.</summary>
    internal PhysicsBody? AttachedBody { get; private set; }

    internal bool IsSimulated => IsRunning && AttachedBody?.IsSimulated != false;

    /// <summary>Whether it overlaps a sphere in world space; a 2D collider ignores z. False while it is switched off.</summary>
    public abstract bool Overlaps(Vector3 center, float radius = 0);

    /// <summary>Solid colliders are green, triggers yellow.</summary>
    public void DrawGizmos(Gizmos gizmos)
    {
        if (!IsSimulated) return;
        FindPhysics().Sync();
        gizmos.Color = IsTrigger ? new Color(1, 0.85f, 0.2f, 1) : new Color(0.4f, 1, 0.5f, 1);
        gizmos.Matrix = Matrix4x4.Identity;
        DrawOutline(gizmos);
    }

    private protected abstract void DrawOutline(Gizmos gizmos);
    private protected abstract PhysicsPart FindPhysics();
    private protected abstract PhysicsBody? FindBody();

    /// <summary>From its own space to the space in which its shapes are kept; they are rebuilt when this changes.</summary>
    private protected abstract Matrix4x4 GetPlacement();

    private protected abstract void CreateShapes(in Matrix4x4 placement);
    private protected abstract void RemoveShapes();

    /// <summary>Its transform has moved, with the placement unchanged.</summary>
    private protected virtual void OnMoved() { }

    /// <summary>Has its shapes rebuilt before the next step or query. Its contacts go on.</summary>
    protected void Invalidate()
    {
        _isInvalid = true;
        _physics?.MarkStale();
    }

    /// <summary>For the setter of a member on which the shapes depend.</summary>
    protected void Change<T>(ref T member, T value)
    {
        if (EqualityComparer<T>.Default.Equals(member, value)) return;
        member = value;
        Invalidate();
    }

    internal void InvalidateShapes() => Invalidate();

    internal static void InvalidateBelow(SceneObject root)
    {
        foreach (var component in root.ComponentSpan) (component as Collider)?.Invalidate();
        foreach (var child in root.ChildSpan) InvalidateBelow(child);
    }

    protected override void OnEnable()
    {
        _physics ??= FindPhysics();
        if (Id == 0) Id = _physics.NextColliderId();
        _physics.Colliders.Add(this);
        Invalidate();
    }

    protected override void OnDisable()
    {
        _physics!.Colliders.Remove(this);
        Detach();
    }

    protected override void OnDestroy() => _physics?.Contacts.EndAll(this);

    internal sealed override void OnObjectDeactivated() => _physics?.Contacts.EndAll(this);

    internal virtual void Sync()
    {
        if (!_isInvalid && _transformVersion == Transform.Version && _layer == Object.Layer) return;
        var body = FindBody();
        if (body != AttachedBody)
        {
            Detach();
            AttachedBody = body;
            body?.Colliders.Add(this);
        }
        var placement = GetPlacement();
        _transformVersion = Transform.Version;
        if (!_isInvalid && _layer == Object.Layer && IsSamePlacement(placement))
        {
            OnMoved();
            return;
        }
        _isInvalid = false;
        _layer = Object.Layer;
        _placement = placement;
        RemoveShapes();
        if (IsSimulated) CreateShapes(placement);
        body?.InvalidateMass();
    }

    /// <summary>Takes its shapes out of the simulation until the next sync.</summary>
    internal void Detach()
    {
        RemoveShapes();
        AttachedBody?.Colliders.Remove(this);
        AttachedBody?.InvalidateMass();
        AttachedBody = null;
        Invalidate();
    }

    private protected T? RunningAbove<T>() where T : Component
    {
        for (var at = Object; at is not null; at = at.Parent)
            if (at.Get<T>() is { IsRunning: true } found) return found;
        return null;
    }

    /// <summary>
    /// A placement is the difference of two world matrices, so its rounding error grows with the distance from the origin.
    /// </summary>
    bool IsSamePlacement(in Matrix4x4 placement)
    {
        const float Tolerance = 1e-4f;
        var change = placement - _placement;
        float axes = change.X.LengthSquared() + change.Y.LengthSquared() + change.Z.LengthSquared();
        float offsetTolerance = Tolerance + 1e-6f * Transform.Position.Length();
        return axes < Tolerance * Tolerance * (1 + placement.X.LengthSquared()) && change.W.Length() < offsetTolerance;
    }
}
