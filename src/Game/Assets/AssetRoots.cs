namespace Kelvarin.Game;

/// <summary>Something on the screen that belongs to an asset root.</summary>
public interface IAssetNode
{
    /// <summary>Whose assets these are that the node loads.</summary>
    IAssetRoot AssetRoot { get; }
}

/// <summary>Holds assets by their keys until <see cref="AssetManager.Release"/>, each one once.</summary>
public interface IAssetRoot : IAssetNode
{
    /// <summary>None holds nothing yet.</summary>
    HashSet<string>? Requires { get; set; }
}

/// <summary>An asset root that belongs to code: whoever makes it must release it.</summary>
public sealed class VirtualAssetRoot(HashSet<string>? requires = null) : IAssetRoot
{
    public HashSet<string>? Requires { get; set; } = requires;
    public IAssetRoot AssetRoot => this;
}
