using NetMsg.CardBattle;
using Script.UI.CardBattle.Agents;
using Script.UI.CardBattle.Agents.Contexts;
using Script.UI.CardBattle.Renderers;
using Script.UI.CardBattle.Servers.Battlefields;
using Script.UI.CardBattle.Servers.Skills;
using static Kelvarin.Rules.CardSkillCfg;

namespace Script.UI.CardBattle.Servers;

/// <summary>
/// The rules of one card battle. Every machine that takes part runs its own, built from the same set-up and fed the same operations
/// in the same order, and so comes to the same state. An operation that breaks a rule is logged and changes nothing.
/// </summary>
public sealed class Server : IOperationHandler, ITriggerAttachable
{
    public enum StateType { None, PickCard, FighterTurn, AutoFight, End }

    /// <summary>The battle's phase, derived from the operations alone.</summary>
    enum Phase { Begin, Picking, BetweenTurns, Turn, Fight, Over }

    /// <summary>Cards attack at the end of every later round.</summary>
    public const int NoAttackRound = 1;

    readonly BattleRandom _random;
    readonly IBattleTimer _deadline;
    readonly Action _onDeadline;
    readonly TriggerList _triggerables = new();
    readonly OrderedDictionary<long, Fighter> _fighters = [];
    Phase _phase;
    bool _isRefused;

    internal Server(Agent agent)
    {
        Agent = agent;
        Tables = agent.Host.Tables;
        var setup = agent.InitData;
        _random = new BattleRandom(setup.Seed);
        _deadline = agent.Host.Clock.NewTimer();
        _onDeadline = () => State = StateType.AutoFight;
        Round = setup.Round;
        foreach (var data in setup.Fighters) _fighters.Add(data.PlayerId, new Fighter(this, data));
        TurnFighter = _fighters[setup.Offensive];
        NextTurnFighter = GetEnemy(setup.Offensive);
        Board = new Board(this, TurnFighter, NextTurnFighter, setup.Fields);
    }

    public Agent Agent { get; }

    public BattleTables Tables { get; }

    /// <summary>By player id, in the order of the set-up.</summary>
    public IReadOnlyDictionary<long, Fighter> Fighters => _fighters;

    /// <summary>Turns begun, of both sides together.</summary>
    public int Round { get; private set; }

    public Board Board { get; }

    public AttackContext AttackContext { get; } = new();

    public HurtContext HurtContext { get; } = new();

    public Fighter TurnFighter { get; private set; }

    public Fighter NextTurnFighter { get; private set; }

    /// <summary>For display only: it also depends on the clock, so no rule reads it.</summary>
    public StateType State { get; private set; }

    public bool IsOver => _phase == Phase.Over;

    /// <summary>Who lost when the battle is over; 0 is a tie.</summary>
    public long LosterId { get; private set; }

    /// <summary>Whether all events are raised; otherwise only those that a computer opponent needs.</summary>
    internal bool IsWatched => Agent.IsWatched;

    /// <summary>Equal for two battles whose whole states are equal.</summary>
    public ulong StateHash
    {
        get
        {
            var hash = new StateHash();
            hash.Add((long)_random.State);
            hash.Add(Round);
            hash.Add((int)_phase);
            hash.Add(LosterId);
            TurnFighter.AddTo(ref hash);
            NextTurnFighter.AddTo(ref hash);
            Board.AddTo(ref hash);
            _triggerables.AddTo(ref hash);
            return hash.Value;
        }
    }

    internal void Start() => Render(new RenderBegin(TurnFighter.PlayerId));

    internal void Render(IRenderable renderable) => Agent.Render(renderable);

    public Fighter GetEnemy(long playerId)
    {
        foreach (var (id, fighter) in _fighters)
        {
            if (id != playerId) return fighter;
        }
        throw new InvalidOperationException("A battle needs two fighters");
    }

    /// <summary>The next draw of the battle's own generator: only for what every machine draws at the same point.</summary>
    internal int RandomRange(int min, int max) => _random.Range(min, max);

    internal int RandomIndex(List<int> list) => _random.Range(0, list.Count);

    internal void Refuse(string reason)
    {
        _isRefused = true;
        Agent.Host.Log?.Error(reason);
    }

    /// <summary>Returns false if the operation, or one that it caused, broke a rule and so changed nothing.</summary>
    public bool Handle(Operation operation)
    {
        _isRefused = false;
        operation.Execute(this);
        return !_isRefused;
    }

    public void Handle(BeginChose operation)
    {
        if (!Expect(Phase.Begin, operation)) return;
        _phase = Phase.Picking;
        State = StateType.PickCard;
        Render(new RenderBeginChose(operation.TimeStamp - Agent.Host.Clock.Now));
    }

    public void Handle(ChoseCard operation)
    {
        if (Expect(Phase.Picking, operation) && Find(operation.PlayerId) is { } fighter) fighter.ChoseCard(operation);
    }

    public void Handle(EndChose operation)
    {
        if (_phase != Phase.Begin && !Expect(Phase.Picking, operation)) return;
        _phase = Phase.BetweenTurns;
        if (IsWatched) Render(new RenderEndChose());
        foreach (var fighter in _fighters.Values) fighter.AutoChoseCard();
        State = StateType.FighterTurn;
    }

    public void Handle(TurnBegin operation)
    {
        if (!Expect(Phase.BetweenTurns, operation)) return;
        _phase = Phase.Turn;
        State = StateType.FighterTurn;
        Round++;
        int duration = operation.TimeStamp - Agent.Host.Clock.Now;
        Render(new RenderTurnStart(TurnFighter.PlayerId, Round, duration));
        if (duration > 0) _deadline.Start(duration, _onDeadline);
        else State = StateType.AutoFight;
        Board.WhenTurnBegin(TurnFighter.PlayerId);
        Trigger(TriggerTimeType.WhenTurnBegin);
        TurnFighter.OnTurnBegin(Round);
    }

    public void Handle(PlayCard operation)
    {
        if (ExpectTurnOf(operation.PlayerId, operation, "非当前非玩家{0}的回合")) TurnFighter.PlayCard(operation);
    }

    public void Handle(UseSkill operation)
    {
        if (ExpectTurnOf(operation.PlayerId, operation, "非当前非玩家{0}的回合")) TurnFighter.UseSkill(operation);
    }

    public void Handle(EndTurn operation)
    {
        if (!ExpectTurnOf(operation.PlayerId, operation, "非当前回合玩家结束回合")) return;
        _phase = Phase.Fight;
        State = StateType.AutoFight;
        _deadline.Stop();
        Render(new RenderAutoFight(TurnFighter.PlayerId));
        if (Round > NoAttackRound) Board.AutoFighter(TurnFighter);
        if (IsWatched) Render(new RenderAutoFightFinished());
        (TurnFighter, NextTurnFighter) = (NextTurnFighter, TurnFighter);
        // The fight may have ended the battle.
        if (IsOver) return;
        _phase = Phase.BetweenTurns;
        State = StateType.FighterTurn;
    }

    public void Handle(SendEmoji operation)
    {
        if (ExpectRunning(operation) && Find(operation.PlayerId) is not null && IsWatched) Render(new RenderSendEmoji(operation));
    }

    public void Handle(Surrender operation)
    {
        if (ExpectRunning(operation) && Find(operation.PlayerId) is not null) GameOver(operation.PlayerId, EndReason.Surrender);
    }

    public void Handle(GameOver operation)
    {
        if (operation.LosterId == 0) GameOver(0, EndReason.Rounds);
        else if (Find(operation.LosterId) is { } loser) GameOver(loser.PlayerId, loser.Loss ?? EndReason.Left);
    }

    public void Handle(FightFinished operation) { }

    public void Handle(ClickField operation) => RefuseClick();

    public void Handle(ClickRow operation) => RefuseClick();

    public void Handle(ClickColumn operation) => RefuseClick();

    void RefuseClick() => Refuse("点击操作不属于战斗规则");

    /// <summary>
    /// Ends the battle; a loser of 0 is a tie. Only the first call counts, since one fight may detect the same loss twice.
    /// </summary>
    public void GameOver(long losterId, EndReason reason)
    {
        if (IsOver) return;
        _phase = Phase.Over;
        LosterId = losterId;
        State = StateType.End;
        _deadline.Stop();
        Render(new RenderGameOver(losterId, reason));
    }

    /// <summary>Requests the end as an operation, so that all machines apply it at the same point.</summary>
    internal void FighterLost(Fighter fighter) => Agent.Handle(new GameOver(fighter.PlayerId));

    public void Trigger(TriggerTimeType type) => _triggerables.FireNewestFirst(type);

    public void AddTrigger(ITriggerable triggerable) => _triggerables.Add(triggerable);

    public void RemoveTrigger(ITriggerable triggerable) => _triggerables.Remove(triggerable);

    Fighter? Find(long playerId)
    {
        if (playerId == TurnFighter.PlayerId) return TurnFighter;
        if (playerId == NextTurnFighter.PlayerId) return NextTurnFighter;
        Refuse($"玩家{playerId}不在战斗中");
        return null;
    }

    bool Expect(Phase phase, Operation operation) => _phase == phase || RefuseUntimely(operation);

    bool ExpectRunning(Operation operation) => !IsOver || RefuseUntimely(operation);

    bool RefuseUntimely(Operation operation)
    {
        Refuse($"{operation.GetType().Name}不能在{_phase}阶段执行");
        return false;
    }

    bool ExpectTurnOf(long playerId, Operation operation, string wrongPlayer)
    {
        if (playerId == TurnFighter.PlayerId) return Expect(Phase.Turn, operation);
        Refuse(string.Format(wrongPlayer, playerId));
        return false;
    }
}
