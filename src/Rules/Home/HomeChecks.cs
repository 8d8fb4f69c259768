/*
 * Checks the tables behind the home screen against each other: the first layout of the apps, the
 * themes with their wallpapers, and the weather with its styles and rules. Check reads the tables
 * once, then reports what breaks a rule through TableProblems.
 */
using NetMsg.App;

namespace Kelvarin.Rules;

sealed class HomeChecks : ITableCheck
{
    public void Check(ITables tables, TableProblems faults)
    {
        var (home, wallpapers, weather, themes) =
            (tables.Get<HomePageCfg>(), tables.Get<WallpaperCfgs>(), tables.Get<WeatherCfgs>(), tables.Get<ThemeCfgs>());
        faults.Require(home.AppPosInit.Length >= 2, home, "AppPosInit needs the dock and a first page");
        foreach (var page in home.AppPosInit)
            faults.Require(page.AppIds.Length <= page.AnchorNumber, page,
                $"{page.AppIds.Length} apps have only {page.AnchorNumber} places: raise AnchorNumber");
        // The server puts these on every new phone.
        HashSet<int> placed = [];
        // The set spans all pages, the dock included, so an app that stands on two pages is caught
        // like one that stands twice on the same page.
        foreach (var page in home.AppPosInit)
            foreach (int id in page.AppIds)
            {
                faults.Require(tables.Get<AppCfgs>()[id] is not null && ((AppType)id).IsSingle(), page,
                    $"a new phone can't have app {id}: name one of AppCfgs that is no dragon or egg");
                faults.Require(placed.Add(id), page, $"app {id} has two places: take one away");
            }
        // A missing wallpaper gives null, which is not equal to 1, so this one condition covers
        // both a wrong id and a wrong level.
        foreach (var theme in themes.Table)
            faults.Require(wallpapers[theme.WallpaperId]?.Level == 1, theme,
                $"wallpaper {theme.WallpaperId} must exist and be of level 1, or the theme comes without it");
        faults.Require(wallpapers.Length < 32, wallpapers, "there can be at most 31 wallpapers");
        for (int type = 0; type <= (int)WeatherType.Cloudy; type++)
        {
            // The entry's position must equal its weather type. A table that is too short gives
            // null here instead of an exception, and null fails the comparison below.
            var entry = type < weather.WeatherCfg.Length ? weather.WeatherCfg[type] : null;
            faults.Require((int?)entry?.WeatherType == type, weather, $"entry {type} of WeatherCfg must be {(WeatherType)type}");
            // For a missing entry the result is null, which passes, so the gap is reported once
            // above and not again for each theme.
            foreach (var theme in themes.Table)
                faults.Require(entry?.Styles.Any(style => style.ThemeId == theme.Id) != false, entry!,
                    $"Styles needs one for theme {theme.Id}, {theme.ThemeName}");
        }
        foreach (var rule in weather._weatherReCfgs)
            faults.Require((int)rule.Type < weather.WeatherCfg.Length, rule, $"a rule can't lead to {rule.Type}");
    }
}
