using NetMsg.Chat;

namespace Kelvarin.Game;

/// <summary>Where the player stands in the talk with a story character. The server is told of every change.</summary>
public sealed class NpcInfo
{
    readonly Dictionary<int, int> _choices = [];
    string _tree;
    int _nodeId, _offlineTime;

    /// <summary>The talk as the server has it.</summary>
    public NpcInfo(ChatNpcInfo info)
    {
        (NpcId, _tree, _nodeId, _offlineTime) = (info.NpcId, info.Tree, info.NodeId, info.OfflineTime);
        foreach (int choice in info.Choices) _choices[choice >> 16] = (short)choice;
    }

    /// <summary>A talk that hasn't begun.</summary>
    public NpcInfo(NpcConfig npc) => (NpcId, _tree, _nodeId) = (npc.Id, npc.Tree, npc.NodeId);

    public int NpcId { get; }

    /// <summary>The name of the dialogue graph. A new one begins at its first node and forgets all choices, as on the server.</summary>
    public string Tree
    {
        get => _tree;
        set
        {
            if (_tree == value) return;
            MoveTo(value, 0);
            Gate.Send(new SyncChatNpcTreeQ(NpcId, value));
        }
    }

    /// <summary>The current node, or 0 for the graph's first one.</summary>
    public int NodeId
    {
        get => _nodeId;
        set
        {
            if (_nodeId == value) return;
            _nodeId = value;
            Sync(SyncChatNpcNumType.NodeId, value);
        }
    }

    /// <summary>The server second at which the character is back.</summary>
    public int OfflineTime
    {
        get => _offlineTime;
        set
        {
            _offlineTime = value;
            Sync(SyncChatNpcNumType.OfflineTime, value);
        }
    }

    /// <summary>The reply that the player chose at a node. The first one stays; <c>null</c> if there is none.</summary>
    public int? this[int nodeId]
    {
        get => _choices.TryGetValue(nodeId, out int index) ? index : null;
        set
        {
            if (value is not { } index || !_choices.TryAdd(nodeId, index)) return;
            Sync(SyncChatNpcNumType.Choice, nodeId << 16 | (ushort)index);
        }
    }

    /// <summary>Goes on in another graph, without telling the server: it does the same.</summary>
    internal void MoveTo(string tree, int nodeId)
    {
        (_tree, _nodeId, _offlineTime) = (tree, nodeId, 0);
        _choices.Clear();
    }

    void Sync(SyncChatNpcNumType type, int value) => Gate.Send(new SyncChatNpcNumQ(NpcId, type, value));
}
