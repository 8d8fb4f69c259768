using NetMsg.App;

namespace Kelvarin.Game;

[WindowOf(AppType.Breed)]
public sealed class BreedWindow : SceneWindow
{
    protected override string Scene => LoadScene.Breed;

    public override void OnRefresh(App app)
    {
        BreedManager.DragonId = app.ExtraInfo?.Id ?? 0;
        base.OnRefresh(app);
    }
}
