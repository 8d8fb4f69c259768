using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>The two handles that bend a stretch of a path: it leaves towards the first and arrives from the second.</summary>
[Stored]
public readonly partial record struct ControlPoint(Vector3 A, Vector3 B);

/// <summary>A path through waypoints, parameterized by distance so that it can be followed at constant speed.</summary>
public sealed class WaypointPath
{
    /// <summary>Samples per segment of a curved path.</summary>
    const int Parts = 16;

    readonly Vector3[] _points;
    readonly ControlPoint[] _handles;
    readonly float[] _lengths;
    readonly int _parts;

    /// <summary>A curved path passes smoothly through every point; a closed one returns to the first.</summary>
    /// <param name="handles">Bend the stretches instead; one that has none is curved as usual.</param>
    public WaypointPath(ReadOnlySpan<Vector3> points, bool isCurved = true, bool isClosed = false, ControlPoint[]? handles = null)
    {
        if (points.IsEmpty) throw new ArgumentException("A path needs at least one point", nameof(points));
        _points = points.ToArray();
        _handles = handles ?? [];
        (IsCurved, IsClosed) = (isCurved && (points.Length > 2 || _handles.Length > 0), isClosed && points.Length > 1);
        _parts = IsCurved ? Parts : 1;
        int stretches = IsClosed ? points.Length : points.Length - 1;
        _lengths = new float[stretches * _parts + 1];
        var last = _points[0];
        for (int i = 1; i < _lengths.Length; i++)
        {
            var next = At((i - 1) / _parts, ((i - 1) % _parts + 1) / (float)_parts);
            _lengths[i] = _lengths[i - 1] + Vector3.Distance(last, next);
            last = next;
        }
    }

    public bool IsCurved { get; }
    public bool IsClosed { get; }
    public float Length => _lengths[^1];

    /// <summary>Returns the point at this distance. A closed path wraps around; an open one clamps.</summary>
    public Vector3 PointAt(float distance)
    {
        if (_lengths.Length == 1 || Length <= 0) return _points[0];
        distance = IsClosed ? distance - MathF.Floor(distance / Length) * Length : Math.Clamp(distance, 0, Length);
        int part = Array.BinarySearch(_lengths, distance);
        part = Math.Clamp(part < 0 ? ~part - 1 : part, 0, _lengths.Length - 2);
        float stretch = _lengths[part + 1] - _lengths[part], share = stretch > 0 ? (distance - _lengths[part]) / stretch : 0;
        return At(part / _parts, (part % _parts + share) / _parts);
    }

    /// <summary>Returns the unit tangent at this distance.</summary>
    public Vector3 DirectionAt(float distance)
    {
        float step = Length / 1000;
        if (!IsClosed) distance = Math.Clamp(distance, step, Length - step);
        var direction = PointAt(distance + step) - PointAt(distance - step);
        return direction.LengthSquared() > 0 ? Vector3.Normalize(direction) : Vector3.UnitX;
    }

    Vector3 At(int stretch, float t)
    {
        Vector3 a = Point(stretch), b = Point(stretch + 1);
        if (!IsCurved) return Vector3.Lerp(a, b, t);
        if (stretch < _handles.Length)
        {
            var (leaves, arrives) = _handles[stretch];
            float rest = 1 - t;
            return rest * rest * rest * a + 3 * t * rest * (rest * leaves + t * arrives) + t * t * t * b;
        }
        Vector3 before = Point(stretch - 1), after = Point(stretch + 2);
        return a + t * 0.5f * (b - before + t * (2 * before - 5 * a + 4 * b - after + t * (3 * (a - b) + after - before)));
    }

    Vector3 Point(int index)
    {
        int count = _points.Length;
        if (IsClosed) return _points[(index + count) % count];
        // Extrapolate beyond the ends of an open path.
        return index < 0 ? 2 * _points[0] - _points[1] : index >= count ? 2 * _points[^1] - _points[^2] : _points[index];
    }
}
