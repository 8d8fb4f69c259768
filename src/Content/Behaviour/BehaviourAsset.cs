using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>A behaviour tree, from one file below "content/behaviours".</summary>
sealed class BehaviourAsset(Workspace workspace, string file) : Asset(Prefix, Path.GetFileNameWithoutExtension(file), new(file, 0))
{
    public const string Prefix = "bhv";
    public const string Folder = "behaviours";

    readonly Lazy<BehaviourSource> _source = new(() => new BehaviourReader(workspace).Read(file));

    /// <summary>All trees, since any of them may be included.</summary>
    public override IEnumerable<string> Files => workspace.Content.Files(Folder, "*.xml");

    public override string CacheKey => base.CacheKey + workspace.NamesKey;

    public override IStoredReference Placeholder => _source.Value;

    public override byte[] Compile() => StoredObjects.Write(_source.Value, target => new StoredLink(workspace.Assets.KeyOf(target)!));
}

sealed class BehaviourKind : IAssetKind
{
    public IEnumerable<Asset> Find(Workspace workspace) =>
        workspace.Content.Files(BehaviourAsset.Folder, "*.xml").Select(file => new BehaviourAsset(workspace, file));
}
