/*
 * Opens the files of the models folder and lists their models, while the costly reading waits. The
 * library's constructor first gathers the parts of all files, then makes a Model for each model
 * element. Source and Atlas are built at first use, the atlas from the source, so a mistake inside
 * a model is thrown to whoever first asks for its contents.
 */
using Kelvarin.Data;

namespace Kelvarin.Content;

/// <summary>A &lt;model&gt; element. Its contents are read when they are first needed.</summary>
sealed class Model
{
    readonly Lazy<ModelSource> _source;
    readonly Lazy<PaintAtlas> _atlas;

    public Model(Workspace workspace, OpenedElement opened, PartOpener parts)
    {
        Element = opened.Element;
        Name = Element["name"] ?? throw new ContentException(Element.Location, "a model needs a name");
        // Lazy keeps an exception of its factory too, so a broken model throws the same one at
        // each use.
        _source = new(() => new(opened, parts, workspace.Palette));
        _atlas = new(() => new(workspace, Source, Element.Location));
    }

    public string Name { get; }
    public Element Element { get; }
    public ModelSource Source => _source.Value;
    public PaintAtlas Atlas => _atlas.Value;
}

/// <summary>All models of "content/models". The files share their parts.</summary>
sealed class ModelLibrary
{
    /// <summary>
    /// Names both the folder and the root element of its files.
    /// </summary>
    const string Folder = "models";

    readonly List<Model> _models = [];

    public ModelLibrary(Workspace workspace)
    {
        var problems = workspace.Problems;
        // Set before the files are read, so those with mistakes are listed too.
        Files = workspace.Content.Files(Folder, "*.xml");
        Element[] roots = [.. Files.Select(file => problems.Try(() => Read(workspace, file))).OfType<Element>()];
        // Needs the children of all roots before the first model is opened, so that a model can
        // use parts from a later file.
        var parts = new PartOpener(roots.SelectMany(root => root.Children), problems);
        foreach (var root in roots)
        {
            // An exception leaves the loop, so the models after it in this root are not listed.
            problems.Try(() =>
            {
                foreach (var opened in parts.Children(new(root, Scope.Empty)))
                {
                    if (opened.Element.Name == "model") _models.Add(new(workspace, opened, parts));
                    else problems.Add(opened.Element.Location, $"<{opened.Element.Name}> can't stand here: put it into a <model>");
                }
            });
        }
    }

    public IReadOnlyList<string> Files { get; }
    public IReadOnlyList<Model> All => _models;

    public Model Find(string name, SourceLocation location) => _models.Find(model => model.Name == name) ?? throw new ContentException(
        location, $"there is no model \"{name}\" in content/{Folder}.{Spelling.Suggest(name, _models.Select(model => model.Name))}");

    static Element Read(Workspace workspace, string file)
    {
        var root = Element.Read(file, workspace.Content.ReadText(file));
        return root.Name == Folder ? root : throw new ContentException(root.Location, $"a file in this folder begins with <{Folder}>");
    }
}
