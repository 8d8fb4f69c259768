namespace Kelvarin.Game;

// Input gating: the layer receives every pointer event and passes on the one that the current node waits for.
partial class GuideManager : IPointerClick, IPointerDown, IPointerUp, IBeginDrag, IDragFilter, IEndDrag
{
    /// <summary>The tag of the guide's own objects, which never count as being under the pointer.</summary>
    const string GuideTag = "Guide";

    /// <summary>Events that are held back until the guide leaves the node with that id.</summary>
    readonly Dictionary<int, CallBackParameter> _callBack = [];
    readonly List<SceneObject> _hits = [];

    /// <summary>The drag that was passed on and hasn't ended yet.</summary>
    SceneObject? _drag;

    readonly record struct CallBackParameter(PointerEvent PointerData, SceneObject? Target, WaitingInputType Type);

    public void OnPointerClick(PointerEvent e) => CheckInput(e, WaitingInputType.Click);
    public void OnPointerDown(PointerEvent e) => CheckInput(e, WaitingInputType.PointerDown);

    /// <summary>An icon opens neither after a swipe nor when the press was broken off.</summary>
    public void OnPointerUp(PointerEvent e)
    {
        if (e.IsTapOn(Object)) CheckInput(e, WaitingInputType.PointerUp);
    }

    /// <summary>Where the guide waits for a tap, the layer leaves it a tap when the hand slips.</summary>
    bool IDragFilter.FollowsDrag(PointerEvent e) =>
        CurrentNode is IWaitingInput { WaitingInputType: WaitingInputType.BeginDrag or WaitingInputType.Drag or WaitingInputType.EndDrag };

    public void OnBeginDrag(PointerEvent e) => CheckInput(e, WaitingInputType.BeginDrag);
    public void OnDrag(PointerEvent e) => CheckInput(e, WaitingInputType.Drag);
    public void OnEndDrag(PointerEvent e) => CheckInput(e, WaitingInputType.EndDrag);

    void CheckInput(PointerEvent e, WaitingInputType kind)
    {
        if (CurrentNode is not IWaitingInput node) return;
        try
        {
            if (node is WaitEndDrag drop) DispatchEvent(e, GetFocus(drop.DragTarget)?.Object, WaitingInputType.Drag);
            if (kind == node.WaitingInputType && CanResponsePointerEventImpl(e, node)) ExecuteGuide(node.NextId);
        }
        catch (Exception error)
        {
            Fail(error);
        }
    }

    bool CanResponsePointerEventImpl(PointerEvent e, IWaitingInput node) => node.InputType switch
    {
        InputType.ClickAnyWhere => true,
        InputType.ClickFocus => AcceptClick(e, node),
        InputType.DragFocus => AcceptDrag(e, node),
        InputType.DropFocus when node is WaitEndDrag drop => AcceptDrop(e, drop),
        _ => throw new InvalidDataException($"this node can't wait for {node.InputType}"),
    };

    bool AcceptClick(PointerEvent e, IWaitingInput node)
    {
        if (GetFocus(node.FocusName)?.Object is not { } focus || !IsOn(focus, e.PressPosition) || !IsOn(focus, e.Position)) return false;
        Spotlight.ClearDragOrClick();
        // A picture or a text inside a button may be what is hit.
        var target = PointerEvents.FindHandler(FindFocusAreaRaycast(e.Position), KindOf(node.WaitingInputType));
        if (node.CallBackNodeId == 0)
        {
            DispatchEvent(e, target, node.WaitingInputType);
            return true;
        }
        // The original follows the mouse.
        var copy = new PointerEvent { Pointer = e.Pointer, Position = e.Position, PressPosition = e.PressPosition };
        _callBack.TryAdd(node.CallBackNodeId, new(copy, target, node.WaitingInputType));
        return true;
    }

    bool AcceptDrag(PointerEvent e, IWaitingInput node)
    {
        if (GetFocus(node.FocusName)?.Object is not { } target) return false;
        // A quick drag has already left the target when it begins.
        if (!IsHit(target, node.WaitingInputType == WaitingInputType.BeginDrag ? e.PressPosition : e.Position)) return false;
        Spotlight.HideDragPath();
        // The layer kept the press to itself, and a card can't be dragged before it is pressed.
        if (node.WaitingInputType == WaitingInputType.BeginDrag) DispatchEvent(e, target, WaitingInputType.PointerDown);
        DispatchEvent(e, target, node.WaitingInputType);
        return true;
    }

    bool AcceptDrop(PointerEvent e, WaitEndDrag node)
    {
        if (GetFocus(node.DragTarget)?.Object is not { } dragged) return false;
        var field = GetFocus(node.FieldTarget)?.Object;
        bool isOnField = !e.IsCancelled && IsInArea(e.Position, field);
        if (isOnField)
        {
            Spotlight.ClearDragOrClick();
            DispatchEvent(e, field, WaitingInputType.PointerEnter);
        }
        DispatchEvent(e, dragged, WaitingInputType.EndDrag);
        if (!isOnField && node.BackId != 0) ExecuteGuide(node.BackId);
        return isOnField;
    }

    /// <summary>Breaks the drag off, so that nothing is dropped.</summary>
    void CancelDrag()
    {
        if (_drag is not null) DispatchEvent(new() { IsCancelled = true }, _drag, WaitingInputType.EndDrag);
    }

    SceneObject? FindFocusAreaRaycast(Vector2 point)
    {
        World.Part<PointerEvents>().UnderPoint(point, _hits);
        return _hits.Find(static hit => hit.Tag != GuideTag);
    }

    /// <summary>Whether the topmost object under the layer at this point is the target or a descendant of it.</summary>
    bool IsHit(SceneObject target, Vector2 point)
    {
        var hit = FindFocusAreaRaycast(point);
        while (hit is not null && hit != target) hit = hit.Parent;
        return hit is not null;
    }

    /// <summary>Whether the point is in the target's area or on the word below it.</summary>
    bool IsOn(SceneObject target, Vector2 point) => IsInArea(point, target) || IsHit(target, point);

    static bool IsInArea(Vector2 point, SceneObject? target) => target?.Rect?.ContainsScreenPoint(point) ?? false;

    void DispatchEvent(PointerEvent e, SceneObject? target, WaitingInputType kind)
    {
        if (target.Live() is not { } receiver) return;
        if (kind == WaitingInputType.BeginDrag) _drag = receiver;

        // For the engine the layer is under the pointer and being dragged; the receiver must see the real objects.
        var layer = (e.Dragged, e.Entered);
        (e.Dragged, e.Entered) = (_drag, receiver);
        if (kind == WaitingInputType.EndDrag) _drag = null;
        var events = World.Part<PointerEvents>();
        if (kind == WaitingInputType.PointerDown) events.Bubble(receiver, KindOf(kind), e);
        else events.Send(receiver, KindOf(kind), e);
        (e.Dragged, e.Entered) = layer;
    }

    static PointerEventKind KindOf(WaitingInputType kind) => kind switch
    {
        WaitingInputType.PointerUp => PointerEventKind.Up,
        WaitingInputType.PointerDown => PointerEventKind.Down,
        WaitingInputType.PointerEnter => PointerEventKind.Enter,
        WaitingInputType.BeginDrag => PointerEventKind.BeginDrag,
        WaitingInputType.Drag => PointerEventKind.Drag,
        WaitingInputType.EndDrag => PointerEventKind.EndDrag,
        _ => PointerEventKind.Click,
    };
}
