using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>A sharp-edged box or pyramid of a few triangles that stands on its origin, for scenery that needs hundreds of them.</summary>
sealed class Block(Element source, Matrix4x4 toModel, Color fill, int bone)
{
    public static readonly string[] Attributes = ["size", "taper", "tile", "shade"];

    /// <summary>Where the baked light comes from: above, and from the front left.</summary>
    static readonly Vector3 ToLight = Vector3.Normalize(new(-0.6f, -0.7f, 0.4f));

    /// <summary>The corners of the base, in order around it.</summary>
    static readonly Vector3[] Corners = [new(-0.5f, 0, 0.5f), new(0.5f, 0, 0.5f), new(0.5f, 0, -0.5f), new(-0.5f, 0, -0.5f)];

    /// <summary>Faces without a tile take their colour from the texture's upper left corner.</summary>
    static readonly Vector2 PlainUv = new(0.004f);

    readonly Vector3 _size = source.Extent("size");
    readonly float _topScale = 1 - Math.Clamp(source.Number("taper"), 0, 1);
    readonly float _tile = source.Number("tile"), _shade = source.Number("shade");

    public void AddTo(MeshBuilder mesh)
    {
        Vector3[] bottom = [.. Corners.Select(corner => corner * _size)];
        Vector3[] top = [.. bottom.Select(corner => corner * _topScale - Vector3.UnitY * _size.Y)];
        float around = 0;
        for (int side = 0; side < 4; side++)
        {
            int next = (side + 1) % 4;
            float end = around + Vector3.Distance(bottom[side], bottom[next]);
            Vector2[] onWall = [new(around, 0), new(end, 0), new(end, -_size.Y), new(around, -_size.Y)];
            AddFace(mesh, [bottom[side], bottom[next], top[next], top[side]], _tile > 0 ? [.. onWall.Select(uv => uv / _tile)] : null);
            around = end;
        }
        if (_topScale > 0) AddFace(mesh, top, null);
    }

    void AddFace(MeshBuilder mesh, Vector3[] corners, Vector2[]? uvs)
    {
        Vector3[] points = [.. corners.Select(corner => Vector3.Transform(corner, toModel))];
        bool isMirrored = toModel.GetDeterminant() < 0;
        var normal = Vector3.Normalize(Vector3.Cross(points[2] - points[0], points[1] - points[0])) * (isMirrored ? -1 : 1);
        float light = 1 - _shade * (1 - Vector3.Dot(normal, ToLight)) / 2;
        var color = Color.Lerp(Color.Black, fill, light);
        var weight = new BoneWeight(bone, 0, 0, 0, Vector4.UnitX);
        int[] triangles = isMirrored ? [0, 1, 2, 0, 2, 3] : [0, 2, 1, 0, 3, 2];
        var vertices = points.Select((point, i) => new ModelVertex(point, normal, uvs?[i] ?? PlainUv, color, weight, default));
        mesh.Add(vertices, _topScale > 0 ? triangles : triangles[..3]);
    }
}
