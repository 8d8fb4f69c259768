namespace Kelvarin.Game;

/// <summary>The icons of apps, dragons and eggs in the player's theme.</summary>
public static class AppIconExtension
{
    static int Theme => Player.Instance is { IsInitialized: true } player ? player.Setting.ThemeId : 1;

    extension(AppCfg cfg)
    {
        public string CurThemeAppIcon => cfg.AppIcons.ForTheme(Theme);
    }

    extension(DragonCfg cfg)
    {
        public string CurThemeAppIcon => cfg.AppIcons.ForTheme(Theme);
    }

    extension(EggCfg cfg)
    {
        public string CurThemeAppIcon => cfg.AppIcons.ForTheme(Theme);
    }
}
