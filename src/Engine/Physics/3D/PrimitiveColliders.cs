/*
 * Reduces a box, a sphere or a capsule to one rounded box, which is a centre, three half axes and
 * a radius. A setter that gets a new value marks the shapes stale through Change, and the next
 * Sync that rebuilds them calls BuildShapes, which refills Convex before AddConvex. Outlines are
 * measured with the world matrix instead of the placement.
 */
using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public sealed partial class BoxCollider : Collider3D
{
    [Stored] public Vector3 Center { get; set => Change(ref field, value); }
    [Stored] public Vector3 Size { get; set => Change(ref field, value); } = Vector3.One;

    private protected override void BuildShapes(in Matrix4x4 placement)
    {
        var half = Size / 2;
        var center = Vector3.Transform(Center, placement);
        // The placement's rows carry rotation and scale, so a size of 1 on a row of length 2 gives
        // a half axis of length 1.
        var x = placement.X.AsVector3() * half.X;
        var y = placement.Y.AsVector3() * half.Y;
        var z = placement.Z.AsVector3() * half.Z;
        Convex.SetRoundedBox(center, x, y, z, radius: 0);
        AddConvex();
    }

    private protected override void DrawOutline(Gizmos gizmos)
    {
        // The matrix applies the scale here, so centre and size are passed unscaled.
        gizmos.Matrix = Transform.ToWorld;
        gizmos.Box(Center, Size);
    }
}

/// <summary>Stays round under any scale: the largest of the three counts.</summary>
public sealed partial class SphereCollider : Collider3D
{
    [Stored] public Vector3 Center { get; set => Change(ref field, value); }
    [Stored] public float Radius { get; set => Change(ref field, value); } = 0.5f;

    private protected override void DrawOutline(Gizmos gizmos) =>
        gizmos.Sphere(Transform.ToWorldPoint(Center), RadiusAt(ScaleOf(Transform.ToWorld)));

    float RadiusAt(Vector3 scale) => MathF.Abs(Radius) * Math.Max(scale.X, Math.Max(scale.Y, scale.Z));

    private protected override void BuildShapes(in Matrix4x4 placement)
    {
        // With no half axes, SetRoundedBox raises a radius of zero to 0.002, which IsUsable still
        // rejects.
        Convex.SetRoundedBox(Vector3.Transform(Center, placement), default, default, default, RadiusAt(ScaleOf(placement)));
        AddConvex();
    }
}

/// <summary>
/// Measure uses the values as indices of matrix rows and scale components, so their order matters.
/// </summary>
public enum CapsuleDirection
{
    X,
    Y,
    Z,
}

public sealed partial class CapsuleCollider : Collider3D
{
    [Stored] public Vector3 Center { get; set => Change(ref field, value); }
    [Stored] public float Radius { get; set => Change(ref field, value); } = 0.5f;

    /// <summary>From tip to tip. With less than twice the radius the capsule is a sphere.</summary>
    [Stored] public float Height { get; set => Change(ref field, value); } = 2;

    [Stored] public CapsuleDirection Direction { get; set => Change(ref field, value); } = CapsuleDirection.Y;

    /// <summary>The way from the centre to the centre of one cap, and the radius.</summary>
    (Vector3 HalfAxis, float Radius) Measure(in Matrix4x4 matrix)
    {
        // A number outside the enum would index past the three axes.
        int along = Math.Clamp((int)Direction, 0, 2);
        var scale = ScaleOf(matrix);
        float radius = MathF.Abs(Radius) * Math.Max(scale[(along + 1) % 3], scale[(along + 2) % 3]);
        // Height 2 and radius 0.5 at scale 1 leave 1 - 0.5 = 0.5; at scale 3 along the axis only,
        // 3 - 0.5 = 2.5.
        float half = MathF.Abs(Height) / 2 * scale[along] - radius;
        // A scale of zero along the axis makes half zero or less, so it is never divided by.
        return (half > 0 ? matrix[along].AsVector3() * (half / scale[along]) : default, radius);
    }

    private protected override void BuildShapes(in Matrix4x4 placement)
    {
        var (halfAxis, radius) = Measure(placement);
        Convex.SetRoundedBox(Vector3.Transform(Center, placement), halfAxis, default, default, radius);
        AddConvex();
    }

    private protected override void DrawOutline(Gizmos gizmos)
    {
        var (halfAxis, radius) = Measure(Transform.ToWorld);
        var center = Transform.ToWorldPoint(Center);
        gizmos.Capsule(center - halfAxis, center + halfAxis, radius);
    }
}
