namespace Kelvarin.Game;

/// <summary>Marks the classes that graphs can hold; a stored graph with any other is refused.</summary>
public interface IDialogueNode;

/// <summary>
/// A graph of nodes that a feature walks by the ids in them. The features keep their current node themselves, 0 for none.
/// </summary>
public partial class DialogueTree
{
    /// <summary>The highest node id. A chat choice is sent as <c>id &lt;&lt; 16 | index</c> in a signed 32-bit number.</summary>
    public const int MaxId = short.MaxValue;

    /// <summary>How many lines may have been cut from the end of a speech for <see cref="Resume"/> to find the rest of it.</summary>
    const int MaxRemovedLines = 8;

    [Stored] Dictionary<int, IDialogueNode> _tree = [];
    [Stored] int _initialId;

    public DialogueTree() { }

    public DialogueTree(int initialId, Dictionary<int, IDialogueNode> tree) => (_initialId, _tree) = (initialId, tree);

    /// <summary>Loads the binary asset of that name, which the root then holds. Each call returns a new graph.</summary>
    public static DialogueTree Load(string treeName, IAssetRoot? assetRoot) =>
        DatabaseHelper.Deserialize<DialogueTree>(treeName.LoadMemoryAsset(assetRoot));

    /// <summary>Where the graph begins.</summary>
    public int InitialId => _initialId;

    /// <summary>Returns <c>null</c> for an id that the graph lacks.</summary>
    public IDialogueNode? Item(int id) => _tree.GetValueOrDefault(id);

    /// <summary>
    /// Maps a saved node id to one that exists: the same id, the last remaining line of a speech that an update has shortened, or else
    /// <see cref="InitialId"/>.
    /// </summary>
    public int Resume(int savedId)
    {
        for (int id = savedId; id > 0 && id >= savedId - MaxRemovedLines; id--)
            if (_tree.ContainsKey(id)) return id;
        return _initialId;
    }
}
