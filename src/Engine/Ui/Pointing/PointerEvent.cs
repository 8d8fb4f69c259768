using System.Numerics;

namespace Kelvarin.Engine;

public enum PointerEventKind
{
    Enter, Exit, Down, Up, Click, BeginDrag, Drag, EndDrag, Wheel, Select, Deselect,

    /// <summary>A press that may become a drag; comes to whoever would be dragged.</summary>
    PrepareDrag,
}

/// <summary>
/// What a pointer does, for the handlers that it concerns. The same one serves from a press to its release. Code may make its own
/// and send it (<see cref="PointerEvents.Send"/>).
/// </summary>
public sealed class PointerEvent
{
    /// <summary><see cref="InputEvent.Mouse"/> or a finger's number.</summary>
    public int Pointer { get; set; }

    /// <summary>On the logical screen.</summary>
    public Vector2 Position { get; set; }

    public Vector2 PressPosition { get; set; }

    /// <summary>Moved since the last event of this pointer.</summary>
    public Vector2 Delta { get; set; }

    /// <summary>Turned notches of the wheel.</summary>
    public Vector2 Notches { get; set; }

    /// <summary>Got the press, and will get the release wherever that happens.</summary>
    public SceneObject? Pressed { get; set; }

    /// <summary>Gets the drag. Also set in enter and exit events while it is dragged.</summary>
    public SceneObject? Dragged { get; set; }

    /// <summary>The topmost thing under the pointer.</summary>
    public SceneObject? Entered { get; set; }

    /// <summary>The pointer has left the place of its press: no click will follow.</summary>
    public bool IsDragging { get; set; }

    /// <summary>The press has done its work, such as stopping a list on the move: no click will follow.</summary>
    public bool IsUsed { get; set; }
}
