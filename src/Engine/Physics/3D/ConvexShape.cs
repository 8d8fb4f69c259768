using System.Numerics;
using Jitter2.Collision.Shapes;
using Jitter2.LinearMath;

namespace Kelvarin.Engine;

/// <summary>A shape in the solver that knows its component.</summary>
interface IColliderShape
{
    Collider3D Collider { get; }
}

sealed class MeshTriangle(Collider3D collider, TriangleMesh mesh, int index) : TriangleShape(mesh, index), IColliderShape
{
    public Collider3D Collider => collider;
}

/// <summary>
/// A rounded box, which is a capsule with one half axis and a sphere with none, or the hull of points. It is given in its body's space
/// and can be changed in place, so a collider that grows or moves allocates nothing.
/// </summary>
sealed class ConvexShape(Collider3D collider) : RigidBodyShape, IColliderShape
{
    /// <summary>A flat shape is padded by this, and one that is smaller all round doesn't exist.</summary>
    const float MinSize = 0.002f;

    Vector3 _x, _y, _z;
    Vector3[]? _points;

    public Collider3D Collider => collider;
    public Vector3 Center { get; private set; }
    public float Radius { get; private set; }

    /// <summary>Half the size of its bounding box in the body's space.</summary>
    public Vector3 Extents { get; private set; }

    /// <summary>The body's centre of mass, which is the solver's origin.</summary>
    public Vector3 Origin { get; set; }

    public bool IsSphere { get; private set; }

    /// <summary>Whether <see cref="ClosestCorePoint"/> is exact: the shape is no hull and its axes are at right angles.</summary>
    public bool HasSimpleCore { get; private set; }

    public bool IsUsable => Pose.IsValid(Center) && Pose.IsValid(Extents) && Extents.Length() > 2 * MinSize;

    public void SetRoundedBox(Vector3 center, Vector3 x, Vector3 y, Vector3 z, float radius)
    {
        (_x, _y, _z) = (x, y, z);
        _points = null;
        Center = center;
        bool isFlat = Math.Min(x.Length(), Math.Min(y.Length(), z.Length())) < MinSize;
        Radius = isFlat ? Math.Max(radius, MinSize) : radius;
        Extents = Vector3.Abs(x) + Vector3.Abs(y) + Vector3.Abs(z) + new Vector3(Radius);
        IsSphere = x == default && y == default && z == default;
        HasSimpleCore = IsRightAngle(x, y) && IsRightAngle(y, z) && IsRightAngle(z, x);
    }

    /// <summary>Keeps the array, and makes its points relative to their mean.</summary>
    public void SetHull(Vector3[] points)
    {
        Vector3 sum = default, extents = default;
        foreach (var point in points) sum += point;
        Center = sum / points.Length;
        foreach (ref var point in points.AsSpan())
        {
            point -= Center;
            extents = Vector3.Max(extents, Vector3.Abs(point));
        }
        _points = points;
        Radius = MinSize;
        Extents = extents + new Vector3(Radius);
        IsSphere = HasSimpleCore = false;
    }

    /// <summary>The point of the shape without its rounding that is nearest to another; both in world space.</summary>
    public Vector3 ClosestCorePoint(Vector3 point)
    {
        Quaternion rotation = RigidBody.Orientation;
        var center = (Vector3)RigidBody.Position + Vector3.Transform(Center - Origin, rotation);
        if (IsSphere) return center;
        var local = Vector3.Transform(point - center, Quaternion.Conjugate(rotation));
        return center + Vector3.Transform(Clamp(local, _x) + Clamp(local, _y) + Clamp(local, _z), rotation);
    }

    public override void GetCenter(out JVector point) => point = Center - Origin;

    public override void SupportMap(in JVector direction, out JVector result)
    {
        Vector3 towards = direction;
        var core = _points is null ? Along(_x, towards) + Along(_y, towards) + Along(_z, towards) : Farthest(_points, towards);
        // The solver also asks with a direction of zero.
        result = Center - Origin + core + towards * (Radius / Math.Max(towards.Length(), 1e-20f));
    }

    static Vector3 Along(Vector3 axis, Vector3 direction) => Vector3.Dot(axis, direction) < 0 ? -axis : axis;

    static Vector3 Clamp(Vector3 point, Vector3 axis) =>
        axis.LengthSquared() < 1e-12f ? default : axis * Math.Clamp(Vector3.Dot(point, axis) / axis.LengthSquared(), -1, 1);

    static bool IsRightAngle(Vector3 a, Vector3 b) => MathF.Abs(Vector3.Dot(a, b)) <= 1e-4f * a.Length() * b.Length();

    static Vector3 Farthest(Vector3[] points, Vector3 direction)
    {
        var farthest = points[0];
        foreach (var point in points)
            if (Vector3.Dot(point - farthest, direction) > 0) farthest = point;
        return farthest;
    }
}
