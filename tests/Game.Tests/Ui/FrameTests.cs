using Kelvarin.Engine;

namespace Kelvarin.Game.Tests;

public sealed class FrameTests : CoreWorld
{
    internal sealed class Home : Frame
    {
        public int Backs;
        public override void OnBackrack() => Backs++;
    }

    internal sealed class App : Window;

    internal sealed class OpenBehind : Window
    {
        public bool IsResumed;
        public override void OnPause() { }
        public override void OnResume() => IsResumed = true;
    }

    internal sealed class Opener : Frame
    {
        public Frame? Next;

        public override void OnBackrack()
        {
            base.OnBackrack();
            Next?.Show();
        }
    }

    internal sealed class Calculator : AppWindow
    {
        protected override Button? BackButton => null;
        protected override Data.Color BarColor => Data.Color.White;
    }

    readonly SceneObject _canvas;

    public FrameTests()
    {
        FrameStack.Clear();
        _canvas = new SceneObject("canvas");
        _canvas.Add<Canvas>();
    }

    T Make<T>(string name) where T : Component, new() => new SceneObject(name, _canvas, active: false).Add<T>();

    void PressBack()
    {
        World.Input.Feed(InputEvent.KeyDown(Key.Escape));
        World.Input.Feed(InputEvent.KeyUp(Key.Escape));
        Frame();
    }

    [Fact]
    public void The_back_key_closes_one_screen_after_the_other_and_leaves_the_last()
    {
        var home = Make<Home>("home");
        var app = Make<App>("app");
        var detail = Make<App>("detail");
        home.Show();
        app.Show();
        detail.Show();
        Assert.Equal((false, false, true), (home.IsVisible, app.IsVisible, detail.IsVisible));

        // A box that closes leaves the key to the animation below it.
        var (animation, box) = (Make<Widget>("animation"), Make<Widget>("box"));
        foreach (var layer in (Widget[])[animation, box])
        {
            layer.Object.Add<KeyLayer>();
            layer.Show();
        }
        box.Hide();
        PressBack();
        FrameStack.Backrack();
        Assert.True(detail.IsVisible);
        animation.Hide();
        PressBack();
        Assert.Equal((false, true, false), (home.IsVisible, app.IsVisible, detail.IsVisible));
        FrameStack.Backrack();
        FrameStack.Backrack();
        Assert.Equal((true, 1), (home.IsVisible, home.Backs));

        // Closed a minute ago: gone. The one that was only covered would have stayed.
        Frame(61);
        Assert.True(app.IsDestroyed && detail.IsDestroyed);
    }

    [Fact]
    public void A_covered_window_stays_and_one_that_is_shown_again_is_kept()
    {
        var home = Make<Home>("home");
        var app = Make<App>("app");
        var other = Make<App>("other");
        home.Show();
        app.Show();
        other.Show();
        Frame(100);
        Assert.False(app.IsDestroyed);
        FrameStack.Backrack();
        FrameStack.Backrack();
        Frame(40);
        app.Show();
        Frame(40);
        Assert.False(app.IsDestroyed);
        Assert.True(other.IsDestroyed);
        FrameStack.Backrack();
        Assert.True(home.IsVisible);
    }

    [Fact]
    public void Of_several_screens_that_close_at_once_none_is_resumed()
    {
        var home = Make<Home>("home");
        var app = Make<OpenBehind>("app");
        home.Show();
        app.Show();
        Make<App>("detail").Show();
        FrameStack.Backrack(2);
        Assert.Equal((true, false, false), (home.IsVisible, app.IsVisible, app.IsResumed));
    }

    [Fact]
    public void A_panel_takes_the_back_key_only_while_its_window_is_on_top()
    {
        var app = Make<OpenBehind>("app");
        var phone = Make<App>("phone");
        new SceneObject("panel", app.Object).Add<KeyLayer>();
        Make<Home>("home").Show();
        app.Show();
        phone.Show();
        PressBack();
        Assert.Equal((false, true), (phone.IsVisible, app.IsVisible));
        PressBack();
        Assert.True(app.IsVisible);
    }

    [Fact]
    public void Closing_may_open_another_screen_and_destroyed_ones_are_passed_over()
    {
        var home = Make<Home>("home");
        var gone = Make<App>("gone");
        var next = Make<App>("next");
        var opener = Make<Opener>("opener");
        opener.Next = next;
        home.Show();
        gone.Show();
        opener.Show();
        gone.Object.Destroy();
        FrameStack.Backrack();
        Assert.Equal((false, true), (home.IsVisible, next.IsVisible));
        FrameStack.Backrack();
        Assert.True(home.IsVisible);
    }

    [Fact]
    public void An_app_rises_into_its_place_even_if_it_is_closed_on_the_way()
    {
        CanvasHelper.Build(_canvas);
        var window = Make<Calculator>("calculator");
        var place = window.Object.Require<RectTransform>();
        var app = new Game.App(0, 0, null);
        window.Show(app);
        Frame(0.3);
        Assert.True(window.IsVisible);
        Assert.True(place.AnchoredPosition.Y < 0, "the long frame that builds a window must not skip its motion");
        for (int i = 0; i < 20; i++) Frame();
        Assert.Equal(0, place.AnchoredPosition.Y);

        foreach (int frames in (int[])[0, 1, 5])
        {
            window.Show(app);
            for (int i = 0; i < frames; i++) Frame();
            window.Hide();
            window.Show();
            Frame();
            Assert.Equal(0, place.AnchoredPosition.Y);
            window.Hide();
        }
    }

    [Fact]
    public void A_tab_bar_shows_the_page_of_the_pressed_tab()
    {
        var bar = new SceneObject("bar", active: false).Add<TabBar>();
        var tabs = new List<TabItem>();
        for (int i = 0; i < 3; i++)
        {
            var tab = new SceneObject($"tab {i}", bar.Object).Add<TabItem>();
            (tab.Widget, tab.IsDefaultOn) = (Make<Widget>($"page {i}"), i == 1);
            tabs.Add(tab);
        }
        bar.IsAutoRefreshDefault = true;
        string told = "";
        (bar.OnSelected, bar.OnUnSelected) = (t => told += $"+{tabs.IndexOf(t)}", t => told += $"-{tabs.IndexOf(t)}");
        bar.Show();
        Assert.Equal([false, true, false], tabs.Select(t => t.Widget.IsVisible));
        bar.NotifySelected(tabs[2]);
        Assert.Equal([false, false, true], tabs.Select(t => t.Widget.IsVisible));
        bar.Hide();
        Assert.DoesNotContain(tabs, t => t.Widget.IsVisible);
        bar.Show();
        Assert.True(tabs[1].Widget.IsVisible);
        Assert.Equal("+1-1+2-2+1", told);

        // Such a bar forgets what was selected.
        (bar.IsAutoRefreshDefault, bar.UnSelectWhenHide) = (false, true);
        bar.Hide();
        bar.Show();
        Assert.DoesNotContain(tabs, t => t.Widget.IsVisible);
    }
}
