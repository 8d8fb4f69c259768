using Kelvarin.Engine;

namespace Kelvarin.Game;

/// <summary>The room between the icons. It lies on the pages' scroll view, which follows the same drags by itself.</summary>
public partial class MainMenuScrollNotice : AssetNodeWidget, IBeginDrag, IDrag, IEndDrag, IPointerClick
{
    public void OnBeginDrag(PointerEvent e)
    {
        if (HomePage.Instance is not { } home) return;
        home.Scroll.KillTweens();
        home.ChangeState(MenuState.Slide);
    }

    public void OnDrag(PointerEvent e) { }

    public void OnEndDrag(PointerEvent e) => HomePage.Instance?.OnEndDragSp(e);

    public void OnPointerClick(PointerEvent e) => HomePage.Instance?.OnPointerClick(e);
}
