using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Content;

/// <summary>A shape as it stands in a skin, in the model's space.</summary>
sealed class SkinShape
{
    readonly Matrix4x4 _toModel, _toLocal;
    readonly float _scale;

    public SkinShape(Shape shape, Matrix4x4 toModel)
    {
        (Shape, _toModel) = (shape, toModel);
        Matrix4x4.Invert(toModel, out _toLocal);
        _scale = Math.Min(toModel.X.Length(), Math.Min(toModel.Y.Length(), toModel.Z.Length()));
        var bounds = BoundsIn(Matrix4x4.Identity);
        (Min, Max) = (bounds.Min, bounds.Max);
    }

    public Shape Shape { get; }
    public Vector3 Min { get; }
    public Vector3 Max { get; }
    public required Color Color { get; init; }

    /// <summary>The distance over which it melts into the shapes before it.</summary>
    public required float Blend { get; init; }

    /// <summary>It is subtracted from the shapes before it.</summary>
    public required bool IsCut { get; init; }

    /// <summary>The skin's paint doesn't show on it.</summary>
    public required bool IsBare { get; init; }

    /// <summary>The index of its bone; a chain has one for each piece.</summary>
    public required int[] Bones { get; init; }

    public Bounds BoundsIn(Matrix4x4 fromModel) => Shape.Bounds.Transform(_toModel * fromModel);
    public float Distance(Vector3 point) => Shape.Distance(Vector3.Transform(point, _toLocal)) * _scale;
    public float Along(Vector3 point) => Shape.Along(Vector3.Transform(point, _toLocal));
}

/// <summary>A drawing that is projected onto a skin along the z axis of its own space.</summary>
/// <param name="GoesThrough">It also shows on the sides and the back.</param>
sealed record SkinPaint(OpenedElement Source, Matrix4x4 FromModel, bool GoesThrough);

/// <summary>Shapes that melt into one surface. Two skins meet in a sharp line.</summary>
sealed class Skin(Element source)
{
    public static readonly string[] Attributes = ["cell", "tolerance", "glow", "gloss", "facets", "line", "sheer", "open"];

    public SourceLocation Location => source.Location;
    public List<SkinShape> Shapes { get; } = [];
    public IEnumerable<SkinShape> Solids => Shapes.Where(shape => !shape.IsCut);
    public SkinPaint? Paint { get; set; }

    /// <summary>The spacing of the grid that it is meshed on. Thinner things get holes.</summary>
    public float Cell { get; } = source.Positive("cell", 3);

    /// <summary>How far simplification may move the surface.</summary>
    public float Tolerance { get; } = source.Positive("tolerance", 0.8f);

    public float Glow { get; } = source.Number("glow");
    public float Gloss { get; } = source.Number("gloss");
    public bool HasFacets { get; } = source.Flag("facets");
    public float OutlineWidth { get; } = source.Number("line", 1);

    /// <summary>It casts no baked shade: thin things that move would leave theirs behind.</summary>
    public bool IsSheer { get; } = source.Flag("sheer");

    /// <summary>It receives no baked shade: large flat faces have too few vertices for it.</summary>
    public bool IsOpen { get; } = source.Flag("open");

    public float Distance(Vector3 point)
    {
        float sum = 1e6f;
        foreach (var shape in Shapes)
        {
            if (shape.IsCut)
            {
                sum = -SmoothMin(-sum, shape.Distance(point), shape.Blend);
                continue;
            }
            // Shapes underestimate their distance, so their bounds must be well out of reach before they are skipped.
            float toBounds = Vector3.Distance(point, Vector3.Clamp(point, shape.Min, shape.Max));
            if (toBounds == 0 || toBounds * 0.6f <= sum + shape.Blend) sum = SmoothMin(sum, shape.Distance(point), shape.Blend);
        }
        return sum;
    }

    public Vector3 Gradient(Vector3 point, float step)
    {
        return new Vector3(Difference(Vector3.UnitX), Difference(Vector3.UnitY), Difference(Vector3.UnitZ)) / (2 * step);

        float Difference(Vector3 axis) => Distance(point + axis * step) - Distance(point - axis * step);
    }

    static float SmoothMin(float a, float b, float blend)
    {
        float overlap = Math.Max(blend - Math.Abs(a - b), 0) / Math.Max(blend, 1e-3f);
        return Math.Min(a, b) - overlap * overlap * blend / 4;
    }
}
