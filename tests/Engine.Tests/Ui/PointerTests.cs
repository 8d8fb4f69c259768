using System.Numerics;

namespace Kelvarin.Engine.Tests;

public sealed class PointerTests : UiWorld
{
    readonly List<string> _told = [];

    /// <summary>Writes down everything that it is told.</summary>
    internal sealed class Witness : Component, IPointerEnter, IPointerExit, IPointerDown, IPointerUp, IPointerClick
    {
        public List<string> Told = [];
        public Action? Also;

        void Tell(string what)
        {
            Told.Add($"{Object.Name} {what}");
            Also?.Invoke();
        }

        public void OnPointerEnter(PointerEvent e) => Tell("enter");
        public void OnPointerExit(PointerEvent e) => Tell("exit");
        public void OnPointerDown(PointerEvent e) => Tell("down");
        public void OnPointerUp(PointerEvent e) => Tell("up");
        public void OnPointerClick(PointerEvent e) => Tell("click");
    }

    internal sealed class Mover : Component, IBeginDrag, IDrag, IEndDrag
    {
        public List<string> Told = [];
        public void OnBeginDrag(PointerEvent e) => Told.Add($"{Object.Name} begin");
        public void OnDrag(PointerEvent e) => Told.Add($"{Object.Name} drag");
        public void OnEndDrag(PointerEvent e) => Told.Add($"{Object.Name} {(e.IsCancelled ? "cancel" : "end")}");
    }

    Witness Watched(string name, SceneObject parent, Data.Rect area)
    {
        var witness = Add<Witness>(name, parent, area);
        witness.Told = _told;
        return witness;
    }

    void Heard(params string[] expected)
    {
        Assert.Equal(expected, _told);
        _told.Clear();
    }

    [Fact]
    public void A_tap_reaches_the_topmost_handler_and_everything_around_it_hears_of_the_pointer()
    {
        var outer = Watched("outer", Root, new(0, 0, 500, 500));
        var inner = Watched("inner", outer.Object, new(100, 100, 100, 100));
        var sign = Add<Image>("sign", inner.Object, new(0, 0, 50, 50));
        sign.Color = Data.Color.Clear;
        Feed(InputEvent.Press(new(120, 120), pointer: 1));
        Heard("inner enter", "outer enter", "inner down");
        Feed(InputEvent.Release(new(125, 125), pointer: 1));
        Heard("inner up", "inner click", "inner exit", "outer exit");

        Feed(InputEvent.Press(new(120, 120), pointer: 1), InputEvent.Release(new(400, 400), pointer: 1));
        Heard("inner enter", "outer enter", "inner down", "inner exit", "inner up", "outer exit");

        var found = new List<SceneObject>();
        Pointers.UnderPoint(new(120, 120), found);
        Assert.Equal(["sign", "inner", "outer"], found.Select(o => o.Name));
    }

    [Fact]
    public void A_drag_takes_the_press_away_from_what_lies_on_it()
    {
        var field = Add<Mover>("field", Root, new(0, 0, 500, 500));
        field.Told = _told;
        var card = Watched("card", field.Object, new(100, 100, 200, 200));
        Drag(new(150, 150), new(250, 150), 2);
        Feed(InputEvent.Release(new(250, 150)));
        Heard("card enter", "card down", "card up", "field begin", "field drag", "field drag", "field end");

        // What is dragged itself keeps the press to the end, and gets no click.
        card.Object.Add<Mover>().Told = _told;
        Drag(new(150, 150), new(250, 150), 1);
        Feed(InputEvent.Release(new(250, 150)));
        Heard("card down", "card begin", "card drag", "card up", "card end");
    }

    /// <param name="rows">How many rows the list around the button has; three fit into it, and without any there is no list.</param>
    [Theory]
    [InlineData(0, 60, 0, true)]
    [InlineData(0, 130, 0, false)]
    // Released beside the button.
    [InlineData(0, 0, 60, false)]
    [InlineData(3, 0, 30, true)]
    [InlineData(9, 0, 30, false)]
    [InlineData(9, 60, 0, true)]
    [InlineData(9, 130, 0, false)]
    public void A_hand_that_slips_still_clicks_where_nothing_follows_it(int rows, float x, float y, bool clicks)
    {
        int count = 0;
        var parent = Root;
        if (rows > 0)
        {
            var list = Add<ScrollView>("list", Root, new(0, 0, 300, 300));
            list.Horizontal = false;
            parent = Add<Image>("content", list.Object, new(0, 0, 300, rows * 100)).Object;
            list.Content = parent.Rect;
        }
        Add<Button>("button", parent, new(0, 0, 300, 100)).Clicked.Add(() => count++);
        var end = new Vector2(50 + x, 50 + y);
        Drag(new(50, 50), end);
        Feed(InputEvent.Release(end));
        Assert.Equal(clicks ? 1 : 0, count);
    }

    [Fact]
    public void A_slip_on_a_button_inside_a_text_field_selects_no_text()
    {
        int clicks = 0;
        var field = Add<TextField>("field", Root, new(0, 0, 500, 100));
        Add<Button>("clear", field.Object, new(400, 0, 100, 100)).Clicked.Add(() => clicks++);
        Tap(new(50, 50));
        Assert.True(field.IsEditing);
        Drag(new(430, 50), new(460, 50));
        Feed(InputEvent.Release(new(460, 50)));
        Assert.Equal(1, clicks);
    }

    [Fact]
    public void A_slip_that_turns_into_the_way_of_the_list_still_scrolls_it()
    {
        var list = Add<ScrollView>("list", Root, new(0, 0, 300, 300));
        list.Horizontal = false;
        list.Content = Add<Image>("content", list.Object, new(0, 0, 300, 900)).RectTransform;
        Drag(new(50, 250), new(80, 250));
        Assert.False(list.IsDragging);
        Feed(InputEvent.Move(new(80, 150)));
        Assert.Equal(-100, list.Content.AnchoredPosition.Y, 1);
    }

    [Fact]
    public void A_drag_that_is_broken_off_drops_nothing()
    {
        Add<Mover>("card", Root, new(0, 0, 100, 100)).Told = _told;
        Drag(new(50, 50), new(150, 50), 1);
        Feed(InputEvent.FocusLost);
        Heard("card begin", "card drag", "card cancel");
    }

    [Fact]
    public void Nothing_beyond_the_screen_takes_taps_but_drags_go_on_there()
    {
        Watched("hidden", Root, new(-300, 0, 290, 100));
        Add<Mover>("card", Root, new(0, 0, 100, 100)).Told = _told;
        Tap(new(-50, 50));
        Heard();
        Drag(new(50, 50), new(-50, 50), 1);
        Feed(InputEvent.Release(new(-50, 50)));
        Heard("card begin", "card drag", "card end");
    }

    [Fact]
    public void Handlers_may_destroy_anything()
    {
        var first = Watched("first", Root, new(0, 0, 100, 100));
        var second = first.Object.Add<Witness>();
        second.Told = _told;
        first.Also = first.Object.Destroy;
        Feed(InputEvent.Press(new(50, 50)));
        Feed(InputEvent.Release(new(50, 50)));
        Heard("first enter");

        var button = Add<Button>("button", Root, new(200, 0, 100, 100));
        int clicks = 0;
        button.Clicked.Add(() => clicks++);
        button.Clicked.Add(() => throw new InvalidOperationException());
        button.Clicked.Add(button.Object.Destroy);
        button.Clicked.Add(() => clicks++);
        Tap(new(250, 50));
        Tap(new(250, 50));
        Assert.Equal(2, clicks);
    }

    /// <param name="does">What the first click does to the next control.</param>
    /// <param name="frames">How many frames lie between the clicks, and how long each of them takes.</param>
    [Theory]
    [InlineData("opens", 1, 1 / 60.0, 0, false)]
    [InlineData("opens", 15, 1 / 60.0, 10, false)]
    // The app opened slowly, so the second click waited for its turn.
    [InlineData("opens", 1, 0.9, 0, false)]
    [InlineData("opens", 20, 1 / 60.0, 0, true)]
    [InlineData("opens", 1, 1 / 60.0, 60, true)]
    [InlineData("uncovers", 1, 1 / 60.0, 0, false)]
    // The pieces of a game may be tapped as quickly as they move.
    [InlineData("makes way for", 1, 1 / 60.0, 0, true)]
    public void The_second_click_of_a_double_click_misses_what_the_first_one_has_opened_or_uncovered(
        string does, int frames, double seconds, float distance, bool arrives)
    {
        void ShowNext() => Watched("next", Root, new(0, 0, 200, 200));
        if (does != "opens") ShowNext();
        var icon = Add<Button>("icon", Root, new(0, 0, 200, 200));
        icon.Clicked.Add(() =>
        {
            if (does == "opens") ShowNext();
            else if (does == "uncovers") icon.Object.IsActive = false;
            else icon.RectTransform.AnchoredPosition = new(500, 0);
        });
        Tap(new(50, 50));
        Frames(frames - 1, seconds);
        var second = new Vector2(50 + distance, 50);
        World.Input.Feed(InputEvent.Press(second));
        World.Input.Feed(InputEvent.Release(second));
        Frames(1, seconds);
        Assert.Equal(arrives, _told.Contains("next down"));
        Assert.Equal(arrives, _told.Contains("next click"));
    }

    [Fact]
    public void A_form_that_a_double_click_opens_keeps_its_cursor()
    {
        var icon = Add<Button>("icon", Root, new(0, 0, 200, 200));
        var form = Add<Image>("form", Root, new(0, 0, 1000, 1000));
        var field = Add<TextField>("field", form.Object, new(300, 300, 300, 100));
        form.Object.IsActive = false;
        icon.Clicked.Add(() => form.Object.IsActive = true);
        icon.Clicked.Add(field.Select);
        Tap(new(50, 50));
        Tap(new(50, 50));
        Assert.True(field.IsEditing);
        Frames(20);
        Tap(new(50, 50));
        Assert.False(field.IsEditing);
    }

    [Fact]
    public void A_double_click_presses_a_button_once_if_that_has_ended_the_click()
    {
        int clicks = 0;
        var back = Add<Button>("back", Root, new(0, 0, 200, 200));
        back.Clicked.Add(() =>
        {
            clicks++;
            World.Part<PointerEvents>().EndClick();
        });
        Tap(new(50, 50));
        Tap(new(50, 50));
        Assert.Equal(1, clicks);
        Frames(20);
        Tap(new(50, 50));
        Assert.Equal(2, clicks);
    }

    [Fact]
    public void A_double_click_switches_a_toggle_once()
    {
        var choice = Add<Toggle>("choice", Root, new(0, 0, 200, 200));
        Tap(new(50, 50));
        Tap(new(50, 50));
        Assert.True(choice.IsOn);
        Frames(20);
        Tap(new(50, 50));
        Assert.False(choice.IsOn);
    }

    [Fact]
    public void A_button_that_turns_into_another_under_the_pointer_rises_without_a_click()
    {
        int clicks = 0;
        var box = Add<Image>("box", Root, new(0, 0, 200, 200));
        var button = Add<Button>("ok", box.Object, new(0, 0, 200, 200));
        button.Clicked.Add(() => clicks++);
        Feed(InputEvent.Press(new(50, 50)));
        Pointers.CancelPresses(box.Object);
        Assert.NotEqual(ControlState.Pressed, button.State);
        Feed(InputEvent.Release(new(50, 50)));
        Assert.Equal(0, clicks);

        Feed(InputEvent.Press(new(50, 50)));
        Pointers.CancelPresses(Watched("other", Root, new(500, 0, 200, 200)).Object);
        Feed(InputEvent.Release(new(50, 50)));
        Assert.Equal(1, clicks);
    }

    [Fact]
    public void What_has_opened_during_a_long_press_takes_the_next_tap()
    {
        Feed(InputEvent.Press(new(50, 50)));
        Watched("menu", Root, new(0, 0, 200, 200));
        Feed(InputEvent.Release(new(50, 50)));
        Tap(new(50, 50));
        Assert.Contains("menu click", _told);
    }

    [Fact]
    public void An_ignored_press_can_still_be_dragged()
    {
        var icon = Add<Button>("icon", Root, new(0, 0, 200, 200));
        icon.Clicked.Add(() =>
        {
            var card = Watched("card", Root, new(0, 0, 200, 200));
            card.Object.Add<Mover>().Told = _told;
        });
        Tap(new(50, 50));
        Drag(new(50, 50), new(150, 50), 1);
        Feed(InputEvent.Release(new(150, 50)));
        Heard("card enter", "card down", "card begin", "card drag", "card up", "card end");
    }

    [Fact]
    public void Groups_masks_and_sorting_decide_what_is_under_the_pointer()
    {
        var window = Add<RectMask>("window", Root, new(0, 0, 100, 100));
        var wide = Watched("wide", window.Object, new(50, 0, 100, 100));
        Tap(new(120, 50));
        Heard();
        Tap(new(70, 50));
        Assert.Contains("wide click", _told);
        _told.Clear();

        var popup = new SceneObject("popup", window.Object).Add<Canvas>();
        (popup.OverrideSorting, popup.SortingOrder) = (true, 5);
        Watched("free", popup.Object, new(200, 0, 100, 100));
        Tap(new(250, 50));
        Assert.Contains("free click", _told);
        _told.Clear();

        wide.Object.Add<CanvasGroup>().BlocksRaycasts = false;
        Tap(new(70, 50));
        Assert.DoesNotContain("wide click", _told);
    }

    [Fact]
    public void A_raycaster_lets_pointers_through_what_is_hidden()
    {
        var camera = new SceneObject("camera").Add<Camera>();
        camera.Transform.Position = new(0, 0, -10);
        var sign = new SceneObject("sign", null, active: false);
        sign.Add<Canvas>().RenderMode = CanvasMode.World;
        (sign.Rect!.Size, sign.Transform.LocalScale) = (new(1000), new(0.01f));
        var raycaster = sign.Add<GraphicRaycaster>();
        sign.IsActive = true;
        var card = Add<Image>("card", sign, new(0, 0, 1000, 1000));
        card.RectTransform.Pivot = new(0.5f);
        card.RectTransform.Fill();
        List<SceneObject> hits = [];
        bool IsHit()
        {
            Frames();
            Pointers.UnderPoint(Screen.Area.Center, hits);
            return hits.Contains(card.Object);
        }
        Assert.True(IsHit());

        var ball = new SceneObject("ball").Add<SphereCollider>();
        ball.Transform.Position = new(0, 0, -5);
        Assert.True(IsHit());
        raycaster.BlockingObjects = BlockingObjects.ThreeD;
        Assert.False(IsHit());
        ball.Transform.Position = new(0, 0, 5);
        Assert.True(IsHit());

        var plate = new SceneObject("plate").Add<BoxCollider2D>();
        plate.Transform.Position = new(0, 0, -1);
        Assert.True(IsHit());
        raycaster.BlockingObjects = BlockingObjects.All;
        Assert.False(IsHit());
        raycaster.BlockingMask = Layers.Mask("Wall");
        Assert.True(IsHit());

        card.Transform.LocalAngles = new(0, 180, 0);
        Assert.True(IsHit());
        raycaster.IgnoreReversedGraphics = true;
        Assert.False(IsHit());
        (raycaster.IgnoreReversedGraphics, raycaster.IsEnabled) = (false, false);
        Assert.False(IsHit());
    }

    [Fact]
    public void A_scene_selects_its_first_control_and_sets_the_drag_threshold()
    {
        var field = Add<TextField>("field", Root, new(0, 0, 100, 100));
        var scene = new SceneObject("scene", Root, active: false);
        var settings = scene.Add<EventSystem>();
        (settings.FirstSelectedGameObject, settings.PixelDragThreshold) = (field.Object, 50);
        scene.IsActive = true;
        Frames();
        Assert.True(field.IsEditing);
        Add<Mover>("handle", Root, new(200, 0, 100, 100)).Told = _told;
        Drag(new(210, 50), new(250, 50));
        Assert.DoesNotContain("handle begin", _told);
        Feed(InputEvent.Release(new(250, 50)));
        scene.Destroy();
        Drag(new(210, 50), new(250, 50));
        Assert.Contains("handle begin", _told);
    }

    [Fact]
    public void One_control_is_selected_at_a_time()
    {
        var a = Add<Button>("a", Root, new(0, 0, 100, 100));
        var b = Add<Button>("b", Root, new(200, 0, 100, 100));
        b.Object.Add<EventTrigger>().On(PointerEventKind.Select).Add(_ => _told.Add("b selected"));
        Tap(new(50, 50));
        Assert.True(a.IsSelected);
        Tap(new(250, 50));
        Tap(new(250, 50));
        Assert.True(b.IsSelected && !a.IsSelected);
        Heard("b selected");
        b.Object.IsActive = false;
        b.Object.IsActive = true;
        Assert.False(b.IsSelected);
        // Whoever scrolls a list by its rows selects none.
        Drag(new(250, 50), new(250, 90));
        Feed(InputEvent.Release(new(250, 50)));
        Assert.False(b.IsSelected);
        Frames(20);
        Tap(new(250, 50));
        Heard("b selected");
        Tap(new(800, 800));
        Assert.Null(Pointers.Selected);

        int clicks = 0;
        a.Clicked.Add(() => clicks++);
        var group = Root.Add<CanvasGroup>();
        group.Interactable = false;
        Assert.Equal(ControlState.Disabled, a.State);
        Tap(new(50, 50));
        group.Interactable = true;
        Tap(new(50, 50));
        Assert.Equal(1, clicks);
    }
}
