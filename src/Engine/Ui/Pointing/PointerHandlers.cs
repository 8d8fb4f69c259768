using Kelvarin.Data;

namespace Kelvarin.Engine;

// A component receives the events whose interfaces it implements. Down, up, click, wheel and drag events go to all handlers on the nearest
// object that has one; enter and exit go to every ancestor too.

public interface IPointerEnter { void OnPointerEnter(PointerEvent e); }
public interface IPointerExit { void OnPointerExit(PointerEvent e); }
public interface IPointerDown { void OnPointerDown(PointerEvent e); }

/// <summary>Sent to the object that received the press, wherever the pointer is released.</summary>
public interface IPointerUp { void OnPointerUp(PointerEvent e); }

/// <summary>Sent when the pointer is pressed and released on the same object without dragging.</summary>
public interface IPointerClick { void OnPointerClick(PointerEvent e); }

public interface IPrepareDrag { void OnPrepareDrag(PointerEvent e); }
public interface IBeginDrag { void OnBeginDrag(PointerEvent e); }

/// <summary>An object can be dragged only if it has this handler.</summary>
public interface IDrag { void OnDrag(PointerEvent e); }

/// <summary>
/// For objects that follow only some drags, such as a list along its axis. Whatever none of the object's handlers follows is a slip of the
/// hand at first, and the press can still become a click.
/// </summary>
public interface IDragFilter : IDrag
{
    /// <summary>Whether anything would follow the way from the press to the event's position.</summary>
    bool FollowsDrag(PointerEvent e);
}

/// <summary>Sent when a drag ends, after the up event.</summary>
public interface IEndDrag { void OnEndDrag(PointerEvent e); }

public interface IWheel { void OnWheel(PointerEvent e); }

/// <summary>Sent when the object becomes the selected one.</summary>
public interface ISelect { void OnSelect(PointerEvent? e); }
public interface IDeselect { void OnDeselect(PointerEvent? e); }

static class PointerHandlers
{
    public static bool Handles(Component component, PointerEventKind kind) => component.IsRunning && kind switch
    {
        PointerEventKind.Enter => component is IPointerEnter,
        PointerEventKind.Exit => component is IPointerExit,
        PointerEventKind.Down => component is IPointerDown,
        PointerEventKind.Up => component is IPointerUp,
        PointerEventKind.Click => component is IPointerClick,
        PointerEventKind.PrepareDrag => component is IPrepareDrag,
        PointerEventKind.BeginDrag => component is IBeginDrag,
        PointerEventKind.Drag => component is IDrag,
        PointerEventKind.EndDrag => component is IEndDrag,
        PointerEventKind.Wheel => component is IWheel,
        PointerEventKind.Select => component is ISelect,
        PointerEventKind.Deselect => component is IDeselect,
        _ => false,
    } || component is EventTrigger { IsRunning: true } trigger && trigger.HasListeners(kind);

    /// <summary>Whether something on this object follows the drag, which it is about to receive.</summary>
    public static bool FollowsDrag(SceneObject target, PointerEvent e)
    {
        foreach (var component in target.ComponentSpan)
            if (Handles(component, PointerEventKind.Drag) && (component is not IDragFilter filter || filter.FollowsDrag(e))) return true;
        return false;
    }

    public static void Deliver(Component component, PointerEventKind kind, PointerEvent e)
    {
        try
        {
            switch (kind)
            {
                case PointerEventKind.Enter: (component as IPointerEnter)?.OnPointerEnter(e); break;
                case PointerEventKind.Exit: (component as IPointerExit)?.OnPointerExit(e); break;
                case PointerEventKind.Down: (component as IPointerDown)?.OnPointerDown(e); break;
                case PointerEventKind.Up: (component as IPointerUp)?.OnPointerUp(e); break;
                case PointerEventKind.Click: (component as IPointerClick)?.OnPointerClick(e); break;
                case PointerEventKind.PrepareDrag: (component as IPrepareDrag)?.OnPrepareDrag(e); break;
                case PointerEventKind.BeginDrag: (component as IBeginDrag)?.OnBeginDrag(e); break;
                case PointerEventKind.Drag: (component as IDrag)?.OnDrag(e); break;
                case PointerEventKind.EndDrag: (component as IEndDrag)?.OnEndDrag(e); break;
                case PointerEventKind.Wheel: (component as IWheel)?.OnWheel(e); break;
                case PointerEventKind.Select: (component as ISelect)?.OnSelect(e); break;
                case PointerEventKind.Deselect: (component as IDeselect)?.OnDeselect(e); break;
            }
            (component as EventTrigger)?.Raise(kind, e);
        }
        catch (Exception thrown)
        {
            Log.Exception(thrown, $"{kind} on {component}");
        }
    }
}
