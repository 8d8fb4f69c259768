using System.Numerics;

namespace Kelvarin.Engine;

public enum InputEventKind : byte
{
    /// <summary>A finger or the mouse button goes down.</summary>
    Press,
    Move,
    Release,

    /// <summary>The system cancelled the touch: it ends without a tap.</summary>
    Cancel,
    Wheel,

    /// <summary>The captured mouse has moved; its pointer hasn't.</summary>
    MouseMovement,
    KeyDown,
    KeyUp,

    /// <summary>Committed text: typed, or chosen in an input method.</summary>
    Text,

    /// <summary>An input method's uncommitted text. Empty when the composition has ended; text input continues.</summary>
    Compose,

    /// <summary>The window lost the keyboard focus: all keys and pointers count as released.</summary>
    FocusLost,
    FocusGained,
}

/// <summary>One input event. Windows, drive scripts and tests all produce the same events.</summary>
public readonly record struct InputEvent(InputEventKind Kind)
{
    /// <summary>The pointer id of the mouse; fingers have other ids.</summary>
    public const int Mouse = 0;

    public int Pointer { get; init; }

    /// <summary>Position on the logical screen, y up.</summary>
    public Vector2 Position { get; init; }

    /// <summary>Wheel movement in notches: y is positive away from the player, x to the right.</summary>
    public Vector2 Notches { get; init; }

    /// <summary>How far the captured mouse has moved, in logical units.</summary>
    public Vector2 Movement { get; init; }

    public Key Key { get; init; }
    public KeyModifiers Modifiers { get; init; }

    /// <summary>True for the system's auto-repeat of a held key.</summary>
    public bool IsRepeat { get; init; }

    public string Text { get => field ?? ""; init; }

    /// <summary>Start of the marked range in <see cref="Text"/>: the segment that the input method is converting, or its caret.</summary>
    public int MarkStart { get; init; }
    public int MarkLength { get; init; }

    public static InputEvent Press(Vector2 position, int pointer = Mouse) =>
        new(InputEventKind.Press) { Position = position, Pointer = pointer };
    public static InputEvent Move(Vector2 position, int pointer = Mouse) =>
        new(InputEventKind.Move) { Position = position, Pointer = pointer };
    public static InputEvent Release(Vector2 position, int pointer = Mouse) =>
        new(InputEventKind.Release) { Position = position, Pointer = pointer };
    public static InputEvent Cancel(int pointer = Mouse) => new(InputEventKind.Cancel) { Pointer = pointer };
    public static InputEvent Wheel(Vector2 position, Vector2 notches) =>
        new(InputEventKind.Wheel) { Position = position, Notches = notches };
    public static InputEvent MouseMovement(Vector2 movement) => new(InputEventKind.MouseMovement) { Movement = movement };

    public static InputEvent KeyDown(Key key, KeyModifiers modifiers = KeyModifiers.None, bool isRepeat = false) =>
        new(InputEventKind.KeyDown) { Key = key, Modifiers = modifiers, IsRepeat = isRepeat };

    public static InputEvent KeyUp(Key key, KeyModifiers modifiers = KeyModifiers.None) =>
        new(InputEventKind.KeyUp) { Key = key, Modifiers = modifiers };

    public static InputEvent Typed(string text) => new(InputEventKind.Text) { Text = text };

    public static InputEvent Compose(string text, int markStart = 0, int markLength = 0) =>
        new(InputEventKind.Compose) { Text = text, MarkStart = markStart, MarkLength = markLength };

    public static InputEvent FocusLost => new(InputEventKind.FocusLost);
    public static InputEvent FocusGained => new(InputEventKind.FocusGained);
}
