using Auxiliary.Utils;
using NetMsg.CardBattle;
using Script.UI.CardBattle.Agents;
using Script.UI.CardBattle.Servers;

namespace Kelvarin.Game;

/// <summary>
/// The agent of a battle between players. It sends the player's operations to the game server and applies only what comes back, so that
/// both machines apply the same operations in the same order.
/// </summary>
public sealed class PvPAgent : Agent
{
    readonly MessageListener _listener;

    /// <param name="listener">Holds the battle's messages so far. The agent owns it from here on.</param>
    public PvPAgent(BattleInitData setup, BattleHost host, MessageListener listener) : base(Player.Current.PlayerId, setup, host)
    {
        _listener = listener;
        listener.ReSet((_, _, message) => OnMessage(message));
    }

    public override void Start()
    {
        base.Start();
        _listener.OpenDispatcher = true;
    }

    /// <summary>Applies at most one operation per frame.</summary>
    public override void Update() => _listener.Live()?.Dispatch();

    public override void Stop() => _listener.Live()?.Object.Destroy();

    protected override void Dispatch(Operation operation) => Gate.Send(new ReqOperationQ(InitData.BattleId, operation));

    void OnMessage(IUnPackable message)
    {
        if (message is not NoticeOperationP echo) return;
        Server.Handle(echo.Operation);
        if (!StateComparison.IsOn) return;
        var state = StateComparison.Describe(Server, echo.Operation);
        Log.Write(state);
        StateComparison.Compare(state);
    }
}
