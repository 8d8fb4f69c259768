using Kelvarin.Engine;
using Script.AssetManagers;

namespace Kelvarin.Game;

/// <summary>Owns what it loads, until it is destroyed.</summary>
public partial class AssetRootWidget : Component, IAssetRoot
{
    public virtual HashSet<string>? Requires { get; set; }
    public virtual IAssetRoot AssetRoot => this;

    protected override void OnDestroy() => AssetManager.Release(this);
}
