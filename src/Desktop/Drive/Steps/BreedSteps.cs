using System.Collections;
using Kelvarin.Engine;
using Kelvarin.Game;
using NetMsg.App;

namespace Kelvarin.Desktop.Drive;

sealed class BreedSteps(Driver driver)
{
    [Step("open dragon ID", "opens this dragon's app, also one that the player doesn't have; ids count from 1")]
    public IEnumerable Open(int dragonId)
    {
        yield return driver.Until(() => HomePage.Instance is null ? "the phone is not shown" : null);
        var app = Player.Current.AppSets.GetAppByDragonId(dragonId) ?? new(0, (int)AppType.Breed, new(dragonId, 1));
        WindowManager.Show(app);
        yield return null;
    }

    [Step("expect dragon apps COUNT", "until the phone has this many apps of dragons")]
    public Condition HasApps(int count) => () =>
    {
        int apps = Player.Current.AppSets.GetAppNumByType(AppType.Breed);
        return apps == count ? null : $"it has {apps}";
    };

    [Step("expect dragon plays STATE", "until the dragon on the stage is in this state of its animator")]
    public Condition Plays(string state) => () =>
    {
        string? playing = driver.World.Scenes.Find("DragonModParent")?.GetInChildren<Animator>()?.State;
        return playing == state ? null : $"it plays {playing ?? "nothing"}";
    };

    [Step("expect data experience AMOUNT", "until the player has this much data experience")]
    public Condition HasDataExp(int amount) => () => Player.Current.DataExp == amount ? null : $"the player has {Player.Current.DataExp}";
}
