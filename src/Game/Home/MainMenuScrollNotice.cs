namespace Kelvarin.Game;

/// <summary>The room between the icons. It lies on the pages' scroll view, which follows the same drags by itself.</summary>
public partial class MainMenuScrollNotice : AssetNodeWidget, IBeginDrag, IDragFilter, IEndDrag, IPointerClick
{
    /// <summary>The pages turn sideways. Elsewhere a hand that slips still taps the wallpaper.</summary>
    bool IDragFilter.FollowsDrag(PointerEvent e) => e.IsHorizontal;

    public void OnBeginDrag(PointerEvent e)
    {
        if (HomePage.Instance is not { } home) return;
        home.Scroll.KillTweens();
        home.ChangeState(MenuState.Slide);
        CharacterProxy.TouchBegan(e.Position);
    }

    public void OnDrag(PointerEvent e) => CharacterProxy.TouchMoved(e.Position);

    public void OnEndDrag(PointerEvent e)
    {
        HomePage.Instance?.OnEndDragSp(e);
        CharacterProxy.TouchEnded(e.Position);
    }

    public void OnPointerClick(PointerEvent e)
    {
        HomePage.Instance?.OnPointerClick(e);
        CharacterProxy.TouchEnded(e.Position);
    }
}
