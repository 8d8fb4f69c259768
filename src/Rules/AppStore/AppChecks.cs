/*
 * Checks the app store's tables against each other: every app needs its row, guide and permission
 * list, every offer an existing app and a gapless chain of levels. The last pass leaves the store
 * and looks through all tables for theme icons.
 */
using NetMsg.App;

namespace Kelvarin.Rules;

sealed class AppChecks : ITableCheck
{
    public void Check(ITables tables, TableProblems faults)
    {
        var (apps, guides, store, themes) =
            (tables.Get<AppCfgs>(), tables.Get<AppGuideCfgs>(), tables.Get<AppStoreCfgs>(), tables.Get<ThemeCfgs>());
        // Invalid and End only mark the bounds and need no rows.
        for (var app = AppType.Invalid + 1; app < AppType.End; app++)
        {
            faults.Require(apps[(int)app] is not null, apps, $"row {(int)app} is missing: the {app} app needs one");
            faults.Require(guides[(int)app]?.GuideAppType == app, guides, $"row {(int)app} must guide through the {app} app");
        }
        var permissions = tables.Get<AppPermissionCfgs>();
        foreach (var app in apps.Table)
        {
            var asked = app.Permissions.Select(permission => permission.PermissionType.PlatformName());
            var listed = permissions.Table.Where(row => row.Type == (AppType)app.Id).SelectMany(row => row.Permissions);
            // Sorting makes the order irrelevant, but a permission listed twice on one side still
            // fails.
            faults.Require(asked.Order().SequenceEqual(listed.Order()), permissions,
                $"the {(AppType)app.Id} app asks for other permissions than are listed: {string.Join(", ", asked)}");
        }
        foreach (var offer in store.Table)
        {
            faults.Require(apps[offer.AppCfgId] is not null, offer, $"there is no app {offer.AppCfgId}");
            // OfferOf returns the first match, so a second offer for the same app gets a different
            // row back.
            faults.Require(store.OfferOf(offer.AppCfgId) == offer, offer, $"app {offer.AppCfgId} is offered twice: take one away");
            // Entry 0 leads from level 1 to 2, matching GetInstallReq, which reads entry level -
            // 1.
            for (int i = 0; i < offer._installReq.Count; i++)
                faults.Require(offer._installReq[i].Level == i + 2, offer._installReq[i],
                    $"entry {i + 1} leads to level {i + 2}, not {offer._installReq[i].Level}");
        }
        // ForTheme throws without an icon and takes the first of several, hence exactly one for
        // each theme.
        foreach (object table in tables.All)
            foreach (var member in TableVisitor.Members(table))
                if (member.Value is AppIcon[] icons)
                    foreach (var theme in themes.Table)
                        faults.Require(icons.Count(icon => icon.ThemeId == theme.Id) == 1, member.Owner,
                            $"AppIcons needs one icon for theme {theme.Id}, {theme.ThemeName}");
    }
}
