/*
 * Loads the XML files of the art folder into a table of parts and a list of pictures, all within
 * the constructor. It first reads the files, then registers their parts, and only then lets
 * Collect walk the files for pictures, because a picture may come from a part defined in another
 * file. Afterwards the table answers lookups by name.
 */
using Kelvarin.Data;

namespace Kelvarin.Content;

/// <summary>All drawings below "content/art": their parts, and the pictures that the game gets.</summary>
sealed class ArtBook
{
    const string Folder = "art";

    readonly Dictionary<string, PartHead> _parts = [];
    readonly List<Picture> _pictures = [];
    readonly Workspace _workspace;

    public ArtBook(Workspace workspace)
    {
        _workspace = workspace;
        // Files are read in parallel, yet AsOrdered keeps their order, so which of two parts with
        // one name counts as the duplicate doesn't depend on timing. A file that fails yields null
        // and is dropped by OfType.
        Element[] roots = [.. workspace.Content.Files(Folder, "*.xml").AsParallel().AsOrdered().Select(file => workspace.Problems.Try(() => Read(file))).OfType<Element>()];
        foreach (var source in roots.SelectMany(root => root.Children).Where(child => child.Name == "part"))
        {
            if (workspace.Problems.Try(() => new PartHead(source)) is not { } part) continue;
            if (Drawing.IsShape(part.Name)) workspace.Problems.Add(part.Place, $"<{part.Name}> is a shape: give the part another name");
            else if (!_parts.TryAdd(part.Name, part)) workspace.Problems.Add(part.Place, $"<{part.Name}> is also in {_parts[part.Name].Place}: rename one of them");
        }
        workspace.Problems.EnoughIfAny();
        foreach (var root in roots) Collect(root.Children, Scope.Empty, [root.Place.File], 0);
    }

    public IReadOnlyList<Picture> Pictures => _pictures;

    public IEnumerable<string> PartNames => _parts.Keys;

    public PartHead? Part(string name) => _parts.GetValueOrDefault(name);

    Element Read(string file)
    {
        var root = Element.Read(file, _workspace.Content.ReadText(file));
        return root.Name == "art" ? root : throw new ContentException(root.Place, "a file in this folder begins with <art>");
    }

    /// <summary>Pictures may stand in groups that repeat them, and in parts that make several at once.</summary>
    void Collect(IEnumerable<Element> elements, Scope scope, string[] files, int level)
    {
        foreach (var element in elements)
        {
            // Parts were registered by the constructor and make pictures only where they are used.
            // The limit ends a part that contains itself: level 20 is still read, level 21 is not.
            if (element.Name == "part" || level > 20) continue;
            // Each element has its own Try, so an error in one leaves its neighbours to be
            // collected.
            _workspace.Problems.Try(() =>
            {
                foreach (var inner in Expander.Repeat(element, scope))
                {
                    if (element.Name is "picture" or Picture.Texture) _pictures.Add(new Picture(this, _workspace.Palette, element, inner, files));
                    else if (element.Name == "pictures") Collect(element.Children, inner, files, level + 1);
                    else if (element.Name == "slot") Collect(inner.Inside, inner.Caller ?? Scope.Empty, files, level + 1);
                    else if (Part(element.Name) is { } part) Collect(part.Contents, part.Open(element, inner), [.. files, part.Place.File], level + 1);
                    else throw new ContentException(element.Place, $"<{element.Name}> can't stand here: put it into a <picture>.{Nearest.Hint(element.Name, PartNames)}");
                }
            });
        }
    }
}
