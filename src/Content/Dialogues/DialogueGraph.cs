/*
 * Joins the nodes of one dialogue with their sources, answers what a family's checks ask through
 * IDialogueGraph, and tests the shape of the graph. Validate looks for nodes that no path reaches,
 * then for paths that can't end properly, and leaves the rest to the family. Both searches use
 * Successors, which follows the ids that Outputs collects from a node's members, and Closure,
 * which spreads out from a set of starts. The nodes must be in the order of source.Nodes, because
 * the two are matched by index.
 */
using System.Collections;
using Kelvarin.Data;
using Kelvarin.Game;

namespace Kelvarin.Content;

/// <summary>The nodes of one compiled graph, and the checks that hold for every family.</summary>
sealed class DialogueGraph(Workspace workspace, DialogueInputs inputs, string name, DialogueSource source, IDialogueNode[] nodes)
    : IDialogueGraph
{
    readonly Dictionary<int, IDialogueNode> _byId = source.Nodes.Zip(nodes).ToDictionary(pair => pair.First.Id, pair => pair.Second);

    public string Name => name;
    public IReadOnlyList<IDialogueNode> Nodes => nodes;
    public IReadOnlySet<string> FocusMarkers => inputs.FocusMarkers;

    public DialogueTree ToTree() => new(source.Nodes[0].Id, _byId);

    public IDialogueNode? Item(int id) => _byId.GetValueOrDefault(id);

    /// <summary>
    /// An id that no node has drops out, so an output to nowhere can't be seen here. ValidateEnds
    /// learns of it through openEnds.
    /// </summary>
    public IEnumerable<IDialogueNode> Successors(IDialogueNode node) => Outputs(node).Select(Item).OfType<IDialogueNode>();

    public bool HasNode(string graph, int id) =>
        workspace.Assets.Find(Asset.KeyOf("bin", graph)) is DialogueAsset other && other.Source.Nodes.Exists(node => node.Id == id);

    public bool HasSprite(string name) => workspace.Assets.Find(Asset.KeyOf("spr", name)) is not null;

    /// <summary>
    /// A table must be listed by its family even if it exists, because DialogueInputs.Stamp covers
    /// only listed tables and is part of the graph's cache key.
    /// </summary>
    public T Table<T>() where T : class => !source.Family.Tables.Contains(typeof(T))
        ? throw new InvalidOperationException($"add {typeof(T).Name} to the Tables of the family <{source.Family.Element}>")
        : (workspace.Assets.Find(Asset.KeyOf("cfg", typeof(T).Name)) as TableAsset)?.Table as T
        ?? throw new ContentException(source.Nodes[0].Location, $"this graph is checked against the table {typeof(T).Name}: write it");

    public void Report(IDialogueNode node, string message) => workspace.Problems.Add(SourceOf(node).Location, message);

    /// <param name="openEnds">The ids of the nodes that have an output to nowhere.</param>
    public void Validate(IReadOnlySet<int> openEnds)
    {
        ValidateReachable();
        ValidateEnds(openEnds);
        source.Family.Validate(this);
    }

    /// <summary>Reports only the first node of each unreachable stretch.</summary>
    void ValidateReachable()
    {
        var entries = nodes.Where((_, index) => index == 0 || source.Family.HasNumberedEntries && source.Nodes[index].IsNumbered);
        var reached = Closure(entries, Successors);
        foreach (var node in nodes)
        {
            if (reached.Contains(node)) continue;
            Report(node, "no path leads here: point an output at this node, or remove it");
            // If A leads to B and neither is reached, reporting A marks B as reached. B gets its
            // own message only if it comes before A in the file.
            reached.UnionWith(Closure([node], Successors));
        }
    }

    void ValidateEnds(IReadOnlySet<int> openEnds)
    {
        var stops = nodes.Where(node =>
            source.Family.IsEnd(node) || openEnds.Contains(SourceOf(node).Id) || !Successors(node).Any()).ToList();
        foreach (var node in stops.Where(node => !source.Family.IsEnd(node)))
            Report(node, $"a path stops here, where a <{source.Family.Element}> can't end: lead it on to a node that ends it");

        // Walks backwards from the stops, so what remains can never reach one. Wrong stops count
        // as well, which keeps the paths to them from being reported again as loops.
        var predecessors = nodes.SelectMany(Successors, (from, to) => (From: from, To: to)).ToLookup(edge => edge.To, edge => edge.From);
        var ending = Closure(stops, node => predecessors[node]);
        if (Array.FindLast(nodes, node => !ending.Contains(node)) is { } trapped)
            Report(trapped, "this loop never ends: give it a way out");
    }

    NodeSource SourceOf(IDialogueNode node) => source.Nodes[Array.IndexOf(nodes, node)];

    static HashSet<IDialogueNode> Closure(IEnumerable<IDialogueNode> starts, Func<IDialogueNode, IEnumerable<IDialogueNode>> neighbours)
    {
        var found = new HashSet<IDialogueNode>();
        var pending = new Stack<IDialogueNode>(starts);
        while (pending.TryPop(out var node))
        {
            if (!found.Add(node)) continue;
            foreach (var next in neighbours(node)) pending.Push(next);
        }
        return found;
    }

    /// <summary>
    /// Searches nested values at any depth, so an output inside a list of replies counts.
    /// IDictionary must stay ahead of ICollection, which it extends, or the entries would be walked
    /// instead of their values.
    /// </summary>
    static IEnumerable<int> Outputs(object? value) => value switch
    {
        IStored => StoredType.Of(value).Members.ToArray().SelectMany(member =>
            MemberRules.GetAttribute<NodeOutputAttribute>(member) is null ? Outputs(member.Get(value)) : [(int)member.Get(value)!]),
        IDictionary map => Outputs(map.Values),
        ICollection list => list.Cast<object?>().SelectMany(Outputs),
        _ => [],
    };
}
