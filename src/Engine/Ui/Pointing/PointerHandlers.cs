namespace Kelvarin.Engine;

// A component gets what it implements. Down, up, click, wheel and drags go to the nearest object with a handler; enter and exit to
// every object on the way up. On that object all handlers get the event.

public interface IPointerEnter { void OnPointerEnter(PointerEvent e); }
public interface IPointerExit { void OnPointerExit(PointerEvent e); }
public interface IPointerDown { void OnPointerDown(PointerEvent e); }

/// <summary>Comes to the object that got the press, wherever the pointer is by then.</summary>
public interface IPointerUp { void OnPointerUp(PointerEvent e); }

/// <summary>Pressed and released on the same object, without a drag in between.</summary>
public interface IPointerClick { void OnPointerClick(PointerEvent e); }

public interface IPrepareDrag { void OnPrepareDrag(PointerEvent e); }
public interface IBeginDrag { void OnBeginDrag(PointerEvent e); }

/// <summary>Whoever has none of these can't be dragged.</summary>
public interface IDrag { void OnDrag(PointerEvent e); }

/// <summary>After the release, up included.</summary>
public interface IEndDrag { void OnEndDrag(PointerEvent e); }

public interface IWheel { void OnWheel(PointerEvent e); }

/// <summary>The object became the one that is selected.</summary>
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
