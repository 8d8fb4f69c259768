namespace Kelvarin.Game;

/// <summary>A transparent layer over the web view that passes drags and taps on to the page.</summary>
public sealed partial class MapClickPanel : Component, IBeginDrag, IDrag, IEndDrag, IPointerClick, IWheel
{
    [Stored] MapZoom _zoom;

    bool _isDrag;

    public void OnBeginDrag(PointerEvent e) => _isDrag = true;
    public void OnEndDrag(PointerEvent e) => _isDrag = false;
    public void OnDrag(PointerEvent e) => MapManager.Instance?.ReqMoveCamera(e.Delta.X, -e.Delta.Y);

    public void OnPointerClick(PointerEvent e)
    {
        if (!_isDrag) MapManager.Instance?.ReqClick(new(e.Position.X / Screen.Width, 1 - e.Position.Y / Screen.Height));
    }

    public void OnWheel(PointerEvent e) => _zoom.Step(Math.Sign(e.Notches.Y));
}
