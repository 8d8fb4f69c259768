using NetMsg.Card;
using Script.UI.CardBattle.Agents;
using Script.UI.CardBattle.Renderers;
using Script.UI.CardBattle.Servers;

namespace Kelvarin.Game;

/// <summary>
/// The game's side of an <see cref="Script.UI.CardBattle.Agents.Agent"/>: its clock, its controls, its end panel and its reward.
/// There is one subclass for each kind of match.
/// </summary>
public abstract class BattleSeat
{
    readonly BattleClock _clock = new();

    /// <param name="createAgent">Creates the agent for the game's tables, clock and log.</param>
    protected BattleSeat(Func<BattleHost, Agent> createAgent)
    {
        var tables = new BattleTables(Helper.getCfg<CardCfgs>(null), Helper.getCfg<CardSkinCfgs>(null), Helper.getCfg<CardSkillCfgs>(null),
            Helper.getCfg<CardBuffCfgs>(null), Helper.getCfg<CardAIInitCfgs>(null));
        Agent = createAgent(new BattleHost(tables, _clock) { Log = new GameLog() });
    }

    public Agent Agent { get; }

    /// <summary>The scene's controls, which register themselves and are switched together.</summary>
    public List<Operator> Operators { get; } = [];

    /// <summary>Signalled when the loading screen has gone; the battle starts then.</summary>
    public AsyncCompletedWaiter ReadyWaiter { get; } = new(1);

    public bool IsStopped { get; private set; }

    /// <summary>False for a player who only watches.</summary>
    public bool IsPlayerAreViewTarget() => Player.Instance?.PlayerId == Agent.ViewTargetId;

    /// <summary>Ends the battle on this machine, without a result.</summary>
    public void Stop()
    {
        if (IsStopped) return;
        IsStopped = true;
        Agent.Stop();
        _clock.StopAll();
    }

    /// <summary>Books what the end panel shows as the reward.</summary>
    public virtual void OnReward(BattleResult result, int duelCoin, int material)
    {
        Player.Current.Card.ModifyDuelCoin(duelCoin);
        Player.Current.Equip.ModifyMaterial(material, true);
    }

    /// <summary>Opens the end panel.</summary>
    public void HandleRendering(RenderGameOver over) =>
        GetOverPanel(CardBattleManager.Current.BattleRenderer.BoardRenderer).Display(over);

    protected abstract BattleOverPanel GetOverPanel(BoardRenderer board);

    sealed class GameLog : IBattleLog
    {
        public void Info(string text) => Log.Info(text);

        /// <summary>The rules refuse operations in ordinary play too, such as a card that is dropped just after the deadline.</summary>
        public void Error(string text) => Log.Write(new(LogType.Warning, text, ""));
    }
}
