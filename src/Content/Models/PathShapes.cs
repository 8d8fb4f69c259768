/*
 * Turns a flat SVG outline into three kinds of solid: a bendable cushion, a slab and a body of
 * revolution. Each shape reduces a 3D point to a 2D one, asks its PathDistance how far that is
 * from the outline, and combines the answer with depth where it needs to. PathDistance cuts the
 * path into straight edges when it is built, then fills a grid of distances on demand.
 */
using System.Numerics;
using Kelvarin.Data;
using SkiaSharp;

namespace Kelvarin.Content;

/// <summary>An SVG path inflated like a cushion. Seen from the front it keeps its outline exactly.</summary>
sealed class PuffShape : Shape
{
    readonly PathDistance _path;
    readonly float _halfThickness, _edge;
    readonly Vector3 _bend;

    public PuffShape(PathDistance path, float halfThickness, float edge, Vector3 bend)
    {
        (_path, _halfThickness, _edge, _bend) = (path, halfThickness, edge, bend);
        // The bend moves the surface by bend.X * x² + bend.Y * y², which peaks at the largest |x|
        // and |y|. Negative terms extend the back and positive ones the front: bend (0.01, -0.02)
        // with far (10, 10) gives back -2 and front 1.
        var far = Vector2.Max(Vector2.Abs(path.Min), Vector2.Abs(path.Max));
        var bent = bend.AsVector2() * far * far;
        float back = Vector2.Sum(Vector2.Min(bent, default)), front = Vector2.Sum(Vector2.Max(bent, default));
        Bounds = Bounds.FromMinMax(new(path.Min, back - halfThickness), new(path.Max, front + halfThickness));
    }

    public override float Distance(Vector3 point)
    {
        float depth = point.Z - _bend.X * point.X * point.X - _bend.Y * point.Y * point.Y;
        // Zero from _edge inwards, so the middle has its full thickness; equal to _edge on the
        // outline, where the cushion thins to nothing.
        float rim = Math.Max(_path.Distance(point.AsVector2()) + _edge, 0);
        return (new Vector2(rim / _edge, depth / _halfThickness).Length() - 1) * Math.Min(_halfThickness, _edge);
    }
}

/// <summary>An extruded SVG path with rounded edges.</summary>
sealed class SlabShape : Shape
{
    readonly PathDistance _path;
    readonly float _halfThickness, _radius;

    public SlabShape(PathDistance path, float halfThickness, float radius)
    {
        (_path, _halfThickness, _radius) = (path, halfThickness, radius);
        Bounds = Bounds.FromMinMax(new(path.Min, -halfThickness), new(path.Max, halfThickness));
    }

    public override float Distance(Vector3 point)
    {
        // Measures from a core that is smaller by the radius, which is taken off again below, so
        // rounding stays within Bounds. With radius 3, a point on the face far inside the outline
        // has beyond.Y = 3 and ends at 0.
        var beyond = new Vector2(_path.Distance(point.AsVector2()), Math.Abs(point.Z) - _halfThickness) + new Vector2(_radius);
        return Vector2.Max(beyond, default).Length() + Math.Min(Math.Max(beyond.X, beyond.Y), 0) - _radius;
    }
}

/// <summary>An SVG path revolved about x = 0; with sides it has flat faces. The path of a solid covers both halves.</summary>
sealed class LatheShape : Shape
{
    readonly PathDistance _path;
    readonly int _sides;

    public LatheShape(PathDistance path, int sides)
    {
        (_path, _sides) = (path, sides);
        // The path gives the distance to the middle of a flat face, and corners reach further:
        // with 4 sides, 10 becomes 14.14.
        float radius = Math.Max(path.Max.X, 0) / (sides > 0 ? MathF.Cos(MathF.PI / sides) : 1);
        Bounds = Bounds.FromMinMax(new(-radius, path.Min.Y, -radius), new(radius, path.Max.Y, radius));
    }

    public override float Distance(Vector3 point)
    {
        float radius = MathF.Sqrt(point.X * point.X + point.Z * point.Z);
        // Projects the point onto the normal of its nearest face. Adding a full turn keeps the
        // remainder from being negative, as Atan2 returns angles down to -π.
        if (_sides > 0) radius *= MathF.Cos((MathF.Atan2(point.X, point.Z) + MathF.Tau) % (MathF.Tau / _sides) - MathF.PI / _sides);
        return _path.Distance(new(radius, point.Y));
    }
}

/// <summary>
/// The signed distance to an element's SVG path, or to its stroke when it has line="width". Values are cached on a grid as they are needed.
/// </summary>
sealed class PathDistance
{
    const float Margin = 24, MaxSize = 4000;

    readonly List<(Vector2 Start, Vector2 Span)> _edges = [];
    readonly float _halfStroke;
    readonly int _width, _height;
    /// <summary>
    /// Made on first use, with one value per unit of the drawing. 0 marks a value not yet measured,
    /// so a true 0 is just measured again.
    /// </summary>
    float[]? _grid;

    public PathDistance(Element source)
    {
        using var path = SKPath.ParseSvgPathData(source["d"] ?? "");
        if (path is not { PointCount: > 1 }) throw source.Mistake("d", "must be an SVG path, as in M0 0 H20 L10 15Z");
        _halfStroke = Math.Max(source.Number("line"), 0) / 2;
        // A filled path needs closed contours for the crossing test in Measure; a stroked one
        // keeps its open ends.
        using var measure = new SKPathMeasure(path, forceClosed: _halfStroke == 0, resScale: 8);
        do AddContour(measure);
        while (measure.NextContour());

        var area = path.TightBounds;
        Min = new Vector2(area.Left, area.Top) - new Vector2(_halfStroke);
        Max = new Vector2(area.Right, area.Bottom) + new Vector2(_halfStroke);
        // Written as a negation so that NaN is refused too. The limit also bounds the memory of
        // the grid.
        if (!Vector2.LessThanAll(Max - Min, new(MaxSize))) throw source.Mistake("d", $"must be smaller than {MaxSize} units");
        (_width, _height) = ((int)(Max.X - Min.X + 2 * Margin) + 2, (int)(Max.Y - Min.Y + 2 * Margin) + 2);
    }

    public Vector2 Min { get; }
    public Vector2 Max { get; }

    public float Distance(Vector2 point)
    {
        // Stops one unit short of the margin because the interpolation also reads x + 1 and y + 1.
        // The way from there to the point is added at the end.
        var near = Vector2.Clamp(point, Min - new Vector2(Margin), Max + new Vector2(Margin - 1));
        var cell = near - Min + new Vector2(Margin);
        int x = (int)cell.X, y = (int)cell.Y;
        float upper = float.Lerp(Cached(x, y), Cached(x + 1, y), cell.X - x);
        float lower = float.Lerp(Cached(x, y + 1), Cached(x + 1, y + 1), cell.X - x);
        return float.Lerp(upper, lower, cell.Y - y) + Vector2.Distance(point, near);
    }

    void AddContour(SKPathMeasure measure)
    {
        // Aims at edges 3 units long: a length of 60 gives 20 edges, while 6 still gives 8 and
        // 3000 only 300.
        int count = (int)Math.Clamp(measure.Length / 3, 8, 300);
        for (int i = 0; i < count; i++) _edges.Add((Point(i), Point(i + 1) - Point(i)));

        Vector2 Point(int index) => measure.GetPosition(measure.Length * index / count) is var point ? new(point.X, point.Y) : default;
    }

    /// <summary>Threads that race here compute the same value, so no lock is needed.</summary>
    float Cached(int x, int y)
    {
        ref float value = ref (_grid ??= new float[_width * _height])[y * _width + x];
        // The offset keeps the crossing test away from corners that lie exactly on a grid line.
        if (value == 0) value = Measure(Min + new Vector2(x - Margin, y - Margin + 0.003f));
        return value;
    }

    float Measure(Vector2 point)
    {
        var (nearestSquared, isInside) = (float.MaxValue, false);
        foreach (var (start, span) in _edges)
        {
            var offset = point - start;
            float along = Math.Clamp(Vector2.Dot(offset, span) / (span.LengthSquared() + 1e-9f), 0, 1);
            nearestSquared = Math.Min(nearestSquared, (offset - span * along).LengthSquared());
            // Counts the edges that a ray towards +X crosses; an odd count means inside, so a
            // contour within another makes a hole. The first test fails for level edges, so span.Y
            // is never 0 in the division.
            if (offset.Y > 0 != offset.Y > span.Y && offset.X < span.X * offset.Y / span.Y) isInside = !isInside;
        }
        float distance = MathF.Sqrt(nearestSquared);
        return _halfStroke > 0 ? distance - _halfStroke : isInside ? -distance : distance;
    }
}
