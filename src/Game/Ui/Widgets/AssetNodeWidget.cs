namespace Kelvarin.Game;

/// <summary>A component that finds its asset root among its ancestors on first use and caches it.</summary>
public partial class AssetNodeWidget : Component, IAssetNode
{
    IAssetRoot? _root;

    public virtual IAssetRoot AssetRoot => _root ??= AssetManager.GetRootWindow(Transform);
}
