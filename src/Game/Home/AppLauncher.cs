using NetMsg.App;

namespace Kelvarin.Game;

/// <summary>From the tap on an icon to the app's window: permissions first, then what the app has to say at its first start.</summary>
public static class AppLauncher
{
    public static async void Open(int appId)
    {
        if (Player.Instance?.AppSets.GetApplication(appId) is not { } app) return;
        await ReqPermission.CheckPermission(app);
        await AppFirstGuideBox.CheckHasShowed((AppType)app.CfgId);
        if (Player.Instance is null || HomePage.Instance is null) return;
        await WindowManager.UnSilentShow(app);
    }
}
