using System.Collections;
using Kelvarin.Engine;
using Kelvarin.Game;
using Logics.Gates;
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

    [Step("mistake egg for ready", "ends the count-down of the open hatching app without telling the server, as a wrong clock would")]
    public void EndCountDown()
    {
        HatchManager.Instace!.EggInfo.HatchTime = Gate.ServerTime;
        HatchManager.Instace.RefreshTime();
    }

    [Step("smash without the app", "opens the egg of the open hatching app, but installs no app for its dragon")]
    public IEnumerable Smash()
    {
        var player = Player.Current;
        int known = player.Dragons.DragonDict.Count;
        player.Hatch.SmashEggReq(HatchManager.Instace!.EggInfo.EggId);
        yield return driver.Until(() => player.Dragons.DragonDict.Count > known ? null : "no dragon has been born");
    }

    [Step("mistake dragon ID for level LEVEL", "raises a loaded dragon without telling the server")]
    public void Raise(int dragonId, int level) => Player.Current.Dragons.GetDragon(dragonId)!.Level = level;

    [Step("dragon hint STEP", "shows the feeding guide's hint for this step in the open dragon app")]
    public void ShowHint(int step) => BreedManager.Instance.Object.GetInChildren<BreedGuidePanel>()!.Display(step);

    [Step("dragon message TEXT", "shows a message in the open dragon app")]
    public void ShowMessage(string text) => BreedManager.Instance.MessageBox.Show(text);

    [Step("expect pieces COUNT", "until the loaded bag holds this many pieces of equipment")]
    public Condition HasPieces(int count) =>
        () => Player.Current.Equip.Equips?.Count is var held && held == count ? null : $"it holds {held}";

    [Step("expect mailable cards COUNT", "loads the player's mailable cards and counts them")]
    public IEnumerable HasCards(int count)
    {
        int? cards = null;
        Load();
        yield return driver.Until(() => cards == count ? null : $"the player has {cards}");

        async void Load() => cards = (await Player.Current.Card.GetMailableCards()).Count;
    }

    [Step("expect data experience AMOUNT", "until the player has this much data experience")]
    public Condition HasDataExp(int amount) => () => Player.Current.DataExp == amount ? null : $"the player has {Player.Current.DataExp}";
}
