using Kelvarin.Rules;
using NetMsg.CardBattle;
using Script.UI.CardBattle.Renderers;
using Script.UI.CardBattle.Servers;
using Script.UI.CardBattle.Servers.Battlefields;

namespace Script.UI.CardBattle.Agents;

/// <summary>
/// The agent of a battle that is refereed on this machine, by its <see cref="AIDriver"/>: one against the computer, or on the game server
/// one between two people. The computer, <see cref="AI"/>, takes every side that no real player has, both if need be.
/// </summary>
public class AIAgent : Agent
{
    readonly AIDriver _driver;
    readonly List<AI> _computers = [];

    public AIAgent(long viewTargetId, BattleInitData initData, BattleHost host) : base(viewTargetId, initData, host)
    {
        _driver = new AIDriver(this);
        foreach (var data in initData.Fighters)
        {
            if (!data.RealPlayer) _computers.Add(NewComputer(Server.Fighters[data.PlayerId]));
        }
    }

    /// <summary>The number of turns that timed out.</summary>
    public int ExpiredTurns => _driver.Expired;

    /// <summary>The player whose operation is being handled, for operations that don't name one.</summary>
    protected long Sender
    {
        get => _driver.Sender;
        set => _driver.Sender = value;
    }

    /// <summary>Seconds that a player may take to watch a turn's fight; 0 is no limit.</summary>
    protected internal virtual int FightLimit => 0;

    /// <summary>Applies an operation that the referee has allowed or made.</summary>
    protected internal virtual void Apply(Operation operation) => Server.Handle(operation);

    protected virtual AI NewComputer(Fighter fighter) => new(this, fighter);

    /// <summary>Ends the battle after the last round, as a tie.</summary>
    protected internal virtual void EndAtRoundLimit() => Apply(new GameOver(0));

    public override void Start()
    {
        base.Start();
        _driver.Start();
    }

    public override void Stop()
    {
        foreach (var computer in _computers) computer.Stop();
        _driver.Stop();
    }

    protected internal override void Dispatch(Operation operation) => operation.Execute(_driver);

    /// <summary>The computer sees an event when it happens, not when the screen gets to it.</summary>
    public override void Render(IRenderable renderable)
    {
        base.Render(renderable);
        long sender = _driver.Sender;
        foreach (var computer in _computers)
        {
            _driver.Sender = computer.PlayerId;
            renderable.Rendering(computer);
        }
        _driver.Sender = sender;
    }
}
