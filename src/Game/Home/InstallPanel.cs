using NetMsg.App;

namespace Kelvarin.Game;

/// <summary>Shows how an app is installed or upgraded, over every window.</summary>
public partial class InstallPanel : AssetRootWidget
{
    /// <summary>Seconds that the player sees it work after the server has agreed.</summary>
    const float _animationWaitTime = 2;

    /// <summary>How far the bar goes while the server hasn't answered.</summary>
    const float _waitingShare = 0.3f;

    /// <summary>Seen while it works, with the running text and the bar.</summary>
    [Stored] public SceneObject DesGo;
    [Stored] public SceneObject RollGo;

    /// <summary>Seen when it is done.</summary>
    [Stored] public SceneObject InstallOverGo;
    [Stored] public SceneObject OverButtonGo;
    [Stored] public Image AppIcon;
    [Stored] public Label Name, RunningText, OverText;
    [Stored] Slider _progress;
    [Stored, Sound] string _installedSound = "";

    public static InstallPanel Instance
    {
        get
        {
            var panel = CanvasHelper.Popup<InstallPanel>(static panel => panel.OverButtonGo.Get<Button>()!.Clicked.Add(panel.InstallEnd));
            panel.Object.MoveToFront();
            return panel;
        }
    }

    StringCfg Texts => Helper.getCfg<StringCfg>(this);

    /// <summary>Upgrades an app that is there, otherwise installs it.</summary>
    /// <param name="price">Gold that was taken for it. It comes back if the server doesn't agree.</param>
    public async void ShowAsync(Sprite icon, string appName, int cfgId, AppExtraInfo? extra, int price = 0)
    {
        Show(icon, appName);
        if (Player.Instance?.AppSets.GetAppByCfgId(cfgId) is { } app) await UpgradeAsync(app, price);
        else await InstallAsync(cfgId, extra, price);
    }

    /// <summary>For eggs and dragons, which have an app each.</summary>
    public async void ShowInstallAsync(Sprite icon, string appName, int cfgId, AppExtraInfo? extra)
    {
        Show(icon, appName);
        await InstallAsync(cfgId, extra);
    }

    public void Show(Sprite icon, string appName)
    {
        (AppIcon.Sprite, Name.Text) = (icon, appName);
        Show();
        DesGo.IsActive = RollGo.IsActive = true;
        InstallOverGo.IsActive = OverButtonGo.IsActive = false;
        _progress.KillTweens();
        _progress.Value = 0;
        Advance(_waitingShare, 0.6f);
    }

    public async CoroutineTask InstallAsync(int cfgId, AppExtraInfo? extra, int price = 0)
    {
        var texts = Texts;
        RunningText.Text = string.Format(texts.AppInstallRunning, texts.InstallApp);
        var reply = await Player.Current.AppSets.InstallAsync(cfgId, extra);
        if (reply.Result == InstallResult.Success)
        {
            if (HomePage.Instance is { } home) await home.InstallNewApp(reply.AppId, false);
            await Finish(texts.InstallApp);
            return;
        }
        await Refuse(price, reply.Result switch
        {
            InstallResult.Again => texts.InstallAgain,
            InstallResult.NeedMoreGold => texts.InstallNeedMoreGold,
            _ => texts.SystemLevelLimit,
        });
    }

    public async CoroutineTask UpgradeAsync(App app, int price = 0)
    {
        var texts = Texts;
        RunningText.Text = string.Format(texts.AppInstallRunning, texts.UpgradeApp);
        var reply = await Player.Current.AppSets.UpgradeAsync(app);
        if (reply.Result == UpgradeAppResult.Success)
        {
            await Finish(texts.UpgradeApp);
            return;
        }
        Log.Warning($"App{app.AppId} CfgId : {app.CfgId}升级错误: {reply.Result}");
        await Refuse(price, reply.Result switch
        {
            UpgradeAppResult.NeedGold => texts.InstallNeedMoreGold,
            UpgradeAppResult.NeedSystemLevel => texts.SystemLevelLimit,
            UpgradeAppResult.Invalid => texts.AppMaxLevel,
            _ => "现在还不能升级，请稍后再试",
        });
    }

    async CoroutineTask Finish(string verb)
    {
        Advance(1, _animationWaitTime);
        await this.Delay(_animationWaitTime);
        OverText.Text = string.Format(Texts.AppInstallOver, verb);
        DesGo.IsActive = RollGo.IsActive = false;
        InstallOverGo.IsActive = OverButtonGo.IsActive = true;
        AudioManager.PlayNoWait(AudioChannelType.Foreground, _installedSound);
    }

    async CoroutineTask Refuse(int price, string reason)
    {
        Player.Instance?.ModifyGold(price);
        await MessageBox.Refuse(reason, 1);
        Hide();
    }

    void Advance(float to, float seconds)
    {
        _progress.KillTweens();
        _progress.TweenTo(() => _progress.Value, value => _progress.Value = value, to, seconds);
    }

    public void InstallEnd() => Hide();
}
