using NetMsg.App;

namespace Kelvarin.Game;

public static class AppLook
{
    /// <summary>Icon and name of an installed app; dragons and eggs have their own. None for one that the tables don't know.</summary>
    public static (string Icon, string Name)? Look(this App app, int themeId, IAssetRoot root)
    {
        switch ((AppType)app.CfgId)
        {
            case AppType.Breed when Helper.getCfg<DragonCfgs>(root)[app.ExtraInfo?.CfgId ?? 0] is { } dragon:
                return (dragon.AppIcons.ForTheme(themeId), string.IsNullOrEmpty(app.Name) ? dragon.Name : app.Name);
            case AppType.Hatch when Helper.getCfg<EggCfgs>(root)[app.ExtraInfo?.CfgId ?? 0] is { } egg:
                return (egg.AppIcons.ForTheme(themeId), egg.Name);
            case not (AppType.Breed or AppType.Hatch) when Helper.getCfg<AppCfgs>(root)[app.CfgId] is { } cfg:
                return (cfg.AppIcons.ForTheme(themeId), cfg.Name);
            default:
                Log.Warning($"The phone has an app of an unknown kind: {app.CfgId}, {app.ExtraInfo?.CfgId}");
                return null;
        }
    }
}
