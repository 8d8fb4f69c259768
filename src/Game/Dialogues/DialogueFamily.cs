namespace Kelvarin.Game;

/// <summary>
/// One kind of dialogue graph, such as guides or chats: which nodes its sources may use, and what the content build checks in them.
/// The compiler finds every class that derives from this one.
/// </summary>
/// <param name="element">The root element of the family's source files.</param>
/// <param name="nodeType">The interface that its node classes implement.</param>
public abstract class DialogueFamily(string element, Type nodeType)
{
    public string Element => element;

    /// <summary>The node classes that a line of plain text stands for. The first takes the text; the others follow it.</summary>
    public abstract IReadOnlyList<Type> LineNodes { get; }

    /// <summary>Whether sources may use this node class. They call it by its own name, whatever its stored name is.</summary>
    public virtual bool Allows(Type node) => node.IsAssignableTo(nodeType);

    /// <summary>Whether a path may stop at this node. The build requires that every node leads to such a one.</summary>
    public abstract bool IsEnd(IDialogueNode node);

    /// <summary>Whether a graph may be entered at a node with a fixed number, which then needs no path that leads to it.</summary>
    public virtual bool HasNumberedEntries => true;

    /// <summary>Whether the node's text is compiled into a voice clip, whose name the node then holds in place of the text.</summary>
    /// <param name="attributes">The attributes of its element, as written.</param>
    public virtual bool IsSpoken(Type node, IReadOnlyDictionary<string, string> attributes) => false;

    /// <summary>Sets members that depend on the node's text. It runs first, so the author's attributes win.</summary>
    public virtual void SetDefaults(IDialogueNode node, string text) { }

    /// <summary>
    /// The tables that <see cref="Validate"/> reads. A change of any other table doesn't compile the graphs again.
    /// </summary>
    public virtual IReadOnlyList<Type> Tables => [];

    /// <summary>Reports what is wrong beyond unreachable nodes and paths without an end.</summary>
    public virtual void Validate(IDialogueGraph graph) { }
}

/// <summary>A graph that is being compiled, as its family's checks see it.</summary>
public interface IDialogueGraph
{
    string Name { get; }

    /// <summary>In the order of the source; the first is the initial node.</summary>
    IReadOnlyList<IDialogueNode> Nodes { get; }

    /// <summary>The names of all guide focus markers in templates and scenes.</summary>
    IReadOnlySet<string> FocusMarkers { get; }

    /// <summary>Returns <c>null</c> for 0.</summary>
    IDialogueNode? Item(int id);

    /// <summary>The nodes that its outputs lead to, nested outputs included.</summary>
    IEnumerable<IDialogueNode> Successors(IDialogueNode node);

    /// <summary>Whether the graph of that name, this or another, has the node id.</summary>
    bool HasNode(string graph, int id);

    bool HasSprite(string name);

    /// <summary>One of the family's <see cref="DialogueFamily.Tables"/>.</summary>
    T Table<T>() where T : class;

    /// <summary>Fails the build at the node's line. The message names the mistake and its fix in one sentence.</summary>
    void Report(IDialogueNode node, string message);
}
