namespace Kelvarin.Engine;

/// <summary>Exposes an object's pointer events as signals. It handles only the kinds of event that have listeners.</summary>
public sealed class EventTrigger : Component
{
    readonly List<(PointerEventKind Kind, Signal<PointerEvent> Signal)> _entries = [];

    /// <summary>The signal for one kind of event.</summary>
    public Signal<PointerEvent> On(PointerEventKind kind)
    {
        foreach (var entry in _entries)
            if (entry.Kind == kind) return entry.Signal;
        _entries.Add((kind, new()));
        return _entries[^1].Signal;
    }

    internal bool HasListeners(PointerEventKind kind)
    {
        foreach (var entry in _entries)
            if (entry.Kind == kind && entry.Signal.Count > 0) return true;
        return false;
    }

    internal void Raise(PointerEventKind kind, PointerEvent e)
    {
        if (HasListeners(kind)) On(kind).Invoke(e);
    }
}
