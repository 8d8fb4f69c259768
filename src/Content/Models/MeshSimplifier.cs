using System.Numerics;

namespace Kelvarin.Content;

/// <summary>Collapses edges onto one of their ends, so the remaining vertices stay on the true surface and keep their normals.</summary>
sealed class MeshSimplifier
{
    const int Removed = -1;

    /// <summary>Passes with a rising error limit do what a priority queue would, in far less time.</summary>
    static readonly float[] PassLimits = [0.01f, 0.03f, 0.06f, 0.12f, 0.2f, 0.3f, 0.45f, 0.6f, 0.8f, 1, 1, 1];

    readonly Vector3[] _points, _normals;
    readonly int[] _triangles, _marks;

    /// <summary>For each vertex, where its triangles begin in <see cref="_triangles"/>.</summary>
    readonly List<int>[] _faces;
    readonly Quadric[] _quadrics;
    int _mark;

    MeshSimplifier(Surface surface)
    {
        (_points, _normals, _triangles) = (surface.Points, surface.Normals, [.. surface.Triangles]);
        _marks = new int[_points.Length];
        _faces = [.. _points.Select(_ => new List<int>(8))];
        _quadrics = [.. _points.Zip(_normals, (point, normal) => new Quadric(point, normal))];
        for (int i = 0; i < _triangles.Length; i++) _faces[_triangles[i]].Add(i - i % 3);
    }

    /// <param name="tolerance">About how far the surface may move.</param>
    public static Surface Simplify(Surface surface, float tolerance)
    {
        var simplifier = new MeshSimplifier(surface);
        foreach (float share in PassLimits) simplifier.RunPass(share * tolerance * tolerance);
        int[] kept = [.. simplifier._triangles.Where(corner => corner != Removed)];
        int[] used = [.. kept.Distinct()];
        var renumbered = new int[surface.Points.Length];
        for (int i = 0; i < used.Length; i++) renumbered[used[i]] = i;
        return new([.. used.Select(i => surface.Points[i])], [.. used.Select(i => surface.Normals[i])],
            [.. kept.Select(i => renumbered[i])]);
    }

    void RunPass(double limit)
    {
        var isChanged = new bool[_points.Length];
        for (int from = 0; from < _points.Length; from++)
        {
            if (isChanged[from]) continue;
            var (best, leastCost) = (-1, limit);
            foreach (int face in _faces[from])
            {
                int to = _triangles[face + (_triangles[face] == from ? 1 : _triangles[face + 1] == from ? 2 : 0)];
                if (!isChanged[to] && Cost(from, to) is var cost && cost < leastCost && CanCollapse(from, to))
                    (best, leastCost) = (to, cost);
            }
            if (best < 0) continue;
            Collapse(from, best);
            isChanged[best] = true;
        }
    }

    /// <summary>
    /// How far the surface moves, how much its shading changes, and a little for length, which keeps vertices for bending.
    /// </summary>
    double Cost(int from, int to)
    {
        double error = _quadrics[from].Error(_points[to]) + _quadrics[to].Error(_points[to]);
        double shading = 0.012 * Vector3.DistanceSquared(_normals[from], _normals[to]);
        return error / (_quadrics[from].Planes + _quadrics[to].Planes)
            + Vector3.DistanceSquared(_points[from], _points[to]) * (shading + 0.0002);
    }

    /// <summary>False if a triangle would flip or become a sliver, or the mesh would stop being a manifold.</summary>
    bool CanCollapse(int from, int to)
    {
        _mark += 2;
        foreach (int face in _faces[to])
            foreach (int corner in _triangles.AsSpan(face, 3)) _marks[corner] = _mark;
        int shared = 0;
        foreach (int face in _faces[from])
        {
            var corners = _triangles.AsSpan(face, 3);
            foreach (int corner in corners)
                if (_marks[corner] == _mark) (_marks[corner], shared) = (_mark + 1, shared + 1);
            if (!corners.Contains(to) && !IsWellShaped(Moved(corners[0]), Moved(corners[1]), Moved(corners[2]))) return false;
        }
        // The two ends and the two corners beside the edge.
        return shared == 4;

        int Moved(int corner) => corner == from ? to : corner;
    }

    bool IsWellShaped(int a, int b, int c)
    {
        Vector3 ab = _points[b] - _points[a], ac = _points[c] - _points[a], facing = Vector3.Cross(ab, ac);
        float doubleArea = facing.Length();
        return Vector3.Dot(facing, Vector3.Normalize(_normals[a] + _normals[b] + _normals[c])) > 0.6f * doubleArea
            && doubleArea >= 0.04f * (ab.LengthSquared() + ac.LengthSquared());
    }

    void Collapse(int from, int to)
    {
        foreach (int face in _faces[from])
        {
            var corners = _triangles.AsSpan(face, 3);
            if (!corners.Contains(to))
            {
                corners.Replace(from, to);
                _faces[to].Add(face);
                continue;
            }
            foreach (int corner in corners)
                if (corner != from) _faces[corner].Remove(face);
            corners.Fill(Removed);
        }
        _faces[from].Clear();
        _quadrics[to].Add(_quadrics[from]);
    }

    /// <summary>The sum of squared distances to a set of planes.</summary>
    struct Quadric
    {
        double _xx, _xy, _xz, _yy, _yz, _zz, _x, _y, _z, _constant;

        public Quadric(Vector3 point, Vector3 normal)
        {
            double x = normal.X, y = normal.Y, z = normal.Z, offset = -(x * point.X + y * point.Y + z * point.Z);
            (_xx, _xy, _xz, _yy, _yz, _zz) = (x * x, x * y, x * z, y * y, y * z, z * z);
            (_x, _y, _z, _constant, Planes) = (x * offset, y * offset, z * offset, offset * offset, 1);
        }

        public int Planes { get; private set; }

        public void Add(in Quadric other)
        {
            (_xx, _xy, _xz) = (_xx + other._xx, _xy + other._xy, _xz + other._xz);
            (_yy, _yz, _zz) = (_yy + other._yy, _yz + other._yz, _zz + other._zz);
            (_x, _y, _z) = (_x + other._x, _y + other._y, _z + other._z);
            (_constant, Planes) = (_constant + other._constant, Planes + other.Planes);
        }

        public readonly double Error(Vector3 p) =>
            p.X * (_xx * p.X + 2 * (_xy * p.Y + _xz * p.Z + _x))
            + p.Y * (_yy * p.Y + 2 * (_yz * p.Z + _y))
            + p.Z * (_zz * p.Z + 2 * _z)
            + _constant;
    }
}
