/*
 * Checks the index lists and runs that are computed from meshes before drawing, without a window
 * or a world. The tests cover the grouping of triangles by shader switches, the thinned-out
 * triangles of a sphere, and the choice of mipmaps for quads. Each one builds its geometry by hand
 * or from a basic shape and compares plain numbers.
 */
using System.Numerics;
using Kelvarin.Engine;
using Kelvarin.Platform;

namespace Kelvarin.Tests;

/// <summary>How a mesh's triangles are prepared for a software driver.</summary>
public sealed class TriangleTests
{
    static readonly MeshSurface Bare = new(0, 0, 0, 1, 0, 0, 0), Crystal = Bare with { Facets = 1 };

    [Fact]
    public void Triangles_are_grouped_by_what_they_need_within_their_sub_mesh()
    {
        // Four triangles of their own corners: bare, painted, bare in the first sub-mesh, a crystal in the second.
        var surfaces = new[] { Bare, MeshSurface.Plain, Bare, Crystal }.SelectMany(surface => Enumerable.Repeat(surface, 3));
        var mesh = new Mesh("test", new MeshVertex[12], [.. Enumerable.Range(0, 12)]) { SubMeshes = [9, 3], Surfaces = [.. surfaces] };

        var (triangles, runs) = TriangleRuns.Of(mesh, isSplit: true);
        // Triangles 0 and 2 are both bare and move together ahead of the painted one; the crystal
        // stays behind index 9, where its sub-mesh starts.
        Assert.Equal([0, 1, 2, 6, 7, 8, 3, 4, 5, 9, 10, 11], triangles);
        Assert.Equal([new(ShaderSwitches.None, 0, 6), new(ShaderSwitches.Painted, 6, 3)], runs[0]);
        Assert.Equal([new(ShaderSwitches.Faceted, 9, 3)], runs[1]);

        (triangles, runs) = TriangleRuns.Of(mesh, isSplit: false);
        Assert.Equal(mesh.Triangles, triangles);
        // Unsplit, the order stays and the run carries the switches of the whole mesh, even
        // Faceted, which only the second sub-mesh needs.
        Assert.Equal([new(ShaderSwitches.Painted | ShaderSwitches.Faceted, 0, 9)], runs[0]);
    }

    [Fact]
    public void Rough_triangles_keep_the_shape()
    {
        var sphere = MeshShapes.Sphere().ToMesh("sphere");
        int[] rough = RoughTriangles.Of(sphere);
        Assert.InRange(rough.Length, 3, sphere.Triangles.Length);
        Assert.InRange(VolumeOf(rough) / VolumeOf(sphere.Triangles), 0.95f, 1.05f);

        // The triple products add up to six times the enclosed volume; the factor cancels out in
        // the ratio.
        float VolumeOf(int[] triangles) => triangles.Chunk(3).Sum(corners => Vector3.Dot(sphere.Vertices[corners[0]].Position,
            Vector3.Cross(sphere.Vertices[corners[1]].Position, sphere.Vertices[corners[2]].Position)));
    }

    [Theory]
    [InlineData(50, 50, 0, false)]
    [InlineData(49, 50, 0, true)]
    [InlineData(50, 49, 0, true)]
    [InlineData(50, 50, 0.5f, true)] // Its far edge is smaller.
    public void Mipmaps_are_needed_below_half_size(float width, float height, float tilt, bool expected)
    {
        Vertex[] quad =
        [
            new() { Position = Vector3.Zero, Uv = Vector2.Zero },
            new() { Position = new(width, 0, tilt), Uv = Vector2.UnitX },
            new() { Position = new(width, height, tilt), Uv = Vector2.One },
            new() { Position = new(0, height, 0), Uv = Vector2.UnitY },
        ];
        var perspective = Matrix4x4.Identity;
        // This makes w = z + 1, so a tilt of 0.5 shrinks the far edge from 50 to 50 / 1.5, about
        // 33.
        perspective.M34 = 1;
        Vertex[] small = [.. quad.Select(corner => corner with { Position = corner.Position * 0.4f })];
        var texture = new Texture("test", 102, 102);
        // The second quad is 0.4 times as large and always needs mipmaps: it joins a first quad
        // that needs them too, giving 2, and otherwise the run ends after 1.
        Assert.Equal((expected, expected ? 2 : 1), TextureRuns.FirstAlike([.. quad, .. small], texture, perspective));
    }
}
