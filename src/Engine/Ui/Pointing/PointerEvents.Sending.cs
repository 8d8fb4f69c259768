namespace Kelvarin.Engine;

// Sending events, by the player's pointers or by code, and the selection that follows from them.
partial class PointerEvents
{
    readonly List<Component> _receivers = [];
    SceneObject? _selected;

    /// <summary>Gives the event to all handlers on this object and to nobody else. False when there are none.</summary>
    public bool Send(SceneObject target, PointerEventKind kind, PointerEvent e)
    {
        // Handlers may destroy anything and send further events, so those who are due are noted first, above the notes of outer calls.
        int first = _receivers.Count;
        foreach (var component in target.ComponentSpan)
            if (PointerHandlers.Handles(component, kind)) _receivers.Add(component);
        int end = _receivers.Count;
        for (int i = first; i < end; i++)
            if (_receivers[i].IsRunning) PointerHandlers.Deliver(_receivers[i], kind, e);
        _receivers.RemoveRange(first, end - first);
        return end > first;
    }

    /// <summary>Gives it to the nearest object with a handler, from this one up, and returns that object.</summary>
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

    /// <summary>The one thing that has the player's attention; none when it was hidden or destroyed.</summary>
    public SceneObject? Selected => _selected is { IsDestroyed: false, IsActivated: true } ? _selected : null;

    /// <summary>It was hidden; when it comes back it is not selected.</summary>
    internal void ClearSelectionOf(SceneObject hidden)
    {
        if (_selected == hidden) _selected = null;
    }

    /// <summary>Selects another thing, or none; the former one is told first.</summary>
    public void Select(SceneObject? target, PointerEvent? e = null)
    {
        var former = Selected;
        if (former == target) return;
        e ??= new PointerEvent();
        _selected = target;
        if (former is not null) Send(former, PointerEventKind.Deselect, e);
        // Unless the former one has passed the selection on.
        if (_selected == target && target is not null) Send(target, PointerEventKind.Select, e);
    }
}
