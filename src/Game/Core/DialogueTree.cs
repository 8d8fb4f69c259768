using Kelvarin.Data;

namespace Kelvarin.Game;

/// <summary>
/// A graph of nodes that a feature walks by the ids in them. The features keep their current node themselves, 0 for none.
/// </summary>
public partial class DialogueTree
{
    [Stored] Dictionary<int, object> _tree = [];
    [Stored] int _initialId;

    public DialogueTree() { }

    public DialogueTree(int initialId, Dictionary<int, object> tree) => (_initialId, _tree) = (initialId, tree);

    /// <summary>Where the graph begins.</summary>
    public int InitialId => _initialId;

    /// <summary>None for an id that the graph lacks.</summary>
    public object? Item(int id) => _tree.GetValueOrDefault(id);
}
