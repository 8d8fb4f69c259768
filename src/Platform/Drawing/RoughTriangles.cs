using System.Numerics;
using Kelvarin.Engine;

namespace Kelvarin.Platform;

/// <summary>
/// Fewer triangles for the same shape, where only its silhouette shows and is small. Most of them would be less than a pixel large, and
/// cost a software driver as much as large ones.
/// </summary>
static class RoughTriangles
{
    /// <summary>The height in pixels of the largest view that they are good enough for.</summary>
    public const int LargestView = 128;

    /// <summary>The longest side of the mesh is divided into so many cells, and the vertices in a cell become one.</summary>
    const int Cells = 32;

    public static int[] Of(Mesh mesh)
    {
        var reach = mesh.Bounds.Extents;
        float scale = Cells / 2f / Math.Max(Math.Max(reach.X, reach.Y), Math.Max(reach.Z, 1e-6f));
        var kept = new Dictionary<(Vector3 Cell, int Bone), int>();
        int[] merged = new int[mesh.Vertices.Length];
        for (int i = 0; i < merged.Length; i++)
        {
            // Parts that move apart stay separate.
            var place = (Vector3.Round(mesh.Vertices[i].Position * scale), mesh.Skin?.Weights[i].Bone0 ?? 0);
            if (!kept.TryGetValue(place, out merged[i])) kept.Add(place, merged[i] = i);
        }
        var left = new List<int>();
        for (int i = 0; i < mesh.Triangles.Length; i += 3)
        {
            int a = merged[mesh.Triangles[i]], b = merged[mesh.Triangles[i + 1]], c = merged[mesh.Triangles[i + 2]];
            if (a != b && b != c && c != a) left.AddRange([a, b, c]);
        }
        return [.. left];
    }
}
