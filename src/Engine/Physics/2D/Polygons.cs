using System.Numerics;

namespace Kelvarin.Engine;

/// <summary>Turns the polygons that content describes into convex ones.</summary>
static class Polygons
{
    /// <summary>True for either winding; false for a polygon that winds round more than once.</summary>
    public static bool IsConvex(ReadOnlySpan<Vector2> points)
    {
        float turned = 0;
        for (int i = 0; i < points.Length; i++)
        {
            var corner = points[(i + 1) % points.Length];
            var (before, after) = (corner - points[i], points[(i + 2) % points.Length] - corner);
            if (before == default) return false;
            turned += MathF.Abs(MathF.Atan2(Convex2D.Cross(before, after), Vector2.Dot(before, after)));
        }
        return turned < MathF.Tau + 1e-3f;
    }

    /// <summary>Adds the corners of a counter-clockwise convex polygon, a segment or a point that has grown by a radius.</summary>
    public static void Inflate(ReadOnlySpan<Vector2> points, float radius, List<Vector2> result)
    {
        const float ArcStep = MathF.PI / 6;
        if (radius <= 0)
        {
            result.AddRange(points);
            return;
        }
        for (int i = 0; i < points.Length; i++)
        {
            var before = points[i] - points[(i + points.Length - 1) % points.Length];
            var after = points[(i + 1) % points.Length] - points[i];
            float start = MathF.Atan2(-before.X, before.Y);
            float arc = MathF.Abs(MathF.Atan2(Convex2D.Cross(before, after), Vector2.Dot(before, after)));
            if (points.Length == 1) arc = MathF.Tau - ArcStep;
            int steps = (int)MathF.Ceiling(arc / ArcStep - 0.01f);
            for (int step = 0; step <= steps; step++)
            {
                var (sin, cos) = MathF.SinCos(start + arc * step / Math.Max(steps, 1));
                result.Add(points[i] + new Vector2(cos, sin) * radius);
            }
        }
    }

    /// <summary>Cuts the area inside the paths (by the even-odd rule) into horizontal strips, one between each two corners.</summary>
    public static IEnumerable<Vector2[]> Trapezoids(List<Vector2[]> paths)
    {
        float[] heights = [.. paths.SelectMany(path => path).Select(point => point.Y).Distinct().Order()];
        var edges = paths.SelectMany(path => path.Select((point, i) => (From: point, To: path[(i + 1) % path.Length]))).ToList();
        for (int i = 1; i < heights.Length; i++)
        {
            var (low, high) = (heights[i - 1], heights[i]);
            var sides = edges
                .Where(edge => Math.Min(edge.From.Y, edge.To.Y) <= low && Math.Max(edge.From.Y, edge.To.Y) >= high)
                .Select(edge => (Low: XAt(edge.From, edge.To, low), High: XAt(edge.From, edge.To, high)))
                .OrderBy(side => side.Low + side.High)
                .ToList();
            for (int side = 1; side < sides.Count; side += 2)
            {
                var (left, right) = (sides[side - 1], sides[side]);
                // Edges that cross inside the strip would make it a bow tie.
                right = (Math.Max(left.Low, right.Low), Math.Max(left.High, right.High));
                yield return [new(left.Low, low), new(right.Low, low), new(right.High, high), new(left.High, high)];
            }
        }
    }

    static float XAt(Vector2 from, Vector2 to, float y) => float.Lerp(from.X, to.X, (y - from.Y) / (to.Y - from.Y));
}
