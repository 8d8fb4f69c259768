namespace Kelvarin.Game;

/// <summary>A transparent layer over the web view that passes drags and taps on to the page.</summary>
public sealed partial class MapClickPanel : Component, IBeginDrag, IDrag, IEndDrag, IPointerClick, IWheel
{
    [Stored] MapZoom _zoom;

    bool _isDrag;

    /// <summary>What the wheel has turned since its last whole notch. A touchpad turns it in many small steps.</summary>
    float _turned;

    public void OnBeginDrag(PointerEvent e) => _isDrag = true;
    public void OnEndDrag(PointerEvent e) => _isDrag = false;
    public void OnDrag(PointerEvent e) => MapManager.Instance?.ReqMoveCamera(e.Delta.X, -e.Delta.Y);

    public void OnPointerClick(PointerEvent e)
    {
        if (!_isDrag) MapManager.Instance?.ReqClick(new(e.Position.X / Screen.Width, 1 - e.Position.Y / Screen.Height));
    }

    public void OnWheel(PointerEvent e)
    {
        if (_turned * e.Notches.Y < 0) _turned = 0;
        _turned += e.Notches.Y;
        int levels = (int)_turned;
        _turned -= levels;
        if (levels != 0) _zoom.Step(levels);
    }
}
