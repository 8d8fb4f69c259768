using System.Numerics;

namespace Kelvarin.Engine;

/// <summary>Finds the outlines of touching and overlapping convex polygons: what is left of their edges outside all the others.</summary>
static class PolygonUnion
{
    readonly record struct Edge(Vector2 From, Vector2 To);

    /// <summary>The polygons are counter-clockwise, and so are the outlines; those of holes run clockwise.</summary>
    public static List<Vector2[]> Outlines(List<Vector2[]> polygons, float vertexDistance, float gap)
    {
        gap = gap > 1e-4f ? gap : 1e-4f;
        var neighbors = FindNeighbors(polygons, gap);
        var edges = new List<Edge>();
        var covered = new List<(float From, float To)>();
        for (int i = 0; i < polygons.Count; i++)
        {
            var from = polygons[i][^1];
            foreach (var to in polygons[i])
            {
                var edge = new Edge(from, to);
                from = to;
                covered.Clear();
                foreach (int other in neighbors[i])
                    if (Clip(edge, polygons[other], gap, ownsSharedEdges: other < i) is { } inside) covered.Add(inside);
                AddUncovered(edge, covered, gap, edges);
            }
        }

        var outlines = new List<Vector2[]>();
        while (edges.Count > 0)
        {
            var loop = TakeLoop(edges, gap);
            Simplify(loop, vertexDistance > 1e-5f ? vertexDistance : 1e-5f);
            if (loop.Count >= 3) outlines.Add([.. loop]);
        }
        return outlines;
    }

    static List<int>[] FindNeighbors(List<Vector2[]> polygons, float gap)
    {
        var bounds = polygons.ConvertAll(polygon => new Convex2D(polygon, gap).Bounds);
        int[] order = [.. Enumerable.Range(0, polygons.Count).OrderBy(i => bounds[i].Min.X)];
        var neighbors = Array.ConvertAll(order, _ => new List<int>());
        for (int i = 0; i < order.Length; i++)
        {
            var (min, max) = bounds[order[i]];
            for (int j = i + 1; j < order.Length && bounds[order[j]].Min.X <= max.X; j++)
            {
                if (bounds[order[j]].Min.Y > max.Y || bounds[order[j]].Max.Y < min.Y) continue;
                neighbors[order[i]].Add(order[j]);
                neighbors[order[j]].Add(order[i]);
            }
        }
        return neighbors;
    }

    /// <summary>The stretch of an edge, in fractions of it, that lies inside a polygon or face to face with one of its sides.</summary>
    static (float From, float To)? Clip(Edge edge, Vector2[] polygon, float gap, bool ownsSharedEdges)
    {
        float enter = 0, leave = 1;
        var corner = polygon[^1];
        foreach (var next in polygon)
        {
            var side = Vector2.Normalize(next - corner);
            float depthFrom = Convex2D.Cross(side, edge.From - corner);
            float depthTo = Convex2D.Cross(side, edge.To - corner);
            corner = next;
            if (MathF.Abs(depthFrom) <= gap && MathF.Abs(depthTo) <= gap)
            {
                // Of two edges that run the same way on one line, exactly one must remain.
                if (Vector2.Dot(side, edge.To - edge.From) > 0 && !ownsSharedEdges) return null;
            }
            else if (depthFrom <= 0 && depthTo <= 0) return null;
            else if (depthFrom < 0) enter = Math.Max(enter, depthFrom / (depthFrom - depthTo));
            else if (depthTo < 0) leave = Math.Min(leave, depthFrom / (depthFrom - depthTo));
        }
        return enter < leave ? (enter, leave) : null;
    }

    static void AddUncovered(Edge edge, List<(float From, float To)> covered, float gap, List<Edge> edges)
    {
        covered.Sort();
        covered.Add((1, 1));
        float length = Vector2.Distance(edge.From, edge.To);
        float reached = 0;
        foreach (var (from, to) in covered)
        {
            if ((from - reached) * length > gap)
                edges.Add(new Edge(Vector2.Lerp(edge.From, edge.To, reached), Vector2.Lerp(edge.From, edge.To, from)));
            reached = Math.Max(reached, to);
        }
    }

    /// <summary>Follows the edges from end to nearest start until the loop's own start is the nearest.</summary>
    static List<Vector2> TakeLoop(List<Edge> edges, float gap)
    {
        var loop = new List<Vector2>();
        for (int next = edges.Count - 1; next >= 0;)
        {
            var edge = edges[next];
            edges[next] = edges[^1];
            edges.RemoveAt(edges.Count - 1);
            loop.Add(edge.From);

            next = -1;
            float best = Vector2.Distance(edge.To, loop[0]) - gap;
            for (int i = 0; i < edges.Count && best > -gap; i++)
            {
                float distance = Vector2.Distance(edge.To, edges[i].From);
                if (distance - gap >= best) continue;
                // Where two shapes meet in a corner, turning left stays on the same one.
                bool turnsLeft = Convex2D.Cross(edge.To - edge.From, edges[i].To - edges[i].From) > 0;
                float cost = turnsLeft ? distance - gap / 2 : distance;
                if (cost < best) (best, next) = (cost, i);
            }
        }
        return loop;
    }

    static void Simplify(List<Vector2> loop, float tolerance)
    {
        for (int i = loop.Count - 1; i >= 0 && loop.Count > 3; i--)
        {
            var closest = Convex2D.ClosestOnSegment(loop[i], loop[(i + loop.Count - 1) % loop.Count], loop[(i + 1) % loop.Count]);
            if (Vector2.Distance(loop[i], closest) <= tolerance) loop.RemoveAt(i);
        }
    }
}
