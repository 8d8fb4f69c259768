using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine.Tests;

public class InputTests
{
    static readonly Vector2 A = new(100, 200), B = new(300, 250);
    readonly Input _input = new();

    void Frame(params InputEvent[] events)
    {
        foreach (var input in events) _input.Feed(input);
        _input.BeginFrame();
    }

    string Kinds => string.Join(' ', _input.Events.ToArray().Select(input => input.Kind));

    [Fact]
    public void Two_taps_within_one_frame_are_both_told_in_order()
    {
        Frame(InputEvent.Press(A), InputEvent.Release(A), InputEvent.Press(B), InputEvent.Release(B));
        Assert.Equal("Press Release Press Release", Kinds);
        var pointer = Assert.Single(_input.Pointers.ToArray());
        Assert.True(pointer is { WasPressed: true, WasReleased: true, IsHeld: false });
        Assert.Equal(B, pointer.Position);

        Frame();
        Assert.True(_input.Events.IsEmpty && _input.Pointers.IsEmpty);
    }

    [Fact]
    public void Many_moves_are_one_but_none_is_lost_around_a_press()
    {
        Frame(InputEvent.Move(A), InputEvent.Move(B), InputEvent.Press(B), InputEvent.Move(A), InputEvent.Move(A + B), InputEvent.Move(A));
        Assert.Equal("Move Press Move", Kinds);
        Assert.Equal(A - B, _input.Pointers[0].Moved);
        Frame();
        Assert.True(_input.Pointers[0] is { IsHeld: true, WasPressed: false } held && held.Moved == default);
    }

    [Fact]
    public void A_second_finger_counts_only_with_multi_touch()
    {
        Frame(InputEvent.Press(A, 1), InputEvent.Press(B, 2), InputEvent.Move(A, 2));
        Assert.Equal(1, Assert.Single(_input.Pointers.ToArray()).Id);

        // Switched on while the ignored finger is down: it stays ignored until it comes again.
        _input.MultiTouch = true;
        Frame(InputEvent.Move(B, 2), InputEvent.Release(B, 2), InputEvent.Press(B, 2));
        Assert.Equal("Press", Kinds);
        Assert.Equal(2, _input.Pointers.Length);

        // Switched off: both are let go as usual.
        _input.MultiTouch = false;
        Frame(InputEvent.Release(A, 1), InputEvent.Release(B, 2));
        Assert.Equal("Release Release", Kinds);
    }

    [Fact]
    public void Losing_the_window_lets_go_of_everything_without_a_tap()
    {
        Frame(InputEvent.Press(A), InputEvent.KeyDown(Key.Left, KeyModifiers.Shift));
        Assert.True(_input.IsHeld(Key.Left) && _input.WasPressed(Key.Left));
        Frame(InputEvent.KeyDown(Key.Left, KeyModifiers.Shift, isRepeat: true));
        Assert.True(_input.IsHeld(Key.Left) && !_input.WasPressed(Key.Left));

        Frame(InputEvent.FocusLost, InputEvent.Release(A), InputEvent.KeyUp(Key.Left));
        Assert.Equal("Cancel KeyUp FocusLost", Kinds);
        Assert.False(_input.IsHeld(Key.Left) || _input.Pointers[0].IsHeld);
        Assert.Equal(KeyModifiers.None, _input.Modifiers);
    }

    [Fact]
    public void A_composition_keeps_the_keyboard_until_its_text_comes()
    {
        Frame(InputEvent.Typed("nobody asked"));
        Assert.True(_input.Events.IsEmpty);

        _input.StartText(new(new Rect(10, 20, 2, 40)));
        Frame(InputEvent.Compose("ni hao", 3, 3), InputEvent.KeyDown(Key.Escape));
        Assert.Equal(new("ni hao", 3, 3), _input.Composition);
        Assert.False(_input.WasBackPressed);
        // An input method that ends with the window may never say so.
        Frame(InputEvent.FocusLost);
        Frame(InputEvent.KeyDown(Key.Escape));
        Assert.True(_input.WasBackPressed);
        Frame(InputEvent.Compose("ni hao", 3, 3));

        Frame(InputEvent.Compose(""));
        Assert.True(_input.Composition.IsEmpty);
        Assert.NotNull(_input.TextEntry);
        Frame(InputEvent.Typed("你好"));
        Assert.Equal("你好", _input.Events[0].Text);

        Frame(InputEvent.Compose("zai"));
        _input.StopText();
        Assert.True(_input.Composition.IsEmpty);
        Frame(InputEvent.KeyDown(Key.Escape));
        Assert.True(_input.WasBackPressed);
    }

    [Fact]
    public void The_mouse_turns_the_phone()
    {
        var view = new Vector3(0, 0, -1);
        Frame(InputEvent.Move(Screen.Area.Center));
        _input.Gyroscope.IsEnabled = true;
        AssertNear(Vector3.UnitY, Vector3.Transform(view, _input.Gyroscope.Attitude));

        // To the right of north is east, up is up.
        Frame(InputEvent.Move(Screen.Area.Center + new Vector2(300, 0)));
        AssertNear(new(0.5f, 0.866f, 0), Vector3.Transform(view, _input.Gyroscope.Attitude));
        Frame(InputEvent.Move(Screen.Area.Center + new Vector2(300, 600)));
        AssertNear(new(0.25f, 0.433f, 0.866f), Vector3.Transform(view, _input.Gyroscope.Attitude));

        // Resting at the edge it goes on turning; outside of the window it rests.
        Frame(InputEvent.Move(new(1070, 960)));
        var before = _input.Gyroscope.Attitude;
        Frame();
        Assert.NotEqual(before, before = _input.Gyroscope.Attitude);
        Frame(InputEvent.Move(new(-1080)));
        Assert.Equal(before, _input.Gyroscope.Attitude);
    }

    [Fact]
    public void TheGyroscopeWaitsForTheMouseAndTakesTheMiddleAsStraightAhead()
    {
        Frame(InputEvent.Move(new(1070, 100)));
        _input.Gyroscope.IsEnabled = true;
        var ahead = _input.Gyroscope.Attitude;
        Frame();
        Assert.Equal(ahead, _input.Gyroscope.Attitude);

        Frame(InputEvent.Move(Screen.Area.Center));
        AssertNear(Vector3.UnitY, Vector3.Transform(new(0, 0, -1), _input.Gyroscope.Attitude));
    }

    static void AssertNear(Vector3 expected, Vector3 actual) => Assert.True(Vector3.Distance(expected, actual) < 0.001f, $"{actual}");
}
