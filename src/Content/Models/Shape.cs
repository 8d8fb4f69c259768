/*
 * Defines the signed distance functions that skins are made of, and reads them from elements. Read
 * picks the class by element name and checks joints and sides; the constructors work out Bounds
 * and whatever Distance needs. SkinShape then places a shape in the model, and Skin blends the
 * distances into the surface that SurfaceNets meshes. SurfaceNets samples on several threads at
 * once, so Distance must not depend on unguarded changing state.
 */
using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Content;

/// <summary>A signed distance function in its own space: negative inside. Units are those of the drawings.</summary>
abstract class Shape
{
    /// <summary>The shape elements with the attributes that each one takes.</summary>
    public static readonly IReadOnlyDictionary<string, string[]> Attributes = new Dictionary<string, string[]>
    {
        ["ball"] = ["r"],
        ["box"] = ["size", "round"],
        ["limb"] = ["through", "chain"],
        ["puff"] = ["d", "line", "thick", "edge", "bend"],
        ["slab"] = ["d", "line", "thick", "round"],
        ["lathe"] = ["d", "line", "sides"],
    };

    /// <summary>
    /// Must enclose the whole shape and be set by each constructor: Skin skips shapes by it, and
    /// SurfaceNets sizes its grid from it.
    /// </summary>
    public Bounds Bounds { get; protected init; }

    public static Shape Read(Element source)
    {
        float halfThickness = source.Positive("thick", 10) / 2;
        // Names other than the first five become a lathe, so the caller must pass only shape
        // elements. The bend is in thousandths: 5 moves a puff's surface by 0.5 at 10 units from
        // the axis.
        return source.Name switch
        {
            "ball" => new BallShape(source.Extent("r")),
            "box" => new BoxShape(source.Extent("size") / 2, source.Number("round", 4)),
            "limb" => new LimbShape(ReadJoints(source)),
            "puff" => new PuffShape(new(source), halfThickness, source.Positive("edge", halfThickness), source.Vector("bend") / 1000),
            "slab" => new SlabShape(new(source), halfThickness, source.Number("round", 3)),
            _ => new LatheShape(new(source), ReadSides(source)),
        };
    }

    /// <summary>
    /// Should rather be too small than too large away from the surface: SurfaceNets fills a whole
    /// block from one sample when that is more than 5.5 cells.
    /// </summary>
    public abstract float Distance(Vector3 point);

    /// <summary>For a limb, how many joints lie before the nearest point of it, with a fraction.</summary>
    public virtual float Along(Vector3 point) => 0;

    static Vector4[] ReadJoints(Element source)
    {
        float[] numbers = source.Numbers("through");
        if (numbers.Length < 8 || numbers.Length % 4 != 0) throw source.Mistake("through", "must be two or more of \"x y z radius\"");
        Vector4[] joints = [.. numbers.Chunk(4).Select(joint => new Vector4(joint))];
        // Only neighbours are compared, so a limb may return to an earlier point, for example to
        // form a ring.
        bool isValid = joints.All(joint => joint.W > 0)
            && joints.Zip(joints[1..]).All(pair => pair.First.AsVector3() != pair.Second.AsVector3());
        return isValid ? joints : throw source.Mistake("through", "must have radii above 0 and no point twice in a row");
    }

    static int ReadSides(Element source) =>
        (int)source.Number("sides") is (0 or >= 3) and var sides ? sides : throw source.Mistake("sides", "must be 3 or more");
}

/// <summary>An ellipsoid.</summary>
sealed class BallShape : Shape
{
    readonly Vector3 _radii;

    public BallShape(Vector3 radii) => (_radii, Bounds) = (radii, Bounds.FromMinMax(-radii, radii));

    public override float Distance(Vector3 point)
    {
        float scaled = (point / _radii).Length();
        // Dividing by the gradient's length turns the scaled value into units: radii of 10 and a
        // point 20 away give 2 * 1 / 0.2 = 10. At the centre that would be 0 / 0, hence the early
        // answer.
        return scaled < 1e-4f ? -_radii.X : scaled * (scaled - 1) / (point / (_radii * _radii)).Length();
    }
}

/// <summary>A box with rounded edges.</summary>
sealed class BoxShape : Shape
{
    readonly Vector3 _core;
    readonly float _radius;

    public BoxShape(Vector3 half, float radius) =>
        (_core, _radius, Bounds) = (half - new Vector3(radius), radius, Bounds.FromMinMax(-half, half));

    public override float Distance(Vector3 point)
    {
        var beyond = Vector3.Abs(point) - _core;
        // The length counts outside the core, the Min term inside it. With half 10 and radius 4
        // the core is 6: a point at x = 12 gives 6 - 4 = 2, the centre -6 - 4 = -10.
        return Vector3.Max(beyond, default).Length() + Math.Min(Math.Max(beyond.X, Math.Max(beyond.Y, beyond.Z)), 0) - _radius;
    }
}

/// <summary>A tube along a Catmull-Rom spline. The W of each joint is the radius there.</summary>
sealed class LimbShape : Shape
{
    const int SegmentsPerJoint = 6;

    /// <summary>A rounded cone. <paramref name="Lean"/> is the tangent of its opening angle.</summary>
    readonly record struct Segment(Vector3 Start, Vector3 Direction, float Length, float Radius, float Growth, float Lean);

    /// <summary>
    /// In order along the limb, since Nearest derives Along from the index.
    /// </summary>
    readonly Segment[] _segments;

    public LimbShape(Vector4[] joints)
    {
        // Must come first, because PointOnSpline reads Joints through Joint.
        Joints = joints;
        // The extra one is the last joint itself: 3 joints give 13 points and 12 segments.
        Vector4[] points = [.. Enumerable.Range(0, (joints.Length - 1) * SegmentsPerJoint + 1).Select(PointOnSpline)];
        _segments = [.. points.Zip(points[1..], Connect)];
        Bounds = Bounds.FromMinMax(
            points.Select(point => point.AsVector3() - new Vector3(point.W)).Aggregate(Vector3.Min),
            points.Select(point => point.AsVector3() + new Vector3(point.W)).Aggregate(Vector3.Max));
    }

    public Vector4[] Joints { get; }

    public override float Distance(Vector3 point) => Nearest(point).Distance;
    public override float Along(Vector3 point) => Nearest(point).Along;

    /// <summary>
    /// Beyond either end the line of the last two joints is continued, so the spline has the four
    /// joints it needs there. This takes at least two joints, which ReadJoints ensures.
    /// </summary>
    Vector4 Joint(int index) =>
        index < 0 ? 2 * Joints[0] - Joints[1] : index >= Joints.Length ? 2 * Joints[^1] - Joints[^2] : Joints[index];

    Vector4 PointOnSpline(int step)
    {
        var (index, t) = (step / SegmentsPerJoint, step % SegmentsPerJoint / (float)SegmentsPerJoint);
        var (a, b, c, d) = (Joint(index - 1), Joint(index), Joint(index + 1), Joint(index + 2));
        // Gives b at t = 0 and c at t = 1, so the tube passes through each joint; the radius in W
        // follows the same curve.
        return b + 0.5f * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)));
    }

    static Segment Connect(Vector4 from, Vector4 to)
    {
        var span = (to - from).AsVector3();
        // The minimum keeps the divisions by length finite when two points coincide.
        float length = Math.Max(span.Length(), 1e-4f), growth = to.W - from.W;
        // A radius that grows faster than the length has no cone, so the sine is kept below 1 and
        // the root above 0. Growth 3 over length 5 gives 0.6 and a lean of 0.6 / 0.8 = 0.75.
        float sine = Math.Clamp(growth / length, -0.95f, 0.95f);
        return new(from.AsVector3(), span / length, length, from.W, growth, sine / MathF.Sqrt(1 - sine * sine));
    }

    (float Distance, float Along) Nearest(Vector3 point)
    {
        (float Distance, float Along) best = (float.MaxValue, 0);
        for (int i = 0; i < _segments.Length; i++)
        {
            ref readonly var segment = ref _segments[i];
            var offset = point - segment.Start;
            float along = Vector3.Dot(offset, segment.Direction);
            // Rounding can push the difference just below 0 for a point on the axis, and the root
            // would be NaN.
            float aside = MathF.Sqrt(Math.Max(0, offset.LengthSquared() - along * along));
            // The nearest sphere of a cone lies towards its thick end; without this a tapering limb shows rings.
            float t = Math.Clamp((along + aside * segment.Lean) / segment.Length, 0, 1);
            float distance = (offset - segment.Direction * (segment.Length * t)).Length() - segment.Radius - segment.Growth * t;
            // Dividing by the segments per joint gives a position in joints: halfway along segment
            // 8 is 8.5 / 6 = 1.42. VertexBaker picks and mixes the bones of a chain by it.
            if (distance < best.Distance) best = (distance, (i + t) / SegmentsPerJoint);
        }
        return best;
    }
}
