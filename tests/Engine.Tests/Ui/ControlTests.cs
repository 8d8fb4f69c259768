using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine.Tests;

public sealed class ControlTests : UiWorld
{
    readonly List<string> _told = [];

    [Fact]
    public void Toggles_of_a_group_switch_each_other_off()
    {
        var group = Root.Add<ToggleGroup>();
        var toggles = Enumerable.Range(0, 3).Select(i =>
        {
            var toggle = Add<Toggle>($"{i}", Root, new(i * 100, 0, 90, 90));
            toggle.Group = group;
            toggle.HandleRect = Add<Image>("handle", toggle.Object, new(0, 0, 40, 90)).RectTransform;
            toggle.ValueChanged.Add(on => _told.Add($"{i} {on}"));
            return toggle;
        }).ToArray();

        Tap(new(50, 50));
        Tap(new(150, 50));
        Tap(new(150, 50));
        Assert.Equal(["0 True", "0 False", "1 True"], _told);
        Assert.Same(toggles[1], group.Active);
        Frames(20);
        Assert.Equal([0, 1, 0], toggles.Select(toggle => toggle.HandleRect!.AnchorMin.X));

        _told.Clear();
        toggles[2].SetWithoutNotify(true);
        Assert.False(toggles[1].IsOn);
        group.AllowSwitchOff = true;
        Tap(new(250, 50));
        Assert.Equal(["2 False"], _told);

        toggles[0].Group = null;
        toggles[0].IsOn = toggles[1].IsOn = true;
        Assert.True(toggles[0].IsOn);
        toggles[0].Group = group;
        Assert.False(toggles[1].IsOn);
        var neverShown = new SceneObject("never shown", Root, active: false).Add<Toggle>();
        (neverShown.Group, neverShown.IsOn) = (group, true);
        neverShown.Object.Destroy();
        Assert.Null(group.Active);
        toggles[0].IsOn = true;
        toggles[0].ValueChanged.Add(_ => toggles[0].Object.Destroy());
        group.SwitchAllOff();
        Assert.Null(group.Active);
    }

    [Fact]
    public void Pressing_a_control_leaves_its_scale_to_others()
    {
        var button = Add<Button>("button", Root, new(0, 0, 100, 100));
        button.PressedScale = 0.5f;
        button.Clicked.Add(() => _told.Add("tap"));
        Add<Image>("on it", button.Object, new(0, 0, 100, 100)).RaycastTarget = false;
        float Width() => Draw().Vertices.ToArray().Max(vertex => vertex.Position.X);

        Feed(InputEvent.Press(new(98, 50)));
        Frames(20);
        Assert.Equal(50, Width(), 0.1);
        button.Transform.LocalScale = new(2);
        Assert.Equal(100, Width(), 0.1);
        // The picture has left the finger, the control has not.
        Feed(InputEvent.Release(new(98, 50)));
        Frames(20);
        Assert.Equal(200, Width(), 0.1);
        Assert.Equal(["tap"], _told);
    }

    Slider MakeSlider(Direction direction)
    {
        var slider = Add<Slider>("slider", Root, new(100, 100, 200, 200));
        var handle = Add<Image>("handle", slider.Object, new(0, 0, 20, 20));
        handle.RectTransform.Pivot = new(0.5f);
        (slider.HandleRect, slider.Direction) = (handle.RectTransform, direction);
        slider.ValueChanged.Add(value => _told.Add($"{value:0.##}"));
        return slider;
    }

    [Theory]
    [InlineData(Direction.LeftToRight, 250, 180, 0.75f)]
    [InlineData(Direction.RightToLeft, 250, 180, 0.25f)]
    [InlineData(Direction.BottomToTop, 180, 250, 0.75f)]
    [InlineData(Direction.TopToBottom, 180, 250, 0.25f)]
    public void A_slider_follows_the_finger_along_its_direction(Direction direction, float x, float y, float expected)
    {
        var slider = MakeSlider(direction);
        Tap(new(x, y));
        Assert.Equal(expected, slider.Value, 0.001);
        Drag(new(x, y), new(900, 900));
        Assert.Equal(direction is Direction.LeftToRight or Direction.BottomToTop ? 1 : 0, slider.Value);
    }

    [Fact]
    public void A_slider_keeps_its_value_between_its_ends_and_tells_changes_once()
    {
        var slider = MakeSlider(Direction.LeftToRight);
        (slider.MinValue, slider.MaxValue, slider.WholeNumbers) = (0, 10, true);
        slider.Value = 3.2f;
        slider.Value = 3.4f;
        slider.SetWithoutNotify(7);
        slider.Value = 99;
        slider.Value = float.NaN;
        Assert.Equal(["3", "10", "0"], _told);
        slider.NormalizedValue = 0.5f;
        Assert.Equal(5, slider.Value);
        slider.MaxValue = slider.MinValue = 4;
        Assert.Equal((4f, 0f), (slider.Value, slider.NormalizedValue));

        // Taken at its edge, the handle doesn't jump.
        (slider.MinValue, slider.MaxValue, slider.WholeNumbers, slider.Value) = (0, 1, false, 0.5f);
        Drag(new(208, 105), new(228, 105));
        Assert.Equal(0.6f, slider.Value, 0.001);
    }

    [Fact]
    public void Content_can_set_a_slider_to_a_share_of_its_range()
    {
        var template = new SceneObject("template", Root, active: false);
        var slider = template.Add<Slider>();
        StoredType.Of(slider).Member("NormalizedValue")!.Set(slider, (object)0.5f);
        slider.MaxValue = 10;
        var copy = template.Copy(Root);
        copy.IsActive = true;
        Assert.Equal(5, copy.Get<Slider>()!.Value);
        copy.Get<Slider>()!.Value = 7;
        Assert.Equal(7, copy.Copy(Root).Get<Slider>()!.Value);
    }

    [Fact]
    public void A_drop_down_offers_its_options()
    {
        var drop = Add<DropDown>("drop", Root, new(0, 500, 200, 80));
        drop.CaptionText = Add<Label>("caption", drop.Object, new(0, 0, 200, 80));
        var template = Add<Image>("template", drop.Object, new(0, -300, 200, 300));
        drop.Template = template.RectTransform;
        var options = Add<RectMask>("options", template.Object, new(0, 0, 200, 300)).Object;
        (options.Rect!.AnchorMin, options.Rect.AnchorMax, options.Rect.Pivot, options.Rect.AnchoredPosition) =
            (new(0, 1), new(0, 1), new(0, 1), default);
        var item = Add<Toggle>("item", options, new(0, 0, 200, 60));
        item.Object.Add<LayoutElement>().PreferredHeight = 60;
        drop.ItemText = Add<Label>("name", item.Object, new(0, 0, 200, 60));
        drop.ValueChanged.Add(value => _told.Add($"{value}"));
        drop.Value = 2;
        drop.SetOptions("火", "冰", "雷");
        Assert.Equal(("雷", false), (drop.CaptionText.Text, template.Object.IsActive));

        Tap(new(100, 540));
        Assert.True(drop.IsOpen);
        Frames(20);
        // The second of three rows below the control.
        Tap(new(100, 500 - 90));
        Assert.Equal(("冰", false), (drop.CaptionText.Text, drop.IsOpen));
        Assert.Equal(["1"], _told);
        Tap(new(100, 540));
        Tap(new(900, 900));
        Assert.False(drop.IsOpen);
        Tap(new(100, 540));
        Feed(InputEvent.KeyDown(Key.Escape), InputEvent.KeyUp(Key.Escape));
        Assert.False(drop.IsOpen);

        // Too many for the list: the chosen one is in view, the others can be pulled there.
        drop.SetOptions(Enumerable.Range(0, 20).Select(i => $"{i}"));
        drop.SetWithoutNotify(19);
        Tap(new(100, 540));
        Frames(20);
        Drag(new(100, 420), new(100, 300), steps: 20);
        Frames(20);
        Feed(InputEvent.Release(new(100, 300)));
        Tap(new(100, 230));
        Assert.Equal("17", drop.CaptionText.Text);
        var picture = new Sprite("picture", new Texture("picture", 1, 1), new(0, 0, 1, 1));
        drop.CaptionImage = Add<Image>("icon", drop.Object, new(0, 0, 50, 50));
        drop.ItemImage = Add<Image>("icon", item.Object, new(0, 0, 50, 50));
        drop.Options = [new() { Text = "a", Image = picture }, new() { Text = "b" }];
        drop.SetWithoutNotify(0);
        Assert.Same(picture, drop.CaptionImage.Sprite);
        drop.Open();
        var icons = Root.Children[^1].GetAllInChildren<Image>().Where(image => image.Object.Name == "icon");
        Assert.Equal([(picture, true), (null, false)], icons.Select(image => (image.Sprite, image.IsEnabled)));
        drop.Close();
        drop.Options = [];
        Assert.False(drop.CaptionImage.IsEnabled);
        Assert.Equal(("", 0), (drop.CaptionText.Text, drop.Value));
        Tap(new(100, 540));
        drop.Object.Destroy();
        Frames();
    }

    ScrollView MakeScroll(SceneObject parent, Rect area, Vector2 content)
    {
        var scroll = Add<ScrollView>("scroll", parent, area);
        scroll.Content = Add<Image>("content", scroll.Object, new(0, area.Height - content.Y, content.X, content.Y)).RectTransform;
        return scroll;
    }

    [Fact]
    public void A_scroll_view_follows_gives_way_at_the_end_and_comes_back()
    {
        var scroll = MakeScroll(Root, new(0, 0, 500, 500), new(500, 1500));
        Frames();
        Assert.Equal(1, scroll.VerticalNormalizedPosition);
        Drag(new(250, 100), new(250, 300));
        Assert.Equal(1 - 0.2f, scroll.VerticalNormalizedPosition, 0.001);
        Assert.True(scroll.Velocity.Y > 100);

        // Code may move it in the middle of a drag, which then goes on from there.
        scroll.VerticalNormalizedPosition = 0.5f;
        Feed(InputEvent.Move(new(250, 310)));
        Assert.Equal(0.49f, scroll.VerticalNormalizedPosition, 0.001);
        Feed(InputEvent.Release(new(250, 310)));
        Frames(300);
        Assert.InRange(scroll.VerticalNormalizedPosition, 0, 0.45f);

        scroll.VerticalNormalizedPosition = 1;
        Drag(new(250, 400), new(250, 100));
        Assert.InRange(scroll.Content!.AnchoredPosition.Y, -1000 - 200, -1000 - 50);
        Feed(InputEvent.Release(new(250, 100)));
        Frames(60);
        Assert.Equal(-1000, scroll.Content.AnchoredPosition.Y, 0.5);

        Feed(InputEvent.Wheel(new(250, 250), new(0, -2)));
        Frames(60);
        Assert.Equal(-1000 + 2 * scroll.ScrollSensitivity, scroll.Content.AnchoredPosition.Y, 1);
        scroll.MovementType = MovementType.Clamped;
        Drag(new(250, 400), new(250, 0));
        Assert.Equal(1, scroll.VerticalNormalizedPosition, 0.001);
        scroll.Content.Object.Destroy();
        Feed(InputEvent.Move(new(250, 100)));
        Frames(5);
    }

    [Fact]
    public void A_finger_that_comes_back_over_the_end_finds_its_place_again()
    {
        var scroll = MakeScroll(Root, new(0, 0, 500, 500), new(500, 1500));
        Drag(new(250, 300), new(250, 100));
        Assert.InRange(scroll.Content!.AnchoredPosition.Y, -1000 - 200, -1000 - 50);
        foreach (float y in (float[])[150, 350, 500]) Feed(InputEvent.Move(new(250, y)));
        Assert.Equal(0.8f, scroll.VerticalNormalizedPosition, 0.001);
        Feed(InputEvent.Release(new(250, 500)));

        // What became shorter leaves no gap below it.
        scroll.MovementType = MovementType.Clamped;
        scroll.VerticalNormalizedPosition = 0;
        (scroll.Content.Pivot, scroll.Content.AnchoredPosition) = (new(0, 1), new(0, 1500));
        scroll.Content.Height = 600;
        Frames(2);
        Assert.Equal(600, scroll.Content.AnchoredPosition.Y, 0.01);
    }

    [Theory]
    [InlineData(Direction.TopToBottom)]
    [InlineData(Direction.BottomToTop)]
    public void A_scroll_bar_is_pulled_by_its_handle_and_jumps_on_its_track(Direction direction)
    {
        var scroll = MakeScroll(Root, new(0, 0, 500, 500), new(500, 1500));
        var bar = Add<ScrollBar>("bar", Root, new(500, 0, 20, 500));
        bar.HandleRect = Add<Image>("handle", bar.Object, default).RectTransform;
        bar.HandleRect.Fill();
        bar.Direction = direction;
        scroll.VerticalScrollbar = bar;
        Frames(2);
        Assert.Equal(new Rect(500, 333.3f, 20, 166.7f), Rounded(bar.HandleRect.WorldBounds));

        Drag(new(510, 490), new(510, 390));
        Assert.Equal(1 - 100 / 333.3f, scroll.VerticalNormalizedPosition, 0.001);
        Feed(InputEvent.Release(new(510, 390)));
        Tap(new(510, 10));
        Assert.Equal(0, scroll.VerticalNormalizedPosition, 0.001);
        Frames(2);
        Assert.Equal(new Rect(500, 0, 20, 166.7f), Rounded(bar.HandleRect.WorldBounds));

        static Rect Rounded(Rect area) =>
            new(area.X, MathF.Round(area.Y, 1), area.Width, MathF.Round(area.Height, 1));
    }

    [Fact]
    public void Only_the_opaque_part_of_a_picture_takes_the_tap()
    {
        // Clear but for a column of pixels at the left edge.
        var texture = new Texture("frame", 10, 10);
        for (int y = 0; y < 10; y++) texture.Pixels[(y * 10 + 1) * 4 + 3] = 255;
        var image = Add<Image>("frame", Root, new(0, 0, 200, 100));
        image.Sprite = new Sprite("frame", texture, new(0, 0, 10, 10)) { Border = new(3) };
        image.AlphaHitTestMinimumThreshold = 0.5f;
        List<SceneObject> hits = [];
        string Hits(params float[] places) => string.Concat(places.Select(x =>
        {
            Pointers.UnderPoint(new(x, 50), hits);
            return hits.Count > 0 ? "x" : ".";
        }));
        Assert.Equal("x.", Hits(30, 100));
        image.Type = ImageType.Sliced;
        // Its border keeps its size.
        Assert.Equal("x..", Hits(1.5f, 30, 198.5f));
    }

    [Fact]
    public void An_image_has_an_outline_on_all_sides()
    {
        var outline = Add<Image>("image", Root, new(100, 100, 50, 50)).Object.Add<Outline>();
        (outline.EffectDistance, outline.EffectColor, outline.UseGraphicAlpha) = (new(4, 3), Color.Black, false);
        var corners = Draw().Vertices.ToArray().Where((_, i) => i % 4 == 0).Select(vertex => vertex.Position.AsVector2()).ToArray();
        Assert.Equal([new(104, 103), new(104, 97), new(96, 103), new(96, 97), new(100, 100)], corners);
    }

    [Fact]
    public void A_viewport_makes_room_for_the_bars_that_are_shown()
    {
        var scroll = MakeScroll(Root, new(0, 0, 500, 500), new(500, 1500));
        var window = Add<RectMask>("window", scroll.Object, new(0, 0, 10, 10)).RectTransform;
        scroll.Content!.Object.SetParent(window.Object);
        scroll.VerticalScrollbar = Add<ScrollBar>("bar", scroll.Object, new(488, 0, 12, 500));
        (scroll.Viewport, scroll.VerticalScrollbarSpacing) = (window, 8);
        scroll.VerticalScrollbarVisibility = ScrollBarVisibility.AutoHideAndExpandViewport;
        Frames();
        Assert.Equal(new Rect(0, 0, 480, 500), window.WorldBounds);
        scroll.Content.Size = new(500, 300);
        Frames();
        Assert.Equal((false, new Rect(0, 0, 500, 500)), (scroll.VerticalScrollbar.Object.IsActive, window.WorldBounds));

        var below = scroll.HorizontalScrollbar = Add<ScrollBar>("below", scroll.Object, new(0, 0, 500, 20));
        below.NumberOfSteps = 3;
        scroll.HorizontalScrollbarSpacing = 5;
        scroll.Content.Size = new(1500, 300);
        Frames();
        Assert.Equal(new Rect(0, 25, 500, 475), window.WorldBounds);
        below.Value = 0.4f;
        Assert.Equal((0.5f, 0.5f), (below.Value, scroll.HorizontalNormalizedPosition));
    }

    [Fact]
    public void A_control_plays_the_animation_of_its_state()
    {
        var button = Add<Button>("button", Root, new(0, 0, 100, 100));
        static AnimatorState State(string name, params string[] next) =>
            new() { Name = name, Transitions = [.. next.Select(to => new AnimatorTransition { To = to, Conditions = [new(to)] })] };
        var animator = (Animator)button.Object.Add(new Animator
        {
            Controller = new()
            {
                Parameters = [.. new[] { "Normal", "Highlighted", "Pressed", "Selected", "Disabled" }
                    .Select(name => new AnimatorParameter(name, ParameterType.Trigger))],
                States =
                [
                    State("Normal", "Pressed"), State("Pressed", "Normal", "Selected"), State("Selected", "Disabled"), State("Disabled"),
                ],
            },
        });
        button.Transition = Transition.Animation;
        button.Object.IsActive = false;
        button.Object.IsActive = true;
        Feed(InputEvent.Press(new(50, 50)));
        Frames(2);
        Assert.Equal("Pressed", animator.State);
        Feed(InputEvent.Release(new(50, 50)));
        Frames(2);
        Assert.Equal("Selected", animator.State);
        button.Interactable = false;
        Frames(2);
        Assert.Equal("Disabled", animator.State);
    }

    [Fact]
    public void A_tap_on_moving_content_only_stops_it()
    {
        var scroll = MakeScroll(Root, new(0, 0, 500, 500), new(500, 9000));
        int clicks = 0;
        Add<Button>("row", scroll.Content!.Object, new(0, 0, 500, 9000)).Clicked.Add(() => clicks++);
        Drag(new(250, 100), new(250, 400));
        Feed(InputEvent.Release(new(250, 400)));
        Tap(new(250, 250));
        Assert.Equal((0, 0), (clicks, scroll.Velocity.Y));
        Tap(new(250, 250));
        Assert.Equal(1, clicks);
    }

    [Fact]
    public void Nested_scroll_views_each_take_their_own_direction()
    {
        var outer = MakeScroll(Root, new(0, 0, 500, 500), new(500, 1500));
        outer.Horizontal = false;
        var inner = MakeScroll(outer.Content!.Object, new(0, 1000, 500, 500), new(1500, 500));
        inner.Vertical = false;
        Drag(new(250, 100), new(250, 300));
        Feed(InputEvent.Release(new(250, 300)));
        Assert.True(outer.VerticalNormalizedPosition < 0.9f);
        Assert.Equal(0, inner.HorizontalNormalizedPosition);
        outer.VerticalNormalizedPosition = 1;
        Drag(new(300, 100), new(100, 100));
        Assert.Equal(0.2f, inner.HorizontalNormalizedPosition, 0.001);
        Assert.Equal(1, outer.VerticalNormalizedPosition);
        Feed(InputEvent.Release(new(100, 100)), InputEvent.Wheel(new(250, 250), new(0, -1)));
        Frames(40);
        Assert.InRange(outer.VerticalNormalizedPosition, 0.5f, 0.9f);
    }

    [Fact]
    public void A_list_scrolls_though_the_finger_came_down_on_a_slider()
    {
        var scroll = MakeScroll(Root, new(0, 0, 500, 500), new(500, 1500));
        var slider = MakeSlider(Direction.LeftToRight);
        slider.Object.SetParent(scroll.Content!.Object);
        slider.RectTransform.AnchoredPosition = new(100, 1100);
        slider.Value = 0.5f;
        Drag(new(150, 105), new(160, 305));
        Feed(InputEvent.Release(new(160, 305)));
        Assert.Equal(0.5f, slider.Value);
        Assert.InRange(scroll.VerticalNormalizedPosition, 0, 0.85f);
    }

    [Fact]
    public void A_slip_across_a_slider_keeps_its_value_where_no_list_scrolls()
    {
        var scroll = MakeScroll(Root, new(0, 0, 500, 500), new(500, 500));
        var slider = MakeSlider(Direction.LeftToRight);
        slider.Object.SetParent(scroll.Content!.Object);
        slider.RectTransform.AnchoredPosition = new(100, 100);
        Drag(new(200, 150), new(200, 180));
        Feed(InputEvent.Release(new(200, 180)));
        Assert.Equal(0.5f, slider.Value, 0.001);
    }

    [Fact]
    public void Canvases_in_the_world_are_touched_through_their_camera()
    {
        var camera = new SceneObject("camera").Add<Camera>();
        (camera.Transform.Position, camera.Transform.LocalAngles) = (new(3, 4, -10), new(0, 10, 0));

        var sign = new SceneObject("sign", null, active: false);
        var inWorld = sign.Add<Canvas>();
        inWorld.RenderMode = CanvasMode.World;
        (sign.Rect!.Size, sign.Transform.Position, sign.Transform.LocalScale) = (new(400, 200), new(4, 4, 5), new(0.01f));
        sign.IsActive = true;
        var button = Add<Button>("button", sign, new(300, 100, 100, 100));
        button.Clicked.Add(() => _told.Add("sign"));
        sign.Add<RectMask>();
        Frames();
        var at = camera.ToScreen(button.RectTransform.ToWorldPoint(new(50, 50, 0)));
        Tap(new(at.X, at.Y));

        var filling = new SceneObject("filling", null, active: false);
        filling.Add<Canvas>().RenderMode = CanvasMode.Camera;
        filling.IsActive = true;
        var corner = Add<Button>("corner", filling, new(980, 1820, 100, 100));
        corner.Clicked.Add(() => _told.Add("corner"));
        Frames();
        Tap(new(1070, 1910));
        Assert.Equal(["sign", "corner"], _told);
        camera.EventMask = ~1;
        Tap(new(1070, 1910));
        Assert.Equal(2, _told.Count);
        // What stands askew is cut by a mask instead of an upright area.
        Assert.Contains(Draw().Calls.ToArray(), call => call is { MaskDepth: 1, Clip: null, Quads: > 0 });
    }

    internal sealed class Broken : Graphic
    {
        protected override void Draw(DrawQueue queue, in Matrix4x4 world, Color color) => throw new InvalidOperationException("broken");
    }

    [Fact]
    public void A_picture_that_cant_be_drawn_takes_nothing_else_with_it()
    {
        Add<Broken>("broken", Root, new(0, 0, 100, 100)).Object.Add<Shadow>();
        Add<Image>("whole", Root, new(0, 0, 100, 100));
        Assert.Equal(4, Draw().Vertices.Length);
    }

    [Fact]
    public void A_canvas_sorted_by_itself_is_seen_inside_one_of_a_camera()
    {
        new SceneObject("camera").Add<Camera>().CullingMask = Layers.Mask("UI");
        var filling = new SceneObject("filling", null, active: false) { Layer = Layers.Named("UI") };
        filling.Add<Canvas>().RenderMode = CanvasMode.Camera;
        filling.IsActive = true;
        var page = Add<Canvas>("page", filling, new(0, 0, 500, 500));
        var popup = Add<Canvas>("popup", page.Object, new(0, 0, 100, 100));
        (popup.OverrideSorting, popup.SortingOrder, popup.Get<Image>()!.Color) = (true, 5, Data.Color.Black);
        Add<Image>("later", filling, new(0, 0, 500, 500));
        Frames();
        var queue = Draw();
        Assert.All(queue.Calls.ToArray(), call => Assert.Equal(0, call.View));
        Assert.Equal((3 * 4, Data.Color.Black.Rgba), (queue.Vertices.Length, queue.Vertices[^1].Color));
    }

    [Fact]
    public void A_text_has_its_outline_and_its_shadow_together()
    {
        var label = Add<Label>("title", Root, new(0, 0, 500, 100));
        label.Text = "A";
        label.Object.Add<Outline>();
        var shadow = label.Object.Add<Shadow>();
        Assert.Equal(3 * 4, Draw().Vertices.Length);
        (label.Color, shadow.EffectColor, shadow.UseGraphicAlpha) = (Color.White.WithAlpha(0.2f), Color.Black, false);
        Assert.Equal(255u, Draw().Vertices[0].Color >> 24);
        Assert.True(Draw().Vertices[4].Color >> 24 <= 51, "The outline fades with the text");
        shadow.IsEnabled = false;
        Assert.Equal(2 * 4, Draw().Vertices.Length);
    }
}
