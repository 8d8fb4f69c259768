namespace Kelvarin.Game;

/// <summary>A screen element that belongs to an asset root.</summary>
public interface IAssetNode
{
    /// <summary>The root that holds the assets which this node loads.</summary>
    IAssetRoot AssetRoot { get; }
}

/// <summary>Keeps assets loaded, by key, until <see cref="AssetManager.Release"/>. It holds each asset once.</summary>
public interface IAssetRoot : IAssetNode
{
    /// <summary>The keys it holds; null if there are none yet.</summary>
    HashSet<string>? Requires { get; set; }
}

/// <summary>An asset root owned by code; whoever creates it must release it.</summary>
public sealed class VirtualAssetRoot(HashSet<string>? requires = null) : IAssetRoot
{
    public HashSet<string>? Requires { get; set; } = requires;
    public IAssetRoot AssetRoot => this;
}
