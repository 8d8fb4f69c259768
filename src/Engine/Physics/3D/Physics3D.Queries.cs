using System.Numerics;
using Jitter2.Collision;
using Jitter2.Collision.Shapes;
using Jitter2.LinearMath;

namespace Kelvarin.Engine;

/// <summary>Where a ray or a cast sphere meets a collider. <paramref name="Distance"/> is how far the origin has travelled.</summary>
public readonly record struct RayHit3D(Collider3D Collider, Vector3 Point, Vector3 Normal, float Distance) : IRayHit
{
    Collider IRayHit.Collider => Collider;
}

// Rays and overlaps. They see the scene as it is now, bodies at the pose of their last step, and allocate nothing.
partial class Physics3D
{
    readonly List<RayHit3D> _hits = [];

    /// <summary>The nearest hit. The direction needn't be normalized; a collider that contains the origin is not hit.</summary>
    public bool Raycast(Vector3 origin, Vector3 direction, float distance, out RayHit3D hit, int mask = AllLayers, bool triggers = true) =>
        SphereCast(origin, 0, direction, distance, out hit, mask, triggers);

    /// <summary>Replaces the list's content by one hit for each collider on the way, nearest first, and returns their number.</summary>
    public int RaycastAll(
        Vector3 origin, Vector3 direction, float distance, List<RayHit3D> hits, int mask = AllLayers, bool triggers = true) =>
        Cast(origin, 0, direction, distance, hits, mask, triggers);

    /// <summary>Like <see cref="Raycast"/> with a thick ray.</summary>
    public bool SphereCast(
        Vector3 origin, float radius, Vector3 direction, float distance, out RayHit3D hit, int mask = AllLayers, bool triggers = true)
    {
        bool isHit = Cast(origin, radius, direction, distance, _hits, mask, triggers) > 0;
        hit = isHit ? _hits[0] : default;
        _hits.Clear();
        return isHit;
    }

    /// <summary>
    /// Replaces the list's content by the colliders found and returns their number. Without a list it stops at the first.
    /// </summary>
    public int OverlapSphere(Vector3 center, float radius, List<Collider3D>? results = null, int mask = AllLayers, bool triggers = true)
    {
        results?.Clear();
        if (!(radius is >= 0 and < Pose.Limit)) return 0;
        var sphere = SupportPrimitives.CreateSphere(Math.Max(radius, 1e-4f));
        return Overlap(sphere, new Pose(center, Quaternion.Identity), radius, results, mask, triggers);
    }

    /// <summary>Like <see cref="OverlapSphere"/>.</summary>
    public int OverlapBox(
        Vector3 center, Vector3 size, Quaternion rotation, List<Collider3D>? results = null, int mask = AllLayers, bool triggers = true)
    {
        results?.Clear();
        if (!Pose.IsValid(size) || !Pose.IsValid(rotation)) return 0;
        var half = Vector3.Max(Vector3.Abs(size) / 2, new Vector3(1e-4f));
        return Overlap(SupportPrimitives.CreateBox(half), new Pose(center, rotation), half.Length(), results, mask, triggers);
    }

    int Overlap<T>(in T shape, in Pose pose, float reach, List<Collider3D>? results, int mask, bool triggers) where T : ISupportMappable
    {
        if (!Pose.IsValid(pose.Position)) return 0;
        Sync();
        foreach (var proxy in Nearby(new JBoundingBox(pose.Position - new Vector3(reach), pose.Position + new Vector3(reach))))
        {
            var collider = ((IColliderShape)proxy).Collider;
            if (!IsWanted(collider, mask, triggers) || results?.Contains(collider) == true) continue;
            if (!Overlaps(shape, pose.Rotation, pose.Position, (RigidBodyShape)proxy)) continue;
            if (results is null) return 1;
            results.Add(collider);
        }
        return results?.Count ?? 0;
    }

    int Cast(Vector3 origin, float radius, Vector3 direction, float distance, List<RayHit3D> hits, int mask, bool triggers)
    {
        hits.Clear();
        direction = Vector3.Normalize(direction);
        if (!Pose.IsValid(origin) || !Pose.IsValid(direction) || !(distance > 0) || !(radius is >= 0 and < Pose.Limit)) return 0;
        Sync();
        distance = Math.Min(distance, MaxRayLength);
        var end = origin + direction * distance;
        var box = new JBoundingBox(Vector3.Min(origin, end) - new Vector3(radius), Vector3.Max(origin, end) + new Vector3(radius));
        foreach (var proxy in Nearby(box))
        {
            if (!IsWanted(((IColliderShape)proxy).Collider, mask, triggers)) continue;
            if (CastAt((RigidBodyShape)proxy, origin, radius, direction) is { } hit && hit.Distance <= distance) InsertHit(hits, hit);
        }
        return hits.Count;
    }

    static RayHit3D? CastAt(RigidBodyShape shape, Vector3 origin, float radius, Vector3 direction)
    {
        JVector normal;
        float travelled;
        bool isHit = radius > 0
            ? shape.Sweep(SupportPrimitives.CreateSphere(radius), JQuaternion.Identity, origin, direction, out _, out _, out normal,
                out travelled)
            : shape.RayCast(origin, direction, out normal, out travelled);
        if (!isHit || !(travelled > 0) || !(normal.LengthSquared() > 0)) return null;
        var outwards = Vector3.Normalize(Vector3.Dot(normal, direction) > 0 ? -normal : normal);
        return new RayHit3D(((IColliderShape)shape).Collider, origin + direction * travelled - outwards * radius, outwards, travelled);
    }
}
