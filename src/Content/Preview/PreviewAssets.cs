using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>Loads the assets that a previewed tree names, straight from the sources.</summary>
sealed class PreviewAssets(Workspace workspace)
{
    readonly Dictionary<string, object?> _loaded = [];

    public object? Find(string key, Type wanted)
    {
        if (_loaded.TryGetValue(key, out object? known)) return known;
        _loaded[key] = null; // A template that names itself ends here.
        if (workspace.Assets.Find(key) is { } asset) workspace.Problems.Try(asset.Location, () => _loaded[key] = Load(asset));
        return _loaded[key];
    }

    object? Load(Asset asset) => asset switch
    {
        TreeAsset tree => ObjectMapReader.Read(tree.CompilePreview(), new SceneObject("templates", active: false), Find),
        // The preview is silent, and a score takes long to render.
        { Placeholder: SoundClip } => null,
        // The game's own tasks need a game around them.
        BehaviourAsset => null,
        _ => AssetKind.OfKey(asset.Key)?.Read(asset.Key, asset.Compile(), (link, wanted) => Find(link.Name!, wanted)),
    };
}
