/*
 * Offers four meshes that are computed by MeshShapes and not read from content. Each ShapeAsset
 * holds the function that makes its data, and uses it for both the placeholder and the stored
 * bytes.
 */
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>The basic meshes that need no source.</summary>
sealed class ShapeKind : IAssetKind
{
    public IEnumerable<Asset> Find(Workspace workspace) =>
    [
        new ShapeAsset("unit_quad", MeshShapes.Quad),
        new ShapeAsset("unit_cube", MeshShapes.Cube),
        new ShapeAsset("unit_sphere", MeshShapes.Sphere),
        new ShapeAsset("unit_cylinder", MeshShapes.Cylinder),
    ];

    sealed class ShapeAsset(string name, Func<MeshData> make) : Asset("msh", name, new("models", 0))
    {
        /// <summary>
        /// Built at the first request and then kept, so everyone who asks gets the same Mesh
        /// object.
        /// </summary>
        readonly Lazy<Mesh> _placeholder = new(() => make().ToMesh(name));

        public override IEnumerable<string> Files => [];
        public override IStoredReference Placeholder => _placeholder.Value;
        public override byte[] Compile() => Serializer.Write(make());
    }
}
