using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>Loads what a shown tree names, straight from the sources.</summary>
sealed class LiveAssets(Workspace workspace, World world)
{
    readonly Dictionary<string, object?> _loaded = [];

    public object? Find(string key, Type wanted)
    {
        if (_loaded.TryGetValue(key, out object? known)) return known;
        _loaded[key] = null; // A template that names itself ends here.
        return _loaded[key] = workspace.Problems.Try(() => Load(key));
    }

    object? Load(string key) => workspace.Assets.Find(key) switch
    {
        null => null,
        TreeAsset tree => ObjectMapReader.Read(tree.CompileLooks(), new SceneObject("templates", active: false), Find),
        { StandIn: Sprite } sprite => ToSprite(key, Serializer.Read<SpriteData>(sprite.Compile())),
        { StandIn: Texture } texture => Serializer.Read<Texture2Data>(texture.Compile()).ToTexture(key),
        { StandIn: Font font } => font,
        { StandIn: AnimatorController animator } => animator,
        _ => null,
    };

    Sprite ToSprite(string key, SpriteData data) => data.ToSprite(data.ToTexture(key), world.Part<Pictures>());
}
