namespace Kelvarin.Game;

/// <summary>
/// Runs the tutorial guides. While one runs, this layer covers the screen and lets through only the pointer event that the current node
/// waits for. A guide that can't go on is aborted, so the layer never locks the game.
/// </summary>
public sealed partial class GuideManager : AssetRootWidget, IKeyLayer
{
    /// <summary>More nodes than this in a row without a wait can only be a loop.</summary>
    const int MaxDepth = 200;

    static readonly WorldLocal<Queue<GuideNameEnum>> _toChecks = new(() => []);

    /// <summary>The player whose last guide ended with <see cref="GuideStopNode.KeepGuiding"/>. A new login starts without it.</summary>
    static readonly WorldLocal<Player?> _keptFor = new();

    [Stored] public GuideSpotlight Spotlight;

    GuideNameEnum _currentGuide;
    DialogueTree? _guideTree;
    Player? _player;
    int _guideNodeId, _depth;
    bool _isGuiding;

    /// <summary>Changes at each start and stop. A continuation that remembers an older value belongs to a guide that is over.</summary>
    int _run;

    /// <summary>The layer, created on first use.</summary>
    public static GuideManager Instance => CanvasHelper.Popup<GuideManager>();

    /// <summary>Whether a graph is running. The layer takes the back key and Enter meanwhile.</summary>
    public static bool IsGraphRunning => CanvasHelper.Existing<GuideManager>() is { _isGuiding: true };

    /// <summary>Whether a graph is running, or the last one asked screens to go on acting as if it were.</summary>
    public static bool IsGuiding => IsGraphRunning || _keptFor.Value is not null && _keptFor.Value == Player.Instance;

    /// <summary>The current node; 0 while no graph runs.</summary>
    public int GuideNodeId => _guideNodeId;

    public Action? EnterAction => null;

    IDialogueNode? CurrentNode => _guideTree?.Item(_guideNodeId);

    /// <summary>
    /// Starts the first of these guides that is due and queues the rest, in place of any that were queued. A guide that is asked for while
    /// another runs is dropped.
    /// </summary>
    public static void CheckGuide(IEnumerable<GuideNameEnum> guides)
    {
        _toChecks.Value.Clear();
        foreach (var guide in guides) _toChecks.Value.Enqueue(guide);
        DoGuideCheck();
    }

    static void DoGuideCheck()
    {
        if (Player.Instance is not { IsInitialized: true } player || Gate.IsLeaving) return;
        while (_toChecks.Value.TryDequeue(out var guide))
        {
            if (player.Cfg<DialogueGuideCfgs>()[(int)guide] is not { } row || player.Guides[guide]) continue;
            if (string.IsNullOrWhiteSpace(row.Dialogue) || row.PreGuide != GuideNameEnum.Invalid && !player.Guides[row.PreGuide]) continue;
            Instance.StartGuideTree(guide, row.Dialogue);
            return;
        }
    }

    /// <summary>Ends the running guide, if any, without marking it as done. For a screen that ends in the middle of its guide.</summary>
    public static void StopCurrent()
    {
        if (IsGraphRunning) Instance.Abort();
    }

    /// <summary>For a player who turns back before the screen that a guide has led to, or comes back from it.</summary>
    public static void StopKeeping() => _keptFor.Value = null;

    /// <summary>Runs the graph of that name as the given guide. Does nothing while another graph runs.</summary>
    public void StartGuideTree(GuideNameEnum guide, string dialogue)
    {
        if (_isGuiding) return;
        (_isGuiding, _currentGuide, _player, _keptFor.Value) = (true, guide, Player.Instance, null);
        _run++;
        Guard(() =>
        {
            _guideTree = DialogueTree.Load(dialogue, AssetRoot);
            ExecuteGuide(_guideTree.InitialId);
        });
    }

    void ExecuteGuide(int id)
    {
        if (!_isGuiding) return;
        if (id == 0)
        {
            // Only the end of a call moves a guide that has no next node.
            if (!GuideCallIn.IsOpen) throw new InvalidDataException("the node leads nowhere");
            return;
        }
        ChangeNode(id);
        if (_isGuiding) ExecuteCurrentNode();
    }

    void ExecuteCurrentNode()
    {
        if (CurrentNode is not IGuideNode node) throw new InvalidDataException("the graph has no guide node with this id");
        if (_depth == MaxDepth) throw new InvalidDataException("the graph loops without waiting");
        _depth++;
        try
        {
            node.ExecuteGuide(this);
        }
        finally
        {
            _depth--;
        }
    }

    void ChangeNode(int id)
    {
        int left = _guideNodeId;
        (_guideNodeId, _missingTime) = (id, 0);
        if (left != id && _callBack.Remove(left, out var held)) DispatchEvent(held.PointerData, held.Target, held.Type);
    }

    void StopGuideTree(bool keepGuiding, bool dotNotUpdate)
    {
        ChangeNode(0);
        _keptFor.Value = keepGuiding ? _player : null;
        if (!dotNotUpdate) _player?.Guides[_currentGuide] = true;
        Close();
    }

    /// <summary>Ends the guide without marking it as done, and undoes what could keep the player from playing on.</summary>
    void Abort()
    {
        _toChecks.Value.Clear();
        foreach (var hidden in _hiddenTargets) hidden.Live()?.IsActive = true;
        Close();
    }

    void Close()
    {
        CancelDrag();
        (_isGuiding, _guideNodeId, _guideTree, _player, _drag) = (false, 0, null, null, null);
        _run++;
        _callBack.Clear();
        _waitRegister.Clear();
        _hiddenTargets.Clear();
        TutorialAgent.WaitOpType = WaitingOpType.Invalid;
        DialogueMessageBox.Existing?.Hide();
        GuideCallIn.HangUp();
        Hide();
    }

    /// <summary>Runs a step of the guide. If it throws, the error is logged and the guide is aborted.</summary>
    void Guard(Action step)
    {
        try
        {
            step();
        }
        catch (Exception e)
        {
            Fail(e);
        }
    }

    void Fail(Exception error)
    {
        Log.Exception(error, $"The guide {_currentGuide} was aborted at node {_guideNodeId}");
        if (_isGuiding) Abort();
    }

    /// <summary>Wraps a step that runs later. It is guarded, and dropped if this guide is over by then.</summary>
    Action Later(Action step)
    {
        int run = _run;
        return () =>
        {
            if (run == _run && !IsDestroyed) Guard(step);
        };
    }

    protected override void OnFrame()
    {
        if (!_isGuiding) return;
        if (Gate.IsLeaving || Player.Instance != _player) Abort();
        else if (CurrentNode is CardOpWaitNode wait) WatchBattle(wait);
        else WatchTargets();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        // After a scene switch, the new scene may already have a layer of its own.
        if (CanvasHelper.Existing<GuideManager>() is not null) return;
        if (_isGuiding) TutorialAgent.WaitOpType = WaitingOpType.Invalid;
        _toChecks.Value.Clear();
    }
}
