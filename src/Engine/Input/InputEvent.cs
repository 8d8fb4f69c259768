using System.Numerics;

namespace Kelvarin.Engine;

public enum InputEventKind : byte
{
    /// <summary>A finger or the mouse button goes down.</summary>
    Press,
    Move,
    Release,

    /// <summary>The system took the touch away: it ended, but not as a tap.</summary>
    Cancel,
    Wheel,
    KeyDown,
    KeyUp,

    /// <summary>Finished text: typed, or chosen in an input method.</summary>
    Text,

    /// <summary>Unfinished text of an input method. Empty when nothing is left of it; the input itself goes on.</summary>
    Compose,

    /// <summary>The window lost the keyboard: whatever is held counts as let go.</summary>
    FocusLost,
}

/// <summary>One thing that the player did. Windows, scripts and tests make the same ones.</summary>
public readonly record struct InputEvent(InputEventKind Kind)
{
    /// <summary>The pointer that the mouse is; fingers have other numbers.</summary>
    public const int Mouse = 0;

    public int Pointer { get; init; }

    /// <summary>On the logical screen, y upwards.</summary>
    public Vector2 Position { get; init; }

    /// <summary>Of the wheel, in notches: y is positive away from the player, x to the right.</summary>
    public Vector2 Notches { get; init; }

    public Key Key { get; init; }
    public KeyModifiers Modifiers { get; init; }

    /// <summary>Sent again by the system because the key is still held.</summary>
    public bool IsRepeat { get; init; }

    public string Text { get => field ?? ""; init; }

    /// <summary>
    /// Where the marked part of <see cref="Text"/> begins: the piece that the input method is asking about, or its caret.
    /// </summary>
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

    public static InputEvent KeyDown(Key key, KeyModifiers modifiers = KeyModifiers.None, bool isRepeat = false) =>
        new(InputEventKind.KeyDown) { Key = key, Modifiers = modifiers, IsRepeat = isRepeat };

    public static InputEvent KeyUp(Key key, KeyModifiers modifiers = KeyModifiers.None) =>
        new(InputEventKind.KeyUp) { Key = key, Modifiers = modifiers };

    public static InputEvent Typed(string text) => new(InputEventKind.Text) { Text = text };

    public static InputEvent Compose(string text, int markStart = 0, int markLength = 0) =>
        new(InputEventKind.Compose) { Text = text, MarkStart = markStart, MarkLength = markLength };

    public static InputEvent FocusLost => new(InputEventKind.FocusLost);
}
