using Kelvarin.Rules;
using NetMsg.CardBattle;
using Script.UI.CardBattle.Agents.Contexts;
using Script.UI.CardBattle.Servers;

namespace Script.UI.CardBattle.Agents;

/// <summary>
/// The referee of a battle, not a player: opens the pick and the turns, ends them when their time is up, and stops at the last round. The
/// game server's battles use it as well as those on the player's own machine.
/// </summary>
public sealed class AIDriver : IOperationHandler
{
    enum DriverState { PickState, TurnState }

    readonly AIAgent _agent;
    readonly IBattleTimer _timer;
    readonly Action _onPickDeadline;
    readonly Action _onTurnDeadline;

    /// <summary>The players who have watched this turn's fight.</summary>
    readonly List<long> _finished = [];
    DriverState _state;
    bool _isTurnEnding;
    bool _isFighting;

    internal AIDriver(AIAgent agent)
    {
        _agent = agent;
        _timer = agent.Host.Clock.NewTimer();
        _onPickDeadline = EndPickState;
        _onTurnDeadline = () =>
        {
            Expired++;
            EndTurnState(TurnPlayer);
        };
        Sender = agent.ViewTargetId;
    }

    /// <summary>Turns begun here. It differs from the round of the rules when a set-up starts later.</summary>
    public int Round { get; private set; }

    internal int Expired { get; private set; }

    /// <summary>The sender of the current operation, for operations that don't name one.</summary>
    internal long Sender { get; set; }

    Server Server => _agent.Server;
    BattleInitData InitData => _agent.InitData;
    long TurnPlayer => Server.TurnFighter.PlayerId;
    IBattleLog? Log => _agent.Host.Log;

    public void Start()
    {
        if (InitData.NoPickState) EndPickState();
        else BeginPickState();
    }

    public void Stop() => _timer.Stop();

    void BeginPickState()
    {
        // The computer picks while the pick is being opened: the timer must run before that.
        _timer.Start(InitData.PickDuration, _onPickDeadline);
        _agent.Apply(new BeginChose(_agent.Host.Clock.Now + InitData.PickDuration));
    }

    void EndPickState()
    {
        _timer.Stop();
        _agent.Apply(new EndChose());
        BeginTurnState();
    }

    void BeginTurnState()
    {
        _state = DriverState.TurnState;
        _isTurnEnding = false;
        _timer.Stop();
        if (Server.IsOver) return;
        Round++;
        Log?.Info($"开始新回合, {Round}");
        if (InitData.RoundLimit < Round)
        {
            _agent.EndAtRoundLimit();
            return;
        }
        _timer.Start(InitData.TurnDuration, _onTurnDeadline);
        _agent.Apply(new TurnBegin(_agent.Host.Clock.Now + InitData.TurnDuration));
        if (Server.IsOver) _timer.Stop();
    }

    void EndTurnState(long playerId)
    {
        if (_state != DriverState.TurnState || playerId != TurnPlayer || _isTurnEnding)
        {
            Log?.Error($"非本回合时,AI/玩家{playerId}结束了回合, 回合数:{Round}, 回合玩家:{TurnPlayer}");
            return;
        }
        _timer.Stop();
        _finished.Clear();
        _isTurnEnding = _isFighting = true;
        _agent.Apply(new EndTurn(playerId));
        _isFighting = false;
        if (_agent.FightLimit > 0 && _isTurnEnding && !Server.IsOver) _timer.Start(_agent.FightLimit, BeginTurnState);
        BeginTurnWhenSeen();
    }

    /// <summary>The next turn waits until both sides have seen the fight, and until the rules are done with it.</summary>
    void BeginTurnWhenSeen()
    {
        if (_isTurnEnding && !_isFighting && _finished.Count == InitData.Fighters.Count) BeginTurnState();
    }

    public void Handle(ChoseCard operation)
    {
        _agent.Apply(operation);
        if (Server.State == Server.StateType.PickCard && Server.Fighters.Values.All(f => f.IsPicked)) EndPickState();
    }

    public void Handle(FightFinished operation)
    {
        if (!_isTurnEnding || _finished.Contains(Sender))
        {
            Log?.Error($"玩家{Sender}没有等待完成的自动战斗");
            return;
        }
        Log?.Info($"自动战斗完成, {_finished.Count}");
        _finished.Add(Sender);
        BeginTurnWhenSeen();
    }

    public void Handle(EndTurn operation) => EndTurnState(operation.PlayerId);
    public void Handle(PlayCard operation) => _agent.Apply(operation);
    public void Handle(UseSkill operation) => _agent.Apply(operation);
    public void Handle(SendEmoji operation) => _agent.Apply(operation);

    public void Handle(Surrender operation)
    {
        _agent.Apply(operation);
        if (Server.IsOver) _timer.Stop();
    }

    public void Handle(GameOver operation)
    {
        _agent.Apply(operation);
        if (Server.IsOver) _timer.Stop();
    }

    // Only the referee opens and closes phases, and clicks concern the screen alone.
    public void Handle(BeginChose operation) { }
    public void Handle(EndChose operation) { }
    public void Handle(TurnBegin operation) { }
    public void Handle(ClickField operation) { }
    public void Handle(ClickRow operation) { }
    public void Handle(ClickColumn operation) { }
}
