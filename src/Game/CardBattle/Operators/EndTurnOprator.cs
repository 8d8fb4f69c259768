using NetMsg.CardBattle;

namespace Kelvarin.Game;

/// <summary>The key that ends the viewer's turn.</summary>
public sealed partial class EndTurnOprator : Operator, IPointerClick
{
    protected override void OnWake()
    {
        base.OnWake();
        CanOperate = false;
    }

    public void OnPointerClick(PointerEvent e)
    {
        if (!CanOperate || !IsViewersTurn) return;
        foreach (var control in CardBattleManager.Seat!.Operators.ToArray())
        {
            control.SetCanOperate(false, false);
            control.ForceClose();
        }
        AudioManager.PlayNoWait(AudioChannelType.Foreground, Manager.CardBatCfg.RoundEndAudio);
        Agent.Handle(new EndTurn(Player.Current.PlayerId));
    }
}
