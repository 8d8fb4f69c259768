using System.Numerics;
using System.Runtime.InteropServices;

namespace Kelvarin.Engine;

/// <summary>
/// Player input. Events can be fed at any time; from the next frame on the game sees them in order (<see cref="Events"/>) and as
/// accumulated state (all other members). Main thread only.
/// </summary>
public sealed class Input
{
    readonly List<InputEvent> _waiting = [], _events = [];
    readonly List<Pointer> _pointers = [];
    readonly bool[] _held = new bool[(int)Key.Count], _pressed = new bool[(int)Key.Count];
    Vector2 _mouseMovement;

    /// <summary>This frame's events in order of arrival, without the ignored ones.</summary>
    public ReadOnlySpan<InputEvent> Events => CollectionsMarshal.AsSpan(_events);

    /// <summary>The pointers that are held or changed in this frame, in the order they were pressed.</summary>
    public ReadOnlySpan<Pointer> Pointers => CollectionsMarshal.AsSpan(_pointers);

    /// <summary>Whether the mouse or a finger is down.</summary>
    public bool IsPointerHeld => _pointers.Exists(static pointer => pointer.IsHeld);

    /// <summary>When false, any further pointer is ignored from press to release while one is held.</summary>
    public bool MultiTouch { get; set; }

    /// <summary>The mouse position, whether or not a button is held.</summary>
    public Vector2 MousePosition { get; private set; }

    /// <summary>
    /// While true, the mouse turns the phone (<see cref="Gyroscope"/>) instead of pointing. Its pointer is hidden and rests in the middle
    /// of the screen, where presses arrive. Reset when the scene changes.
    /// </summary>
    public bool IsMouseCaptured
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            MouseCaptureChanged?.Invoke(value);
            if (!value || !CanCaptureMouse) return;
            MousePosition = Screen.Area.Center;
            Feed(InputEvent.Move(MousePosition));
        }
    }

    /// <summary>
    /// Cleared by the window if the system can't capture the mouse. The phone then follows the visible pointer, and keeps turning while
    /// that is at the screen's edge.
    /// </summary>
    public bool CanCaptureMouse { get; set; } = true;

    /// <summary>Raised immediately when <see cref="IsMouseCaptured"/> changes, so that the window can follow.</summary>
    public event Action<bool>? MouseCaptureChanged;

    /// <summary>Wheel movement in this frame, in notches.</summary>
    public Vector2 Wheel { get; private set; }

    public KeyModifiers Modifiers { get; private set; }

    /// <summary>Whether the window has the keyboard focus.</summary>
    public bool HasFocus { get; private set; } = true;

    /// <summary>Whether the phone's back key (Escape) was pressed in this frame.</summary>
    public bool WasBackPressed => WasPressed(Key.Escape);

    /// <summary>The input method's current composition; its text is never null.</summary>
    public Composition Composition { get; private set; } = Composition.None;

    /// <summary>Set while a text field has the focus, otherwise null. Text events arrive only while it is set.</summary>
    public TextEntry? TextEntry { get; private set; }

    /// <summary>
    /// Raised immediately when <see cref="TextEntry"/> changes, so that the window can start or stop the system's text input.
    /// </summary>
    public event Action<TextEntry?>? TextEntryChanged;

    public Gyroscope Gyroscope { get; } = new();

    public Clipboard Clipboard { get; set; } = new();

    internal void BeginScene() => (MultiTouch, Gyroscope.IsEnabled, IsMouseCaptured) = (false, false, false);

    public bool IsHeld(Key key) => _held[(int)key];

    /// <summary>Whether the key went down in this frame, however briefly. Key repeats don't count.</summary>
    public bool WasPressed(Key key) => _pressed[(int)key];

    /// <summary>Where the held arrows and WASD keys point together: a unit vector, or zero.</summary>
    public Vector2 KeyDirection
    {
        get
        {
            var sum = new Vector2(Held(Key.Right, Key.D) - Held(Key.Left, Key.A), Held(Key.Up, Key.W) - Held(Key.Down, Key.S));
            return sum == default ? default : Vector2.Normalize(sum);

            int Held(Key arrow, Key letter) => IsHeld(arrow) || IsHeld(letter) ? 1 : 0;
        }
    }

    /// <summary>Starts text input, or updates the caret position.</summary>
    public void StartText(TextEntry entry)
    {
        if (TextEntry == entry) return;
        TextEntry = entry;
        TextEntryChanged?.Invoke(entry);
    }

    /// <summary>Ends text input; an unfinished composition is dropped.</summary>
    public void StopText()
    {
        if (TextEntry == null) return;
        TextEntry = null;
        Composition = Composition.None;
        TextEntryChanged?.Invoke(null);
    }

    public void Feed(in InputEvent input)
    {
        // A fast mouse sends many moves per frame; consecutive ones are merged.
        if (input.Kind == InputEventKind.Move && _waiting.Count > 0 && _waiting[^1] is { Kind: InputEventKind.Move } last
            && last.Pointer == input.Pointer)
            _waiting[^1] = input;
        else _waiting.Add(input);
    }

    /// <summary>Processes the events fed since the last call. The main loop calls it before any component runs.</summary>
    public void BeginFrame()
    {
        _events.Clear();
        Array.Clear(_pressed);
        Wheel = default;
        for (int i = _pointers.Count - 1; i >= 0; i--)
        {
            if (_pointers[i].IsHeld) _pointers[i] = _pointers[i] with { Moved = default, WasPressed = false, WasReleased = false };
            else _pointers.RemoveAt(i);
        }
        var mouse = MousePosition;
        _mouseMovement = default;
        foreach (var input in _waiting) Take(input);
        _waiting.Clear();
        if (!IsMouseCaptured) return;
        if (CanCaptureMouse) Gyroscope.Turn(_mouseMovement + MousePosition - mouse);
        else Gyroscope.Follow(mouse, MousePosition);
    }

    void Take(in InputEvent input)
    {
        // Not every system reports a gained focus, but only a window that has it gets keys and presses.
        if (input.Kind is InputEventKind.FocusGained or InputEventKind.KeyDown or InputEventKind.Press) HasFocus = true;
        switch (input.Kind)
        {
            case InputEventKind.Press:
            case InputEventKind.Move:
            case InputEventKind.Release:
            case InputEventKind.Cancel:
                TakePointer(input);
                break;
            case InputEventKind.Wheel:
                Wheel += input.Notches;
                _events.Add(input);
                break;
            case InputEventKind.MouseMovement:
                _mouseMovement += input.Movement;
                break;
            case InputEventKind.KeyDown:
                Modifiers = input.Modifiers;
                // Some systems also send the keys that control the input method: there Escape cancels the composition and isn't "back".
                if (input.Key == Key.None || !Composition.IsEmpty || IsForWindow(input)) break;
                _pressed[(int)input.Key] |= !input.IsRepeat;
                _held[(int)input.Key] = true;
                _events.Add(input);
                break;
            case InputEventKind.KeyUp:
                Modifiers = input.Modifiers;
                if (!_held[(int)input.Key]) break;
                _held[(int)input.Key] = false;
                _events.Add(input);
                break;
            case InputEventKind.Text:
            case InputEventKind.Compose:
                if (TextEntry == null) break;
                Composition = input.Kind == InputEventKind.Text ? Composition.None : new(input.Text, input.MarkStart, input.MarkLength);
                _events.Add(input);
                break;
            case InputEventKind.FocusLost:
                HasFocus = false;
                LetGo();
                _events.Add(input);
                break;
        }
    }

    /// <summary>With Alt, these keys mean the whole screen, the window's menu or another window, never an answer to the game.</summary>
    static bool IsForWindow(in InputEvent input) =>
        (input.Modifiers & KeyModifiers.Alt) != 0 && input.Key is (Key.Enter or Key.Space or Key.Escape or Key.Tab);

    void TakePointer(in InputEvent input)
    {
        if (input.Pointer == InputEvent.Mouse && input.Kind != InputEventKind.Cancel) MousePosition = input.Position;
        int index = Find(input.Pointer, onlyHeld: true);
        if (input.Kind == InputEventKind.Press)
        {
            if (index >= 0 || !MultiTouch && IsPointerHeld) return;
            // A second tap in the same frame reuses the entry of the first.
            index = Find(input.Pointer, onlyHeld: false);
            if (index < 0) _pointers.Add(new(input.Pointer, input.Position, default, IsHeld: true, WasPressed: true, WasReleased: false));
            else _pointers[index] = _pointers[index] with { Position = input.Position, IsHeld = true, WasPressed = true };
            _events.Add(input);
            return;
        }
        if (index < 0)
        {
            // The mouse hovers without a press; a finger whose press was ignored stays ignored.
            if (input is { Kind: InputEventKind.Move, Pointer: InputEvent.Mouse }) _events.Add(input);
            return;
        }
        var old = _pointers[index];
        var position = input.Kind == InputEventKind.Cancel ? old.Position : input.Position;
        bool ends = input.Kind != InputEventKind.Move;
        _pointers[index] = old with
        {
            Position = position,
            Moved = old.Moved + position - old.Position,
            IsHeld = !ends,
            WasReleased = old.WasReleased || ends,
        };
        _events.Add(input with { Position = position });
    }

    int Find(int pointer, bool onlyHeld)
    {
        for (int i = 0; i < _pointers.Count; i++)
            if (_pointers[i].Id == pointer && (_pointers[i].IsHeld || !onlyHeld)) return i;
        return -1;
    }

    void LetGo()
    {
        Modifiers = KeyModifiers.None;
        // If the input method continues after the focus returns, it sends its composition again.
        Composition = Composition.None;
        for (int i = 0; i < _pointers.Count; i++)
            if (_pointers[i].IsHeld) TakePointer(InputEvent.Cancel(_pointers[i].Id));
        for (int i = 0; i < _held.Length; i++)
            if (_held[i]) Take(InputEvent.KeyUp((Key)i));
    }
}
