using Kelvarin.Game;

namespace Kelvarin.Content;

/// <summary>
/// Numbers the nodes of a graph. Players' saves hold these ids, so they must survive edits and don't depend on wording or line numbers:
/// a named node is hashed from its name, a line of talk follows the id above it, and any other node is hashed from the last name above it,
/// its class, and how many of that class came since.
/// </summary>
static class NodeIds
{
    /// <summary>Starts the name of a node that was inserted later. The nodes below it go on counting from the name above it.</summary>
    public const char InsertedMark = '+';

    public static void Assign(List<NodeSource> nodes)
    {
        RequireUniqueNames(nodes);
        var taken = new HashSet<int>();
        // When two nodes want the same id, the one that is more likely to be saved or pointed at keeps it.
        foreach (var node in nodes.Where(node => node.IsNumbered)) Take(node, Number(node));
        if (nodes[0].Id == 0) Take(nodes[0], 1);
        foreach (var node in nodes.Where(node => node is { Id: 0, Name: not null })) Take(node, Hash(node.Name!));

        string section = "";
        var counts = new Dictionary<string, int>();
        foreach (var node in nodes)
        {
            if (node.Name is { } name && !name.StartsWith(InsertedMark))
            {
                section = name;
                counts.Clear();
            }
            if (node.Id != 0 || node.Text != "") continue;
            string kind = node.Type.Type.Name;
            counts[kind] = counts.GetValueOrDefault(kind) + 1;
            Take(node, Hash($"{section}/{kind}/{counts[kind]}"));
        }
        for (int i = 1; i < nodes.Count; i++)
            if (nodes[i].Id == 0) Take(nodes[i], After(nodes[i - 1].Id));

        void Take(NodeSource node, int id)
        {
            if (taken.Count == DialogueTree.MaxId) throw new ContentException(node.Location, "this graph has too many nodes: split it");
            while (!taken.Add(id)) id = After(id);
            node.Id = id;
        }
    }

    static void RequireUniqueNames(List<NodeSource> nodes)
    {
        var names = new HashSet<string>();
        foreach (var node in nodes.Where(node => node.Name is not null))
        {
            if (node.Name is "" or DialogueReader.End)
                throw new ContentException(node.Location, $"\"{node.Name}\" can't be an id: use another");
            if (!names.Add(node.IsNumbered ? $"{Number(node)}" : node.Name!))
                throw new ContentException(node.Location, $"two nodes have the id \"{node.Name}\": rename one of them");
        }
    }

    static int Number(NodeSource node) => int.TryParse(node.Name, out int id) && id is > 0 and <= DialogueTree.MaxId
        ? id
        : throw new ContentException(node.Location, $"the id {node.Name} is out of range: use 1 to {DialogueTree.MaxId}");

    static int After(int id) => id % DialogueTree.MaxId + 1;

    /// <summary>Hashed ids start at 1000, which leaves the small numbers to authors.</summary>
    static int Hash(string key) => 1000 + (int)(StableHash.Of(key) % (DialogueTree.MaxId - 1100));
}
