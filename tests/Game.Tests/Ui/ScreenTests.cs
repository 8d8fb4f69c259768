using Auxiliary.Awaiters;
using Kelvarin.Engine;

namespace Kelvarin.Game.Tests;

public sealed partial class ScreenTests : CoreWorld
{
    internal sealed partial class GoldPopup : AssetRootWidget, INotifierEventListener
    {
        public readonly List<string> Calls = [];

        public NotifierEventType AttentionEvents => NotifierEventType.UpdateGold;
        public void DispatchEvent(NotifierEvent e) => Calls.Add("event");
        protected override void OnCreate() => Calls.Add("create");
        protected override void OnWake() => Calls.Add("wake");
    }

    [Fact]
    public void A_popup_that_overrides_its_wake_hook_gets_events_until_it_is_destroyed()
    {
        var popup = new SceneObject("popup").Add<GoldPopup>();
        popup.Hide();
        Notifier.Dispatch(NotifierEventType.UpdateGold);
        Frame();
        popup.Object.Destroy();
        Notifier.Dispatch(NotifierEventType.UpdateGold);
        Frame();
        Assert.Equal(["create", "wake", "event"], popup.Calls);
    }

    [Fact]
    public void A_hidden_page_of_a_copy_is_created_once_and_wakes_only_when_shown()
    {
        var template = new SceneObject("window", active: false);
        var source = new SceneObject("page", template, active: false).Add<GoldPopup>();
        var window = template.Copy();
        var page = window.GetInChildren<GoldPopup>()!;
        Assert.Equal(["create"], page.Calls);
        window.IsActive = page.Object.IsActive = true;
        Assert.Equal(["create", "wake"], page.Calls);
        Assert.Empty(source.Calls);
    }

    [Fact]
    public void A_stack_of_widgets_shows_only_the_top_one()
    {
        var stack = new WidgetStack();
        Widget[] pages = [.. Enumerable.Range(0, 3).Select(i => new SceneObject($"page {i}", active: false).Add<Widget>())];
        foreach (var page in pages) stack.Push(page);
        Assert.Equal([false, false, true], pages.Select(page => page.IsVisible));

        // One that was destroyed is passed over.
        pages[1].Object.Destroy();
        stack.Pop();
        Assert.Equal([true, false], [pages[0].IsVisible, pages[2].IsVisible]);
        stack.Pop();
        stack.Pop();
        Assert.False(pages[0].IsVisible);
    }

    [Fact]
    public void A_screen_that_was_designed_smaller_is_scaled_and_its_camera_keeps_its_shape()
    {
        CanvasHelper.Build(new SceneObject("canvas"));
        var thing = new SceneObject("thing", active: false);
        Set(thing.Add<UIScaler>(), "_referenceResolution", new System.Numerics.Vector2(540, 1280));
        Set(thing.Get<UIScaler>()!, "_matchType", UIScaler.MatchType.Width);
        var camera = thing.Add<Camera>();
        Set(thing.Add<CameraHelper>(), "_referenceResolution", new System.Numerics.Vector2(540, 1080));
        thing.IsActive = true;
        Assert.Equal((new(2, 2, 1), 0.5f), (thing.Transform.LocalScale, camera.Aspect));

        // The whole screen can be used: there is no strip beside the display area.
        Assert.Equal((0, CanvasHelper.ScreenHeight), (CanvasHelper.NonDisAreaHeight, CanvasHelper.Instanse!.DisplayArea.Height));

        // As content does.
        static void Set(object component, string member, object value) =>
            component.GetType().GetField(member, System.Reflection.BindingFlags.Instance | System.Reflection.BindingFlags.NonPublic)!
                .SetValue(component, value);
    }

    [Fact]
    public void A_gift_is_shown_until_the_player_confirms()
    {
        var gift = new SceneObject("gift", active: false).Add<GiftPanel>();
        gift.ConfirmBt = new SceneObject("confirm", gift.Object).Add<Button>();
        for (int i = 0; i < 2; i++)
        {
            gift.Init();
            Assert.True(gift.Object.IsActive);
            gift.ConfirmBt.Clicked.Invoke();
            Assert.False(gift.Object.IsActive);
        }
    }

    [Fact]
    public void A_pool_ends_with_an_owner_that_never_woke()
    {
        var owner = new SceneObject("owner", active: false).Add<Widget>();
        var pool = new FreeUsedList<Widget>(owner, () => new SceneObject("row").Add<Widget>());
        var (used, free) = (pool.Alloc(), pool.Alloc());
        pool.Free(free);
        Assert.False(free.IsVisible);
        owner.Object.Destroy();
        Assert.True(used.IsDestroyed && free.IsDestroyed);
    }

    [Fact]
    public void A_late_result_is_dropped_after_another_refresh_and_after_the_screen_is_gone()
    {
        var screen = new SceneObject("screen").Add<Widget>();
        var shown = new List<int>();
        ActionAwaiter<int> Refresh()
        {
            var reply = new ActionAwaiter<int>();
            _ = Show();
            return reply;

            async CoroutineTask Show() => shown.Add(await reply.While(screen.BeginRefresh()));
        }

        var (first, second) = (Refresh(), Refresh());
        Frame();
        second.Invoke(2);
        first.Invoke(1);
        var third = Refresh();
        Frame();
        screen.Object.Destroy();
        third.Invoke(3);
        Assert.Equal([2], shown);
    }

    [Fact]
    public void Looking_up_an_asset_key_again_allocates_nothing()
    {
        string first = "PlayerCfg".Config();
        Assert.Same(first, "PlayerCfg".Config());
    }
}
