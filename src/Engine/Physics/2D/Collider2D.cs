using System.Numerics;
using System.Runtime.InteropServices;
using Kelvarin.Data;
using nkast.Aether.Physics2D.Dynamics;

namespace Kelvarin.Engine;

/// <summary>
/// A collider of <see cref="Physics2D"/>, in the world's XY plane; on a canvas its units are the canvas's. A subclass supplies its geometry
/// in <see cref="AddShapes"/> and calls <see cref="Collider.Invalidate"/> when that changes.
/// </summary>
public abstract partial class Collider2D : Collider
{
    readonly List<Vector2> _worldPoints = [];
    readonly List<int> _proxies = [];
    readonly List<Fixture> _fixtures = [];
    Physics2D _physics = null!;
    CompositeCollider2D? _composite;
    Body? _staticBody;
    Frame2D _frame;

    /// <summary>Shifts all its shapes, in its own space.</summary>
    [Stored] public Vector2 Offset { get; set => Change(ref field, value); }

    /// <summary>
    /// Hands its shapes to the nearest <see cref="CompositeCollider2D"/> on its object or above, which then has the contacts.
    /// </summary>
    [Stored] public bool UsedByComposite { get; set => Change(ref field, value && this is not CompositeCollider2D); }

    /// <summary>Null for its body's material, or else the defaults of <see cref="PhysicsMaterial2D"/>.</summary>
    [Stored] public PhysicsMaterial2D? Material { get; set; }

    /// <summary>The nearest running body on its object or above.</summary>
    public Body2D? Body => RunningAbove<Body2D>();

    internal ShapeList2D Shapes { get; } = new();
    internal PhysicsMaterial2D UsedMaterial => Material ?? (AttachedBody as Body2D)?.Material ?? PhysicsMaterial2D.Default;

    /// <summary>The way that it travelled in the last step.</summary>
    internal Vector2 Travel { get; private set; }

    internal CompositeCollider2D? Composite => UsedByComposite ? RunningAbove<CompositeCollider2D>() : null;

    /// <summary>Whether it reports overlaps that the solver doesn't see.</summary>
    internal bool IsSensing => IsTrigger || AttachedBody is Body2D { Type: BodyType.Kinematic, UseFullKinematicContacts: true };

    public sealed override bool Overlaps(Vector3 center, float radius = 0)
    {
        if (!IsRunning || !Pose.IsValid(center) || !(radius >= 0)) return false;
        _physics.Sync();
        var circle = new Convex2D([center.AsVector2()], radius);
        for (int i = 0; i < Shapes.Pieces.Count; i++)
            if (circle.Overlaps(WorldPiece(i))) return true;
        return false;
    }

    /// <summary>Adds its geometry in its own space, without <see cref="Offset"/>.</summary>
    protected abstract void AddShapes(ShapeList2D shapes);

    internal Convex2D WorldPiece(int index)
    {
        var piece = Shapes.Pieces[index];
        return new Convex2D(CollectionsMarshal.AsSpan(_worldPoints).Slice(piece.Start, piece.Count), piece.Radius);
    }

    internal void AddShapesTo(ShapeList2D shapes, in Matrix3x2 matrix)
    {
        shapes.Matrix = Matrix3x2.CreateTranslation(Offset) * matrix;
        try
        {
            AddShapes(shapes);
        }
        catch (Exception e)
        {
            Log.Exception(e, ToString());
        }
    }

    /// <summary>Moves its pieces in the tree that triggers and queries search.</summary>
    internal void Place(Frame2D frame, Vector2 travel)
    {
        if (frame == _frame && travel == Travel && _proxies.Count == Shapes.Pieces.Count) return;
        _frame = frame;
        Travel = travel;
        var matrix = frame.ToWorld;
        _worldPoints.Clear();
        foreach (var point in Shapes.Points) _worldPoints.Add(Vector2.Transform(point, matrix));
        for (int i = 0; i < Shapes.Pieces.Count; i++)
        {
            if (i < _proxies.Count) _physics.Tree.Move(_proxies[i], WorldPiece(i), travel);
            else _proxies.Add(_physics.Tree.Add(this, i));
        }
    }

    internal static Matrix3x2 Flatten(in Matrix4x4 m) => new(m.M11, m.M12, m.M21, m.M22, m.M41, m.M42);

    private protected sealed override PhysicsPart FindPhysics() => _physics = World.Part<Physics2D>();
    private protected sealed override PhysicsBody? FindBody() => Body;

    private protected sealed override Matrix4x4 GetPlacement()
    {
        var composite = Composite;
        if (composite != _composite) Invalidate();
        var carrier = AttachedBody?.Transform ?? composite?.Transform ?? Transform;
        return new Matrix4x4(Flatten(Transform.ToWorld) * Frame2D.Of(Pose.Of(carrier)).FromWorld);
    }

    private protected sealed override void CreateShapes(in Matrix4x4 placement)
    {
        _composite = Composite;
        _composite?.OnPartChanged();
        var body = AttachedBody as Body2D;
        var frame = Frame2D.Of(body?.SimulatedPose ?? Pose.Of(Transform));
        if (_composite is not null || !frame.IsValid) return;
        AddShapesTo(Shapes, Flatten(placement));
        Place(frame, default);
        if (IsTrigger || Shapes.Pieces.Count == 0) return;

        var carrier = body?.Native ?? (_staticBody = _physics.Solver.CreateBody(frame.Position.ToSolver(), frame.Angle));
        foreach (var shape in SolverShapes2D.Convert(Shapes, isDynamic: body?.Type == BodyType.Dynamic))
        {
            var fixture = new Fixture(shape) { Tag = this };
            carrier.Add(fixture);
            if (body is not null) _fixtures.Add(fixture);
        }
    }

    private protected sealed override void RemoveShapes()
    {
        _composite?.OnPartChanged();
        _composite = null;
        foreach (int proxy in _proxies) _physics.Tree.Remove(proxy);
        foreach (var fixture in _fixtures) fixture.Body.Remove(fixture);
        if (_staticBody is not null) _physics.Solver.Remove(_staticBody);
        _staticBody = null;
        _proxies.Clear();
        _fixtures.Clear();
        Shapes.Clear();
    }

    private protected sealed override void OnMoved()
    {
        if (AttachedBody is not null) return;
        var frame = Frame2D.Of(Pose.Of(Transform));
        if (!frame.IsValid) return;
        Place(frame, default);
        if (_staticBody is not null) frame.Place(_staticBody);
    }

    private protected sealed override void DrawOutline(Gizmos gizmos)
    {
        var frame = Frame2D.Of(Pose.Of(AttachedBody?.Transform ?? Transform));
        gizmos.Matrix = new Matrix4x4(frame.ToWorld) * Matrix4x4.CreateTranslation(0, 0, Transform.Position.Z);
        foreach (var outline in Shapes.Outlines) gizmos.Polyline(outline, closed: true);
        foreach (var piece in Shapes.Pieces)
        {
            if (piece.Count == 1) gizmos.Circle(Shapes.Points[piece.Start], piece.Radius);
            else if (!piece.IsCovered) gizmos.Polyline(Shapes.PointsOf(piece), closed: true);
        }
    }
}
