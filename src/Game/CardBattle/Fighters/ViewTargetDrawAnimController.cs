using Script.UI.CardBattle.Renderers;

namespace Kelvarin.Game;

/// <summary>The viewer's draw, which shows the face of each card and has sounds.</summary>
public sealed partial class ViewTargetDrawAnimController : DrawAnimController
{
    [Stored] ExhibitCardRenderer _cardItem;

    static CardBattleCfg Cfg => CardBattleManager.Current.CardBatCfg;

    public override ActionAwaiter DrawCard(RenderDrawCard drawCard, Action<RenderDrawCard, int> onDrawCard)
    {
        CardBattleManager.Current.Effects.PlaySound(Cfg.DrawPileOutAudio);
        return base.DrawCard(drawCard, onDrawCard);
    }

    protected override void PlayPileOut()
    {
        base.PlayPileOut();
        _cardItem.Object.IsActive = true;
    }

    protected override void PlayPileIn()
    {
        CardBattleManager.Current.Effects.PlaySound(Cfg.DrawPileInAudio);
        _cardItem.Object.IsActive = false;
        base.PlayPileIn();
    }

    protected override void PlayDrawing()
    {
        _cardItem.Display(RenderDrawCard.Cards[Index], null, true);
        Animator.SetTrigger("normaldrawing");
        CardBattleManager.Current.Effects.PlaySound(Cfg.DrawingAudio);
    }
}
