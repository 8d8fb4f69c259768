/*
 * Compiles templates and scenes into object maps. TreeAsset reads its XML source once, Open
 * expands the parts in it to a node tree, and Build has a TreeBuilder make objects from the nodes
 * in a fresh World before the subclass's Write turns them into bytes. Compile runs the checks
 * while that world still exists; CompilePreview builds for looks and skips them. A template has
 * one root object, while a scene has a made-up root around several.
 */
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>A template, from one file below "content/templates".</summary>
public sealed class TemplateAsset(Workspace workspace, string file) : TreeAsset(workspace, file, Prefix, "template")
{
    /// <summary>
    /// TreeBuilder also builds the key of a referenced template from this prefix, so the two must
    /// agree.
    /// </summary>
    public const string Prefix = "pfb";

    /// <summary>Names of the component classes on its root object.</summary>
    public IEnumerable<string> RootComponents => Open().Components.Select(c => c.Type);

    internal override Node Open()
    {
        var source = Source();
        var attributes = source.Attributes.Where(a => a.Key is not ("as" or "world")).ToDictionary();
        // An "as" attribute names the root's kind outright. Without it, a missing world or
        // world="no" gives "object", and another value, such as world="yes", gives "node".
        var element = source with { Name = source["as"] ?? (source["world"] is null or "no" ? "object" : "node"), Attributes = attributes };
        return new PartExpander(Workspace.Parts, Workspace.Models, Workspace.Problems).Expand(element, Scope.Empty, null);
    }

    private protected override byte[] Write(TreeBuilder builder, SceneObject root) => ObjectMapWriter.Write([root], builder.KeyOf);
}

/// <summary>A scene: several objects at the top, from one file of "content/scenes".</summary>
public sealed class SceneAsset(Workspace workspace, string file) : TreeAsset(workspace, file, "skn", "scene")
{
    /// <summary>The element that gives the scene its next light map.</summary>
    const string LightMap = "LightMap";

    internal override Node Open()
    {
        var source = Source();
        source.AllowOnly("name");
        // This node just holds the scene's objects: Write puts its children into the map, not the
        // node itself.
        var root = new Node("scene", source.Location, null) { IsInWorld = true };
        // Components at the top stay out of the tree. The three allowed here are settings, which
        // Write reads from the source again.
        foreach (var child in source.Children)
            if (child.IsComponent && child.Name is not (nameof(FogData) or nameof(AmbientData) or LightMap))
                Workspace.Problems.Add(child.Location, $"a scene has no components: put {child.Name} into an object");
        new PartExpander(Workspace.Parts, Workspace.Models, Workspace.Problems).ExpandChildren(
            root, source.Children.Where(child => !child.IsComponent), Scope.Empty);
        return root;
    }

    private protected override byte[] Write(TreeBuilder builder, SceneObject root)
    {
        var scene = new SceneData { FogData = Setting<FogData>(builder), AmbientData = Setting<AmbientData>(builder) };
        scene.LightMaps = [.. Source().Children.Where(child => child.Name == LightMap).Select(LightMapName)];
        return ObjectMapWriter.Write([.. root.Children], builder.KeyOf, scene);
    }

    T? Setting<T>(TreeBuilder builder) where T : class =>
        Source().Children.FirstOrDefault(child => child.Name == typeof(T).Name) is { } element ? builder.Make<T>(element) : null;

    /// <summary>The game puts the scene's name before it again.</summary>
    string LightMapName(Element element)
    {
        element.AllowOnly("name");
        string name = element["name"] ?? "";
        // The full name must belong to an existing asset, but what gets stored is the rest after
        // the scene's name: in a scene "Cave", "cave_low" becomes "_low".
        if (name.StartsWith(Name, StringComparison.OrdinalIgnoreCase) && Workspace.Assets.Find(KeyOf("lmt", name)) is not null)
            return name[Name.Length..];
        throw new ContentException(element.Location, $"\"{name}\" must be a <lightmap> in content/art whose name begins with \"{Name}\"");
    }
}

/// <summary>What templates and scenes share: a tree of objects.</summary>
public abstract class TreeAsset(Workspace workspace, string file, string prefix, string element)
    : Asset(prefix, Path.GetFileNameWithoutExtension(file), new(file, 0))
{
    /// <summary>
    /// Set after both checks in Source have passed, so a file that fails them throws again at the
    /// next call.
    /// </summary>
    Element? _source;
    string[]? _templates;

    private protected Workspace Workspace => workspace;

    private protected Element Source()
    {
        if (_source is not null) return _source;
        var source = Element.Read(file, workspace.Content.ReadText(file));
        if (source.Name != element)
            throw new ContentException(source.Location, $"a file in this folder begins with <{element} name=\"{Name}\">");
        if (source["name"] != Name)
            throw new ContentException(source.Location, $"name=\"{source["name"]}\" must match the file's name, \"{Name}\"");
        return _source = source;
    }

    /// <summary>Also the templates and animators that it names, because it is checked together with them.</summary>
    public override IEnumerable<string> Files => [file, .. workspace.FilesNamedIn(file)];

    /// <summary>Parts, colours and the measures of pictures are shared by all trees.</summary>
    public override string CacheKey => base.CacheKey + workspace.TreeKey;

    /// <summary>Returns the source with all parts expanded.</summary>
    internal abstract Node Open();

    /// <summary>Names of the templates that its members point to.</summary>
    public IEnumerable<string> Templates => _templates ??= [.. Source()
        .Texts()
        .Concat(Open().All().SelectMany(node => node.Components).SelectMany(component => component.Texts()))
        .SelectMany(text => text.Split(' ', '|'))
        .Where(text => text.StartsWith(TreeBuilder.TemplateMark))
        .Select(text => text[1..])
        .Distinct()];

    private protected abstract byte[] Write(TreeBuilder builder, SceneObject root);

    public override byte[] Compile()
    {
        byte[] map = Build(onlyLooks: false, out var root, out var world);
        // Build has handed the world over, so it is disposed here, after the checks, which reach
        // the objects through the root's nodes. A root with errors isn't checked, but its map is
        // still returned.
        using (world)
            if (root.IsValid) Checks.Run(workspace, this, root);
        return map;
    }

    /// <summary>A map with sample texts that can be shown without a game around it.</summary>
    internal byte[] CompilePreview()
    {
        byte[] map = Build(onlyLooks: true, out _, out var world);
        world.Dispose();
        return map;
    }

    /// <summary>
    /// On success the caller owns the world and must dispose it. On failure it is disposed here,
    /// because the caller's own clean-up is never reached.
    /// </summary>
    byte[] Build(bool onlyLooks, out Node root, out World world)
    {
        world = new World(new ManualTime());
        try
        {
            root = Open();
            var builder = new TreeBuilder(workspace, onlyLooks);
            // The inactive parent keeps the new objects inactive while their members are still
            // being set.
            return Write(builder, builder.Build(root, new SceneObject("unborn", active: false)));
        }
        catch
        {
            world.Dispose();
            throw;
        }
    }
}

sealed class TreeKind : IAssetKind
{
    /// <summary>
    /// The first lambda states Asset as its return type, so that scenes can be appended to a
    /// sequence of templates.
    /// </summary>
    public IEnumerable<Asset> Find(Workspace workspace) =>
        workspace.Content.Files("templates", "*.xml").Select(Asset (file) => new TemplateAsset(workspace, file))
            .Concat(workspace.Content.Files("scenes", "*.xml").Select(file => new SceneAsset(workspace, file)));
}
