using System.Numerics;

namespace Kelvarin.Engine;

/// <summary>The state of a finger or the mouse in this frame.</summary>
/// <param name="Id"><see cref="InputEvent.Mouse"/> or a finger id, stable until the finger lifts.</param>
/// <param name="Moved">Movement since the last frame, in logical units.</param>
/// <param name="IsHeld">Still down at the end of the frame. A quick tap is pressed and released, but not held.</param>
public readonly record struct Pointer(int Id, Vector2 Position, Vector2 Moved, bool IsHeld, bool WasPressed, bool WasReleased);
