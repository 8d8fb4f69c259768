using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>A component with the members that the author gave.</summary>
sealed class ComponentNode(string type, SourceLocation place)
{
    public string Type => type;
    public SourceLocation Location => place;
    public Dictionary<string, SourceValue> Members { get; } = [];

    /// <summary>Members written as elements, because their values have members of their own.</summary>
    public List<Element> Blocks { get; } = [];
    public Component? Instance { get; set; }

    public IEnumerable<string> Texts() => Members.Values.Select(given => given.Text).Concat(Blocks.SelectMany(block => block.Texts()));

    public void Take(Element from)
    {
        foreach (var (name, given) in from.Attributes)
            if (name != "if") Members[name] = given;
        foreach (var block in from.Children)
        {
            Blocks.RemoveAll(old => old.Name == block.Name);
            Members.Remove(block.Name);
            Blocks.Add(block);
        }
    }
}

/// <summary>An object to create, with all parts expanded and all parameters filled in.</summary>
sealed class Node(string kind, SourceLocation place, Node? parent)
{
    /// <summary>The source element's name; the object's default name.</summary>
    public string Kind { get; set; } = kind;
    public SourceLocation Location { get; set; } = place;
    public Node? Parent { get; set; } = parent;

    /// <summary>A world object, without a rectangle.</summary>
    public bool IsInWorld { get; set; }

    /// <summary>The attributes that place and name it; see <see cref="PartExpander.Common"/>.</summary>
    public Dictionary<string, SourceValue> Common { get; } = [];
    public List<ComponentNode> Components { get; } = [];

    /// <summary>Members written on the object instead of on one of its components.</summary>
    public Dictionary<string, SourceValue> Members { get; } = [];
    public List<Node> Children { get; } = [];
    public SceneObject? Instance { get; set; }

    /// <summary>The node is incomplete because of an error that has been reported.</summary>
    public bool HasError { get; set; }

    public bool IsValid => !All().Any(node => node.HasError);

    public string? this[string common] => Common.TryGetValue(common, out var given) && given.Text != "" ? given.Text : null;

    /// <summary>Whether the attribute is present and not "no" or "false".</summary>
    public bool HasFlag(string common) => this[common] is not (null or "no" or "false");

    public string? Id => this["id"];
    public string Name => this["name"] ?? Id ?? Kind;

    /// <summary>This node and its descendants, depth first.</summary>
    public IEnumerable<Node> All() => Children.SelectMany(child => child.All()).Prepend(this);
}
