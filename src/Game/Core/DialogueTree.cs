namespace Kelvarin.Game;

/// <summary>Marks the classes that graphs can hold; a stored graph with any other is refused.</summary>
public interface IDialogueNode;

/// <summary>
/// A graph of nodes that a feature walks by the ids in them. The features keep their current node themselves, 0 for none.
/// </summary>
public partial class DialogueTree
{
    [Stored] Dictionary<int, IDialogueNode> _tree = [];
    [Stored] int _initialId;

    public DialogueTree() { }

    public DialogueTree(int initialId, Dictionary<int, IDialogueNode> tree) => (_initialId, _tree) = (initialId, tree);

    /// <summary>From the binary asset of that name, which the root holds. Each call makes a new graph.</summary>
    public static DialogueTree Load(string treeName, IAssetRoot? assetRoot) =>
        DatabaseHelper.Deserialize<DialogueTree>(treeName.LoadMemoryAsset(assetRoot));

    /// <summary>Where the graph begins.</summary>
    public int InitialId => _initialId;

    /// <summary>None for an id that the graph lacks.</summary>
    public IDialogueNode? Item(int id) => _tree.GetValueOrDefault(id);
}

/// <summary>
/// Marks a number in a dialogue node as the id of a node that follows. Authors write the other node's name there; the first of them leads
/// to the node below where they write nothing.
/// </summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class NodeOutputAttribute : Attribute;
