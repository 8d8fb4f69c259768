using System.Numerics;

namespace Kelvarin.Data;

/// <summary>An axis-aligned box, given by its centre and its half size.</summary>
[Stored]
public readonly partial record struct Bounds(Vector3 Center, Vector3 Extents)
{
    public Vector3 Min => Center - Extents;
    public Vector3 Max => Center + Extents;

    public static Bounds FromMinMax(Vector3 min, Vector3 max) => new((min + max) / 2, (max - min) / 2);

    public static Bounds FromRect(Rect rect) => new(new(rect.Center, 0), new(rect.Size / 2, 0));

    /// <summary>The smallest box that holds both.</summary>
    public Bounds Union(in Bounds other) => FromMinMax(Vector3.Min(Min, other.Min), Vector3.Max(Max, other.Max));

    /// <summary>Returns the axis-aligned box around this one after a transformation.</summary>
    public Bounds Transform(in Matrix4x4 matrix)
    {
        var x = Vector3.Abs(new(matrix.M11, matrix.M12, matrix.M13)) * Extents.X;
        var y = Vector3.Abs(new(matrix.M21, matrix.M22, matrix.M23)) * Extents.Y;
        var z = Vector3.Abs(new(matrix.M31, matrix.M32, matrix.M33)) * Extents.Z;
        return new(Vector3.Transform(Center, matrix), x + y + z);
    }
}
