/*
 * Builds the mesh of a model from its skins and blocks. Build meshes the skins in parallel, then
 * appends them and the blocks on one thread to shared vertex and triangle lists, and ToData
 * converts the result. The order of vertices thus doesn't depend on which skin finishes first.
 */
using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>A vertex in the units of the drawings.</summary>
readonly record struct ModelVertex(Vector3 Position, Vector3 Normal, Vector2 Uv, Color Color, BoneWeight Weight, MeshSurface Surface);

/// <summary>Joins the skins and blocks of a model into one mesh in the engine's units.</summary>
sealed class MeshBuilder
{
    readonly List<ModelVertex> _vertices = [];
    readonly List<int> _triangles = [];

    /// <exception cref="ContentException">A skin can't be meshed.</exception>
    public static MeshData Build(ModelSource model, PaintAtlas atlas)
    {
        var mesh = new MeshBuilder();
        // Each iteration writes just its own element, so no lock is needed.
        var skins = new (ModelVertex[] Vertices, int[] Triangles)[model.Skins.Count];
        try
        {
            Parallel.For(0, skins.Length, i => skins[i] = MeshSkin(model, model.Skins[i], atlas));
        }
        catch (AggregateException e) when (e.Flatten().InnerException is ContentException mistake)
        {
            // Parallel.For wraps exceptions. Unwrapping the first lets callers catch a
            // ContentException as documented; other kinds stay wrapped.
            throw mistake;
        }
        foreach (var (vertices, triangles) in skins) mesh.Add(vertices, triangles);
        foreach (var block in model.Blocks) block.AddTo(mesh);
        return mesh.ToData(model);
    }

    /// <param name="triangles">Indices into these vertices.</param>
    public void Add(IEnumerable<ModelVertex> vertices, int[] triangles)
    {
        // Must be read before the vertices are added. With 10 vertices present, the triangle 0, 2,
        // 1 becomes 10, 12, 11.
        int first = _vertices.Count;
        _triangles.AddRange(triangles.Select(corner => first + corner));
        _vertices.AddRange(vertices);
    }

    /// <summary>
    /// Runs on several threads at once, so it must not change the model or the atlas, which they
    /// share.
    /// </summary>
    static (ModelVertex[], int[]) MeshSkin(ModelSource model, Skin skin, PaintAtlas atlas)
    {
        var surface = MeshSimplifier.Simplify(SurfaceNets.Mesh(skin), skin.Tolerance);
        var baker = new VertexBaker(model, skin, atlas);
        // Triangles index the points, so each point needs a normal: Zip would drop the rest and
        // leave indices without a vertex.
        return ([.. surface.Points.Zip(surface.Normals, baker.Bake)], surface.Triangles);
    }

    /// <summary>
    /// The vertex arrays all follow the order of one list, which keeps the triangle indices valid
    /// for each. Those that the model doesn't need stay empty. A bind pose moves its bone to the
    /// origin: a bone at (0, 2, 0) gets a translation by (0, -2, 0).
    /// </summary>
    MeshData ToData(ModelSource model) => new()
    {
        Vertices = [.. _vertices.Select(vertex => ModelConventions.ToEngine(vertex.Position))],
        Normals = [.. _vertices.Select(vertex => ModelConventions.ToEngineAxes(vertex.Normal))],
        UV = [.. _vertices.Select(vertex => vertex.Uv)],
        Colors = [.. _vertices.Select(vertex => vertex.Color)],
        Surfaces = model.Skins.Count > 0 ? [.. _vertices.Select(vertex => vertex.Surface)] : [],
        BoneWeights = model.IsSkinned ? [.. _vertices.Select(vertex => vertex.Weight)] : [],
        Bindposes = model.IsSkinned ? [.. model.Bones.Select(bone => Matrix4x4.CreateTranslation(-bone.Position))] : [],
        Triangles = [.. _triangles],
    };
}
