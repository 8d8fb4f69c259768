/*
 * Builds the table of drawing parts and the list of pictures from parsed art files. ReadFiles
 * comes first and needs no instance; its result goes to the constructor, which registers the parts
 * of all files before Collect follows the elements down through groups, slots and parts. Drawing
 * finds the parts it expands through Part.
 */
using Kelvarin.Data;

namespace Kelvarin.Content;

/// <summary>All drawings below "content/art": their parts, and the pictures that the game gets.</summary>
sealed class ArtLibrary
{
    const string Folder = "art";

    readonly Dictionary<string, PartDefinition> _parts = [];
    readonly List<Picture> _pictures = [];
    readonly Workspace _workspace;

    /// <param name="roots">The result of <see cref="ReadFiles"/>.</param>
    public ArtLibrary(Workspace workspace, Element[] roots)
    {
        _workspace = workspace;
        foreach (var source in roots.SelectMany(root => root.Children).Where(child => child.Name == "part"))
        {
            if (workspace.Problems.Try(() => new PartDefinition(source)) is not { } part) continue;
            // Drawing.AddOne looks for a part before it looks for a shape, so a part named rect
            // would take the place of that shape.
            if (Drawing.IsShape(part.Name)) workspace.Problems.Add(part.Location, $"<{part.Name}> is a shape: give the part another name");
            else if (!_parts.TryAdd(part.Name, part))
                workspace.Problems.Add(part.Location, $"<{part.Name}> is also in {_parts[part.Name].Location}: rename one of them");
        }
        // Problems with parts are settled before the walk, in which a part missing from the table
        // would be reported again wherever it is used.
        workspace.Problems.StopCollectingIfAny();
        foreach (var root in roots) Collect(root.Children, Scope.Empty, [root.Location.File], 0);
    }

    public IReadOnlyList<Picture> Pictures => _pictures;

    public IEnumerable<string> PartNames => _parts.Keys;

    public PartDefinition? Part(string name) => _parts.GetValueOrDefault(name);

    /// <summary>
    /// Problems.Try is called from several threads here. Failed files come back as null and are
    /// removed by OfType, while the others keep the order in which the folder lists them.
    /// </summary>
    public static Element[] ReadFiles(ContentFolder content, Problems problems) =>
        [.. content.Files(Folder, "*.xml")
            .AsParallel()
            .AsOrdered()
            .Select(file => problems.Try(() => Read(content, file)))
            .OfType<Element>()];

    static Element Read(ContentFolder content, string file)
    {
        var root = Element.Read(file, content.ReadText(file));
        return root.Name == "art" ? root : throw new ContentException(root.Location, "a file in this folder must start with <art>");
    }

    /// <summary>Pictures may be nested in repeating groups and in parts that produce several.</summary>
    void Collect(IEnumerable<Element> elements, Scope scope, string[] files, int level)
    {
        foreach (var element in elements)
        {
            if (element.Name == "part" || level > 20) continue;
            _workspace.Problems.Try(() =>
            {
                foreach (var inner in PartExpander.Repeat(element, scope))
                {
                    // The picture gets the files it came through: its root file, then those of the
                    // parts around it. A slot goes on with the elements given by the part's user,
                    // in that user's scope.
                    if (element.Name is "picture" or Picture.Texture or Picture.LightMap)
                        _pictures.Add(new Picture(this, _workspace.Palette, element, inner, files));
                    else if (element.Name == "pictures") Collect(element.Children, inner, files, level + 1);
                    else if (element.Name == "slot") Collect(inner.Inside, inner.Caller ?? Scope.Empty, files, level + 1);
                    else if (Part(element.Name) is { } part)
                        Collect(part.Contents, part.Open(element, inner), [.. files, part.Location.File], level + 1);
                    else
                    {
                        throw new ContentException(element.Location,
                            $"<{element.Name}> isn't allowed here: put it into a <picture>.{Spelling.Suggest(element.Name, PartNames)}");
                    }
                }
            });
        }
    }
}
