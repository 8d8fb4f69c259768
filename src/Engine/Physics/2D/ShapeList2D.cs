using System.Numerics;
using System.Runtime.InteropServices;

namespace Kelvarin.Engine;

/// <summary>
/// The geometry of a <see cref="Collider2D"/>, given in the collider's own space. Shapes without an area and shapes with coordinates that
/// aren't finite are left out.
/// </summary>
public sealed class ShapeList2D
{
    const float MinArea = 1e-7f;

    readonly List<Vector2> _scratch = [];

    internal ShapeList2D() { }

    /// <summary>A convex part in <see cref="Points"/>. A covered one is represented in the solver by <see cref="Outlines"/>.</summary>
    internal readonly record struct Piece(int Start, int Count, float Radius, bool IsCovered);

    internal List<Vector2> Points { get; } = [];
    internal List<Piece> Pieces { get; } = [];

    /// <summary>Closed loops. A body slides along them without catching on the seams between pieces.</summary>
    internal List<Vector2[]> Outlines { get; } = [];

    /// <summary>Applied to everything that is added.</summary>
    internal Matrix3x2 Matrix { get; set; } = Matrix3x2.Identity;

    float Scale => Math.Max(Matrix.X.Length(), Matrix.Y.Length());

    /// <summary>The edge radius rounds the box and makes it larger by that much on every side.</summary>
    public void AddBox(Vector2 center, Vector2 size, float edgeRadius = 0)
    {
        var (min, max) = (center - size / 2, center + size / 2);
        AddInflated([min, new(max.X, min.Y), max, new(min.X, max.Y)], edgeRadius);
    }

    /// <summary>A convex polygon that is made larger by a radius on every side.</summary>
    internal void AddInflated(ReadOnlySpan<Vector2> points, float radius) => AddConvex(points, isCovered: false, radius * Scale);

    /// <summary>Stays round under any scale: the larger one counts.</summary>
    public void AddCircle(Vector2 center, float radius)
    {
        center = Vector2.Transform(center, Matrix);
        radius = MathF.Abs(radius) * Scale;
        if (Pose.IsValid(center) && radius * radius > MinArea && radius < Pose.Limit) AddPiece([center], radius, isCovered: false);
    }

    /// <summary>A filled polygon in either winding; it may be concave.</summary>
    public void AddPolygon(ReadOnlySpan<Vector2> points)
    {
        if (Polygons.IsConvex(points)) AddConvex(points, isCovered: false);
        else AddArea([points.ToArray()]);
    }

    /// <summary>The filled area inside closed paths that don't cross; a path inside another one is a hole.</summary>
    public void AddArea(IReadOnlyList<Vector2[]> paths)
    {
        var valid = paths.Where(path => path is { Length: >= 3 } && Array.TrueForAll(path, Pose.IsValid)).ToList();
        foreach (var trapezoid in Polygons.Trapezoids(valid)) AddConvex(trapezoid, isCovered: true);
        foreach (var path in valid)
            if (Transformed(path)) Outlines.Add([.. _scratch]);
    }

    /// <summary>Joins the filled shapes added so far into seamless outlines. They stay filled for triggers and queries.</summary>
    /// <param name="vertexDistance">A corner that lies nearer than this to the line between its neighbours is dropped.</param>
    /// <param name="gap">Shapes that are nearer to each other than this count as touching.</param>
    public void Merge(float vertexDistance = 0.0005f, float gap = 0.001f) => Merge(vertexDistance, gap, edgeRadius: 0, isHollow: false);

    internal void Merge(float vertexDistance, float gap, float edgeRadius, bool isHollow)
    {
        var polygons = new List<Vector2[]>();
        var edges = new List<Vector2[]>();
        foreach (var piece in Pieces)
        {
            var points = PointsOf(piece);
            if (points.Length == 2 && !(edgeRadius > 0))
            {
                edges.Add([.. points]);
                continue;
            }
            _scratch.Clear();
            Polygons.Inflate(points, piece.Radius + (edgeRadius is > 0 and < Pose.Limit ? edgeRadius : 0), _scratch);
            polygons.Add([.. _scratch]);
        }
        Clear();
        foreach (var edge in edges) AddHollow(edge);
        foreach (var outline in PolygonUnion.Outlines(polygons, vertexDistance, gap))
        {
            if (isHollow) AddHollow(outline);
            else Outlines.Add(outline);
        }
        if (isHollow) return;
        foreach (var polygon in polygons) AddPiece(polygon, 0, isCovered: true);
    }

    /// <summary>Adds the result of another list's merge.</summary>
    internal void AddMerged(ShapeList2D merged)
    {
        foreach (var piece in merged.Pieces)
        {
            var points = merged.PointsOf(piece);
            if (points.Length > 2) AddConvex(points, isCovered: true);
            else if (Transformed(points) && _scratch.Count == 2) AddPiece(CollectionsMarshal.AsSpan(_scratch), 0, isCovered: true);
        }
        foreach (var outline in merged.Outlines)
            if (Transformed(outline)) Outlines.Add([.. _scratch]);
    }

    internal ReadOnlySpan<Vector2> PointsOf(in Piece piece) => CollectionsMarshal.AsSpan(Points).Slice(piece.Start, piece.Count);

    internal void Clear()
    {
        Points.Clear();
        Pieces.Clear();
        Outlines.Clear();
    }

    void AddConvex(ReadOnlySpan<Vector2> points, bool isCovered, float edgeRadius = 0)
    {
        if (!Transformed(points)) return;
        float area = Convex2D.Area(CollectionsMarshal.AsSpan(_scratch));
        if (area < 0) _scratch.Reverse();
        int start = Points.Count;
        if (edgeRadius is > 0.001f and < Pose.Limit) Polygons.Inflate(CollectionsMarshal.AsSpan(_scratch), edgeRadius, Points);
        else if (MathF.Abs(area) > MinArea) Points.AddRange(_scratch);
        else return;
        Pieces.Add(new Piece(start, Points.Count - start, 0, isCovered));
    }

    void AddHollow(Vector2[] outline)
    {
        if (outline.Length < 2) return;
        Outlines.Add(outline);
        for (int i = 0; i < outline.Length; i++) AddPiece([outline[i], outline[(i + 1) % outline.Length]], 0, isCovered: true);
    }

    void AddPiece(ReadOnlySpan<Vector2> points, float radius, bool isCovered)
    {
        Pieces.Add(new Piece(Points.Count, points.Length, radius, isCovered));
        Points.AddRange(points);
    }

    /// <summary>Puts the transformed points into the scratch list, without repetitions; false if one of them is unusable.</summary>
    bool Transformed(ReadOnlySpan<Vector2> points)
    {
        const float SamePoint = 1e-4f;
        _scratch.Clear();
        foreach (var local in points)
        {
            var point = Vector2.Transform(local, Matrix);
            if (!Pose.IsValid(point)) return false;
            if (_scratch.Count == 0 || Vector2.Distance(point, _scratch[^1]) > SamePoint) _scratch.Add(point);
        }
        if (_scratch.Count > 1 && Vector2.Distance(_scratch[0], _scratch[^1]) <= SamePoint) _scratch.RemoveAt(_scratch.Count - 1);
        return _scratch.Count > 0;
    }
}
