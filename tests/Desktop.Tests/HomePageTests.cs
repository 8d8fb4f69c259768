using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Game;
using Kelvarin.Tests;
using NetMsg.App;
using NetMsg.Gate;
using Script.AssetManagers;
using static Kelvarin.Desktop.Tests.Phone;

namespace Kelvarin.Desktop.Tests;

/// <summary>The real phone without a window, for what no visit can bring about.</summary>
public sealed class HomePageTests
{
    /// <summary>The middle of the first two places of a page, where a new phone has the map and the eggs.</summary>
    static readonly Vector2 First = new(162, 1166), Second = new(414, 1166);

    /// <summary>Each app has one icon, and the page whose mark is lit fills the view.</summary>
    static void AssertInOrder(int? page = null)
    {
        Assert.Equal(Apps.GetApplicationIds().Order(), Pages.SelectMany(one => one.GetSaveInfo()).Where(id => id != 0).Order());
        var marks = Home.FlipMarks.Children.Select(mark => mark.Get<Image>()!.Color.A).ToList();
        Assert.Equal(Pages.Length - 1, marks.Count);
        int lit = marks.IndexOf(Assert.Single(marks, alpha => alpha > 0.9f));
        Assert.Equal(page ?? lit, lit);
        Assert.Equal(Home.CaclPagePos(lit), Home.Scroll.HorizontalNormalizedPosition, 0.002f);
        Assert.Equal(MenuState.Normal, Home.State);
    }

    [Fact]
    public void An_app_gets_a_new_page_while_a_window_covers_the_full_phone()
    {
        using var phone = new Phone();
        phone.OpenStore();
        // The four that a new phone has, and these, are one more than two pages hold.
        phone.Install(29);
        phone.Settle();
        FrameStack.Backrack();
        phone.Settle();
        AssertInOrder(page: 2);
    }

    [Fact]
    public void A_full_phone_with_a_damaged_layout_begins_on_its_first_page()
    {
        using var phone = new Phone();
        Player.Instance!.Persistent.PageSaveInfo = [1, 2, 3];
        for (int i = 0; i < 30; i++) AddDragon();
        phone.LoadAnew();
        // And one comes before the pages are there.
        _ = Home.InstallNewApp(AddDragon(), false);
        phone.AwaitIcons();
        AssertInOrder(page: 0);
        Assert.Equal([6, 3, 4, 9], PageLayout.Read(Player.Instance!.Persistent.PageSaveInfo)!.Pages[0]);
    }

    [Fact]
    public void Waiting_for_a_reply_blocks_new_presses_but_not_the_one_that_has_begun()
    {
        using var phone = new Phone();
        WaitSync.Instance.Show(new HeartQ());
        phone.Feed(InputEvent.Press(Second));
        phone.Feed(InputEvent.Release(Second));
        phone.Settle();
        Assert.False(FrameStack.IsCovered);
        WaitSync.HideIfShown();

        phone.Feed(InputEvent.Press(Second));
        WaitSync.Instance.Show(new HeartQ());
        phone.Frame();
        phone.Feed(InputEvent.Release(Second));
        // The introduction of the app.
        phone.Until(() => FrameStack.IsCovered);
    }

    [Fact]
    public void A_carried_icon_lands_under_the_finger_or_returns_when_the_page_goes()
    {
        using var phone = new Phone();
        phone.Feed(InputEvent.Press(First));
        phone.Settle();
        // A quick hand is in the next place with its first move.
        phone.Feed(InputEvent.Move(Second));
        phone.Feed(InputEvent.Release(Second));
        Assert.Equal([2, 1], Pages[1].GetSaveInfo()[..2]);

        phone.Feed(InputEvent.Press(First));
        phone.Settle();
        phone.Feed(InputEvent.Move(First + new Vector2(30, 0)), InputEvent.Move(Second));
        phone.OpenStore();
        phone.Feed(InputEvent.Release(Second));
        FrameStack.Backrack();
        phone.Settle();
        Assert.Equal([2, 1], Pages[1].GetSaveInfo()[..2]);
        AssertInOrder(page: 0);

        phone.Feed(InputEvent.Press(First));
        phone.Settle();
        phone.Feed(InputEvent.Move(Second));
        phone.LoadAnew();
        phone.Feed(InputEvent.Release(Second));
        phone.AwaitIcons();
        Assert.Equal([2, 1], Pages[1].GetSaveInfo()[..2]);
    }

    [Fact]
    public void The_wheel_never_leaves_the_view_between_two_pages()
    {
        using var phone = new Phone();
        phone.Feed(InputEvent.Wheel(First, new(0, -2)));
        phone.Settle();
        AssertInOrder();
    }

    [Fact]
    public void Only_the_last_windows_wait_for_the_next_time()
    {
        using var phone = new Phone();
        AppType[] apps =
        [
            AppType.AppStore, AppType.SIMSet, AppType.Music, AppType.Wallpaper, AppType.Egg, AppType.Upgrade, AppType.Phone, AppType.Chat,
            AppType.AppStore,
        ];
        foreach (var app in apps)
        {
            WindowManager.Show(app);
            phone.Until(() => !Home.IsVisible);
            FrameStack.Backrack();
            phone.Until(() => Home.IsVisible);
        }
        var windows = CanvasHelper.WindowsLayer.Children.Select(child => child.Get<AppWindow>()).OfType<AppWindow>();
        Assert.Equal(apps[^(WindowManager.MaxClosed + 1)..], windows.Select(window => window.AppType));
    }

    /// <summary>Taps, long presses and drags anywhere, while windows come and go.</summary>
    [Fact, Trait("soak", "phone")]
    public void No_app_is_lost_whatever_the_player_does()
    {
        using var phone = new Phone();
        var random = new Random(Soak.Seed);
        Vector2 Anywhere() =>
            new(random.Next(6) == 0 ? random.Next(2) * Screen.Width : random.Next(Screen.Width), random.Next(Screen.Height));
        phone.Install(20);
        // Nothing asks or explains before it opens; the store is closed before a finger can come down in it.
        for (var app = AppType.Map; app < AppType.End; app++) Apps.GuideComplete(app);
        foreach (var permission in Enum.GetValues<Rules.AppPermissionType>())
            ReqPermission.Grant(ReqPermission.GetPermissionName(permission));
        for (int touch = 0; touch < Soak.Count(150, 10_000); touch++)
        {
            Vector2 start = Anywhere(), finger = start;
            phone.Feed(InputEvent.Move(finger), InputEvent.Press(finger));
            if (random.Next(2) == 0) phone.Frame(0.7);
            for (int moves = random.Next(8); moves > 0; moves--)
            {
                phone.Feed(InputEvent.Move(finger = Anywhere()));
                if (random.Next(2) == 0) phone.Frame(random.NextDouble() * 0.6);
                if (random.Next(20) == 0) phone.OpenStore();
                if (random.Next(3) == 0) FrameStack.Backrack();
            }
            // A tap would open whatever app is there, and some apps replace the home page's scene.
            bool isTap = Home.State == MenuState.Normal && Vector2.Distance(start, finger) < 300;
            phone.Feed(isTap ? InputEvent.Cancel() : InputEvent.Release(finger));
            bool isResting = random.Next(3) == 0;
            phone.Settle(isResting ? 60 : 10);
            FrameStack.Backrack();
            if (isResting) AssertInOrder();
        }
    }
}
