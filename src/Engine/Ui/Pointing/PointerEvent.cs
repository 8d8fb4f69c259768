using System.Numerics;

namespace Kelvarin.Engine;

public enum PointerEventKind
{
    Enter, Exit, Down, Up, Click, BeginDrag, Drag, EndDrag, Wheel, Select, Deselect,

    /// <summary>A press that may become a drag; sent to the object that would be dragged.</summary>
    PrepareDrag,
}

/// <summary>
/// The data passed to pointer handlers. One instance is reused from press to release. Code can create its own and send it with
/// <see cref="PointerEvents.Send"/>.
/// </summary>
public sealed class PointerEvent
{
    /// <summary><see cref="InputEvent.Mouse"/> or a finger id.</summary>
    public int Pointer { get; set; }

    /// <summary>The position on the logical screen.</summary>
    public Vector2 Position { get; set; }

    public Vector2 PressPosition { get; set; }

    /// <summary>The movement since this pointer's previous event.</summary>
    public Vector2 Delta { get; set; }

    /// <summary>Wheel movement in notches.</summary>
    public Vector2 Notches { get; set; }

    /// <summary>The object that received the press; it also receives the release, wherever that happens.</summary>
    public SceneObject? Pressed { get; set; }

    /// <summary>The object that receives the drag. Also set in enter and exit events during a drag.</summary>
    public SceneObject? Dragged { get; set; }

    /// <summary>The topmost object under the pointer.</summary>
    public SceneObject? Entered { get; set; }

    /// <summary>Whether the pointer has moved at least as far sideways as up or down since the press.</summary>
    public bool IsHorizontal => Math.Abs(Position.X - PressPosition.X) >= Math.Abs(Position.Y - PressPosition.Y);

    /// <summary>The press has become a drag or a swipe, so no click will follow.</summary>
    public bool IsDragging { get; set; }

    /// <summary>
    /// During the up and end-drag events: the press was broken off, by a loss of focus for example, and must act neither as a tap nor as a
    /// drop.
    /// </summary>
    public bool IsCancelled { get; set; }

    /// <summary>The press was consumed, for example to stop a scrolling list, so no click will follow.</summary>
    public bool IsUsed { get; set; }

    /// <summary>During the up event: whether this release completes a tap on that object.</summary>
    public bool IsTapOn(SceneObject target) => !IsDragging && !IsUsed && !IsCancelled && Entered?.IsDescendantOf(target) == true;
}
