namespace Kelvarin.Engine;

/// <summary>
/// A drag that leads across the control's own direction goes to whoever can be dragged around it: a list still scrolls when the finger
/// came down on a slider in it.
/// </summary>
struct ForwardedDrag
{
    SceneObject? _outer;
    PointerEvent? _drag;

    /// <summary>True when it was passed on. Without anybody around, the control keeps it.</summary>
    public bool Begin(Component control, PointerEvent e, bool isMine)
    {
        _outer = isMine ? null : PointerEvents.FindHandler(control.Object.Parent, PointerEventKind.Drag);
        _drag = e;
        return Send(control, PointerEventKind.BeginDrag, e);
    }

    public readonly bool Move(Component control, PointerEvent e) => Send(control, PointerEventKind.Drag, e);

    public bool End(Component control, PointerEvent e)
    {
        bool passed = Send(control, PointerEventKind.EndDrag, e);
        _outer = null;
        return passed;
    }

    /// <summary>The control is hidden or destroyed: the rest of the drag goes straight to whom it was passed.</summary>
    public void Leave()
    {
        if (_outer is not null && _drag is { IsDragging: true }) _drag.Dragged = _outer;
        _outer = null;
    }

    readonly bool Send(Component control, PointerEventKind kind, PointerEvent e)
    {
        if (_outer is null) return false;
        if (!_outer.IsDestroyed) control.World.Part<PointerEvents>().Send(_outer, kind, e);
        return true;
    }

    /// <summary>The way since the press is rather sideways than up or down.</summary>
    public static bool IsHorizontal(PointerEvent e) =>
        Math.Abs(e.Position.X - e.PressPosition.X) >= Math.Abs(e.Position.Y - e.PressPosition.Y);
}
