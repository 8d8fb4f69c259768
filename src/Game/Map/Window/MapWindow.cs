using NetMsg.App;

namespace Kelvarin.Game;

[WindowOf(AppType.Map)]
public sealed class MapWindow : SceneWindow
{
    protected override string Scene => LoadScene.Map;

    public override async CoroutineTask CheckSynchronized(App app)
    {
        if (Player.Instance is { } player) await player.Map.LoadFightersAsync();
    }

    /// <summary>The loading screen stays until the map's page is ready, which needs the position.</summary>
    protected override void Load()
    {
        if (Logic.Location.Device.IsEnabledByUser) LoadScene.Load(Scene, completedWaiter: MapBridge.MapDoneWaiter);
        else MessageBox.Refuse("定位关着，地图打不开。\n请把 settings.json 里的 LocationEnabled 改成 true，再重新打开游戏");
    }
}
