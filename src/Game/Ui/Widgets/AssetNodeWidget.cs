namespace Kelvarin.Game;

/// <summary>Finds the asset root that it belongs to once, up the tree, and remembers it.</summary>
public partial class AssetNodeWidget : Component, IAssetNode
{
    IAssetRoot? _root;

    public virtual IAssetRoot AssetRoot => _root ??= AssetManager.GetRootWindow(Transform);
}
