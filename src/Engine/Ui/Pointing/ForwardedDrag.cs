namespace Kelvarin.Engine;

/// <summary>
/// Forwards a drag across a control's axis to the nearest draggable ancestor, so that a list still scrolls when the drag starts on a slider
/// inside it.
/// </summary>
struct ForwardedDrag
{
    SceneObject? _outer;
    PointerEvent? _drag;

    /// <summary>Returns true if the drag was forwarded. Where no ancestor follows it, the control keeps it.</summary>
    public bool Begin(Component control, PointerEvent e, bool isMine)
    {
        _outer = isMine ? null : FindFollower(control, e);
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

    /// <summary>Call this when the control is deactivated or destroyed: the rest of the drag goes directly to the ancestor.</summary>
    public void Leave()
    {
        if (_outer is not null && _drag is { IsDragging: true }) _drag.Dragged = _outer;
        _outer = null;
    }

    /// <summary>Whether a drag that this control forwards would move anything.</summary>
    public static bool IsFollowed(Component control, PointerEvent e) => FindFollower(control, e) is not null;

    static SceneObject? FindFollower(Component control, PointerEvent e) =>
        PointerEvents.FindHandler(control.Object.Parent, PointerEventKind.Drag) is { } outer && PointerHandlers.FollowsDrag(outer, e)
            ? outer
            : null;

    readonly bool Send(Component control, PointerEventKind kind, PointerEvent e)
    {
        if (_outer is null) return false;
        if (!_outer.IsDestroyed) control.World.Part<PointerEvents>().Send(_outer, kind, e);
        return true;
    }
}
