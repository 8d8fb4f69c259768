using System.Numerics;
using nkast.Aether.Physics2D.Collision;
using SolverContact = nkast.Aether.Physics2D.Dynamics.Contacts.Contact;
using SolverWorld = nkast.Aether.Physics2D.Dynamics.World;

namespace Kelvarin.Engine;

/// <summary>
/// Simulates <see cref="Body2D"/> and <see cref="Collider2D"/> and answers queries about them. The solver only gets the solid colliders;
/// triggers are tested here, along the way that each body travelled.
/// </summary>
public sealed partial class Physics2D : PhysicsPart
{
    /// <summary>A collision goes on up to this gap; the solver itself keeps resting polygons 0.015 apart.</summary>
    const float RestingGap = 0.03f;

    static readonly Vector2 DefaultGravity = new(0, -9.81f);

    readonly List<Collider2D> _coincident = [];

    public Vector2 Gravity
    {
        get;
        set
        {
            if (!Pose.IsValid(value) || field == value) return;
            field = value;
            foreach (var body in Bodies) ((Body2D)body).Native!.Awake = true;
        }
    } = DefaultGravity;

    internal SolverWorld Solver => field ??= CreateSolver();
    internal PieceTree Tree => field ??= new PieceTree();

    protected internal override PartOrder Order => PartOrder.Physics2D;

    public override void Reset()
    {
        base.Reset();
        Gravity = DefaultGravity;
    }

    private protected override void Simulate(float seconds)
    {
        Solver.ContactManager.BroadPhase.UpdatePairs(Solver.ContactManager.OnBroadphaseCollision);
        SkipNeedlessSweeps(seconds);
        Solver.Step(seconds);
        NudgeCoincident();
        foreach (var body in Bodies) ((Body2D)body).FinishTravel();
        foreach (var collider in Colliders)
            if (collider is Collider2D { IsSensing: true } sensor) FindOverlaps(sensor);
    }

    internal override bool AreClose(Collider a, Collider b)
    {
        var (small, large) = ((Collider2D)a, (Collider2D)b);
        if (small.Shapes.Pieces.Count > large.Shapes.Pieces.Count) (small, large) = (large, small);
        for (int i = 0; i < small.Shapes.Pieces.Count; i++)
        {
            var shape = small.WorldPiece(i);
            foreach (var piece in Tree.Near(shape, margin: RestingGap))
                if (piece.Collider == large && shape.GapTo(piece.Shape, default, out _) <= RestingGap) return true;
        }
        return false;
    }

    /// <summary>
    /// The solver allocates for each sweep of a body against a wall, and can only be told by the wall to leave it out. So all sweeps
    /// are left out of a step in which no body needs one. A body may pass its speed on within the step, so the fastest one is compared
    /// with the smallest one.
    /// </summary>
    void SkipNeedlessSweeps(float seconds)
    {
        var (longest, lowestLimit) = (0f, float.MaxValue);
        foreach (var body in Bodies)
        {
            var (travel, limit) = ((Body2D)body).MeasureTravel(seconds);
            (longest, lowestLimit) = (Math.Max(longest, travel), Math.Min(lowestLimit, limit));
        }
        var natives = Solver.BodyList;
        for (int i = 0; i < natives.Count; i++) natives[i].IgnoreCCD = longest <= lowestLimit;
    }

    SolverWorld CreateSolver()
    {
        var solver = new SolverWorld(Vector2.Zero.ToSolver());
        solver.ContactManager.ContactFilter = (a, b) => CanTouch((Collider2D)a.Tag, (Collider2D)b.Tag);
        solver.ContactManager.PreSolve = OnTouching;
        return solver;
    }

    void OnTouching(SolverContact contact, ref Manifold oldManifold)
    {
        var (a, b) = ((Collider2D)contact.FixtureA.Tag, (Collider2D)contact.FixtureB.Tag);
        contact.Friction = a.UsedMaterial.FrictionWith(b.UsedMaterial);
        contact.Restitution = a.UsedMaterial.BouncinessWith(b.UsedMaterial);
        var (bodyA, bodyB) = (contact.FixtureA.Body, contact.FixtureB.Body);
        if (bodyA.WorldCenter == bodyB.WorldCenter) _coincident.Add(b.AttachedBody?.Motion == BodyType.Dynamic ? b : a);
        contact.GetWorldManifold(out var normal, out var points);
        // The solver doesn't tell when they met, but nothing lies behind a collision: triggers on the way come first.
        Contacts.Touch(a, b, time: 1, new Vector3(points[0].FromSolver(), 0), new Vector3(normal.FromSolver(), 0));
    }

    /// <summary>The solver finds no direction in which to part circles with one centre, so each gets a small offset of its own.</summary>
    void NudgeCoincident()
    {
        const float Nudge = 0.002f;
        foreach (var collider in _coincident)
        {
            var body = ((Body2D)collider.AttachedBody!).Native!;
            var (sin, cos) = MathF.SinCos(collider.Id);
            new Frame2D(body.Position.FromSolver() + new Vector2(cos, sin) * Nudge, body.Rotation).Place(body);
        }
        _coincident.Clear();
    }

    void FindOverlaps(Collider2D sensor)
    {
        for (int i = 0; i < sensor.Shapes.Pieces.Count; i++)
        {
            var shape = sensor.WorldPiece(i);
            foreach (var piece in Tree.Near(shape, -sensor.Travel))
            {
                var other = piece.Collider;
                if (other.IsSensing && other.Id < sensor.Id || !CanTouch(sensor, other)) continue;
                bool isSolid = !sensor.IsTrigger && !other.IsTrigger;
                if (isSolid && other.AttachedBody?.Motion == BodyType.Dynamic) continue;

                // A contact begins anywhere on the way, but goes on only if the colliders overlap at the end of the step.
                var way = sensor.Travel - other.Travel;
                float time = 0;
                bool isPassed = way != default && !Contacts.Contains(sensor, other) && Passes(shape, piece.Shape, way, out time);
                if (isPassed || shape.Overlaps(piece.Shape)) Contacts.Touch(sensor, other, isPassed ? time : 0);
            }
        }
    }

    /// <summary>Whether a shape that has come along a way overlapped another at the start or has run into it since.</summary>
    static bool Passes(in Convex2D shape, in Convex2D other, Vector2 way, out float time) =>
        shape.Cast(other, -way, way, out time, out var normal) && (normal != default || shape.Overlaps(other, -way));
}
