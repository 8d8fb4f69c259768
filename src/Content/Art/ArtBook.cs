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
        var roots = new List<Element>();
        foreach (string file in workspace.Content.Files(Folder, "*.xml"))
        {
            workspace.Problems.Try(() =>
            {
                var root = Element.Read(file, workspace.Content.ReadText(file));
                if (root.Name != "art") throw new ContentException(root.Place, "a file in this folder begins with <art>");
                foreach (var source in root.Children.Where(child => child.Name == "part"))
                {
                    var part = new PartHead(source);
                    if (!_parts.TryAdd(part.Name, part)) workspace.Problems.Add(part.Place, $"<{part.Name}> is also in {_parts[part.Name].Place}: rename one of them");
                }
                roots.Add(root);
            });
        }
        workspace.Problems.EnoughIfAny();
        foreach (var root in roots) Collect(root.Children, Scope.Empty, root.Place.File, 0);
    }

    public IReadOnlyList<Picture> Pictures => _pictures;

    public IEnumerable<string> PartNames => _parts.Keys;

    public PartHead? Part(string name) => _parts.GetValueOrDefault(name);

    /// <summary>Pictures may stand in groups that repeat them, and in parts that make several at once.</summary>
    void Collect(IEnumerable<Element> elements, Scope scope, string file, int level)
    {
        foreach (var element in elements)
        {
            if (element.Name == "part" || level > 20) continue;
            _workspace.Problems.Try(() =>
            {
                foreach (var inner in Expander.Repeat(element, scope))
                {
                    if (element.Name is "picture" or Picture.Texture) _pictures.Add(new Picture(this, _workspace.Palette, element, inner, file));
                    else if (element.Name == "pictures") Collect(element.Children, inner, file, level + 1);
                    else if (element.Name == "slot") Collect(inner.Inside, inner.Caller ?? Scope.Empty, file, level + 1);
                    else if (Part(element.Name) is { } part) Collect(part.Contents, part.Open(element, inner), file, level + 1);
                    else throw new ContentException(element.Place, $"<{element.Name}> can't stand here: put it into a <picture>.{Nearest.Hint(element.Name, PartNames)}");
                }
            });
        }
    }
}
