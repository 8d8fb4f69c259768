using Kelvarin.Rules;

namespace Kelvarin.Game;

public static class AppIconExtension
{
    extension(AppCfg cfg)
    {
        /// <summary>In the player's theme.</summary>
        public string CurThemeAppIcon => cfg.AppIcons.ForTheme(PlayerPersistent.Current?.Theme ?? 1);
    }
}
