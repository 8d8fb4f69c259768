using System.Numerics;
using Jitter2;
using Jitter2.Collision;
using Jitter2.Collision.Shapes;
using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Kelvarin.Engine;

/// <summary>
/// Simulates <see cref="Body3D"/> and <see cref="Collider3D"/> and answers queries about them. A step is cut into as many calls of the
/// solver as keep the fastest body from skipping a wall or a trigger; the solver's own continuous detection would lose the bounce.
/// </summary>
public sealed partial class Physics3D : PhysicsPart
{
    /// <summary>Units a second.</summary>
    public const float MaxSpeed = 200;

    const int MaxSolverCalls = 100, FewBodies = 16;

    static readonly Vector3 DefaultGravity = new(0, -9.81f, 0);

    readonly ContactFilter3D _filter;
    readonly List<IDynamicTreeProxy> _nearby = [];
    readonly List<Collider3D> _triggers = [];
    Jitter2.World? _solver;

    public Physics3D() => _filter = new ContactFilter3D(this);

    public Vector3 Gravity { get; set => field = Pose.IsValid(value) ? value : field; } = DefaultGravity;

    /// <summary>Created with the first collider or body, because it reserves native memory.</summary>
    internal Jitter2.World Solver => _solver ??= new Jitter2.World
    {
        SolveMode = SolveMode.Deterministic,
        BroadPhaseFilter = _filter,
        NarrowPhaseFilter = _filter,
    };

    /// <summary>Carries all static colliders, so that the solver never looks at pairs of them.</summary>
    internal RigidBody Ground
    {
        get
        {
            if (field is not null) return field;
            field = Solver.CreateRigidBody();
            field.MotionType = MotionType.Static;
            return field;
        }
    }

    protected internal override PartOrder Order => PartOrder.Physics3D;

    public override void Reset()
    {
        base.Reset();
        Gravity = DefaultGravity;
    }

    protected internal override void OnDispose() => _solver?.Dispose();

    private protected override void Simulate(float seconds)
    {
        Solver.Gravity = Gravity;
        _triggers.Clear();
        foreach (var collider in Colliders)
            if (collider.IsTrigger) _triggers.Add((Collider3D)collider);

        _filter.Time = 0;
        FindTriggerContacts(onlyNew: true);
        float left = seconds;
        for (int call = 0; left > 0; call++)
        {
            // Asked anew each time, since a body may have been hit meanwhile.
            int calls = CallsFor(left, MaxSolverCalls - call);
            _filter.Seconds = left / calls;
            Solver.Step(_filter.Seconds, multiThread: false);
            left = calls == 1 ? 0 : left - _filter.Seconds;
            _filter.Time = 1 - left / seconds;
            if (left > 0) FindTriggerContacts(onlyNew: true);
        }
        foreach (var body in Bodies) body.FinishStep();
        FindTriggerContacts(onlyNew: false);
    }

    int CallsFor(float seconds, int most)
    {
        float rate = 0;
        foreach (var body in Bodies) rate = float.MaxNumber(rate, ((Body3D)body).SolverRate);
        return (int)Math.Clamp(MathF.Ceiling(rate * seconds), 1, most);
    }

    /// <summary>A contact begins anywhere on the way, but goes on only if the colliders overlap at the end of the step.</summary>
    void FindTriggerContacts(bool onlyNew)
    {
        foreach (var trigger in _triggers)
        {
            if (trigger.Shapes is not [var shape] || IsOutOfReach(trigger, shape.WorldBoundingBox)) continue;
            foreach (var proxy in Nearby(shape.WorldBoundingBox))
            {
                var other = ((IColliderShape)proxy).Collider;
                if (other.IsTrigger && other.Id < trigger.Id || !CanTouch(trigger, other)) continue;
                if (onlyNew && Contacts.Contains(trigger, other)) continue;
                if (Overlaps(shape, shape.RigidBody.Orientation, shape.RigidBody.Position, (RigidBodyShape)proxy))
                    Contacts.Touch(trigger, other, _filter.Time);
            }
        }
    }

    /// <summary>
    /// A static trigger only meets bodies. A few of those are ruled out faster than the static shapes around it are listed.
    /// </summary>
    bool IsOutOfReach(Collider3D trigger, in JBoundingBox box)
    {
        if (trigger.AttachedBody is not null || Bodies.Count > FewBodies) return false;
        foreach (var body in Bodies)
        {
            var shapes = ((Body3D)body).Native!.Shapes;
            if (shapes.Count > 1 || shapes.Count == 1 && !JBoundingBox.Disjoint(box, shapes[0].WorldBoundingBox)) return false;
        }
        return true;
    }

    internal override bool AreClose(Collider a, Collider b)
    {
        var (small, large) = ((Collider3D)a, (Collider3D)b);
        if (small.Shapes.Count > large.Shapes.Count) (small, large) = (large, small);
        float gap = small.ContactOffset + large.ContactOffset;
        foreach (var shape in small.Shapes)
        {
            var box = new JBoundingBox(shape.WorldBoundingBox.Min - new JVector(gap), shape.WorldBoundingBox.Max + new JVector(gap));
            var body = shape.RigidBody;
            foreach (var proxy in Nearby(box))
            {
                if (((IColliderShape)proxy).Collider != large) continue;
                var other = (RigidBodyShape)proxy;
                bool areApart = other.Distance(shape, body.Orientation, body.Position, out _, out _, out _, out float distance);
                if (!areApart || distance <= gap) return true;
            }
        }
        return false;
    }

    /// <summary>The shapes whose bounds meet a box; valid until the next call.</summary>
    List<IDynamicTreeProxy> Nearby(in JBoundingBox box)
    {
        _nearby.Clear();
        _solver?.DynamicTree.Query(_nearby, box);
        return _nearby;
    }

    internal static bool Overlaps<T>(in T shape, in JQuaternion rotation, in JVector position, RigidBodyShape other)
        where T : ISupportMappable =>
        NarrowPhase.Overlap(shape, other, rotation, other.RigidBody.Orientation, position, other.RigidBody.Position);
}
