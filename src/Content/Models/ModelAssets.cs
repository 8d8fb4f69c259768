using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>Each model gives a mesh and a material of its name, and a texture with its paint.</summary>
sealed class ModelKind : IAssetKind
{
    public IEnumerable<Asset> Find(Workspace workspace) => workspace.Models.All.SelectMany(IEnumerable<Asset> (model) =>
        [new ModelMeshAsset(workspace, model), new ModelPaintAsset(workspace, model), new ModelMaterialAsset(workspace, model)]);
}

/// <summary>
/// Parts are shared between files, so the key is made of the resolved source and only models that differ are compiled again.
/// </summary>
abstract class ModelAsset(Workspace workspace, Model model, string prefix, string name) : Asset(prefix, name, model.Element.Location)
{
    protected Workspace Workspace => workspace;
    protected Model Model => model;

    public override IEnumerable<string> Files => [];
    public override IEnumerable<string>? CacheKeySources => [.. workspace.Models.Files.Union(model.Atlas.Sources).Union([Palette.File])];
}

sealed class ModelMeshAsset(Workspace workspace, Model model) : ModelAsset(workspace, model, "msh", model.Name)
{
    /// <summary>Raise it when the same source gives another mesh.</summary>
    const int MesherVersion = 2;

    public override string CacheKey =>
        Workspace.Content.Hash([Palette.File], $"{MesherVersion}", Model.Source.GeometryKey, Model.Atlas.LayoutKey);

    public override IStoredReference Placeholder { get; } = new Mesh(model.Name, [], []);

    public override byte[] Compile() =>
        BuildCache.Get($"mesh {CacheKey}", () => Serializer.Write(MeshBuilder.Build(Model.Source, Model.Atlas)));
}

sealed class ModelPaintAsset(Workspace workspace, Model model) : ModelAsset(workspace, model, "tex2", model.Name + Suffix)
{
    public const string Suffix = "_paint";

    /// <summary>Raise it when the same paint gives another texture.</summary>
    const int PainterVersion = 1;

    public override string CacheKey => $"{PainterVersion} {Model.Atlas.ContentKey}";

    public override IStoredReference Placeholder { get; } = new Texture(model.Name + Suffix, 1, 1);

    public override byte[] Compile() => BuildCache.Get($"paint {CacheKey}", () => Serializer.Write(Model.Atlas.Render()));
}

sealed class ModelMaterialAsset(Workspace workspace, Model model) : ModelAsset(workspace, model, "mat", model.Name)
{
    string Shader => Model.Element["shader"] ?? "toon";
    string? TextureName => Model.Element["texture"] ?? (Model.Atlas.IsEmpty ? null : Name + ModelPaintAsset.Suffix);

    // Keyed by the files, since a key that is computed in every build must not read the model.
    public override IEnumerable<string> Files => Workspace.Models.Files;
    public override string CacheKey => base.CacheKey + Workspace.NamesKey;
    public override IEnumerable<string>? CacheKeySources => null;

    public override IStoredReference Placeholder { get; } = new Material(model.Name, "toon");

    public override byte[] Compile()
    {
        if (!ShaderSource.Names.Contains(Shader))
            throw Model.Element.Mistake("shader", $"must be one of {string.Join(", ", ShaderSource.Names)}");
        if (Model.Element["texture"] is not null && !Model.Atlas.IsEmpty)
            throw Model.Element.Mistake("texture", "can't be used with <paint>");
        var data = new MaterialData { Shader = Shader };
        if (TextureName is { } name)
            data.Textures = [new(Material.Picture, (Texture)Workspace.Assets.Find(typeof(Texture), name, Location), default, Vector2.One)];
        return Serializer.Write(data, target => new StoredLink(Workspace.Assets.KeyOf(target)!));
    }
}
