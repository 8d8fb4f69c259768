/*
 * Expands markup elements recursively into a tree of Nodes. ExpandChildren decides for each child
 * whether it is a component, a slot or an object, and Expand turns the last kind into a Node,
 * going through OpenPart when the element calls a part. Part bodies are read in the scope that
 * Part.Open makes, while whatever the caller wrote is read in the caller's scope. The nesting
 * count is shared by the whole recursion, so one instance must not expand on several threads at
 * once.
 */
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>Expands the parts of a source into objects with components.</summary>
sealed class PartExpander(PartLibrary parts, ModelLibrary models, Problems problems)
{
    /// <summary>
    /// Counts nested part calls, not nested objects. The limit turns endless recursion into an
    /// error with a location instead of a stack overflow.
    /// </summary>
    const int MostLevels = 60;

    /// <summary>Attributes that every object and every part takes.</summary>
    public static readonly IReadOnlySet<string> Common = new HashSet<string>
    {
        "id", "name", "active", "tag", "layer", "at", "size", "width", "height", "margin",
        "offset", "pivot", "scale", "rotation", "position",
        "grow", "free", "sample", "overflows", "untapped",
    };

    /// <summary>
    /// Repeat, IsConditionMet and the slot code read these from the element itself, so Give drops
    /// them without reporting them as unknown.
    /// </summary>
    static readonly HashSet<string> Steering = ["if", "times", "each", "as", "slot"];

    int _level;

    /// <summary>Expands an element's contents into a node.</summary>
    public void ExpandChildren(Node node, IEnumerable<Element> inside, Scope scope)
    {
        foreach (var child in inside)
        {
            if (!scope.IsConditionMet(child)) continue;
            if (child.IsComponent) RefuseWords(child);
            if (child.IsComponent) AddComponent(node, scope.Fill(child));
            else if (child.Name == "slot") OpenSlot(node, child, scope);
            else
                foreach (var inner in Repeat(child, scope))
                {
                    // A failed child is left out and marks its parent, so that its siblings are
                    // still expanded and their errors reported too.
                    if (problems.Try(() => Expand(child, inner, node)) is { } made) node.Children.Add(made);
                    else node.HasError = true;
                }
        }
    }

    static void AddComponent(Node node, Element element)
    {
        var component = new ComponentNode(element.Name, element.Location);
        component.Take(element);
        node.Components.Add(component);
    }

    void RefuseWords(Element element)
    {
        if (element.Text != "")
        {
            problems.Add(
                element.Location,
                $"text between <{element.Name}> and </{element.Name}> isn't shown: write it as an attribute, as in <text text=\"…\"/>");
        }
    }

    /// <summary>
    /// Doesn't look at "if", "times" or "each": ExpandChildren has dealt with them and passes the
    /// scope of one repetition. The element comes in unfilled, and the scope is applied here.
    /// </summary>
    public Node Expand(Element element, Scope scope, Node? parent)
    {
        RefuseWords(element);
        if (element.Name == ModelInstance.ElementName)
        {
            // The model becomes an ordinary element that is expanded in the same scope. Kind is
            // then set back so that the default name is the one written in the source.
            var model = Expand(ModelInstance.ToNode(element, scope, models), scope, parent);
            model.Kind = element.Name;
            return model;
        }
        if (element.Name is "object" or "node")
        {
            var node = new Node(element.Name, element.Location, parent) { IsInWorld = element.Name == "node" };
            foreach (var (name, given) in element.Attributes) Give(node, name, scope.Fill(given), []);
            ExpandChildren(node, element.Children, scope);
            // A graphic belongs on a canvas, so one part can serve in both places by making its graphic conditional.
            node.IsInWorld &= !node.Components.Exists(c => StoredType.Find(c.Type)?.Type.IsAssignableTo(typeof(Graphic)) == true);
            return node;
        }
        var part = parts.Find(element.Name, element.Location);
        if (++_level > MostLevels)
            throw new ContentException(element.Location, $"<{element.Name}> contains itself: take it out of its own part");
        try
        {
            return OpenPart(part, element, scope, parent);
        }
        finally
        {
            _level--;
        }
    }

    /// <summary>
    /// The order decides who wins: the body is built first, then the call's attributes and
    /// components overwrite what it set, and leftover children come last.
    /// </summary>
    Node OpenPart(Part part, Element element, Scope scope, Node? parent)
    {
        var inside = part.Open(element, scope);
        var node = Expand(part.Body, inside, parent);
        (node.Kind, node.Location) = (element.Name, element.Location);
        // These are read in the caller's scope, because the part's parameters mean nothing at the
        // call. "name" is never a parameter and so names the object.
        foreach (var (name, given) in element.Attributes)
            if (!part.Parameters.ContainsKey(name)) Give(node, name, scope.Fill(given), part.Parameters.Keys);
        foreach (var child in element.Children)
        {
            // Contents for an unknown slot are reported and then left out, since no slot asks for
            // them.
            if (child.Attributes.TryGetValue("slot", out var slot) && !part.Slots.Contains(slot.Text))
                problems.Add(slot.Location, $"<{element.Name}> has no slot \"{slot.Text}\": name one that its part has, "
                    + $"or none.{Spelling.Suggest(slot.Text, part.Slots.OfType<string>())}");
            if (!child.IsComponent || !scope.IsConditionMet(child)) continue;
            RefuseWords(child);
            var filled = scope.Fill(child);
            // A component type that the body already has is changed member by member, so the call
            // needs to give just what differs. Another type is added.
            if (node.Components.Find(c => c.Type == child.Name) is { } known) known.Take(filled);
            else AddComponent(node, filled);
        }
        // Without an unnamed slot, the remaining children go after the body's own. With one,
        // OpenSlot has already placed them, and expanding them here would create them twice.
        if (!part.Slots.Contains(null)) ExpandChildren(node, inside.Inside.Where(child => child["slot"] is null), scope);
        return node;
    }

    /// <summary>
    /// Given contents are read in the caller's scope, the slot's own children in the part's. A
    /// &lt;slot&gt; among the given contents therefore opens the caller's slot, which lets one part
    /// pass its contents on to another.
    /// </summary>
    void OpenSlot(Node node, Element slot, Scope scope)
    {
        string? name = slot["name"];
        var given = scope.Inside.Where(e => e["slot"] == name).ToArray();
        // Contents count as given even if their "if" fails later, so the slot's own children don't
        // appear then.
        if (given.Length == 0) ExpandChildren(node, slot.Children, scope);
        else ExpandChildren(node, given, scope.Caller ?? Scope.Empty);
    }

    void Give(Node node, string name, SourceValue given, IEnumerable<string> parameters)
    {
        if (Steering.Contains(name)) return;
        if (Common.Contains(name))
        {
            // A size given later is meant to replace what the part said about either length.
            if (name == "size") (_, _) = (node.Common.Remove("width"), node.Common.Remove("height"));
            // A later value replaces an earlier one, which is how a call overrides the part's
            // body.
            node.Common[name] = given;
        }
        else if (Element.IsCode(name) || name.Contains('.')) node.Members[name] = given;
        else problems.Add(given.Location, $"<{node.Kind}> has no \"{name}\".{Spelling.Suggest(name, Common.Concat(parameters))}");
    }

    /// <summary>One scope for each repetition of the element, according to "if", "times" and "each".</summary>
    public static IEnumerable<Scope> Repeat(Element element, Scope scope)
    {
        // Runs lazily, so a bad "times" throws during enumeration, not at the call. "each" takes
        // precedence over "times".
        if (!scope.IsConditionMet(element)) yield break;
        if (element.Attributes.TryGetValue("each", out var each))
        {
            // each="a | b" as="k" gives k=a, i=0, n=1 and then k=b, i=1, n=2. An empty text still
            // gives one repetition, with an empty value.
            string[] all = scope.Fill(each).Text.Split('|', StringSplitOptions.TrimEntries);
            for (int i = 0; i < all.Length; i++)
                yield return scope.With(element["as"] ?? "it", all[i]).With("i", $"{i}").With("n", $"{i + 1}");
        }
        else if (element.Attributes.TryGetValue("times", out var times))
        {
            if (!int.TryParse(scope.Fill(times).Text, out int count) || count is < 0 or > 1000)
                throw new ContentException(times.Location, $"times=\"{times.Text}\" must be a number up to 1000");
            for (int i = 0; i < count; i++) yield return scope.With("i", $"{i}").With("n", $"{i + 1}");
        }
        else yield return scope;
    }
}
