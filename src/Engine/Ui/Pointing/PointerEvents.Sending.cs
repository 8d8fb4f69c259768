namespace Kelvarin.Engine;

// Event dispatch and the current selection.
partial class PointerEvents
{
    readonly List<Component> _receivers = [];
    SceneObject? _selected;

    /// <summary>Sends the event to all handlers on this object only. Returns false if it has none.</summary>
    public bool Send(SceneObject target, PointerEventKind kind, PointerEvent e)
    {
        // Handlers may destroy objects and send further events, so collect the receivers first, stacked on those of outer calls.
        int first = _receivers.Count;
        foreach (var component in target.ComponentSpan)
            if (PointerHandlers.Handles(component, kind)) _receivers.Add(component);
        int end = _receivers.Count;
        for (int i = first; i < end; i++)
            if (_receivers[i].IsRunning) PointerHandlers.Deliver(_receivers[i], kind, e);
        _receivers.RemoveRange(first, end - first);
        return end > first;
    }

    /// <summary>Sends the event to the nearest object with a handler, starting at this one and going up, and returns that object.</summary>
    public SceneObject? Bubble(SceneObject? from, PointerEventKind kind, PointerEvent e)
    {
        var target = FindHandler(from, kind);
        if (target is not null) Send(target, kind, e);
        return target;
    }

    public static SceneObject? FindHandler(SceneObject? from, PointerEventKind kind)
    {
        for (var at = from.Live(); at is not null; at = at.Parent)
        {
            foreach (var component in at.ComponentSpan)
                if (PointerHandlers.Handles(component, kind)) return at;
        }
        return null;
    }

    /// <summary>The selected (focused) object; null if there is none or it was deactivated or destroyed.</summary>
    public SceneObject? Selected => _selected is { IsDestroyed: false, IsActivated: true } ? _selected : null;

    /// <summary>Deselects an object that was deactivated, so that it isn't selected when it returns.</summary>
    internal void ClearSelectionOf(SceneObject hidden)
    {
        if (_selected == hidden) _selected = null;
    }

    /// <summary>Changes the selection; null clears it. The previous object gets its deselect event first.</summary>
    public void Select(SceneObject? target, PointerEvent? e = null)
    {
        var former = Selected;
        if (former == target) return;
        e ??= new PointerEvent();
        _selected = target;
        if (former is not null) Send(former, PointerEventKind.Deselect, e);
        // The deselect handler may have selected something else.
        if (_selected == target && target is not null) Send(target, PointerEventKind.Select, e);
    }
}
