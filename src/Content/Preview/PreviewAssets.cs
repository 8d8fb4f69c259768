using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>Loads what a shown tree names, straight from the sources.</summary>
sealed class PreviewAssets(Workspace workspace, World world)
{
    readonly Dictionary<string, object?> _loaded = [];

    public object? Find(string key, Type wanted)
    {
        if (_loaded.TryGetValue(key, out object? known)) return known;
        _loaded[key] = null; // A template that names itself ends here.
        if (workspace.Assets.Find(key) is { } asset) workspace.Problems.Try(asset.Location, () => _loaded[key] = Load(asset, key));
        return _loaded[key];
    }

    object? Load(Asset asset, string key) => asset switch
    {
        TreeAsset tree => ObjectMapReader.Read(tree.CompilePreview(), new SceneObject("templates", active: false), Find),
        { Placeholder: Sprite } sprite => ToSprite(key, Serializer.Read<SpriteData>(sprite.Compile())),
        { Placeholder: Texture } texture => Serializer.Read<Texture2Data>(texture.Compile()).ToTexture(key),
        { Placeholder: Material } material => Serializer.Read<MaterialData>(material.Compile(), Resolve).ToMaterial(key),
        { Placeholder: Font font } => font,
        { Placeholder: AnimatorController } animator => StoredObjects.Read<AnimatorController>(animator.Compile(), Resolve),
        _ => null,
    };

    object? Resolve(StoredLink link, Type wanted) => Find(link.Name!, wanted);

    Sprite ToSprite(string key, SpriteData data) => data.ToSprite(data.ToTexture(key), world.Part<Pictures>());
}
