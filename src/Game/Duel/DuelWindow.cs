using NetMsg.App;

namespace Kelvarin.Game;

[WindowOf(AppType.Duel)]
public sealed class DuelWindow : SceneWindow
{
    protected override string Scene => LoadScene.Duel;
}
