using System.Numerics;

namespace Kelvarin.Engine;

/// <summary>Where a ray or a cast circle meets a collider. <paramref name="Distance"/> is how far the origin has travelled.</summary>
public readonly record struct RayHit2D(Collider2D Collider, Vector2 Point, Vector2 Normal, float Distance) : IRayHit
{
    Collider IRayHit.Collider => Collider;
}

// Rays and overlaps. They see the scene as it is now, bodies at the pose of their last step, and allocate nothing.
partial class Physics2D
{
    readonly List<RayHit2D> _hits = [];

    /// <summary>The nearest hit. The direction needn't be normalized; a collider that contains the origin is not hit.</summary>
    public bool Raycast(Vector2 origin, Vector2 direction, float distance, out RayHit2D hit, int mask = AllLayers, bool triggers = true) =>
        CircleCast(origin, 0, direction, distance, out hit, mask, triggers);

    /// <summary>Replaces the list's content by one hit for each collider on the way, nearest first, and returns their number.</summary>
    public int RaycastAll(
        Vector2 origin, Vector2 direction, float distance, List<RayHit2D> hits, int mask = AllLayers, bool triggers = true) =>
        Cast(origin, 0, direction, distance, hits, mask, triggers);

    /// <summary>Like <see cref="Raycast"/> with a thick ray.</summary>
    public bool CircleCast(
        Vector2 origin, float radius, Vector2 direction, float distance, out RayHit2D hit, int mask = AllLayers, bool triggers = true)
    {
        bool isHit = Cast(origin, radius, direction, distance, _hits, mask, triggers) > 0;
        hit = isHit ? _hits[0] : default;
        _hits.Clear();
        return isHit;
    }

    /// <summary>
    /// Replaces the list's content by the colliders found and returns their number. Without a list it stops at the first.
    /// A collider that only touches the circle from outside is not found.
    /// </summary>
    public int OverlapCircle(Vector2 center, float radius, List<Collider2D>? results = null, int mask = AllLayers, bool triggers = true)
    {
        results?.Clear();
        if (!Pose.IsValid(center) || !(radius is >= 0 and < Pose.Limit)) return 0;
        Sync();
        return Overlap(new Convex2D([center], radius), null, results, mask, triggers);
    }

    /// <summary>Like <see cref="OverlapCircle"/>.</summary>
    public int OverlapPoint(Vector2 point, List<Collider2D>? results = null, int mask = AllLayers, bool triggers = true) =>
        OverlapCircle(point, 0, results, mask, triggers);

    /// <summary>Like <see cref="OverlapCircle"/>; the box is turned counter-clockwise by <paramref name="degrees"/>.</summary>
    public int OverlapBox(
        Vector2 center, Vector2 size, List<Collider2D>? results = null, int mask = AllLayers, bool triggers = true, float degrees = 0)
    {
        if (size == default) return OverlapPoint(center, results, mask, triggers);
        results?.Clear();
        var frame = new Frame2D(center, float.DegreesToRadians(degrees));
        if (!frame.IsValid || !Pose.IsValid(size)) return 0;
        Sync();
        var x = frame.ToWorld.X * MathF.Abs(size.X / 2);
        var y = frame.ToWorld.Y * MathF.Abs(size.Y / 2);
        return Overlap(new Convex2D([center - x - y, center + x - y, center + x + y, center - x + y], 0), null, results, mask, triggers);
    }

    /// <summary>Like <see cref="OverlapCircle"/> with the shapes of a running collider, whatever the layer matrix says.</summary>
    public int OverlapCollider(Collider2D collider, List<Collider2D>? results = null, int mask = AllLayers, bool triggers = true)
    {
        results?.Clear();
        Sync();
        for (int i = 0; i < collider.Shapes.Pieces.Count; i++)
            if (Overlap(collider.WorldPiece(i), collider, results, mask, triggers) > 0 && results is null) return 1;
        return results?.Count ?? 0;
    }

    int Overlap(in Convex2D shape, Collider2D? owner, List<Collider2D>? results, int mask, bool triggers)
    {
        foreach (var piece in Tree.Near(shape))
        {
            var collider = piece.Collider;
            if (collider == owner || !IsWanted(collider, mask, triggers) || results?.Contains(collider) == true) continue;
            if (!shape.Overlaps(piece.Shape)) continue;
            if (results is null) return 1;
            results.Add(collider);
        }
        return results?.Count ?? 0;
    }

    int Cast(Vector2 origin, float radius, Vector2 direction, float distance, List<RayHit2D> hits, int mask, bool triggers)
    {
        hits.Clear();
        direction = Vector2.Normalize(direction);
        if (!Pose.IsValid(origin) || !Pose.IsValid(direction) || !(distance > 0) || !(radius is >= 0 and < Pose.Limit)) return 0;
        Sync();
        distance = Math.Min(distance, MaxRayLength);
        var shape = new Convex2D([origin], radius);
        var way = direction * distance;
        foreach (var piece in Tree.Near(shape, way))
        {
            if (!IsWanted(piece.Collider, mask, triggers)) continue;
            if (!shape.Cast(piece.Shape, default, way, out float fraction, out var normal)) continue;
            InsertHit(hits, new RayHit2D(piece.Collider, origin + way * fraction - normal * radius, normal, distance * fraction));
        }
        // Removed only now, so that they hide the other pieces of the colliders that contain the origin.
        while (hits.Count > 0 && hits[0].Distance == 0) hits.RemoveAt(0);
        return hits.Count;
    }
}
