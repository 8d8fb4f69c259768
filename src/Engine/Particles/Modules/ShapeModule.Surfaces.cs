using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>The parts of a mesh from which particles start.</summary>
public enum MeshShapeType { Triangle, Edge, Vertex }

// Shapes that are given by a mesh or a sprite.
partial class ShapeModule
{
    Mesh? _measuredMesh;

    /// <summary>For each triangle of <see cref="_measuredMesh"/>, its area and that of all before it.</summary>
    float[] _areas = [];

    [Stored] public Mesh? Mesh { get; set; }

    /// <summary>Its mesh is used in place of <see cref="Mesh"/>, where the renderer stands and as its bones pose it.</summary>
    [Stored] public MeshRenderer? MeshRenderer { get; set; }

    [Stored] public MeshShapeType MeshShapeType { get; set; }

    /// <summary>Only the sub-mesh of this material slot emits; null uses the whole mesh.</summary>
    [Stored] public int? MeshMaterialIndex { get; set; }

    /// <summary>Multiplies the start colour with the colour of the mesh's vertices.</summary>
    [Stored] public bool UseMeshColors { get; set; }

    /// <summary>Starts particles this far above the mesh's surface.</summary>
    [Stored] public float NormalOffset { get; set; }

    [Stored] public Sprite? Sprite { get; set; }

    /// <summary>Its sprite is used in place of <see cref="Sprite"/>, where the renderer stands.</summary>
    [Stored] public SpriteRenderer? SpriteRenderer { get; set; }

    ShapePoint OnMesh(ParticleSystem system, float along)
    {
        var renderer = MeshRenderer.Live();
        if ((renderer?.Mesh ?? Mesh) is not { IsDestroyed: false, Triangles.Length: > 0 } mesh) return new() { IsClipped = true };

        var indices = IndicesOf(mesh);
        if (indices.Count == 0) return new() { IsClipped = true };

        var random = system.Random;
        int first = TriangleAt(mesh, indices.First / 3, indices.Count / 3, along) * 3;
        int corner = (int)(random.Next() * 3);
        ref readonly var a = ref mesh.Vertices[mesh.Triangles[first + corner]];
        ref readonly var b = ref mesh.Vertices[mesh.Triangles[first + (corner + 1) % 3]];
        ref readonly var c = ref mesh.Vertices[mesh.Triangles[first + (corner + 2) % 3]];
        float toB = MeshShapeType == MeshShapeType.Vertex ? 0 : random.Next();
        float toC = MeshShapeType == MeshShapeType.Triangle ? random.Next() : 0;
        if (toB + toC > 1) (toB, toC) = (1 - toB, 1 - toC);
        float toA = 1 - toB - toC;

        var normal = (a.Normal * toA + b.Normal * toB + c.Normal * toC).DirectionOr(Vector3.UnitY);
        var point = new ShapePoint(a.Position * toA + b.Position * toB + c.Position * toC + normal * NormalOffset, normal)
        {
            Uv = a.Uv * toA + b.Uv * toB + c.Uv * toC,
            Color = UseMeshColors ? Color.FromRgba(a.Color) : Color.White,
        };
        return renderer is null ? point : Placed(point, renderer.VertexToWorld(mesh.Triangles[first + corner]), system);
    }

    (int First, int Count) IndicesOf(Mesh mesh)
    {
        if (MeshMaterialIndex is not { } slot) return (0, mesh.Triangles.Length);
        return (uint)slot < (uint)mesh.SubMeshes.Length ? mesh.RangeOf(slot) : default;
    }

    /// <summary>Chooses by area, so that a finely meshed part gets no more particles than a coarse one.</summary>
    int TriangleAt(Mesh mesh, int first, int count, float along)
    {
        if (_measuredMesh != mesh)
        {
            (_measuredMesh, _areas) = (mesh, new float[mesh.Triangles.Length / 3]);
            float sum = 0;
            for (int i = 0; i < _areas.Length; i++)
                _areas[i] = sum += Vector3.Cross(Corner(i, 1) - Corner(i, 0), Corner(i, 2) - Corner(i, 0)).Length();
        }
        var areas = _areas.AsSpan(first, count);
        int found = areas.BinarySearch(float.Lerp(first > 0 ? _areas[first - 1] : 0, areas[^1], along));
        return first + Math.Min(found < 0 ? ~found : found, count - 1);

        Vector3 Corner(int triangle, int corner) => mesh.Vertices[mesh.Triangles[triangle * 3 + corner]].Position;
    }

    ShapePoint OnSprite(ParticleSystem system)
    {
        var renderer = SpriteRenderer.Live();
        if ((renderer?.Sprite ?? Sprite) is not { IsDestroyed: false, Texture.IsDestroyed: false } sprite)
            return new() { IsClipped = true };

        var share = new Vector2(system.Random.Next(), system.Random.Next());
        var position = new Vector3(sprite.WorldArea.Min + share * sprite.WorldArea.Size, 0);
        if (renderer is not null) position *= new Vector3(renderer.FlipX ? -1 : 1, renderer.FlipY ? -1 : 1, 1);
        var point = new ShapePoint(position, Vector3.UnitY) { Uv = new(share.X, 1 - share.Y) };
        point = Tinted(point, sprite.Texture, sprite.Uv.Min + point.Uv * sprite.Uv.Size);
        return renderer is null ? point : Placed(point, renderer.Transform.ToWorld, system);
    }

    /// <summary>Takes a point from a renderer's space to the emitter's.</summary>
    static ShapePoint Placed(ShapePoint point, in Matrix4x4 toWorld, ParticleSystem system)
    {
        var toEmitter = toWorld * system.Transform.FromWorld;
        return point with
        {
            Position = Vector3.Transform(point.Position, toEmitter),
            Direction = Vector3.TransformNormal(point.Direction, toEmitter),
        };
    }
}

/// <summary>Reads a texture's pixels on the processor.</summary>
static class TextureSampling
{
    /// <summary>The colour at a place from 0,0 (upper left) to 1,1, without alpha multiplied in.</summary>
    public static Color ColorAt(Texture texture, Vector2 uv, bool isBilinear)
    {
        var at = uv * new Vector2(texture.Width, texture.Height) - new Vector2(isBilinear ? 0.5f : 0);
        int x = (int)MathF.Floor(at.X), y = (int)MathF.Floor(at.Y);
        var color = Pixel(texture, x, y);
        if (isBilinear)
        {
            var upper = Color.Lerp(color, Pixel(texture, x + 1, y), at.X - x);
            var lower = Color.Lerp(Pixel(texture, x, y + 1), Pixel(texture, x + 1, y + 1), at.X - x);
            color = Color.Lerp(upper, lower, at.Y - y);
        }
        return color.A > 0 ? new(color.R / color.A, color.G / color.A, color.B / color.A, color.A) : color;
    }

    static Color Pixel(Texture texture, int x, int y)
    {
        int index = Math.Clamp(y, 0, texture.Height - 1) * texture.Width + Math.Clamp(x, 0, texture.Width - 1);
        if (texture.Format == TextureFormat.Color) return Color.FromRgba(BitConverter.ToUInt32(texture.Pixels, index * 4));
        float coverage = texture.Pixels[index] / 255f;
        return new(coverage, coverage, coverage, coverage);
    }
}
