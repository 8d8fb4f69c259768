using Script.UI.CardBattle.Agents;
using Script.UI.CardBattle.Renderers;

namespace Kelvarin.Game;

/// <summary>
/// Plays a battle's events one at a time, in order. The rules run ahead and the queue absorbs the difference. An event that fails or
/// never completes is skipped, because even giving up has to pass through the queue.
/// </summary>
public sealed partial class BattleRenderer : Component, IBattleStage, IRenderer
{
    /// <summary>Seconds that an event may take, not counting the player's time to pick.</summary>
    public const float EventTimeout = 12;

    /// <summary>Seconds that an event still gets after an error, which may have had nothing to do with it.</summary>
    const float TimeoutAfterError = 2;

    readonly Queue<(IRenderable Event, double MadeAt)> _renderActionQueue = [];

    [Stored] ViewTargetRenderer _viewTarget;
    [Stored] EnemyRenderer _enemy;
    [Stored] CoinAnimation _coinAnim;
    [Stored] PickCardOprator _pickCardOprator;
    [Stored] RoundSwitchRenderer _roundSwitchRenderer;
    [Stored] public UseSkillOperator UseSkillOperator;
    [Stored] public SkillSelectOprator SkillSelectOprator;
    [Stored] public ViewCardPanel ViewCard;
    [Stored] public BoardRenderer BoardRenderer;

    /// <summary>The layer over the board for effects that no card may cover.</summary>
    [Stored] public RectTransform TopEffectRenderer;

    BattleSeat _seat = null!;
    bool _switch = true;
    bool _needsResync;
    volatile bool _hasSeenError;
    double _madeAt, _deadline;
    float _timeout;

    /// <summary>The event that is being played, or was played last.</summary>
    public IRenderable? RenderAction { get; private set; }

    public Dictionary<long, FighterRenderer> Fighters { get; } = [];

    public ViewTargetRenderer ViewTarget => _viewTarget;

    public EnemyRenderer Enemy => _enemy;

    /// <summary>The round that the screen has reached; 0 before the first.</summary>
    public int Round { get; private set; }

    /// <summary>
    /// What is left of the pick or the turn on screen. It counts from when the rules began it, not from when it was shown.
    /// </summary>
    public float SecondsLeft => (float)Math.Max(0, _deadline - World.Clock.RealTime);

    /// <summary>How fast events are played. Only a fight with many of them is faster than 1, and keeps its tempo to its end.</summary>
    public float Tempo { get; private set; } = 1;

    /// <summary>The screen has caught up with the rules.</summary>
    public bool IsIdle => _switch && _renderActionQueue.Count == 0;

    /// <summary>The end of the battle has been shown. No later event is played.</summary>
    public bool IsOver => RenderAction is RenderGameOver;

    Agent Agent => _seat.Agent;

    public void Initialize(Agent agent)
    {
        _seat = CardBattleManager.Seat!;
        agent.SkillSelector = SkillSelectOprator;
        Fighters[agent.ViewTargetId] = _viewTarget;
        Fighters[agent.GetEnemy(agent.ViewTargetId).PlayerId] = _enemy;
        BoardRenderer.Initialize(this, agent.InitData.Fields);
        _viewTarget.Initialize(BoardRenderer, agent.GetViewTargetInitData());
        _enemy.Initialize(BoardRenderer, agent.GetEnemyInitData());
    }

    public void Render(IRenderable renderable)
    {
        _renderActionQueue.Enqueue((renderable, World.Clock.RealTime));
        if (renderable is RenderGameOver { IsDecision: true }) SkipToEnd();
    }

    /// <summary>Shows the end of the battle now, without the events before it. Does nothing until the rules have ended it.</summary>
    public void SkipToEnd()
    {
        if (IsOver || !_renderActionQueue.Any(next => next.Event is RenderGameOver)) return;
        while (_renderActionQueue.Peek().Event is not RenderGameOver) _renderActionQueue.Dequeue();
        _switch = true;
    }

    /// <summary>A repeated or late report, of an event that is no longer being played, is ignored.</summary>
    public void Trigger(IRenderable played)
    {
        if (ReferenceEquals(played, RenderAction) && !IsOver) _switch = true;
    }

    protected override void OnWake() => Log.MessageLogged += OnLogged;

    protected override void OnDestroy() => Log.MessageLogged -= OnLogged;

    protected override void OnFrame()
    {
        if (_seat is null || _seat.IsStopped || IsOver) return;
        if (!_switch) WatchEvent();
        else if (_renderActionQueue.TryDequeue(out var next)) Play(next.Event, next.MadeAt);
        else if (_needsResync) Resync();
    }

    void Play(IRenderable renderable, double madeAt)
    {
        (_switch, _hasSeenError, _timeout) = (false, false, EventTimeout);
        (RenderAction, _madeAt) = (renderable, madeAt);
        Log.Info($"渲染{renderable.GetType().Name}");
        try
        {
            renderable.Rendering(this);
        }
        catch (Exception e)
        {
            Log.Exception(e, $"Playing {renderable.GetType().Name}");
            Skip();
        }
    }

    /// <summary>An exception after an await reaches only the log.</summary>
    void OnLogged(LogEntry entry) => _hasSeenError |= entry.Type is LogType.Exception or LogType.Error;

    void WatchEvent()
    {
        if (RenderAction is RenderBeginChose && SecondsLeft > 0) return;
        if (_hasSeenError) _timeout = Math.Min(_timeout, TimeoutAfterError);
        // A stall of the whole game is not the event's fault.
        _timeout -= Math.Min((float)World.Clock.UnscaledDelta, 0.25f);
        if (_timeout > 0) return;
        Log.Error($"{RenderAction!.GetType().Name} was not completed and is skipped");
        Skip();
    }

    /// <summary>Does the least that the battle needs of the failed event, and goes on.</summary>
    void Skip()
    {
        _needsResync = true;
        if (IsOver)
        {
            LoadScene.Load(LoadScene.Duel);
            return;
        }
        if (!_switch) Complete(RenderAction!);
        if (RenderAction is RenderTurnStart start) SetCanOperate(start.PlayerId == Agent.ViewTargetId);
    }

    void Resync()
    {
        _needsResync = false;
        BoardRenderer.Resync(Agent.Server.Board);
        foreach (var (playerId, view) in Fighters) view.Resync(Agent.Server.Fighters[playerId]);
    }

    void Complete(IRenderable renderable) => Agent.OnRenderComplete(renderable);

    void SetCanOperate(bool canOperate)
    {
        // A control may wake another one, which then registers.
        foreach (var control in _seat.Operators.ToArray()) control.SetCanOperate(canOperate, false);
    }

    void CloseControls()
    {
        foreach (var control in _seat.Operators.ToArray()) control.ForceClose();
    }
}
