using System.Numerics;

namespace Kelvarin.Engine;

public record struct MeshVertex(Vector3 Position, Vector3 Normal, Vector2 Uv, uint Color);

/// <summary>Triangles in a space of their own. Changing them needs a new mesh.</summary>
public sealed class Mesh(string name, MeshVertex[] vertices, int[] triangles) : IDisposable
{
    public string Name { get; set; } = name;
    public MeshVertex[] Vertices { get; } = vertices;
    public int[] Triangles { get; } = triangles;
    public bool IsGone { get; private set; }

    /// <summary>The renderer's own record; it belongs to the thread that draws.</summary>
    public object? Device { get; set; }

    public void Dispose() => IsGone = true;
}
