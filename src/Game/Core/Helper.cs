using System.Collections.Concurrent;

namespace Kelvarin.Game;

/// <summary>Shortcuts for loading windows and tables.</summary>
public static class Helper
{
    /// <summary>Cached so that looking up a loaded asset or table allocates nothing.</summary>
    static readonly ConcurrentDictionary<(string Prefix, string Name), string> _keys = [];

    /// <summary>An asset's key, under which it is stored: the prefix of its kind, a dot and its name, all in lower case.</summary>
    public static string getAssetName(string prefix, string name) =>
        _keys.GetOrAdd((prefix, name), static parts => $"{parts.Prefix}.{parts.Name}".ToLowerInvariant());

    public static MemoryStream getStream(int size = 0) => new(size);

    /// <summary>Returns a fixed-size stream over these bytes, without copying them.</summary>
    public static MemoryStream getStream(byte[] data) => new(data);

    /// <inheritdoc cref="AssetManager.RequireAssetRoot{T}"/>
    public static T getAssetRoot<[FromTemplate] T>() where T : Component, IAssetRoot => AssetManager.RequireAssetRoot<T>();

    /// <summary>Returns the table of this class. It is shared, so treat it as read-only.</summary>
    /// <param name="assetRoot">Keeps it loaded; null means the scene.</param>
    public static T getCfg<T>(IAssetRoot? assetRoot) where T : class => getCfg<T>(typeof(T).Name, assetRoot);

    /// <summary>Returns a named table, for classes that have several.</summary>
    public static T getCfg<T>(string cfgName, IAssetRoot? assetRoot) where T : class =>
        AssetManager.RequireScriptCfg<T>(cfgName, assetRoot);

    /// <summary>Returns a table that is loaded on first use.</summary>
    public static Lazy<T> lazyCfg<T>(IAssetRoot? assetRoot) where T : class =>
        new(() => getCfg<T>(assetRoot), LazyThreadSafetyMode.PublicationOnly);
}
