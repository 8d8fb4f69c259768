using System.Numerics;
using System.Runtime.InteropServices;
using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Platform;
using SDL;
using static SDL.SDL3;

namespace Kelvarin.Tests;

/// <summary>The system's own events, as they come out of its queue.</summary>
[Collection(WindowTests.Name)]
public sealed unsafe class WindowInputTests(WindowFixture fixture)
{
    readonly Input _input = new();

    /// <summary>What the game hears of these events.</summary>
    InputEvent[] Hear(params SDL_Event[] events)
    {
        fixture.Window.Step(_ => { });
        using var source = new WindowInput(fixture.Window, _input);
        foreach (var e in events) SDL_PushEvent(&e);
        fixture.Window.Step(_ => _input.BeginFrame());
        return _input.Events.ToArray();
    }

    static SDL_Event Mouse(SDL_EventType type, int button, float x, float y)
    {
        var e = default(SDL_Event);
        if (type == SDL_EventType.SDL_EVENT_MOUSE_MOTION) e.motion = new() { type = type, x = x, y = y };
        else e.button = new() { type = type, button = (byte)button, x = x, y = y };
        return e;
    }

    [Fact]
    public void A_captured_mouse_moves_without_its_pointer()
    {
        fixture.Window.Step(_ => { });
        using var source = new WindowInput(fixture.Window, _input);
        _input.Gyroscope.IsEnabled = _input.IsMouseCaptured = true;
        Assert.SkipUnless(_input.CanCaptureMouse, "This system can't capture the mouse");
        var motion = Mouse(SDL_EventType.SDL_EVENT_MOUSE_MOTION, 0, 3, 3);
        (motion.motion.xrel, motion.motion.yrel) = (0, -75);
        var press = Mouse(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN, 1, 3, 3);
        SDL_PushEvent(&motion);
        SDL_PushEvent(&press);
        fixture.Window.Step(_ => _input.BeginFrame());
        Assert.Equal(InputEvent.Press(Screen.Area.Center), _input.Events[^1]);
        Assert.Equal(0.5f, Vector3.Transform(new(0, 0, -1), _input.Gyroscope.Attitude).Z, 3);

        _input.IsMouseCaptured = false;
        Assert.False(SDL_GetWindowRelativeMouseMode(fixture.Window.Handle));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_mouse_that_is_let_go_returns_to_the_middle_only_in_the_active_window(bool isActive)
    {
        fixture.Window.Step(_ => { });
        SDL_WarpMouseInWindow(fixture.Window.Handle, 3, 3);
        using var source = new WindowInput(fixture.Window, _input);
        _input.Feed(isActive ? InputEvent.FocusGained : InputEvent.FocusLost);
        _input.BeginFrame();
        _input.IsMouseCaptured = true;
        _input.CanCaptureMouse = true;
        _input.IsMouseCaptured = false;
        float x;
        SDL_GetMouseState(&x, null);
        Assert.Equal(isActive ? Screen.Width / 8 : 3, x);
    }

    [Fact]
    public void The_screen_may_lock_except_during_a_film()
    {
        Assert.True(SDL_ScreenSaverEnabled());
        fixture.Window.KeepsScreenOn = true;
        Assert.False(SDL_ScreenSaverEnabled());
        fixture.Window.KeepsScreenOn = false;
        Assert.True(SDL_ScreenSaverEnabled());
    }

    static SDL_Event Key(SDL_EventType type, SDL_Keycode key, SDL_Keymod held) =>
        new() { key = new() { type = type, key = key, mod = held } };

    [Fact]
    public void The_mouse_arrives_in_logical_units_and_only_its_main_button()
    {
        var heard = Hear(
            Mouse(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN, 3, 10, 10),
            Mouse(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN, 1, 27, 48),
            Mouse(SDL_EventType.SDL_EVENT_MOUSE_MOTION, 0, 54, 48),
            Mouse(SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP, 1, 54, 480));
        Assert.Equal([InputEvent.Press(new(108, 1728)), InputEvent.Move(new(216, 1728)), InputEvent.Release(new(216, 0))], heard);
    }

    [Fact]
    public void Keys_and_compositions_are_translated()
    {
        // Its caret stands behind two characters, of which the second one takes two units in a string.
        byte* text = (byte*)Marshal.StringToCoTaskMemUTF8("你𠮷好");
        _input.StartText(new(new Rect(0, 0, 2, 40)));
        var heard = Hear(
            Key(SDL_EventType.SDL_EVENT_KEY_DOWN, SDL_Keycode.SDLK_KP_ENTER, SDL_Keymod.SDL_KMOD_RSHIFT),
            Key(SDL_EventType.SDL_EVENT_KEY_DOWN, SDL_Keycode.SDLK_Z, SDL_Keymod.SDL_KMOD_NUM),
            new SDL_Event { edit = new() { type = SDL_EventType.SDL_EVENT_TEXT_EDITING, text = text, start = 2, length = 1 } },
            new SDL_Event { text = new() { type = SDL_EventType.SDL_EVENT_TEXT_INPUT, text = text } });
        Marshal.FreeCoTaskMem((IntPtr)text);
        Assert.Equal(
            [
                InputEvent.KeyDown(Engine.Key.Enter, KeyModifiers.Shift), InputEvent.KeyDown(Engine.Key.Z),
                InputEvent.Compose("你𠮷好", 3, 1), InputEvent.Typed("你𠮷好"),
            ], heard);
    }

    [Fact]
    public void The_candidate_list_finds_the_caret_in_a_window_of_another_size()
    {
        fixture.Window.Step(_ => { });
        using var source = new WindowInput(fixture.Window, _input);
        _input.StartText(new(new Rect(400, 80, 4, 40)));
        fixture.Window.Resize(Screen.Width / 2, Screen.Height / 2);
        fixture.Window.Step(_ => { });
        SDL_Rect area;
        SDL_GetTextInputArea(fixture.Window.Handle, &area, null);
        fixture.Window.Resize(Screen.Width / 4, Screen.Height / 4);
        Assert.Equal((200, 900, 2, 20), (area.x, area.y, area.w, area.h));
    }
}
