using NetMsg.Dragon;

namespace Kelvarin.Game;

// Letting the dragon go, in exchange for data experience.
public sealed partial class BreedManager
{
    const float FighterHintTime = 2;

    [Stored] public Button UninstallBt;
    [Stored] public BreedUninstallFinish UninstallFinish;
    [Stored] SceneObject _fighterHint;
    [Stored] Label _fighterHintText;

    readonly TimerValueRef _fighterHintTimer = new();

    /// <summary>The data experience for releasing a dragon with this happiness.</summary>
    public static int GetUninstallDatas(int happyExp) => DragonGrowth.GetReleaseReward(happyExp);

    async void OnUninstallClick()
    {
        var dragon = DragonInfo;
        var fighters = await Player.Current.Map.GetMapFightersAsync().While(this);
        if (dragon != DragonInfo || !PropertyPanel.IsVisible) return;
        if (!fighters.Contains(dragon.Id))
        {
            MessageBox.Show(BreedMessageType.Uninstall, GetUninstallDatas(dragon.HappyExp), () => Uninstall(dragon));
            return;
        }
        _fighterHintText.Text = StringCfgs.CanNotUnInstallFighter;
        this.ShowEffect(_fighterHint, FighterHintTime, _fighterHintTimer);
    }

    async void Uninstall(Dragon dragon)
    {
        var player = Player.Current;
        // Leaving the scene would drop the reply, and the reward with it.
        IgnoresBackKey = true;
        var reply = await player.Dragons.UninstallReq(dragon.Id);
        IgnoresBackKey = false;
        if (reply.Result == UnInstallDragonResult.IsFighter) FlyTip.Refuse(StringCfgs.CanNotUnInstallFighter);
        if (reply.Result != UnInstallDragonResult.Success) return;

        player.ModifyDataExp(reply.ExpInc);
        UninstallFinish.Display(dragon.Cfg.Name, dragon.Cfg.CurThemeAppIcon.LoadSprite(AssetRoot));
        UninstallFinish.ShowReward(reply.ExpInc);
        RemoveModel();
    }
}
