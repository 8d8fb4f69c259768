using System.Numerics;
using System.Runtime.InteropServices;

namespace Kelvarin.Engine;

/// <summary>
/// What the player does. Anyone feeds events at any time; the game sees them from the next frame on, all of them in order
/// (<see cref="Events"/>) and summed up (everything else). Only for the main thread.
/// </summary>
public sealed class Input
{
    readonly List<InputEvent> _waiting = [], _events = [];
    readonly List<Pointer> _pointers = [];
    readonly bool[] _held = new bool[(int)Key.Count], _pressed = new bool[(int)Key.Count];

    /// <summary>This frame's events in the order in which they came, without those that nobody should react to.</summary>
    public ReadOnlySpan<InputEvent> Events => CollectionsMarshal.AsSpan(_events);

    /// <summary>Those that are held or changed in this frame, in the order of their presses.</summary>
    public ReadOnlySpan<Pointer> Pointers => CollectionsMarshal.AsSpan(_pointers);

    /// <summary>Off: while one pointer is held, all further ones are ignored from their press to their release.</summary>
    public bool MultiTouch { get; set; }

    /// <summary>Where the mouse is, pressed or not.</summary>
    public Vector2 MousePosition { get; private set; }

    /// <summary>Turned in this frame, in notches.</summary>
    public Vector2 Wheel { get; private set; }

    public KeyModifiers Modifiers { get; private set; }

    /// <summary>The phone's back key.</summary>
    public bool WasBackPressed => WasPressed(Key.Escape);

    /// <summary>What the input method shows at the moment; never null text.</summary>
    public Composition Composition { get; private set; } = Composition.None;

    /// <summary>Set while a text field has the focus, null otherwise. Text only comes while it is set.</summary>
    public TextEntry? TextEntry { get; private set; }

    /// <summary>A window listens here to open and close the system's text input, each time at once.</summary>
    public event Action<TextEntry?>? TextEntryChanged;

    public Gyroscope Gyroscope { get; } = new();

    public Clipboard Clipboard { get; set; } = new();

    public bool IsHeld(Key key) => _held[(int)key];

    /// <summary>Pressed in this frame, however short; repeats of a held key don't count.</summary>
    public bool WasPressed(Key key) => _pressed[(int)key];

    /// <summary>Begins text input, or tells where the caret has moved.</summary>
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
        // A fast mouse moves many times a frame; only the last place of each stretch matters.
        if (input.Kind == InputEventKind.Move && _waiting.Count > 0 && _waiting[^1] is { Kind: InputEventKind.Move } last
            && last.Pointer == input.Pointer)
            _waiting[^1] = input;
        else _waiting.Add(input);
    }

    /// <summary>Takes over what was fed since the last call. The main loop calls it before the components' turn.</summary>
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
        foreach (var input in _waiting) Take(input);
        _waiting.Clear();
        Gyroscope.Follow(mouse, MousePosition);
    }

    void Take(in InputEvent input)
    {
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
            case InputEventKind.KeyDown:
                Modifiers = input.Modifiers;
                // Some systems also send the keys that steer the input method: Escape there means the composition, not "back".
                if (input.Key == Key.None || !Composition.IsEmpty) break;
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
                LetGo();
                _events.Add(input);
                break;
        }
    }

    void TakePointer(in InputEvent input)
    {
        if (input.Pointer == InputEvent.Mouse && input.Kind != InputEventKind.Cancel) MousePosition = input.Position;
        int index = Find(input.Pointer, onlyHeld: true);
        if (input.Kind == InputEventKind.Press)
        {
            if (index >= 0 || !MultiTouch && IsAnyHeld()) return;
            // A second tap in the same frame goes on with the entry of the first.
            index = Find(input.Pointer, onlyHeld: false);
            if (index < 0) _pointers.Add(new(input.Pointer, input.Position, default, IsHeld: true, WasPressed: true, WasReleased: false));
            else _pointers[index] = _pointers[index] with { Position = input.Position, IsHeld = true, WasPressed = true };
            _events.Add(input);
            return;
        }
        if (index < 0)
        {
            // The free mouse hovers; a finger that was ignored when it came stays ignored.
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

    bool IsAnyHeld()
    {
        foreach (var pointer in _pointers)
            if (pointer.IsHeld) return true;
        return false;
    }

    void LetGo()
    {
        Modifiers = KeyModifiers.None;
        // An input method that goes on when the window is back tells its text anew.
        Composition = Composition.None;
        for (int i = 0; i < _pointers.Count; i++)
            if (_pointers[i].IsHeld) TakePointer(InputEvent.Cancel(_pointers[i].Id));
        for (int i = 0; i < _held.Length; i++)
            if (_held[i]) Take(InputEvent.KeyUp((Key)i));
    }
}
