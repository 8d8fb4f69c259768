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

/// <summary>An asset that is stored as its file stands there.</summary>
sealed class FileAsset(Workspace workspace, string prefix, string file)
    : Asset(prefix, Path.GetFileNameWithoutExtension(file), new(file, 0))
{
    public override string CacheKey => "";
    public override byte[] Compile() => workspace.Content.ReadBytes(file);
}

/// <summary>Fonts, materials, texts and plain data.</summary>
sealed class SimpleAssetKinds : IAssetKind
{
    /// <summary>All files of the renderer but the one that they share.</summary>
    static string[] Shaders => [.. typeof(Platform.GameWindow).Assembly
        .GetManifestResourceNames()
        .Where(name => Path.GetExtension(name) == ".glsl")
        .Select(name => Path.GetFileNameWithoutExtension(name))
        .Except(["common"])
        .Order()];

    public IEnumerable<Asset> Find(Workspace workspace) =>
    [
        .. Elements(workspace, "fonts", source => Font(workspace, source)),
        .. Elements(workspace, "materials", source => Material(workspace, source)),
        .. workspace.Content.Files("animators", "*.xml").Select(file => new AnimatorAsset(workspace, file)),
        .. workspace.Content.Files("texts", "*.txt").Select(file => new FileAsset(workspace, "txt", file)),
        .. workspace.Content.Files("data", "*").Select(file => new FileAsset(workspace, "bin", file)),
    ];

    static List<Asset> Elements(Workspace workspace, string folder, Func<Element, Asset> read)
    {
        var assets = new List<Asset>();
        foreach (string file in workspace.Content.Files(folder, "*.xml"))
        {
            workspace.Problems.Try(() =>
            {
                var root = Element.Read(file, workspace.Content.ReadText(file));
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

    /// <summary>Each element is a property: a colour, a number, a vector or a texture, by its name.</summary>
    static ElementAsset Material(Workspace workspace, Element source)
    {
        string shader = source["shader"] ?? throw new ContentException(source.Location, "a material needs a shader");
        source.AllowOnly("name", "shader");
        if (!Shaders.Contains(shader))
            throw new ContentException(source.Location, $"there is no shader \"{shader}\": write {string.Join(", ", Shaders)}");
        return new(workspace, "mat", source, new Material(source["name"] ?? "", shader), () =>
        {
            var values = new ValueReader(workspace.Palette);
            var data = new MaterialData { Shader = shader };
            foreach (var property in source.Children)
                foreach (var (name, given) in property.Attributes)
                {
                    if (property.Name == "color") data.Colors[name] = (Color)values.Read(typeof(Color), given.Text, given.Location)!;
                    else if (property.Name == "number") data.Floats[name] = (float)values.Read(typeof(float), given.Text, given.Location)!;
                    else if (property.Name == "vector")
                    {
                        data.Vectors[name] = (System.Numerics.Vector4)values.Read(
                            typeof(System.Numerics.Vector4), given.Text, given.Location)!;
                    }
                    else if (property.Name == "texture")
                        data.Textures =
                        [
                            .. data.Textures,
                            new(name, (Texture)workspace.Assets.Find(typeof(Texture), given.Text, given.Location),
                                default, System.Numerics.Vector2.One),
                        ];
                    else
                    {
                        throw new ContentException(
                            property.Location, $"a material holds color, number, vector and texture, not <{property.Name}>");
                    }
                }
            return Serializer.Write(data, target => new StoredLink(workspace.Assets.KeyOf(target)!));
        });
    }
}
