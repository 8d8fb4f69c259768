using System.Numerics;

namespace Kelvarin.Engine;

/// <summary>A finger on the screen, or the mouse, as it is in this frame.</summary>
/// <param name="Id"><see cref="InputEvent.Mouse"/> or a finger's number, the same until it is lifted.</param>
/// <param name="Moved">Since the last frame, in logical units.</param>
/// <param name="IsHeld">Still down at the end of the frame. A quick tap is pressed and released, but not held.</param>
public readonly record struct Pointer(int Id, Vector2 Position, Vector2 Moved, bool IsHeld, bool WasPressed, bool WasReleased);
