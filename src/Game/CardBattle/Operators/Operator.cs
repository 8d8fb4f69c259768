using Script.UI.CardBattle.Agents;
using Script.UI.CardBattle.Servers;

namespace Kelvarin.Game;

/// <summary>
/// A control that turns input into battle operations. It registers with the seat, which switches all controls on and off with the turns.
/// The controls of a spectator stay off.
/// </summary>
public abstract partial class Operator : Component
{
    BattleSeat? _seat;
    bool _canChanged;

    public CanvasGroup? CanvasGroup { get; private set; }

    public bool CanOperate
    {
        get;
        set
        {
            field = value;
            OnCanOperateChanged();
        }
    }

    /// <summary>
    /// Whether the rules would take a move from the viewer now. They run ahead of the screen, so a control can still be on after the
    /// deadline.
    /// </summary>
    public static bool IsViewersTurn =>
        Agent.Server.State == Server.StateType.FighterTurn && Agent.Server.TurnFighter.PlayerId == Agent.ViewTargetId;

    protected static Agent Agent => CardBattleManager.Agent;

    protected static CardBattleManager Manager => CardBattleManager.Current;

    protected override void OnWake()
    {
        CanvasGroup = Get<CanvasGroup>();
        _seat = CardBattleManager.Seat;
        if (_seat is null) return;
        _canChanged = _seat.IsPlayerAreViewTarget();
        CanOperate = _canChanged;
        _seat.Operators.Add(this);
    }

    protected override void OnDestroy() => _seat?.Operators.Remove(this);

    /// <param name="force">Also changes a spectator's control.</param>
    public void SetCanOperate(bool canOperate, bool force)
    {
        if (_canChanged || force) CanOperate = canOperate;
    }

    protected virtual void OnCanOperateChanged() => CanvasGroup?.Interactable = CanOperate;

    /// <summary>Ends whatever the control has open, without making a move.</summary>
    public virtual void ForceClose() { }
}
