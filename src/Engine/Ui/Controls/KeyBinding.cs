using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Presses the control on its object for as long as a key is held, as a finger would, and shows the key for a few seconds when it appears.
/// It needs the <see cref="KeyFocus"/>.
/// </summary>
public sealed partial class KeyBinding : Component
{
    readonly PointerEvent _event = new();
    bool _isPressed;

    [Stored] public Key Key;
    [Stored] public Key AlternateKey;
    [Stored] public bool ShowsHint = true;

    /// <summary>The key cap appears below the control, where the space above is taken.</summary>
    [Stored] public bool HintsBelow;

    protected override void OnFirstFrame()
    {
        if (ShowsHint && Key != Key.None) KeyHint.Show(Object, KeyHint.NameOf(Key), HintsBelow);
    }

    protected override void OnFrame()
    {
        var input = World.Input;
        if (!_isPressed && (input.WasPressed(Key) || input.WasPressed(AlternateKey)) && KeyFocus.Reaches(this)) Press();
        if (_isPressed && !input.IsHeld(Key) && !input.IsHeld(AlternateKey)) Release();
    }

    protected override void OnDisable()
    {
        if (_isPressed) Release();
    }

    /// <summary>The click comes with the press, as players expect of a key.</summary>
    void Press()
    {
        _isPressed = true;
        _event.Pressed = Object;
        if (Object.Rect is { } rect) _event.Position = _event.PressPosition = KeyFocus.ScreenCenter(rect);
        Send(PointerEventKind.Down);
        if (_isPressed) Send(PointerEventKind.Click);
    }

    void Release()
    {
        _isPressed = false;
        Send(PointerEventKind.Up);
    }

    void Send(PointerEventKind kind) => World.Part<PointerEvents>().Send(Object, kind, _event);
}
