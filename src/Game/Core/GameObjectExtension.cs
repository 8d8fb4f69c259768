namespace Kelvarin.Game;

public static class GameObjectExtension
{
    public static bool Contains(this int mask, int layer) => (mask & 1 << (layer & 31)) != 0;

    /// <summary>Whether the mask contains the layer; also true for an unknown layer name.</summary>
    public static bool Contains(this int mask, string layerName) => (mask | Layers.Mask(layerName)) == mask;

    /// <summary>Returns the names from the root to this object, joined by dots.</summary>
    public static string DottedPath(this SceneObject obj) => obj.Path.Replace('/', '.');

    /// <summary>Returns the asset root that this object belongs to.</summary>
    public static IAssetRoot GetAssetRoot(this SceneObject obj) => (obj.Get<IAssetNode>() ?? obj.Add<AssetNodeWidget>()).AssetRoot;
}
