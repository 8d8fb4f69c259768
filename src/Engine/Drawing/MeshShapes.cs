using System.Numerics;

namespace Kelvarin.Engine;

/// <summary>Basic meshes, one unit across and centred on the origin.</summary>
public static class MeshShapes
{
    /// <summary>Stands upright and faces -z, like a sprite.</summary>
    public static MeshData Quad() => Join(Face(-Vector3.UnitZ, Vector3.UnitY, 0));

    public static MeshData Cube() => Join(
        Face(-Vector3.UnitZ, Vector3.UnitY, 0.5f), Face(Vector3.UnitZ, Vector3.UnitY, 0.5f),
        Face(-Vector3.UnitX, Vector3.UnitY, 0.5f), Face(Vector3.UnitX, Vector3.UnitY, 0.5f),
        Face(Vector3.UnitY, Vector3.UnitZ, 0.5f), Face(-Vector3.UnitY, Vector3.UnitZ, 0.5f));

    public static MeshData Sphere() => Grid(32, 16, static uv =>
    {
        var (radius, height) = MathF.SinCos(uv.Y * MathF.PI);
        var normal = Around(uv.X) * radius + Vector3.UnitY * height;
        return (normal / 2, normal);
    });

    /// <summary>Stands along y.</summary>
    public static MeshData Cylinder() => Join(
        Grid(32, 1, static uv => (Around(uv.X) * uv.Y / 2 + Vector3.UnitY / 2, Vector3.UnitY)),
        Grid(32, 1, static uv => (Around(uv.X) / 2 + Vector3.UnitY * (0.5f - uv.Y), Around(uv.X))),
        Grid(32, 1, static uv => (Around(uv.X) * (1 - uv.Y) / 2 - Vector3.UnitY / 2, -Vector3.UnitY)));

    /// <summary>A surface given by its texture coordinates. Its front is the side from which u runs to the right and v downwards.</summary>
    public static MeshData Grid(int columns, int rows, Func<Vector2, (Vector3 Position, Vector3 Normal)> pointAt)
    {
        int stride = columns + 1;
        Vector2[] uvs =
        [
            .. Enumerable.Range(0, stride * (rows + 1)).Select(i => new Vector2(i % stride, i / stride) / new Vector2(columns, rows)),
        ];
        var points = Array.ConvertAll(uvs, uv => pointAt(uv));
        var corners = Enumerable.Range(0, columns * rows).Select(cell => cell / columns * stride + cell % columns);
        return new MeshData
        {
            Vertices = [.. points.Select(point => point.Position)],
            Normals = [.. points.Select(point => point.Normal)],
            UV = uvs,
            Triangles = [.. corners.SelectMany(i => (int[])[i + stride, i, i + 1, i + stride, i + 1, i + stride + 1])],
        };
    }

    static Vector3 Around(float share)
    {
        var (sin, cos) = MathF.SinCos(share * MathF.Tau);
        return new(-sin, 0, cos);
    }

    static MeshData Face(Vector3 normal, Vector3 up, float distance)
    {
        var right = Vector3.Cross(normal, up);
        return Grid(1, 1, uv => (normal * distance + right * (uv.X - 0.5f) + up * (0.5f - uv.Y), normal));
    }

    static MeshData Join(params ReadOnlySpan<MeshData> parts)
    {
        var whole = new MeshData();
        foreach (var part in parts)
        {
            int first = whole.Vertices.Length;
            whole.Triangles = [.. whole.Triangles, .. part.Triangles.Select(index => index + first)];
            whole.Vertices = [.. whole.Vertices, .. part.Vertices];
            whole.Normals = [.. whole.Normals, .. part.Normals];
            whole.UV = [.. whole.UV, .. part.UV];
        }
        return whole;
    }
}
