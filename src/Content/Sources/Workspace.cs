using System.Buffers;
using System.Runtime.CompilerServices;
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>Everything that is known about the sources in one run of the compiler.</summary>
public sealed class Workspace
{
    static readonly SearchValues<char> WordBreaks = SearchValues.Create(" \r\n\"=@<>/|");

    readonly Lazy<string> _namesKey, _treeKey;

    /// <summary>The files of templates and animators, by the asset's name.</summary>
    readonly Lazy<Dictionary<string, string[]>> _treeFiles;

    static Workspace()
    {
        // Component names are only registered for assemblies that have been loaded.
        Type[] types = [typeof(Component), typeof(Game.DatabaseHelper), typeof(Rules.CardCfg)];
        foreach (var type in types) RuntimeHelpers.RunModuleConstructor(type.Module.ModuleHandle);
    }

    public Workspace(ContentFolder content)
    {
        Content = content;
        _namesKey = new(() => content.Hash([], [.. Assets!.All.Select(asset => asset.Key).Order(StringComparer.Ordinal)]));
        _treeKey = new(HashTreeInputs);
        _treeFiles = new(IndexTreeFiles);
        Palette = new Palette(content, Problems);
        var drawings = Task.Run(() => ArtLibrary.ReadFiles(content, Problems));
        Parts = new PartLibrary(content, Problems);
        Art = new ArtLibrary(this, drawings.Result);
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

    /// <summary>
    /// A hash that changes when an asset is added or removed, so that everything that references assets is checked again.
    /// </summary>
    internal string NamesKey => _namesKey.Value;

    /// <summary>A hash that changes with everything that any template may use.</summary>
    internal string TreeKey => _treeKey.Value;

    /// <summary>The files of the templates and animators that a source may name: trees are checked together with them.</summary>
    internal List<string> FilesNamedIn(string file)
    {
        var byName = _treeFiles.Value.GetAlternateLookup<ReadOnlySpan<char>>();
        var text = Content.ReadText(file).AsSpan();
        List<string> files = [];
        foreach (var word in text.SplitAny(WordBreaks))
            if (byName.TryGetValue(text[word], out string[]? named)) files.AddRange(named.Except(files).ToArray());
        return files;
    }

    Dictionary<string, string[]> IndexTreeFiles() => Assets.All
        .Where(asset => asset is TemplateAsset or AnimatorAsset)
        .GroupBy(asset => asset.Name, asset => asset.Location.File, StringComparer.OrdinalIgnoreCase)
        .ToDictionary(group => group.Key, group => group.ToArray(), StringComparer.OrdinalIgnoreCase);

    string HashTreeInputs()
    {
        var parts = Content.Files("parts", "*.xml");
        var animators = parts.SelectMany(FilesNamedIn).Where(file => file.StartsWith("animators/", StringComparison.Ordinal));
        // All of them, because a tree that a template is checked against may include any other.
        var behaviours = Content.Files(BehaviourAsset.Folder, "*.xml");
        var measures = Assets.All
            .Where(asset => asset.Key.StartsWith("spr.", StringComparison.Ordinal))
            .Select(asset => asset.Placeholder is Sprite sprite ? $"{asset.Key} {sprite.NaturalSize} {sprite.Border}" : "")
            .Order(StringComparer.Ordinal);
        return Content.Hash([.. parts, .. Models.Files, Palette.File, .. animators, .. behaviours], [NamesKey, .. measures]);
    }
}
