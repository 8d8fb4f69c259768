using System.Numerics;
using Kelvarin.Data;
using nkast.Aether.Physics2D.Dynamics;
using SolverType = nkast.Aether.Physics2D.Dynamics.BodyType;

namespace Kelvarin.Engine;

/// <summary>
/// A rigid body of <see cref="Physics2D"/>, made of the colliders on its object and below. It leaves its z position alone.
/// </summary>
public sealed partial class Body2D : PhysicsBody
{
    /// <summary>The solver lets no body travel farther in a step.</summary>
    const float MaxTravel = 2;

    /// <summary>A body that travels less in a step can't pass through another dynamic one.</summary>
    const float SafeTravel = 0.2f;

    Physics2D _physics = null!;

    /// <summary>The solver's body while this one is disabled, so that a pooled object allocates nothing when it returns.</summary>
    Body? _spare;
    float _angleBeforeStep;
    bool _startsAsleep;

    /// <summary>Changing it stops the body.</summary>
    [Stored] public BodyType Type { get => Motion; set => Motion = value; }

    /// <summary>Makes <see cref="PhysicsBody.Mass"/> the area of its solid colliders.</summary>
    [Stored] public bool UseAutoMass { get; set => ChangeMotion(ref field, value); }

    /// <summary>For its colliders that have none.</summary>
    [Stored] public PhysicsMaterial2D? Material { get; set; }

    [Stored] public float GravityScale { get; set => field = MathF.Abs(value) < Pose.Limit ? value : field; } = 1;

    /// <summary>Lets a kinematic body report collisions with static and kinematic colliders too. They still don't stop it.</summary>
    [Stored] public bool UseFullKinematicContacts { get; set; }

    /// <summary>Off: the body stands still and its colliders count as switched off.</summary>
    [Stored]
    public bool Simulated
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            InvalidateMass();
            if (IsRunning) Collider.InvalidateBelow(Object);
        }
    } = true;

    [Stored] public SleepMode SleepMode { get; set => ChangeMotion(ref field, value); } = SleepMode.StartAwake;

    /// <summary>Units a second. A dynamic body travels at most 2 units in a step.</summary>
    public Vector2 Velocity { get => LinearVelocity.AsVector2(); set => LinearVelocity = new Vector3(value, 0); }

    /// <summary>Degrees a second, counter-clockwise.</summary>
    public float AngularVelocity { get => float.RadiansToDegrees(Spin.Z); set => Spin = Vector3.UnitZ * float.DegreesToRadians(value); }

    /// <summary>The world position after the last step, which the transform may lag behind. Setting it teleports the body.</summary>
    public Vector2 Position
    {
        get => CurrentPose.Position.AsVector2();
        set => CurrentPose = CurrentPose with { Position = new Vector3(value, CurrentPose.Position.Z) };
    }

    /// <summary>Degrees counter-clockwise, from -180 to 180.</summary>
    public float Rotation
    {
        get => float.RadiansToDegrees(Frame2D.Of(CurrentPose).Angle);
        set => CurrentPose = CurrentPose with { Rotation = RotationAt(value) };
    }

    internal Body? Native { get; private set; }
    internal override bool IsSimulated => Simulated;

    /// <summary>
    /// Travels there during the next step; a dynamic body slides along what is in the way. Its own velocity comes on top.
    /// </summary>
    public void MovePosition(Vector2 position) => MoveTo(new Vector3(position, CurrentPose.Position.Z));

    public void MoveRotation(float degrees) => TurnTo(RotationAt(degrees));

    /// <summary>Has an effect only on a dynamic body.</summary>
    public void AddForce(Vector2 force, ForceMode mode = ForceMode.Force)
    {
        // A new or resized body learns its mass only when its shapes are built.
        if (UseAutoMass && IsRunning) _physics.Sync();
        Push(new Vector3(force, 0), mode);
    }

    /// <summary>
    /// How far its solid shapes travel in this step, and how far they may without passing a wall: a third of the radius for a circle,
    /// and nothing for other shapes. The travel of a turning body is unknown, so it counts as infinite.
    /// </summary>
    internal (float Travel, float Limit) MeasureTravel(float seconds)
    {
        var native = Native!;
        var (travel, safe) = (0f, float.MaxValue);
        foreach (var collider in Colliders)
        {
            if (collider.IsTrigger) continue;
            travel = native.AngularVelocity != 0 ? float.PositiveInfinity : native.LinearVelocity.Length() * seconds;
            if (native.BodyType != SolverType.Dynamic) break;
            foreach (var piece in ((Collider2D)collider).Shapes.Pieces) safe = Math.Min(safe, piece.Count == 1 ? piece.Radius / 3 : 0);
        }
        return (travel, safe);
    }

    /// <summary>Finishes the step and moves its colliders along.</summary>
    internal void FinishTravel()
    {
        var before = SimulatedPose.Position;
        FinishStep();
        PlaceColliders((SimulatedPose.Position - before).AsVector2());
    }

    private protected override PhysicsPart FindPhysics() => _physics = World.Part<Physics2D>();

    private protected override void AddToSolver()
    {
        Native = _spare ?? new Body();
        _physics.Solver.Add(Native);
        Native.Awake = true;
        _startsAsleep = SleepMode == SleepMode.StartAsleep;
    }

    private protected override void RemoveFromSolver()
    {
        _physics.Solver.Remove(Native);
        (_spare, Native) = (Native, null);
    }

    private protected override void PlaceInSolver()
    {
        Frame2D.Of(SimulatedPose).Place(Native!);
        PlaceColliders(default);
    }

    private protected override void ApplyMass()
    {
        var native = Native!;
        native.BodyType = !Simulated ? SolverType.Static : Type switch
        {
            BodyType.Dynamic => SolverType.Dynamic,
            BodyType.Kinematic => SolverType.Kinematic,
            _ => SolverType.Static,
        };
        native.FixedRotation = (Frozen & BodyConstraints.RotationZ) != 0;
        native.SleepingAllowed = SleepMode != SleepMode.NeverSleep;
        if (native.BodyType != SolverType.Dynamic) return;
        native.ResetMassData();
        if (UseAutoMass) Mass = native.Mass;
        float inertia = native.Inertia * Mass / native.Mass;
        float inertiaOfOffset = Mass * native.LocalCenter.LengthSquared();
        native.Mass = Mass;
        if (inertia > inertiaOfOffset * 1.0001f) native.Inertia = inertia;
    }

    private protected override void ApplyVelocity(float seconds)
    {
        var native = Native!;
        var velocity = StepVelocity.AsVector2();
        float travel = velocity.Length() * seconds;
        if (_startsAsleep) native.Awake = _startsAsleep = false;
        // A kinematic body that has too far to go stays put during the step and is placed at its target afterwards.
        if (travel > MaxTravel) velocity *= Type == BodyType.Kinematic ? 0 : MaxTravel / travel;
        native.LinearVelocity = velocity.ToSolver();
        native.AngularVelocity = StepSpin.Z;
        native.IsBullet = CollisionDetectionMode == CollisionDetection.Continuous && travel > SafeTravel;
        _angleBeforeStep = native.Rotation;
        // The solver has no gravity scale, so it has no gravity either.
        if (Type == BodyType.Dynamic && native.Awake && !HasTarget)
            native.LinearVelocity += (_physics.Gravity * (GravityScale * seconds)).ToSolver();
    }

    private protected override (Pose Pose, Vector3 Velocity, Vector3 Spin) ReadSolver()
    {
        var native = Native!;
        var position = new Vector3(native.Position.FromSolver(), SimulatedPose.Position.Z);
        var rotation = SimulatedPose.Turned(Vector3.UnitZ * (native.Rotation - _angleBeforeStep));
        return (new Pose(position, rotation), new Vector3(native.LinearVelocity.FromSolver(), 0), Vector3.UnitZ * native.AngularVelocity);
    }

    Quaternion RotationAt(float degrees) =>
        CurrentPose.Turned(Vector3.UnitZ * (float.DegreesToRadians(degrees) - Frame2D.Of(CurrentPose).Angle));

    void PlaceColliders(Vector2 travel)
    {
        var frame = Frame2D.Of(SimulatedPose);
        foreach (var collider in Colliders) ((Collider2D)collider).Place(frame, travel);
    }
}
