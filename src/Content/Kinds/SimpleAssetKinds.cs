using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>An asset that is one element of a file with several.</summary>
sealed class ElementAsset(Workspace workspace, string prefix, Element source, IStoredReference standIn, Func<byte[]> compile)
    : Asset(prefix, source["name"] ?? throw new ContentException(source.Location, $"a {source.Name} needs a name"), source.Location)
{
    public override IEnumerable<string> Files => [Location.File, Palette.File];
    public override string CacheKey => base.CacheKey + workspace.NamesKey;
    public override IStoredReference Placeholder => standIn;
    public override byte[] Compile() => compile();
}

/// <summary>An asset that is stored as an unchanged copy of its file.</summary>
sealed class FileAsset(Workspace workspace, string prefix, string file)
    : Asset(prefix, Path.GetFileNameWithoutExtension(file), new(file, 0))
{
    /// <summary>
    /// The bytes are copied unchanged, so neither the palette nor the names of other assets can
    /// affect the result.
    /// </summary>
    public override string CacheKey => "";
    public override byte[] Compile() => workspace.Content.ReadBytes(file);
}

/// <summary>Fonts, texts and plain data.</summary>
sealed class SimpleAssetKinds : IAssetKind
{
    public IEnumerable<Asset> Find(Workspace workspace) =>
    [
        .. Elements(workspace, "fonts", source => Font(workspace, source)),
        .. workspace.Content.Files("animators", "*.xml").Select(file => new AnimatorAsset(workspace, file)),
        .. workspace.Content.Files("texts", "*.txt").Select(file => new FileAsset(workspace, "txt", file)),
        .. workspace.Content.Files("data", "*").Select(file => new FileAsset(workspace, "bin", file)),
    ];

    /// <summary>One asset for each element in the files of a folder.</summary>
    public static List<Asset> Elements(Workspace workspace, string folder, Func<Element, Asset> read)
    {
        var assets = new List<Asset>();
        foreach (string file in workspace.Content.Files(folder, "*.xml"))
        {
            // Each file is read in a Try of its own. A mistake in an element ends the reading of
            // that file, but the assets added before it stay in the list.
            workspace.Problems.Try(() =>
            {
                var root = Element.Read(file, workspace.Content.ReadText(file));
                // The root must be called like the folder, so files in "fonts" begin with <fonts>.
                if (root.Name != folder) throw new ContentException(root.Location, $"a file in this folder begins with <{folder}>");
                foreach (var source in root.Children) assets.Add(read(source));
            });
        }
        return assets;
    }

    static ElementAsset Font(Workspace workspace, Element source)
    {
        var values = new ValueReader(workspace.Palette);
        var data = new FontData();
        foreach (var (name, given) in source.Attributes)
        {
            if (name == "families") data.Families = (string[])values.Read(typeof(string[]), given.Text, given.Location)!;
            else if (name == "weight") data.Weight = (int)values.Read(typeof(int), given.Text, given.Location)!;
            else if (name != "name") throw new ContentException(given.Location, $"a font takes families and weight, not \"{name}\"");
        }
        return new(workspace, "fnt", source, data.ToFont(source["name"] ?? ""), () => Serializer.Write(data));
    }
}
