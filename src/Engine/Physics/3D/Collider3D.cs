/*
 * Turns a collider's geometry into solver shapes and hangs them on a rigid body. CreateShapes has
 * the subclass fill Shapes through BuildShapes, in the space that GetPlacement defines, then
 * attaches them to the attached body or, without one, to the ground. RemoveShapes detaches them
 * again and empties the list, which has to happen before the next build. Overlaps tests a sphere
 * against that same list.
 */
using System.Numerics;
using Jitter2.Collision;
using Jitter2.Collision.Shapes;
using Jitter2.Dynamics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>A collider of <see cref="Physics3D"/>. Its sizes are in its object's own space; one without any size touches nothing.</summary>
public abstract partial class Collider3D : Collider
{
    ConvexShape? _convex;

    private protected Collider3D() { }

    /// <summary>A collision goes on until the gap is wider than the offsets of both colliders together.</summary>
    [Stored] public float ContactOffset { get; set => field = value > 0 ? Math.Min(value, 1) : 0; } = 0.01f;

    /// <summary>Null for the defaults of <see cref="PhysicsMaterial"/>.</summary>
    [Stored] public PhysicsMaterial? Material { get; set; }

    /// <summary>The nearest running body on its object or above.</summary>
    public Body3D? Body => RunningAbove<Body3D>();

    internal List<RigidBodyShape> Shapes { get; } = [];

    private protected ConvexShape Convex => _convex ??= new ConvexShape(this);

    public sealed override bool Overlaps(Vector3 center, float radius = 0)
    {
        // The negated range pattern also turns away a NaN radius, which a plain comparison with
        // zero would let through.
        if (!IsRunning || !Pose.IsValid(center) || !(radius is >= 0 and < Pose.Limit)) return false;
        FindPhysics().Sync();
        var sphere = SupportPrimitives.CreateSphere(Math.Max(radius, 1e-4f));
        foreach (var shape in Shapes)
            if (Physics3D.Overlaps(sphere, Quaternion.Identity, center, shape)) return true;
        return false;
    }

    /// <summary>Fills <see cref="Shapes"/>.</summary>
    private protected abstract void BuildShapes(in Matrix4x4 placement);

    private protected void AddConvex()
    {
        // Body3D.ApplyMass moves the origin to the centre of mass, and this one shape is reused by
        // later builds, so the old offset must go first.
        Convex.Origin = default;
        if (Convex.IsUsable) Shapes.Add(Convex);
    }

    private protected static Vector3 ScaleOf(in Matrix4x4 matrix) => new(matrix.X.Length(), matrix.Y.Length(), matrix.Z.Length());

    private protected sealed override PhysicsPart FindPhysics() => World.Part<Physics3D>();
    private protected sealed override PhysicsBody? FindBody() => Body;

    private protected sealed override Matrix4x4 GetPlacement()
    {
        if (AttachedBody?.Transform is not { } frame) return Transform.ToWorld;
        if (frame == Transform) return Matrix4x4.CreateScale(Transform.Scale);
        // Undoes the body's position and rotation but keeps scale: with an unturned body at x = 5,
        // a collider at x = 7 lands at x = 2.
        var unturn = Matrix4x4.CreateFromQuaternion(Quaternion.Conjugate(frame.Rotation));
        return Transform.ToWorld * Matrix4x4.CreateTranslation(-frame.Position) * unturn;
    }

    private protected sealed override void CreateShapes(in Matrix4x4 placement)
    {
        BuildShapes(placement);
        var carrier = (AttachedBody as Body3D)?.Native ?? World.Part<Physics3D>().Ground;
        // Preserve leaves the mass alone, since Body3D.ApplyMass works it out from the shapes.
        foreach (var shape in Shapes) carrier.AddShape(shape, MassInertiaUpdateMode.Preserve);
    }

    private protected sealed override void RemoveShapes()
    {
        if (Shapes.Count == 1) Shapes[0].RigidBody.RemoveShape(Shapes[0], MassInertiaUpdateMode.Preserve);
        else if (Shapes.Count > 1) Shapes[0].RigidBody.RemoveShapes(Shapes, MassInertiaUpdateMode.Preserve);
        Shapes.Clear();
    }
}
