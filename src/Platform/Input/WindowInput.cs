using System.Numerics;
using Kelvarin.Engine;
using SDL;
using static SDL.SDL3;

namespace Kelvarin.Platform;

/// <summary>
/// Feeds the window's input events to <see cref="Input"/>, enables the system's text input while a field needs it, and captures the mouse
/// while the game asks for it.
/// </summary>
public sealed unsafe class WindowInput : IDisposable
{
    readonly GameWindow _window;
    readonly Input _input;

    // The system's finger ids grow without bound; ours are indices in this list plus one, so that the mouse keeps 0.
    readonly List<SDL_FingerID> _fingers = [];

    /// <summary>Replaces SDL's text input under X11; null elsewhere.</summary>
    readonly X11TextInput? _x11;

    public WindowInput(GameWindow window, Input input)
    {
        _window = window;
        _input = input;
        _input.Clipboard = new WindowClipboard();
        _x11 = X11TextInput.For(window.Handle);
        _window.Event += Take;
        _input.TextEntryChanged += FollowTextEntry;
        _input.MouseCaptureChanged += FollowMouseCapture;
    }

    public void Dispose()
    {
        _window.Event -= Take;
        _input.TextEntryChanged -= FollowTextEntry;
        _input.MouseCaptureChanged -= FollowMouseCapture;
        _x11?.Dispose();
    }

    void Take(in SDL_Event e)
    {
        switch (e.Type)
        {
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN when IsMainButton(e.button):
                _input.Feed(InputEvent.Press(PointerAt(e.button.x, e.button.y)));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP when IsMainButton(e.button):
                _input.Feed(InputEvent.Release(PointerAt(e.button.x, e.button.y)));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION when e.motion.which != SDL_TOUCH_MOUSEID:
                if (HasHiddenPointer) _input.Feed(InputEvent.MouseMovement(At(e.motion.xrel, e.motion.yrel) - At(0, 0)));
                else _input.Feed(InputEvent.Move(At(e.motion.x, e.motion.y)));
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_MOUSE_LEAVE when !HasHiddenPointer && SDL_GetMouseState(null, null) == 0:
                // Nothing is under the mouse any more.
                _input.Feed(InputEvent.Move(Outside(_input.MousePosition)));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                _input.Feed(InputEvent.Wheel(At(e.wheel.mouse_x, e.wheel.mouse_y), new(e.wheel.x, e.wheel.y)));
                break;

            case SDL_EventType.SDL_EVENT_FINGER_DOWN or SDL_EventType.SDL_EVENT_FINGER_MOTION
                or SDL_EventType.SDL_EVENT_FINGER_UP or SDL_EventType.SDL_EVENT_FINGER_CANCELED:
                TakeFinger(e.tfinger);
                break;

            case SDL_EventType.SDL_EVENT_KEY_DOWN:
                _input.Feed(InputEvent.KeyDown(KeyNames.ToKey(e.key.key), KeyNames.ToModifiers(e.key.mod), e.key.repeat));
                break;
            case SDL_EventType.SDL_EVENT_KEY_UP:
                _input.Feed(InputEvent.KeyUp(KeyNames.ToKey(e.key.key), KeyNames.ToModifiers(e.key.mod)));
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                _input.Feed(InputEvent.FocusLost);
                _x11?.End();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED:
                _input.Feed(InputEvent.FocusGained);
                if (_x11 is not null) FollowTextEntry(_input.TextEntry);
                else if (_input.TextEntry is { IsSecret: true }) InputMethods.Detach(_window.Handle);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED when _input.TextEntry is { } shown:
                Place(shown);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_MOVED:
                _x11?.SendPlace();
                break;

            case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                _input.Feed(InputEvent.Typed(e.text.GetText() ?? ""));
                break;
            case SDL_EventType.SDL_EVENT_TEXT_EDITING:
                // Wayland's list only follows the window when it gets another area than before.
                if (OperatingSystem.IsLinux()) SDL_SetTextInputArea(_window.Handle, null, 0);
                // The window may have changed since the field reported its caret, so reposition the IME candidate list.
                if (_input.TextEntry is { } entry) Place(entry);
                _input.Feed(Composing(e.edit.GetText() ?? "", e.edit.start, e.edit.length));
                break;
            case SDL_EventType.SDL_EVENT_USER when _x11 is not null && _x11.TryTake(out var typed):
                _input.Feed(typed);
                break;
        }
    }

    static bool IsMainButton(in SDL_MouseButtonEvent button) => button.button == SDL_BUTTON_LEFT && button.which != SDL_TOUCH_MOUSEID;

    bool HasHiddenPointer => _input is { IsMouseCaptured: true, CanCaptureMouse: true };

    static Vector2 At(float x, float y) => Screen.FromWindow(new(x, y));

    /// <summary>The system's own position of a captured mouse means nothing.</summary>
    Vector2 PointerAt(float x, float y) => HasHiddenPointer ? Screen.Area.Center : At(x, y);

    /// <summary>A point beyond the edge that is nearest to the last known position.</summary>
    static Vector2 Outside(Vector2 last)
    {
        var share = last / Screen.Area.Size - new Vector2(0.5f);
        return Math.Abs(share.X) > Math.Abs(share.Y)
            ? last with { X = share.X < 0 ? -Screen.Width : 2 * Screen.Width }
            : last with { Y = share.Y < 0 ? -Screen.Height : 2 * Screen.Height };
    }

    void TakeFinger(in SDL_TouchFingerEvent finger)
    {
        // A trackpad reports fingers too, but they have no screen position.
        if (SDL_GetTouchDeviceType(finger.touchID) != SDL_TouchDeviceType.SDL_TOUCH_DEVICE_DIRECT) return;
        int width, height;
        SDL_GetWindowSize(_window.Handle, &width, &height);
        var position = At(finger.x * width, finger.y * height);
        int place = _fingers.IndexOf(finger.fingerID);
        if (finger.type == SDL_EventType.SDL_EVENT_FINGER_DOWN && place < 0)
        {
            place = _fingers.IndexOf(default);
            if (place < 0)
            {
                place = _fingers.Count;
                _fingers.Add(default);
            }
            _fingers[place] = finger.fingerID;
        }
        if (place < 0) return;
        _input.Feed(finger.type switch
        {
            SDL_EventType.SDL_EVENT_FINGER_DOWN => InputEvent.Press(position, place + 1),
            SDL_EventType.SDL_EVENT_FINGER_MOTION => InputEvent.Move(position, place + 1),
            SDL_EventType.SDL_EVENT_FINGER_UP => InputEvent.Release(position, place + 1),
            _ => InputEvent.Cancel(place + 1),
        });
        if (finger.type is SDL_EventType.SDL_EVENT_FINGER_UP or SDL_EventType.SDL_EVENT_FINGER_CANCELED) _fingers[place] = default;
    }

    /// <summary>The system counts code points, while strings count UTF-16 units.</summary>
    internal static InputEvent Composing(string text, int start, int length)
    {
        int from = Units(text, start);
        return InputEvent.Compose(text, from, Units(text.AsSpan(from), length));
    }

    static int Units(ReadOnlySpan<char> text, int characters)
    {
        int units = 0;
        foreach (var rune in text.EnumerateRunes())
        {
            if (characters-- <= 0) break;
            units += rune.Utf16SequenceLength;
        }
        return units;
    }

    void FollowMouseCapture(bool isCaptured)
    {
        // The pointer comes back where it rested, unless the player is using it in another program.
        var center = Screen.ToWindow(Screen.Area.Center);
        if (!isCaptured && _input is { CanCaptureMouse: true, HasFocus: true }) SDL_WarpMouseInWindow(_window.Handle, center.X, center.Y);
        _input.CanCaptureMouse = SDL_SetWindowRelativeMouseMode(_window.Handle, isCaptured) || !isCaptured;
    }

    void FollowTextEntry(TextEntry? entry)
    {
        if (entry is { } shown) Place(shown);
        if (_x11 is not null)
        {
            // While another window has the focus, the input method belongs to that one.
            if (entry is { } typed && SDL_GetKeyboardFocus() == _window.Handle) _x11.Begin(typed.IsSecret);
            else _x11.End();
            return;
        }
        if (entry is not { } field)
        {
            SDL_StopTextInput(_window.Handle);
            return;
        }
        if (SDL_TextInputActive(_window.Handle)) return;
        var kind = field.IsSecret ? SDL_TextInputType.SDL_TEXTINPUT_TYPE_TEXT_PASSWORD_HIDDEN : SDL_TextInputType.SDL_TEXTINPUT_TYPE_TEXT;
        var properties = SDL_CreateProperties();
        SDL_SetNumberProperty(properties, SDL_PROP_TEXTINPUT_TYPE_NUMBER, (long)kind);
        SDL_StartTextInputWithProperties(_window.Handle, properties);
        SDL_DestroyProperties(properties);
        if (field.IsSecret) InputMethods.Detach(_window.Handle);
    }

    void Place(TextEntry entry)
    {
        // Upper left corner and size in the system's coordinates, where y grows downwards.
        var corner = Screen.ToWindow(new(entry.Caret.X, entry.Caret.YMax));
        var size = Screen.ToWindow(new(entry.Caret.XMax, entry.Caret.Y)) - corner;
        var area = new SDL_Rect { x = (int)corner.X, y = (int)corner.Y, w = Math.Max(1, (int)size.X), h = Math.Max(1, (int)size.Y) };
        if (_x11 is not null) _x11.Place(area.x, area.y + area.h);
        else SDL_SetTextInputArea(_window.Handle, &area, 0);
    }
}
