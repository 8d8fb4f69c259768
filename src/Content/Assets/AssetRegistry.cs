using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>All assets, by key and by the names that authors use.</summary>
public sealed class AssetRegistry
{
    readonly Dictionary<string, Asset> _byKey = [];
    readonly Dictionary<IStoredReference, string> _keys = new(ReferenceEqualityComparer.Instance);

    public AssetRegistry(Workspace workspace)
    {
        var kinds = typeof(AssetRegistry).Assembly.GetTypes().Where(type => !type.IsAbstract && type.IsAssignableTo(typeof(IAssetKind)));
        var found = kinds.AsParallel().AsOrdered().Select(type => ((IAssetKind)Activator.CreateInstance(type)!).Find(workspace).ToArray());
        foreach (var asset in found.SelectMany(assets => assets))
        {
            if (!_byKey.TryAdd(asset.Key, asset))
                workspace.Problems.Add(asset.Location,
                    $"\"{asset.Key}\" is also in {_byKey[asset.Key].Location}: rename one of them (capitals make no difference)");
        }
    }

    public IReadOnlyCollection<Asset> All => _byKey.Values;

    public Asset? Find(string key) => _byKey.GetValueOrDefault(key);

    public static bool IsAsset(Type type) => AssetKind.OfType(type) is not null;

    /// <summary>Returns the placeholder of an asset, for a member of this type.</summary>
    public IStoredReference Find(Type type, string name, SourceLocation place)
    {
        var (prefix, _, word, folder, _) = AssetKind.OfType(type)!;
        if (Find(Asset.KeyOf(prefix, name)) is not { } asset)
        {
            var others = _byKey.Values.Where(a => a.Key.StartsWith(prefix + ".", StringComparison.Ordinal)).Select(a => a.Name);
            throw new ContentException(place, $"there is no {word} \"{name}\" in content/{folder}.{Spelling.Suggest(name, others)}");
        }
        var standIn = asset.Placeholder ?? throw new ContentException(place, $"\"{asset.Key}\" can't stand in a member");
        if (!type.IsInstanceOfType(standIn)) throw new ContentException(place, $"the {word} \"{name}\" is no {type.Name}");
        lock (_keys) _keys[standIn] = asset.Key;
        return standIn;
    }

    /// <summary>Null for a reference that this registry didn't create.</summary>
    public string? KeyOf(IStoredReference standIn)
    {
        lock (_keys) return _keys.GetValueOrDefault(standIn);
    }
}
