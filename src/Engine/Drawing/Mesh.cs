using System.Numerics;
using System.Runtime.InteropServices;
using Kelvarin.Data;

namespace Kelvarin.Engine;

[StructLayout(LayoutKind.Sequential, Pack = 4)]
public record struct MeshVertex(Vector3 Position, Vector3 Normal, Vector2 Uv, uint Color);

/// <summary>Triangles in a space of their own. Changing them needs a new mesh.</summary>
public sealed class Mesh : IStoredReference, IDisposable
{
    public Mesh(string name, MeshVertex[] vertices, int[] triangles)
    {
        (Name, Vertices, Triangles) = (name, vertices, triangles);
        // A device that reads past the end takes the whole program down.
        if (triangles.Length % 3 != 0 || triangles.AsSpan().ContainsAnyExceptInRange(0, vertices.Length - 1))
            throw new ArgumentException($"The triangles of {name} don't fit its {vertices.Length} vertices");
        if (vertices.Length == 0) return;
        var (min, max) = (vertices[0].Position, vertices[0].Position);
        foreach (ref readonly var vertex in vertices.AsSpan())
            (min, max) = (Vector3.Min(min, vertex.Position), Vector3.Max(max, vertex.Position));
        Bounds = Bounds.FromMinMax(min, max);
    }

    public string Name { get; set; }
    public MeshVertex[] Vertices { get; }

    /// <summary>Three vertex numbers for each triangle; both sides are seen.</summary>
    public int[] Triangles { get; }

    public Bounds Bounds { get; }
    public bool IsDestroyed { get; private set; }

    /// <summary>The renderer's own record; it belongs to the thread that draws.</summary>
    public object? Device { get; set; }

    public void Dispose() => IsDestroyed = true;
}
