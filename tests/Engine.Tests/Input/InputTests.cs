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

    [Theory]
    [InlineData(Key.Enter, false)]
    [InlineData(Key.Space, false)]
    [InlineData(Key.Escape, false)]
    [InlineData(Key.Tab, false)]
    [InlineData(Key.Left, true)]
    public void With_alt_some_keys_belong_to_the_window(Key key, bool isHeard)
    {
        Frame(InputEvent.KeyDown(key, KeyModifiers.Alt));
        Assert.Equal((isHeard, isHeard), (_input.WasPressed(key), _input.IsHeld(key)));
        Frame(InputEvent.KeyUp(key, KeyModifiers.Alt));

        // One that was held before Alt is still let go.
        Frame(InputEvent.KeyDown(key, KeyModifiers.Shift));
        Assert.True(_input.WasPressed(key));
        Frame(InputEvent.KeyUp(key, KeyModifiers.Alt));
        Assert.Equal(("KeyUp", false), (Kinds, _input.IsHeld(key)));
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
    public void A_captured_mouse_turns_the_phone_by_its_movement_only()
    {
        Frame(InputEvent.Move(new(1070, 100)));
        _input.Gyroscope.IsEnabled = _input.IsMouseCaptured = true;
        Frame(InputEvent.Press(Screen.Area.Center), InputEvent.Release(Screen.Area.Center));
        AssertNear(Vector3.UnitY, Ahead);

        // To the right of north is east, up is up. No edge stops it.
        Frame(InputEvent.MouseMovement(new(100, 0)), InputEvent.MouseMovement(new(200, 0)));
        AssertNear(new(0.5f, 0.866f, 0), Ahead);
        Frame(InputEvent.MouseMovement(new(0, 600)));
        AssertNear(new(0.25f, 0.433f, 0.866f), Ahead);
        Frame(InputEvent.MouseMovement(new(3600, 0)));
        AssertNear(new(0.25f, 0.433f, 0.866f), Ahead);

        // A script knows only positions: their difference counts, from the middle on.
        Frame(InputEvent.Move(Screen.Area.Center - new Vector2(0, 600)));
        AssertNear(new(0.5f, 0.866f, 0), Ahead);
        _input.Gyroscope.Sensitivity = 2;
        Frame(InputEvent.Move(Screen.Area.Center - new Vector2(150, 600)));
        AssertNear(Vector3.UnitY, Ahead);

        _input.IsMouseCaptured = false;
        Frame(InputEvent.Move(new(100, 100)));
        AssertNear(Vector3.UnitY, Ahead);
    }

    [Fact]
    public void Where_the_mouse_cannot_be_captured_the_phone_keeps_turning_at_the_edge_and_beyond()
    {
        _input.CanCaptureMouse = false;
        Frame(InputEvent.Move(new(1070, 960)));
        _input.Gyroscope.IsEnabled = _input.IsMouseCaptured = true;

        // It lies at the edge by chance.
        Frame(InputEvent.Move(new(1072, 960)));
        AssertNear(Vector3.UnitY, Ahead, tolerance: 0.01f);

        Frame(InputEvent.Move(new(540, 960)));
        foreach (float x in new[] { 1070, 3000 })
        {
            Frame(InputEvent.Move(new(x, 960)));
            var before = Ahead;
            Frame();
            Assert.True(Vector3.Cross(Ahead, before).Z > 0.01f);
        }
    }

    /// <summary>Where the phone's back looks.</summary>
    Vector3 Ahead => Vector3.Transform(new(0, 0, -1), _input.Gyroscope.Attitude);

    static void AssertNear(Vector3 expected, Vector3 actual, float tolerance = 0.001f) =>
        Assert.True(Vector3.Distance(expected, actual) < tolerance, $"{actual}");
}
