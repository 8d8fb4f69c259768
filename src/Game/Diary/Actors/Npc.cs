namespace Script.UI.Diary;

/// <summary>
/// A character of the story. When the player comes near, the action key starts and continues its talk, a graph of
/// <see cref="Dialogue.IDialogueNode"/>. Where it stands is saved. See docs/diary.md.
/// </summary>
[StoredName("DiaryNpc")]
public sealed partial class Npc : Actor, IContactBegin, IContactEnd
{
    public enum DialogueState
    {
        Invalid,

        /// <summary>The action key begins the talk.</summary>
        Able,
        Talking,

        /// <summary>A line is shown; once it is typed out, the action key leads on.</summary>
        WaitSayComplete,
    }

    /// <summary>The animator's bool for the sign that one can talk.</summary>
    const string AbleAnimation = "CanTalking";

    const string Layer = "Trap";

    readonly AsyncCompletedWaiter _initWaiter = new(1);
    NpcData _npc = null!;
    DiaryNpcCfg _cfg = null!;
    DialogueTree? _dialogueTree;
    int _nextId;
    bool _isSayCompleted;

    public long NpcId => _npc.NpcId;

    /// <summary>The name by which dialogue nodes refer to it.</summary>
    public string Name => _cfg.Name;

    public DialogueState State { get; private set; }

    static Player Avatar => DiaryScene.Current.Player;

    public void Initialize(NpcData npc, DiaryNpcCfg cfg, Vector2 spawnPoint)
    {
        (_npc, _cfg, State) = (npc, cfg, DialogueState.Invalid);
        Transform.Position = new(spawnPoint, 0);
        Object.Layer = Layers.Named(Layer);
    }

    /// <summary>Call it when the character has been set up. The player's contacts with it are handled only from then on.</summary>
    public void LoadDone() => _initWaiter.Signal();

    public async void OnContactBegin(Contact contact)
    {
        await _initWaiter;
        DiaryScene.Current.OnNpcTriggered(this);
        if (_cfg.AutoDialogue || _npc.AutoDialogue) StartDialogue();
    }

    public async void OnContactEnd(Contact contact)
    {
        await _initWaiter;
        StopDialogue();
    }

    protected override void OnDisable() => StopDialogue();

    /// <summary>The database closes before this object is destroyed.</summary>
    protected override void OnQuit() => StopDialogue();

    public void CanTalking(bool can)
    {
        if (!can)
        {
            StopDialogue();
            return;
        }
        State = DialogueState.Able;
        Get<Animator>()!.SetBool(AbleAnimation, true);
        JoyStick.OnJoyKeyClick = Interactive;
        JoyStick.Instance?.Key.ActiveStateChanged(true);
    }

    /// <summary>What the action key does.</summary>
    public void Interactive()
    {
        if (State == DialogueState.Able) StartDialogue();
        else if (State == DialogueState.WaitSayComplete && _isSayCompleted) ExecuteDialogue(_nextId, true);
    }

    public void StartDialogue()
    {
        CheckLoadedDialogueTree();
        _npc.AutoDialogue = false;
        State = DialogueState.Talking;
        Avatar.InDialoguing(true);
        Get<Animator>()!.SetBool(AbleAnimation, false);
        ExecuteDialogue(_npc.DialogueNodeId, false);
    }

    /// <summary>The current line has been typed out.</summary>
    public void SayCompleted() => _isSayCompleted = true;

    /// <summary>Frees the player and saves the talk.</summary>
    public void StopDialogue()
    {
        if (State == DialogueState.Invalid) return;
        State = DialogueState.Invalid;
        Get<Animator>()!.SetBool(AbleAnimation, false);
        JoyStick.OnJoyKeyClick = null;
        JoyStick.Instance?.Key.ActiveStateChanged(false);
        if (DiaryScene.Instance is { } scene)
        {
            scene.Player.Live()?.InDialoguing(false);
            scene.StopDialogue();
        }
        _npc.SyncDirty();
    }

    void CheckLoadedDialogueTree()
    {
        if (string.IsNullOrWhiteSpace(_npc.DialogueTree)) _npc.DialogueTree = _cfg.Dialogue;
        _dialogueTree ??= DialogueTree.Load(_npc.DialogueTree, AssetRoot);
        int node = _dialogueTree.Resume(_npc.DialogueNodeId);
        if (node != _npc.DialogueNodeId) _npc.DialogueNodeId = node;
    }
}
