using System.Numerics;

namespace Kelvarin.Engine;

/// <summary>
/// A point, a segment or a counter-clockwise convex polygon, widened by a radius. Triggers and queries use these tests, because the
/// solver's own allocate.
/// </summary>
readonly ref struct Convex2D(ReadOnlySpan<Vector2> points, float radius)
{
    const float Tolerance = 1e-4f;

    public ReadOnlySpan<Vector2> Points { get; } = points;
    public float Radius { get; } = radius;

    public (Vector2 Min, Vector2 Max) Bounds
    {
        get
        {
            Vector2 min = Points[0], max = Points[0];
            foreach (var point in Points) (min, max) = (Vector2.Min(min, point), Vector2.Max(max, point));
            return (min - new Vector2(Radius), max + new Vector2(Radius));
        }
    }

    public static float Cross(Vector2 a, Vector2 b) => a.X * b.Y - a.Y * b.X;

    /// <summary>Positive for a counter-clockwise polygon.</summary>
    public static float Area(ReadOnlySpan<Vector2> polygon)
    {
        float twice = 0;
        for (int i = 2; i < polygon.Length; i++) twice += Cross(polygon[i - 1] - polygon[0], polygon[i] - polygon[0]);
        return twice / 2;
    }

    public static Vector2 ClosestOnSegment(Vector2 point, Vector2 start, Vector2 end)
    {
        var way = end - start;
        float lengthSquared = way.LengthSquared();
        return lengthSquared == 0 ? start : start + way * Math.Clamp(Vector2.Dot(point - start, way) / lengthSquared, 0, 1);
    }

    /// <summary>Shapes that only share an edge or a corner don't overlap, so a cell next to a wall is free.</summary>
    public bool Overlaps(in Convex2D other, Vector2 shift = default)
    {
        if (Radius + other.Radius > 0) return GapTo(other, shift, out _) < -Tolerance * Math.Min(1, Radius + other.Radius);
        if (Points.Length == 1 || other.Points.Length == 1) return GapTo(other, shift, out _) <= 0;
        return !HasSeparatingEdge(Points, other.Points, -shift) && !HasSeparatingEdge(other.Points, Points, shift);
    }

    /// <summary>The gap when this shape is shifted, 0 or less if they meet. The normal points from the other shape to this one.</summary>
    public float GapTo(in Convex2D other, Vector2 shift, out Vector2 normal)
    {
        normal = default;
        float radii = Radius + other.Radius;
        if (Contains(other.Points, Points[0] + shift) || Contains(Points, other.Points[0] - shift)) return -radii;

        var shortest = new Vector2(float.PositiveInfinity);
        var a0 = Points[^1] + shift;
        foreach (var point in Points)
        {
            var a1 = point + shift;
            var b0 = other.Points[^1];
            foreach (var b1 in other.Points)
            {
                if (Crosses(a0, a1, b0, b1)) return -radii;
                var fromEdge = a1 - ClosestOnSegment(a1, b0, b1);
                var fromCorner = ClosestOnSegment(b1, a0, a1) - b1;
                if (fromEdge.LengthSquared() < shortest.LengthSquared()) shortest = fromEdge;
                if (fromCorner.LengthSquared() < shortest.LengthSquared()) shortest = fromCorner;
                b0 = b1;
            }
            a0 = a1;
        }
        float distance = shortest.Length();
        if (distance > 0) normal = shortest / distance;
        return distance - radii;
    }

    /// <summary>
    /// Moves this shape from a shift along a way and finds the fraction of the way at which it meets the other one: 0, with a zero normal,
    /// if they meet from the start.
    /// </summary>
    public bool Cast(in Convex2D other, Vector2 shift, Vector2 way, out float fraction, out Vector2 normal)
    {
        fraction = 0;
        normal = default;
        for (int i = 0; i < 20; i++)
        {
            float gap = GapTo(other, shift + way * fraction, out var direction);
            if (gap <= 0 || gap < Tolerance && i > 0) return true;
            // The shapes are convex, so they can't meet before this one has crossed the line that separates them.
            normal = direction;
            float approach = -Vector2.Dot(way, normal);
            if (approach <= 0) return false;
            fraction += gap / approach;
            if (fraction > 1) return false;
        }
        return true;
    }

    static bool Contains(ReadOnlySpan<Vector2> polygon, Vector2 point)
    {
        if (polygon.Length < 3) return false;
        var start = polygon[^1];
        foreach (var end in polygon)
        {
            if (Cross(end - start, point - start) < 0) return false;
            start = end;
        }
        return true;
    }

    static bool Crosses(Vector2 a0, Vector2 a1, Vector2 b0, Vector2 b1) =>
        Cross(a1 - a0, b0 - a0) * Cross(a1 - a0, b1 - a0) < 0 && Cross(b1 - b0, a0 - b0) * Cross(b1 - b0, a1 - b0) < 0;

    static bool HasSeparatingEdge(ReadOnlySpan<Vector2> polygon, ReadOnlySpan<Vector2> other, Vector2 otherShift)
    {
        var start = polygon[^1];
        foreach (var end in polygon)
        {
            float depth = float.MinValue;
            foreach (var point in other) depth = Math.Max(depth, Cross(end - start, point + otherShift - start));
            if (depth < Tolerance * Vector2.Distance(start, end)) return true;
            start = end;
        }
        return false;
    }
}
