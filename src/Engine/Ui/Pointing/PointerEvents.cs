using System.Numerics;
using System.Runtime.InteropServices;

namespace Kelvarin.Engine;

/// <summary>
/// Turns pointer input into events for the objects under the pointers, and tracks the selection. A press sends exit, enter, deselect and
/// down; a release sends up, then either click or end-drag.
/// </summary>
public sealed partial class PointerEvents : WorldPart
{
    internal const float DefaultDragThreshold = 16;

    /// <summary>
    /// How far a pressed pointer may move where nothing follows it. People click while the mouse still moves; a longer way is a swipe.
    /// </summary>
    const float SlipDistance = 120;

    /// <summary>How far a pressed pointer may move, in logical units, before the press becomes a drag.</summary>
    public float DragThreshold { get; set; } = DefaultDragThreshold;

    sealed class Track(int pointer)
    {
        public PointerEvent Event = new() { Pointer = pointer };
        public bool IsHeld;
        public SceneObject? ClickTarget;

        /// <summary>Set for the second half of a double click, which can only become a drag.</summary>
        public bool IsIgnored;

        /// <summary>All objects that received an enter event, topmost first.</summary>
        public readonly List<SceneObject> Entered = [];
    }

    readonly List<Track> _tracks = [];
    readonly List<SceneObject> _hits = [], _chain = [];

    /// <summary>Collects all raycast targets at this screen point, topmost first.</summary>
    public void UnderPoint(Vector2 point, List<SceneObject> found) => PointerHits.Find(World, point, found);

    /// <summary>
    /// Cuts the input off from a screen that is about to be unloaded: clears the selection, and presses in progress send no further
    /// drag, up or click events.
    /// </summary>
    public void AbandonGestures()
    {
        foreach (var track in _tracks) (track.Event.Pressed, track.Event.Dragged, track.ClickTarget) = (null, null, null);
        Select(null);
    }

    /// <summary>
    /// Breaks off the presses on this object and its descendants, for one that becomes something else under the pointer. Other gestures go
    /// on.
    /// </summary>
    public void CancelPresses(SceneObject on)
    {
        foreach (var track in _tracks)
        {
            if (track.ClickTarget.Live()?.IsDescendantOf(on) != true) continue;
            (track.ClickTarget, track.Event.IsCancelled) = (null, true);
            LetGo(track.Event);
        }
    }

    protected internal override void OnInput()
    {
        foreach (var input in World.Input.Events)
        {
            switch (input.Kind)
            {
                case InputEventKind.Press:
                    Press(TrackOf(input.Pointer), input.Position);
                    break;
                case InputEventKind.Move:
                    Move(TrackOf(input.Pointer), input.Position);
                    break;
                case InputEventKind.Release:
                case InputEventKind.Cancel:
                    var track = TrackOf(input.Pointer);
                    Move(track, input.Position);
                    Release(track, input.Kind == InputEventKind.Release);
                    break;
                case InputEventKind.Wheel:
                    Turn(TrackOf(InputEvent.Mouse), input);
                    break;
                case InputEventKind.KeyDown:
                case InputEventKind.Text:
                case InputEventKind.Compose:
                    // Here, to keep the order of events, or a quick tap elsewhere would lose the last character.
                    World.Part<KeyFocus>().Take(input);
                    break;
            }
        }
        // Objects can also appear, disappear or scroll under a resting pointer.
        for (int i = 0; i < _tracks.Count; i++) Hover(_tracks[i], TopAt(_tracks[i].Event.Position));
    }

    void Press(Track track, Vector2 position)
    {
        if (track.IsHeld) Release(track, canClick: false);
        // A new instance, because handlers may have kept the previous press's event.
        track.Event = new PointerEvent
        {
            Pointer = track.Event.Pointer,
            Position = position,
            PressPosition = position,
            Entered = track.Event.Entered,
        };
        track.IsHeld = true;
        var e = track.Event;
        var top = TopAt(position);
        Hover(track, top);
        track.IsIgnored = IsSecondClick(position, top);
        if (!track.IsIgnored && Selected is not null && FindHandler(top, PointerEventKind.Select) != Selected) Select(null, e);

        track.ClickTarget = track.IsIgnored ? null : FindHandler(top, PointerEventKind.Click);
        e.Dragged = FindHandler(top, PointerEventKind.Drag);
        Bubble(top, PointerEventKind.PrepareDrag, e);
        if (track.IsIgnored) return;
        e.Pressed = FindHandler(top, PointerEventKind.Down) ?? track.ClickTarget ?? FindHandler(top, PointerEventKind.Up);
        if (e.Pressed is not null) Send(e.Pressed, PointerEventKind.Down, e);
    }

    void Move(Track track, Vector2 position)
    {
        var e = track.Event;
        e.Delta = position - e.Position;
        e.Position = position;
        Hover(track, TopAt(position));
        if (!track.IsHeld || e.Delta == Vector2.Zero) return;

        if (!e.IsDragging)
        {
            float way = Vector2.Distance(position, e.PressPosition);
            if (way < DragThreshold) return;
            var dragged = e.Dragged.Live();
            bool isFollowed = dragged is not null && PointerHandlers.FollowsDrag(dragged, e);
            if (!isFollowed && way < SlipDistance) return;
            e.IsDragging = true;
            if (dragged is null) return;
            // Release the pressed object when the drag belongs to another one.
            if (e.Pressed is not null && e.Pressed != dragged) LetGo(e);
            // What is dragged expects a press first.
            if (track.IsIgnored) Send(e.Pressed = dragged, PointerEventKind.Down, e);
            if (isFollowed) e.Delta = position - e.PressPosition;
            Send(dragged, PointerEventKind.BeginDrag, e);
        }
        if (e.Dragged.Live() is { } moved) Send(moved, PointerEventKind.Drag, e);
    }

    void Release(Track track, bool canClick)
    {
        if (!track.IsHeld) return;
        track.IsHeld = false;
        var e = track.Event;
        if (canClick && !e.IsDragging && !track.IsIgnored)
            _lastClick = new(World.Clock.UnscaledTime, e.Position, World.TreeVersion, ControlAt(e.Entered));
        e.IsCancelled = !canClick;
        LetGo(e);
        if (e.IsDragging)
        {
            if (e.Dragged.Live() is { } dragged) Send(dragged, PointerEventKind.EndDrag, e);
        }
        else if (canClick && !e.IsUsed && track.ClickTarget.Live() is { } target
            && FindHandler(TopAt(e.Position), PointerEventKind.Click) == target)
            Send(target, PointerEventKind.Click, e);
        (e.IsDragging, e.IsCancelled, e.Dragged, track.ClickTarget) = (false, false, null, null);

        if (e.Pointer == InputEvent.Mouse) return;
        Hover(track, null);
        _tracks.Remove(track);
    }

    void LetGo(PointerEvent e)
    {
        var pressed = e.Pressed;
        e.Pressed = null;
        if (pressed.Live() is not null) Send(pressed!, PointerEventKind.Up, e);
    }

    void Turn(Track track, in InputEvent input)
    {
        (track.Event.Position, track.Event.Notches) = (input.Position, input.Notches);
        Bubble(TopAt(input.Position), PointerEventKind.Wheel, track.Event);
    }

    void Hover(Track track, SceneObject? top)
    {
        track.Event.Entered = top;
        var entered = track.Entered;
        int same = 0;
        var next = top;
        for (; next is not null && same < entered.Count && entered[same] == next; next = next.Parent) same++;
        if (next is null && same == entered.Count) return;

        _chain.Clear();
        for (var at = top; at is not null; at = at.Parent) _chain.Add(at);
        for (int i = 0; i < entered.Count; i++)
        {
            var left = entered[i];
            if (_chain.Contains(left)) continue;
            entered.RemoveAt(i--);
            if (!left.IsDestroyed) Send(left, PointerEventKind.Exit, track.Event);
        }
        // A handler may have changed the tree, so look the objects up again. Enter events go from the innermost outwards.
        int place = 0;
        for (var at = top.Live(); at is not null; at = at.Parent, place++)
        {
            if (entered.Contains(at)) continue;
            entered.Insert(Math.Min(place, entered.Count), at);
            Send(at, PointerEventKind.Enter, track.Event);
        }
    }

    SceneObject? TopAt(Vector2 point)
    {
        UnderPoint(point, _hits);
        return _hits.Count > 0 ? _hits[0] : null;
    }

    Track TrackOf(int pointer)
    {
        foreach (var track in CollectionsMarshal.AsSpan(_tracks))
            if (track.Event.Pointer == pointer) return track;
        _tracks.Add(new Track(pointer));
        return _tracks[^1];
    }
}
