using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>A mesh as the archive keeps it. Each list but the first may be empty; otherwise it has an entry for each vertex.</summary>
public sealed partial class MeshData
{
    [Stored] public Vector3[] Vertices = [];
    [Stored] public Vector3[] Normals = [];
    [Stored] public Vector2[] UV = [];
    [Stored] public Color[] Colors = [];

    /// <summary>Three vertex numbers for each.</summary>
    [Stored] public int[] Triangles = [];

    public Mesh ToMesh(string name)
    {
        foreach (int count in (ReadOnlySpan<int>)[Normals.Length, UV.Length, Colors.Length])
            if (count != 0 && count != Vertices.Length)
                throw new StoredException($"the mesh \"{name}\" has {count} values for {Vertices.Length} vertices");
        var vertices = new MeshVertex[Vertices.Length];
        for (int i = 0; i < vertices.Length; i++)
            vertices[i] = new(Vertices[i], Normals.Length > 0 ? Normals[i] : Vector3.UnitZ, UV.Length > 0 ? UV[i] : default,
                Colors.Length > 0 ? Colors[i].Rgba : uint.MaxValue);
        return new Mesh(name, vertices, Triangles);
    }
}
