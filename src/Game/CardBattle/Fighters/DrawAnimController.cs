using Script.UI.CardBattle.Renderers;

namespace Kelvarin.Game;

/// <summary>Plays a draw card by card: the pile comes out, each card flies to the hand, and the pile goes back.</summary>
public partial class DrawAnimController : Component
{
    readonly ActionAwaiter _actionAwaiter = new();
    Action<RenderDrawCard, int> _onDrawCard = null!;

    protected Animator Animator => Get<Animator>()!;

    /// <summary>The card being drawn, as an index into the event's cards.</summary>
    protected int Index { get; private set; }

    protected RenderDrawCard RenderDrawCard { get; private set; } = null!;

    /// <param name="onDrawCard">Called with the skin of each card as it arrives.</param>
    public virtual ActionAwaiter DrawCard(RenderDrawCard drawCard, Action<RenderDrawCard, int> onDrawCard)
    {
        Index = 0;
        RenderDrawCard = drawCard;
        _onDrawCard = onDrawCard;
        PlayPileOut();
        PlayDrawing();
        return _actionAwaiter;
    }

    public Awaiter GetAwaiter() => _actionAwaiter;

    protected virtual void PlayPileOut() => Animator.SetBool("drawstate", true);

    protected virtual void PlayPileIn()
    {
        Animator.SetBool("drawstate", false);
        _actionAwaiter.Invoke();
    }

    protected virtual void PlayDrawing() => Animator.SetTrigger("drawing");

    [ClipCall]
    public void CheckDrawTimes()
    {
        _onDrawCard(RenderDrawCard, RenderDrawCard.Cards[Index]);
        Index++;
        if (Index < RenderDrawCard.Cards.Count) PlayDrawing();
        else PlayPileIn();
    }
}
