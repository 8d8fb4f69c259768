namespace Kelvarin.Game;

/// <summary>What lies behind the icons and can be tapped.</summary>
public interface IClickableBackaground
{
    void OnClick(PointerEvent e);
}

/// <summary>The things on a wallpaper that answer to a tap.</summary>
public partial class InteractablePanel : Widget, IClickableBackaground
{
    public void OnClick(PointerEvent e) { }

    /// <summary>How this wallpaper's things answer.</summary>
    public void ChangeClickEffect(ClickEffect effect) { }

    /// <summary>The teacher comes by.</summary>
    public void ShowBaiLaoShi() { }
}
