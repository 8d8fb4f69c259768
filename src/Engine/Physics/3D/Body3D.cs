using System.Numerics;
using Jitter2.Dynamics;
using Jitter2.LinearMath;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>A rigid body of <see cref="Physics3D"/>, made of the colliders on its object and below.</summary>
public sealed partial class Body3D : PhysicsBody
{
    /// <summary>The longest way that a body may travel in one call of the solver; small bodies get less.</summary>
    const float MaxStride = 0.2f;

    Vector3 _centerOfMass;
    float _stride = MaxStride, _reach;

    [Stored] public bool UseGravity { get; set; } = true;

    /// <summary>See <see cref="BodyType.Kinematic"/>. Changing it stops the body.</summary>
    [Stored]
    public bool IsKinematic
    {
        get => Motion == BodyType.Kinematic;
        set => Motion = value ? BodyType.Kinematic : BodyType.Dynamic;
    }

    /// <summary>Units a second; a step limits it to <see cref="Physics3D.MaxSpeed"/>.</summary>
    public Vector3 Velocity { get => LinearVelocity; set => LinearVelocity = value; }

    /// <summary>Degrees a second about the world axes.</summary>
    public Vector3 AngularVelocity { get => Vector3.RadiansToDegrees(Spin); set => Spin = Vector3.DegreesToRadians(value); }

    /// <summary>The world position after the last step, which the transform may lag behind. Setting it teleports the body.</summary>
    public Vector3 Position { get => CurrentPose.Position; set => CurrentPose = CurrentPose with { Position = value }; }

    public Quaternion Rotation { get => CurrentPose.Rotation; set => CurrentPose = CurrentPose with { Rotation = value }; }

    internal RigidBody? Native { get; private set; }

    /// <summary>How many calls of the solver a second it needs at its present speed to pass through nothing.</summary>
    internal float SolverRate
    {
        get
        {
            if (CollisionDetectionMode == CollisionDetection.Discrete || Native!.Shapes.Count == 0) return 0;
            return (Native.Velocity.Length() + Native.AngularVelocity.Length() * _reach) / _stride;
        }
    }

    /// <summary>Travels there during the next step; a dynamic body stops at what is in the way. Its own velocity comes on top.</summary>
    public void MovePosition(Vector3 position) => MoveTo(position);

    public void MoveRotation(Quaternion rotation) => TurnTo(rotation);

    /// <summary>Has no effect on a kinematic body.</summary>
    public void AddForce(Vector3 force, ForceMode mode = ForceMode.Force) => Push(force, mode);

    private protected override PhysicsPart FindPhysics() => World.Part<Physics3D>();

    private protected override void AddToSolver()
    {
        Native = World.Part<Physics3D>().Solver.CreateRigidBody();
        // The solver would damp once for each of its calls, and their number varies.
        Native.Damping = (0, 0);
        Native.DeactivationTime = TimeSpan.MaxValue;
    }

    private protected override void RemoveFromSolver()
    {
        Native!.World.Remove(Native);
        Native = null;
    }

    private protected override void PlaceInSolver()
    {
        Native!.Data.Orientation = SimulatedPose.Rotation;
        Native.Position = SimulatedPose.Position + Vector3.Transform(_centerOfMass, SimulatedPose.Rotation);
    }

    private protected override void ApplyMass()
    {
        Native!.MotionType = IsKinematic ? MotionType.Kinematic : MotionType.Dynamic;
        Native.AllowedMotion = IsKinematic ? MotionAxes.All : MotionAxes.All & ~(MotionAxes)Frozen;

        float volume = 0;
        Vector3 moment = default;
        foreach (var shape in Native.Shapes)
        {
            if (shape is not ConvexShape { Collider.IsTrigger: false } solid) continue;
            volume += VolumeOf(solid);
            moment += solid.Center * VolumeOf(solid);
        }
        _centerOfMass = volume > 0 && !IsKinematic ? moment / volume : default;

        var inertia = volume > 0 ? Vector3.Zero : Vector3.One;
        _stride = MaxStride;
        _reach = 0;
        foreach (var shape in Native.Shapes)
        {
            if (shape is ConvexShape convex)
            {
                convex.Origin = _centerOfMass;
                if (!convex.Collider.IsTrigger) inertia += InertiaOf(convex) * (VolumeOf(convex) / volume);
                float thickness = Math.Min(convex.Extents.X, Math.Min(convex.Extents.Y, convex.Extents.Z));
                _stride = Math.Clamp(0.4f * thickness, 0.02f, _stride);
                _reach = Math.Max(_reach, (convex.Center - _centerOfMass).Length() + (convex.IsSphere ? 0 : convex.Extents.Length()));
            }
            else
            {
                shape.CalculateBoundingBox(JQuaternion.Identity, JVector.Zero, out var box);
                _reach = Math.Max(_reach, Vector3.Max(Vector3.Abs(box.Min), Vector3.Abs(box.Max)).Length());
            }
        }
        var inverse = Vector3.One / Vector3.Max(inertia * Mass, new Vector3(1e-9f));
        Native.SetMassInertia(new JSymmetricMatrix { M11 = inverse.X, M22 = inverse.Y, M33 = inverse.Z }, 1 / Mass, setAsInverse: true);
        PlaceInSolver();
    }

    private protected override void ApplyVelocity(float seconds)
    {
        // A kinematic body that has too far to go stays put during the step and is placed at its target afterwards.
        bool jumps = IsKinematic && StepVelocity.Length() > Physics3D.MaxSpeed;
        Native!.AffectedByGravity = UseGravity && !HasTarget;
        Native.Velocity = jumps ? default : Limited(StepVelocity, Physics3D.MaxSpeed);
        Native.AngularVelocity = jumps ? default : StepSpin;
    }

    private protected override (Pose Pose, Vector3 Velocity, Vector3 Spin) ReadSolver()
    {
        Quaternion rotation = Native!.Orientation;
        var position = (Vector3)Native.Position - Vector3.Transform(_centerOfMass, rotation);
        return (new Pose(position, rotation), Native.Velocity, Native.AngularVelocity);
    }

    // Everything but a sphere weighs and turns like its bounding box.
    static float VolumeOf(ConvexShape shape) => shape.Extents.X * shape.Extents.Y * shape.Extents.Z * (shape.IsSphere ? 4.19f : 8);

    /// <summary>About the centre of mass, for a mass of 1.</summary>
    Vector3 InertiaOf(ConvexShape shape)
    {
        var offset = shape.Center - _centerOfMass;
        var spread = shape.Extents * shape.Extents / (shape.IsSphere ? 5 : 3) + offset * offset;
        return new Vector3(spread.Y + spread.Z, spread.X + spread.Z, spread.X + spread.Y);
    }
}
