namespace Kelvarin.Game;

public static class GameObjectExtension
{
    public static bool Contains(this int mask, int layer) => (mask & 1 << (layer & 31)) != 0;

    /// <summary>Also true for a name that no layer has.</summary>
    public static bool Contains(this int mask, string layerName) => (mask | Layers.Mask(layerName)) == mask;

    /// <summary>Names from the top of the tree, joined by dots.</summary>
    public static string DottedPath(this SceneObject obj) => obj.Path.Replace('/', '.');

    /// <summary>Whose assets these are that the object uses.</summary>
    public static IAssetRoot GetAssetRoot(this SceneObject obj) => (obj.Get<IAssetNode>() ?? obj.Add<AssetNodeWidget>()).AssetRoot;
}
