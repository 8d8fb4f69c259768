using Kelvarin.Rules;
using NetMsg.Card;
using NetMsg.CardBattle;
using Script.UI.CardBattle.Agents.Contexts;
using Script.UI.CardBattle.Renderers;
using Script.UI.CardBattle.Servers;
using Script.UI.CardBattle.Servers.Battlefields;
using Script.UI.CardBattle.Servers.Skills;

namespace Script.UI.CardBattle.Agents;

/// <summary>
/// One seat at a battle. It owns this machine's copy of the rules, sends local operations to be ordered, and passes events to the screen.
/// Subclasses decide where operations go.
/// </summary>
public abstract class Agent
{
    readonly Stack<AgentContext> _contexts = new();

    protected Agent(long viewTargetId, BattleInitData initData, BattleHost host)
    {
        ViewTargetId = viewTargetId;
        InitData = initData;
        Host = host;
        Server = new Server(this);
        Push(new AgentContext(this));
    }

    /// <summary>The player whose side is shown at the bottom and played from here.</summary>
    public long ViewTargetId { get; }

    public BattleInitData InitData { get; }

    public BattleHost Host { get; }

    public Server Server { get; }

    /// <summary>Null when the battle is not displayed.</summary>
    public IBattleStage? Renderer { get; private set; }

    /// <summary>Where skills are aimed; null on a seat without a screen.</summary>
    public ISkillSelector? SkillSelector { get; set; }

    /// <summary>
    /// Randomness for choices that reach other machines as operations and so need not be reproducible. Never use it in the rules.
    /// </summary>
    public BattleRandom Choices { get; init; } = new(Random.Shared.NextInt64());

    /// <summary>Whether to make events that only a viewer wants. It may not change the course of the battle.</summary>
    public virtual bool IsWatched => Renderer is not null;

    AgentContext Context => _contexts.Peek();

    public void SetRender(IBattleStage renderer)
    {
        Renderer = renderer;
        renderer.Initialize(this);
    }

    public virtual void Start() => Server.Start();

    public virtual void Stop() { }

    /// <summary>Runs every frame.</summary>
    public virtual void Update() { }

    /// <summary>Sends an operation that passed the filters.</summary>
    protected internal abstract void Dispatch(Operation operation);

    public virtual void Render(IRenderable renderable) => Renderer?.Render(renderable);

    public virtual void OnRenderComplete(IRenderable renderable) => Renderer?.Trigger(renderable);

    /// <summary>Takes every operation made on this machine: by its controls, by its rules, by its computer opponent.</summary>
    public void Handle(Operation operation)
    {
        var context = Context;
        bool passes = context.PassOperation;
        context.Status = AgentContext.StatusType.Continue;
        operation.Execute(context);
        bool passesNow = context.PassOperation;
        context.PassOperation = passes;
        // Read before the operation runs, since it may cause nested operations.
        bool isDone = context.Status == AgentContext.StatusType.Done;
        if (passesNow) Dispatch(operation);
        if (!isDone || Context != context) return;
        _contexts.Pop();
        context.Done();
    }

    /// <summary>Holds operations back until the player has chosen targets for the card's skill.</summary>
    public void UseSkill(Card card) => Push(new UseSkillContext(this, card));

    public void CancelUseSkill()
    {
        if (Context is UseSkillContext) _contexts.Pop();
    }

    /// <summary>The skill being aimed leaves a mark, so a card that bears one is no target.</summary>
    public bool IsMarkCardSkill() => Context is UseSkillContext { Card.Skill.Cfg.IsMarkCard: true };

    /// <summary>Pushes a filter, which stays on top until it is done.</summary>
    public void Push(AgentContext context)
    {
        _contexts.Push(context);
        context.Begin();
    }

    public FighterInitData GetViewTargetInitData() => InitData.Fighters.Find(f => f.PlayerId == ViewTargetId)!;

    public FighterInitData GetEnemyInitData() => InitData.Fighters.Find(f => f.PlayerId != ViewTargetId)!;

    public Fighter GetViewTarget() => Server.Fighters[ViewTargetId];

    public Fighter GetEnemy(long playerId) => Server.GetEnemy(playerId);

    public bool IsViewTargetIsOffensive() => InitData.Offensive == ViewTargetId;

    public bool IsViewTargetField(int position) => Server.Board.IsFighterField(GetViewTarget(), position);

    /// <summary>What the end of the battle means to the viewer.</summary>
    public BattleResult GetResult(RenderGameOver over) =>
        over.LosterId == ViewTargetId ? BattleResult.Lost : over.LosterId == 0 ? BattleResult.Tie : BattleResult.Win;
}

/// <summary>The screen of a battle: plays events one at a time, in order, and asks for the next by <see cref="Trigger"/>.</summary>
public interface IBattleStage
{
    void Initialize(Agent agent);

    void Render(IRenderable renderable);

    void Trigger(IRenderable played);
}
