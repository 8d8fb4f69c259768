namespace Kelvarin.Game;

/// <summary>The state of the player's dialogue with a diary character.</summary>
public partial class NpcData
{
    [Stored] int _npcId;
    [Stored] int _dialogueNodeId;
    [Stored] string _dialogueTree = "";
    [Stored] List<int> _completed = [];
    [Stored] public bool AutoDialogue;
    bool _isDirty;

    public NpcData() { }

    public NpcData(DiaryNpcCfg cfg) => (_npcId, _dialogueTree) = (cfg.Id, cfg.Dialogue);

    public int NpcId => _npcId;

    /// <summary>0 when no node is current.</summary>
    public int DialogueNodeId
    {
        get => _dialogueNodeId;
        set => (_dialogueNodeId, _isDirty) = (value, true);
    }

    public string DialogueTree
    {
        get => _dialogueTree;
        set => (_dialogueTree, _isDirty) = (value, true);
    }

    public void BranchCompleted(int missionId)
    {
        _completed.Add(missionId);
        DialogueNodeId = 0;
    }

    public bool CheckBranchCompleted(int missionId) => _completed.Contains(missionId);

    /// <summary>Saves the data if it has changed.</summary>
    public void SyncDirty()
    {
        if (_isDirty && Database.UpdateNpcData(this)) _isDirty = false;
    }
}
