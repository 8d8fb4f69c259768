using Kelvarin.Engine;

namespace Kelvarin.Platform;

/// <summary>Consecutive triangles that are drawn with the same code.</summary>
/// <param name="First">An index into the mesh's buffer of triangles.</param>
/// <param name="Count">Three for each triangle.</param>
readonly record struct TriangleRun(ShaderSwitches Needs, int First, int Count);

/// <summary>
/// Sorts a mesh's triangles by what its shader must compute for them. A software driver runs all code of a shader for every pixel, so
/// the few triangles that show paint or facets would slow down the others.
/// </summary>
static class TriangleRuns
{
    /// <summary>Less paint changes no colour.</summary>
    const float LeastPaint = 1 / 512f;

    const ShaderSwitches Everything = ShaderSwitches.Painted | ShaderSwitches.Faceted;

    static readonly ShaderSwitches[] _kinds = [ShaderSwitches.None, ShaderSwitches.Painted, ShaderSwitches.Faceted, Everything];

    /// <param name="isSplit">Otherwise each sub-mesh is one run with all code, so that all such meshes share a compiled shader.</param>
    /// <returns>The triangles in their new order, and the runs of each sub-mesh.</returns>
    public static (int[] Triangles, TriangleRun[][] Runs) Of(Mesh mesh, bool isSplit)
    {
        var needs = new ShaderSwitches[mesh.Triangles.Length / 3];
        for (int i = 0; i < mesh.Triangles.Length; i++) needs[i / 3] |= isSplit ? NeedsOf(mesh, mesh.Triangles[i]) : Everything;

        int[] sorted = new int[mesh.Triangles.Length];
        var runs = new TriangleRun[mesh.SubMeshes.Length][];
        int next = 0;
        for (int i = 0; i < runs.Length; i++)
        {
            var (first, count) = mesh.RangeOf(i);
            var found = new List<TriangleRun>();
            foreach (var kind in _kinds)
            {
                int start = next;
                for (int corner = first; corner < first + count; corner += 3)
                {
                    if (needs[corner / 3] != kind) continue;
                    mesh.Triangles.AsSpan(corner, 3).CopyTo(sorted.AsSpan(next));
                    next += 3;
                }
                if (next > start) found.Add(new(kind, start, next - start));
            }
            runs[i] = [.. found];
        }
        return (sorted, runs);
    }

    static ShaderSwitches NeedsOf(Mesh mesh, int vertex)
    {
        var surface = mesh.Surfaces.Length > 0 ? mesh.Surfaces[vertex] : MeshSurface.Plain;
        return (surface.Paint > LeastPaint ? ShaderSwitches.Painted : 0) | (surface.Facets > 0 ? ShaderSwitches.Faceted : 0);
    }
}
