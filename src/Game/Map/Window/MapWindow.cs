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

    /// <summary>The loading screen stays until the map's page is ready.</summary>
    protected override void Load() => LoadScene.Load(Scene, completedWaiter: MapBridge.MapDoneWaiter);
}
