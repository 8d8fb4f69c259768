using System.Runtime.CompilerServices;
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>Everything that is known about the sources in one run of the compiler.</summary>
public sealed class Workspace
{
    static Workspace()
    {
        // Component names are only registered for assemblies that have been loaded.
        Type[] types = [typeof(Component), typeof(Game.DatabaseHelper), typeof(Rules.CardCfg)];
        foreach (var type in types) RuntimeHelpers.RunModuleConstructor(type.Module.ModuleHandle);
    }

    public Workspace(ContentFolder content)
    {
        Content = content;
        Palette = new Palette(content, Problems);
        Parts = new PartLibrary(content, Problems);
        Art = new ArtLibrary(this);
        Models = new ModelLibrary(this);
        Assets = new AssetRegistry(this);
        Problems.StopCollectingIfAny();
    }

    public ContentFolder Content { get; }
    public Problems Problems { get; } = new();
    public Palette Palette { get; }
    public AssetRegistry Assets { get; }
    internal PartLibrary Parts { get; }
    internal ArtLibrary Art { get; }
    internal ModelLibrary Models { get; }

    /// <summary>Changes when an asset is added or removed, so that everything that references assets is checked again.</summary>
    internal string NamesKey => LazyInitializer.EnsureInitialized(
        ref field, () => string.Join(' ', Assets.All.Select(asset => asset.Key).Order(StringComparer.Ordinal)));

    /// <summary>The files of the templates and animators that a source may name: trees are checked together with them.</summary>
    internal IEnumerable<string> FilesNamedIn(string file) =>
        from word in Content.ReadText(file).Split([.. " \r\n\"=@<>/|"], StringSplitOptions.RemoveEmptyEntries).Distinct()
        from kind in (string[])[TemplateAsset.Prefix, AnimatorAsset.Prefix]
        let named = Assets.Find(Asset.KeyOf(kind, word))
        where named is not null
        select named.Location.File;

    /// <summary>Changes with everything that any template may use.</summary>
    internal string TreeKey => LazyInitializer.EnsureInitialized(ref field, () => string.Join('\n',
    [
        .. Content.Files("parts", "*.xml").Concat(Models.Files).Append(Palette.File).Where(Content.Has).Select(Content.Hash),
        .. Content.Files("parts", "*.xml")
            .SelectMany(FilesNamedIn)
            .Where(file => file.StartsWith("animators/", StringComparison.Ordinal))
            .Select(Content.Hash),
        // All of them, because a tree that a template is checked against may include any other.
        .. Content.Files(BehaviourAsset.Folder, "*.xml").Select(Content.Hash),
        .. Assets.All.OrderBy(asset => asset.Key,
            StringComparer.Ordinal).Select(asset => asset is { Key: ['s', 'p', 'r', '.', ..], Placeholder: Sprite sprite }
                ? $"{asset.Key} {sprite.NaturalSize} {sprite.Border}"
                : asset.Key),
    ]));
}
