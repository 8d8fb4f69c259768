using System.Numerics;
using nkast.Aether.Physics2D.Collision.Shapes;
using SolverVector = nkast.Aether.Physics2D.Common.Vector2;
using Vertices = nkast.Aether.Physics2D.Common.Vertices;

namespace Kelvarin.Engine;

/// <summary>Converts geometry for the 2D solver.</summary>
static class SolverShapes2D
{
    const int MaxCorners = 8;

    /// <summary>The solver loses smaller polygons when it computes their hull and centre.</summary>
    const float MinArea = 1e-5f;

    public static SolverVector ToSolver(this Vector2 value) => new(value.X, value.Y);

    public static Vector2 FromSolver(this SolverVector value) => new(value.X, value.Y);

    /// <summary>
    /// Edges have no mass and don't collide with each other, so a dynamic body gets the pieces in place of their outlines.
    /// </summary>
    public static List<Shape> Convert(ShapeList2D shapes, bool isDynamic)
    {
        var result = new List<Shape>();
        foreach (var piece in shapes.Pieces)
        {
            if (piece.IsCovered && !isDynamic) continue;
            var points = shapes.PointsOf(piece);
            if (points.Length == 1) result.Add(new CircleShape(piece.Radius, density: 1) { Position = points[0].ToSolver() });
            else if (points.Length == 2) result.Add(new EdgeShape(points[0].ToSolver(), points[1].ToSolver()));
            else AddPolygons(points, result);
        }
        if (isDynamic) return result;
        foreach (var outline in shapes.Outlines) AddEdges(outline, result);
        return result;
    }

    static void AddPolygons(ReadOnlySpan<Vector2> points, List<Shape> result)
    {
        for (int first = 1; first < points.Length - 1; first += MaxCorners - 2)
        {
            Vector2[] fan = [points[0], .. points[first..Math.Min(points.Length, first + MaxCorners - 1)]];
            if (Convex2D.Area(fan) > MinArea) result.Add(new PolygonShape(new Vertices(fan.Select(ToSolver)), density: 1));
        }
    }

    /// <summary>Single edges that know their neighbours: the solver's chains share a scratch shape between all threads.</summary>
    static void AddEdges(Vector2[] loop, List<Shape> result)
    {
        if (loop.Length < 2) return;
        SolverVector At(int index) => loop[index % loop.Length].ToSolver();
        bool isLoop = loop.Length > 2;
        for (int i = 0; i < (isLoop ? loop.Length : 1); i++)
            result.Add(
                new EdgeShape(At(i + 1), At(i + 2)) { Vertex0 = At(i), HasVertex0 = isLoop, Vertex3 = At(i + 3), HasVertex3 = isLoop });
    }
}
