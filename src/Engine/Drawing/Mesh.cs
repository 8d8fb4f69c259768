using System.Numerics;
using System.Runtime.InteropServices;
using Kelvarin.Data;

namespace Kelvarin.Engine;

[StructLayout(LayoutKind.Sequential, Pack = 4)]
public record struct MeshVertex(Vector3 Position, Vector3 Normal, Vector2 Uv, uint Color);

/// <summary>What the toon shader knows of a vertex beyond its colour. Amounts run from 0 to 1.</summary>
/// <param name="Glow">How far it ignores shading.</param>
/// <param name="Facets">1 shades each triangle flat.</param>
/// <param name="Outline">A factor for the outline's width.</param>
/// <param name="Occlusion">How much light from above is blocked.</param>
/// <param name="Paint">How much of the material's picture shows.</param>
/// <param name="MoodStep">What one step of the material's _Mood adds to the texture coordinate u.</param>
[Stored, StructLayout(LayoutKind.Sequential, Pack = 4)]
public readonly partial record struct MeshSurface(
    float Glow, float Gloss, float Facets, float Outline, float Occlusion, float Paint, float MoodStep)
{
    /// <summary>For meshes without surfaces.</summary>
    public static MeshSurface Plain => new(0, 0, 0, 1, 0, 1, 0);
}

/// <summary>The four bones that move a vertex. The weights add up to 1.</summary>
[Stored, StructLayout(LayoutKind.Sequential, Pack = 4)]
public readonly partial record struct BoneWeight(int Bone0, int Bone1, int Bone2, int Bone3, Vector4 Weights)
{
    public int Bone(int index) => index switch { 0 => Bone0, 1 => Bone1, 2 => Bone2, _ => Bone3 };
}

/// <summary>Immutable triangles in a local space. A front face runs clockwise when seen from outside.</summary>
public sealed class Mesh : IStoredReference, IDisposable
{
    public Mesh(string name, MeshVertex[] vertices, int[] triangles)
    {
        (Name, Vertices, Triangles) = (name, vertices, triangles);
        // A driver that reads past the end of a buffer crashes the whole program.
        if (triangles.Length % 3 != 0 || triangles.AsSpan().ContainsAnyExceptInRange(0, vertices.Length - 1)
            || (vertices.Length == 0 && triangles.Length > 0))
            throw new ArgumentException($"The triangles of {name} don't fit its {vertices.Length} vertices");
        SubMeshes = [triangles.Length];
        if (vertices.Length == 0) return;
        var (min, max) = (vertices[0].Position, vertices[0].Position);
        foreach (ref readonly var vertex in vertices.AsSpan())
            (min, max) = (Vector3.Min(min, vertex.Position), Vector3.Max(max, vertex.Position));
        Bounds = Bounds.FromMinMax(min, max);
    }

    public string Name { get; set; }
    public MeshVertex[] Vertices { get; }

    /// <summary>Three vertex indices for each triangle.</summary>
    public int[] Triangles { get; }

    /// <summary>How many entries of <see cref="Triangles"/> each material slot draws, one run after the other.</summary>
    public int[] SubMeshes
    {
        get;
        init => field = value.All(count => count >= 0 && count % 3 == 0) && value.Sum(count => (long)count) == Triangles.Length
            ? value
            : throw new ArgumentException($"The sub-meshes of {Name} don't add up to its {Triangles.Length} indices");
    }

    /// <summary>Empty, or one for each vertex.</summary>
    public MeshSurface[] Surfaces
    {
        get;
        init => field = value.Length == 0 || value.Length == Vertices.Length
            ? value
            : throw new ArgumentException($"{Name} has {value.Length} surfaces for {Vertices.Length} vertices");
    } = [];

    /// <summary>Null for a rigid mesh.</summary>
    public MeshSkin? Skin
    {
        get;
        init => field = value is null || value.Weights.Length == Vertices.Length
            ? value
            : throw new ArgumentException($"{Name} has {value.Weights.Length} bone weights for {Vertices.Length} vertices");
    }

    public Bounds Bounds { get; internal set; }
    public bool IsDestroyed { get; private set; }

    /// <summary>The renderer's record of this mesh; only the drawing thread uses it.</summary>
    public object? Device { get; set; }

    /// <summary>The first index and the number of indices of a sub-mesh.</summary>
    public (int First, int Count) RangeOf(int subMesh)
    {
        int first = 0;
        for (int i = 0; i < subMesh; i++) first += SubMeshes[i];
        return (first, SubMeshes[subMesh]);
    }

    public void Dispose() => IsDestroyed = true;
}
