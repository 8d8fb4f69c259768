using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>A mesh as the archive keeps it. Each per-vertex list is either empty or as long as <see cref="Vertices"/>.</summary>
public sealed partial class MeshData
{
    [Stored] public Vector3[] Vertices = [];
    [Stored] public Vector3[] Normals = [];
    [Stored] public Vector2[] UV = [];
    [Stored] public Color[] Colors = [];
    [Stored] public MeshSurface[] Surfaces = [];
    [Stored] public BoneWeight[] BoneWeights = [];

    /// <summary>Three vertex indices for each triangle, clockwise when seen from outside.</summary>
    [Stored] public int[] Triangles = [];

    /// <summary>How many indices each material draws; empty means one material for all.</summary>
    [Stored] public int[] SubMeshes = [];

    /// <summary>For each bone, the matrix from the mesh's space to the bone's space in the rest pose.</summary>
    [Stored] public Matrix4x4[] Bindposes = [];

    /// <summary>Null: the box around the vertices.</summary>
    [Stored] public Bounds? Bounds;

    public Mesh ToMesh(string name)
    {
        foreach (int count in (ReadOnlySpan<int>)[Normals.Length, UV.Length, Colors.Length, Surfaces.Length, BoneWeights.Length])
        {
            if (count != 0 && count != Vertices.Length)
                throw new StoredException($"the mesh \"{name}\" has {count} values for {Vertices.Length} vertices");
        }
        var vertices = new MeshVertex[Vertices.Length];
        for (int i = 0; i < vertices.Length; i++)
        {
            var normal = Normals.Length > 0 ? Normals[i] : Vector3.UnitZ;
            vertices[i] = new(Vertices[i], normal, UV.Length > 0 ? UV[i] : default, Colors.Length > 0 ? Colors[i].Rgba : uint.MaxValue);
        }
        var mesh = new Mesh(name, vertices, Triangles)
        {
            SubMeshes = SubMeshes.Length > 0 ? SubMeshes : [Triangles.Length],
            Surfaces = Surfaces,
            Skin = BoneWeights.Length > 0 ? new MeshSkin(vertices, BoneWeights, Bindposes) : null,
        };
        if (Bounds is { } bounds) mesh.Bounds = bounds;
        return mesh;
    }
}
