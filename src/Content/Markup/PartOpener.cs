using Kelvarin.Data;

namespace Kelvarin.Content;

/// <summary>
/// An element whose attributes are filled in. Its children are still as written and are read in <paramref name="Scope"/>.
/// </summary>
readonly record struct OpenedElement(Element Element, Scope Scope, int Depth = 0);

/// <summary>Resolves parts, slots, "if", "times" and "each" in sources that bring their own parts: animators and models.</summary>
sealed class PartOpener
{
    /// <summary>The element that takes the place of a part call, with the call's attributes that aren't parameters.</summary>
    public const string Group = "g";

    const int MaxDepth = 60;

    readonly Dictionary<string, PartDefinition> _parts = [];

    /// <param name="elements">Top-level elements; those that aren't parts are ignored.</param>
    public PartOpener(IEnumerable<Element> elements, Problems problems)
    {
        foreach (var source in elements.Where(element => element.Name == "part"))
        {
            if (problems.Try(() => new PartDefinition(source)) is not { } part || _parts.TryAdd(part.Name, part)) continue;
            problems.Add(part.Location, $"<{part.Name}> is also in {_parts[part.Name].Location}: rename one of them");
        }
    }

    public IEnumerable<string> PartNames => _parts.Keys;

    /// <summary>The children of an element, one level deep.</summary>
    public IEnumerable<OpenedElement> Children(OpenedElement parent) => Open(parent.Element.Children, parent.Scope, parent.Depth + 1);

    /// <summary>The whole element with everything below it resolved.</summary>
    public Element Expand(OpenedElement root) => root.Element with { Children = [.. Children(root).Select(Expand)] };

    IEnumerable<OpenedElement> Open(IEnumerable<Element> elements, Scope scope, int depth) =>
        from element in elements
        where element.Name != "part"
        from inner in PartExpander.Repeat(element, scope)
        from opened in OpenOne(element, inner, depth)
        select opened;

    IEnumerable<OpenedElement> OpenOne(Element element, Scope scope, int depth)
    {
        if (depth > MaxDepth) throw new ContentException(element.Location, $"<{element.Name}> is in a part that contains itself");
        if (element.Name == "slot")
        {
            return scope.Inside.Count == 0 ? Open(element.Children, scope, depth + 1)
                : Open(scope.Inside, scope.Caller ?? Scope.Empty, depth + 1);
        }
        var attributes = element.Attributes
            .Where(attribute => attribute.Key is not ("if" or "times" or "each" or "as"))
            .ToDictionary(attribute => attribute.Key, attribute => scope.Fill(attribute.Value));
        if (FindPart(element, attributes) is not { } part) return [new(element with { Attributes = attributes }, scope, depth)];

        foreach (string parameter in part.Parameters.Keys) attributes.Remove(parameter);
        var inside = part.Open(element, scope);
        if (attributes.Count == 0) return Open(part.Contents, inside, depth + 1);
        return [new(new(Group, element.Location, attributes, part.Contents, ""), inside, depth)];
    }

    /// <summary>The part that an element calls: by its own name, or as &lt;draw part="wing_{kind}"/&gt;.</summary>
    PartDefinition? FindPart(Element element, Dictionary<string, SourceValue> attributes)
    {
        if (element.Name != "draw") return _parts.GetValueOrDefault(element.Name);
        if (!attributes.Remove("part", out var name))
            throw new ContentException(element.Location, "<draw> needs the name of a part, as in part=\"wing_{kind}\"");
        return _parts.GetValueOrDefault(name.Text)
            ?? throw new ContentException(name.Location, $"there is no part <{name.Text}>.{Spelling.Suggest(name.Text, PartNames)}");
    }
}
