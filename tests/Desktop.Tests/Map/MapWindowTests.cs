using System.Numerics;
using Auxiliary.Awaiters;
using Kelvarin.Engine;
using Kelvarin.Game;
using Kelvarin.Rules;
using Logics.Gates;
using NetMsg.App;
using NetMsg.Map;
using static Kelvarin.Desktop.Tests.Phone;

namespace Kelvarin.Desktop.Tests;

/// <summary>The real map scene, tapped where its page shows the monsters.</summary>
public sealed class MapWindowTests : IDisposable
{
    const int Near = 2, Far = 3;

    readonly Phone _phone = new();

    static Kelvarin.Game.Map Map => Player.Current.Map;
    static MapManager Window => MapManager.Instance!;

    public MapWindowTests()
    {
        ReqPermission.Grant(ReqPermission.GetPermissionName(AppPermissionType.FineLocation));
        WindowManager.Show(AppType.Map);
        _phone.Until(() => MapManager.Instance is not null && MapBridge.MapDoneWaiter.IsCompleted);
        _phone.Settle();
        var place = new Script.AOT.Jsons.LngLat(Map.Info!.Longitude, Map.Info.Latitude);
        var (near, far) = (MapBridge.PlaceAt(place, 180, 60), MapBridge.PlaceAt(place, 0, 130));
        Map.SearchReq([new(Near, near.x, near.y, TargetReward.None), new(Far, far.x, far.y, TargetReward.None)]);
        Window.Bridge.SetMonsters();
        _phone.Settle(2);
    }

    public void Dispose() => _phone.Dispose();

    void Tap(Vector2 at)
    {
        _phone.Feed(new InputEvent { Kind = InputEventKind.Press, Pointer = InputEvent.Mouse, Position = at });
        _phone.Feed(new InputEvent { Kind = InputEventKind.Release, Pointer = InputEvent.Mouse, Position = at });
    }

    void TapMonster(int id)
    {
        var marker = Window.Bridge.ViewPrefab.Object.GetAllInChildren<MonsterMarker>(onlyActive: true)[id == Near ? 0 : 1];
        var tip = marker.Transform.Position;
        Tap(new(tip.X, tip.Y + 100));
    }

    [Fact]
    public void A_tap_fights_a_monster_in_reach_and_offers_a_trip_to_another()
    {
        TapMonster(Far);
        Assert.True(Window.MesssagePanel.IsVisible);
        Assert.Null(Map.TargetInfo);
        Window.MesssagePanel.Hide();
        Window.MapRoamPanel.RepConfirmRoam(Far, 130.9f);
        Assert.Equal(0, Map.Info!.RoamTimeStamp);
        Window.MesssagePanel.Hide();

        TapMonster(Near);
        Assert.Equal(Near, Map.TargetInfo?.Id);
        Assert.Equal([Far], Map.Info.Targets.Select(target => target.Id));
    }

    [Fact]
    public void Without_a_leading_dragon_the_selection_opens_instead_of_the_fight()
    {
        Map.Info!.Fighters[(int)FighterPos.Centre] = 0;
        TapMonster(Near);
        _phone.Until(() => Window.FighterSelectPanel.IsVisible);
        Assert.Null(Map.TargetInfo);
        Assert.Equal(2, Map.Info.Targets.Count);
    }

    [Fact]
    public void A_monster_with_an_egg_is_fought_at_once_only_if_the_egg_fits()
    {
        int limit = Helper.getCfg<EggCfgs>(Window.AssetRoot).GetAppLevelEggLimit(1);
        for (int i = 0; i < limit; i++) _phone.Command("give 小灯 Egg 1 1");
        Map.Info!.Targets = [new(Near, Map.Info.Longitude, Map.Info.Latitude, TargetReward.Egg)];
        Window.BeginFight(Near);
        _phone.Until(() => Window.MesssagePanel.IsVisible);
        _phone.World.Input.Feed(InputEvent.KeyDown(Key.Escape));
        _phone.Frame();
        Assert.False(Window.MesssagePanel.IsVisible);
        Assert.Null(Map.TargetInfo);

        Window.BeginFight(Near);
        Press("confirm");
        Assert.Equal(Near, Map.TargetInfo?.Id);
    }

    [Fact]
    public void A_fight_with_another_monster_ends_the_trip_only_if_the_player_agrees()
    {
        Map.ConfirmRoam(Far, Gate.ServerTime + 60, 130);
        Window.BeginFight(Near);
        Assert.Null(Map.TargetInfo);
        Press("cancel");
        Assert.Equal((Far, false), (Map.Info!.CurrentTarget, Window.MesssagePanel.IsVisible));
        Window.BeginFight(Near);
        Press("confirm");
        Assert.Equal((0, Near), (Map.Info.CurrentTarget, Map.TargetInfo?.Id));
    }

    static void Press(string name) => Window.MesssagePanel.Object.GetAllInChildren<Button>(onlyActive: true)
        .First(button => button.Object.Name == name).Clicked.Invoke();

    [Fact]
    public void The_map_can_be_left_while_it_opens()
    {
        var opened = new AsyncCompletedWaiter(1);
        LoadScene.Load(LoadScene.Map, completedWaiter: opened);
        _phone.Until(() => MapManager.Instance is not null && Script.AssetManagers.AssetManager.IsSceneBuilt);
        LoadScene.Load(LoadScene.MainScene);
        opened.Signal();
        _phone.Settle();
    }

    [Fact]
    public void The_tutorials_monster_leaves_nothing_else_on_the_map()
    {
        var dragon = Window.Object.Parent!.GetInChildren<GuideDragon>()!;
        dragon.Object.IsActive = true;
        Assert.False(Window.IsVisible);
        Assert.False(Window.TopTitleArea.Object.IsActiveInTree);
        dragon.Object.Require<Button>().Clicked.Invoke();
        Assert.Equal(Window.MapCfg.GuideMonsterId, Map.TargetInfo?.Id);
        Assert.Equal(2, Map.Info!.Targets.Count);
    }
}
