using System.Collections.Specialized;
using NetMsg.App;
using NetMsg.Setting;

namespace Kelvarin.Server;

/// <summary>Installing, upgrading and rating apps.</summary>
sealed class AppModule : Module
{
    const int MaxRatingLength = 200;

    /// <summary>Preinstalls the apps of the default home page.</summary>
    public override void OnFirstLogin(Player player)
    {
        var apps = player.Get<PlayerApps>();
        foreach (int id in Table<HomePageCfg>().AppPosInit.SelectMany(page => page.AppIds)) Install(apps, id, null);
    }

    /// <summary>
    /// Installs the apps that the player has earned. The client does it when it happens, but the game may end before.
    /// </summary>
    public override void OnBeforeLogin(Player player)
    {
        var apps = player.Get<PlayerApps>();
        foreach (var app in Enum.GetValues<AppType>())
            if (apps.LevelOf(app) == 0 && World.Modules.Any(module => module.HasEarned(player, app))) Install(apps, (int)app, null);
    }

    public AppsInfo GetAppsInfo(Player player)
    {
        var apps = player.Get<PlayerApps>();
        // Unlock everything that the store offers, including offers added since the last login.
        int open = Table<AppStoreCfgs>().Table.Aggregate(apps.UnLocks, (open, offer) => open | Bit((AppType)offer.AppCfgId));
        return new(apps.SystemLevel, new BitVector32(open), new BitVector32(apps.Guides), [.. apps.Apps.Select(app => app.ToMessage())]);
    }

    static InstalledApp Install(PlayerApps apps, int cfgId, AppExtraInfo? extra)
    {
        var app = new InstalledApp
        {
            AppId = ((AppType)cfgId).IsSingle() ? cfgId : apps.NextId++,
            CfgId = cfgId,
            ExtraId = extra?.Id ?? 0,
            ExtraCfgId = extra?.CfgId ?? 0,
        };
        apps.Apps.Add(app);
        // The store shows an installed app without this bit as locked.
        apps.UnLocks |= Bit((AppType)cfgId);
        return app;
    }

    /// <summary>
    /// Makes the apps of a type match the dragons or eggs that they stand for: exactly one for each, with its current kind and name.
    /// </summary>
    public static void MatchApps(Player player, AppType type, IReadOnlyList<(int Id, int CfgId, string Name)> owners)
    {
        var apps = player.Get<PlayerApps>();
        apps.Apps.RemoveAll(app => app.CfgId == (int)type && owners.All(owner => owner.Id != app.ExtraId));
        foreach (var (id, cfgId, name) in owners)
        {
            var app = apps.Find(type, id) ?? Install(apps, (int)type, new(id, cfgId));
            (app.ExtraCfgId, app.Name) = (cfgId, name);
        }
    }

    [Command("sets an installed app's level; the client learns it at its next login")]
    public void AppLevel(Player player, AppType app, int level) =>
        player.Get<PlayerApps>().Apps.Find(installed => installed.CfgId == (int)app)?.Level = level;

    public InstallP Install(Player player, InstallQ request)
    {
        var apps = player.Get<PlayerApps>();
        var result = CheckInstall(player, apps, request);
        if (result != InstallResult.Success) return new(0, request.CfgId, request.Extra, result);
        if (((AppType)request.CfgId).IsSingle()) player.Role.Gold -= Table<AppStoreCfgs>().OfferOf(request.CfgId)?.Gold ?? 0;
        return new(Install(apps, request.CfgId, request.Extra).AppId, request.CfgId, request.Extra, result);
    }

    InstallResult CheckInstall(Player player, PlayerApps apps, InstallQ request)
    {
        var app = (AppType)request.CfgId;
        if (app is <= AppType.Invalid or >= AppType.End) return InstallResult.Again;
        if (!app.IsSingle())
        {
            bool isOwn = request.Extra is { Id: > 0 } extra
                && apps.Find(app, extra.Id) is null
                && World.Modules.Any(module => module.OwnsAppOf(player, app, extra));
            return isOwn ? InstallResult.Success : InstallResult.Again;
        }
        if (apps.LevelOf(app) > 0 || request.Extra is not null) return InstallResult.Again;
        if (Table<AppStoreCfgs>().OfferOf(request.CfgId) is { } offer) return offer.CheckInstall(apps.SystemLevel, player.Role.Gold);
        return World.Modules.Any(module => module.HasEarned(player, app)) ? InstallResult.Success : InstallResult.Again;
    }

    public UpgradeAppP Upgrade(Player player, UpgradeAppQ request)
    {
        var (apps, role) = (player.Get<PlayerApps>(), player.Role);
        if (apps.Apps.Find(installed => installed.AppId == request.AppId) is not { } app) return new(UpgradeAppResult.NotFound);
        if (Table<AppStoreCfgs>().OfferOf(app.CfgId) is not { } offer) return new(UpgradeAppResult.Invalid);
        var result = offer.CheckUpgrade(app.Level, apps.SystemLevel, role.Gold);
        if (result == UpgradeAppResult.Success) role.Gold -= offer.GetInstallReq(app.Level++)!.Gold;
        return new(result);
    }

    /// <summary>Only dragon and egg apps can be removed; screens rely on the others.</summary>
    public void Remove(Player player, RemoveAppQ request) =>
        player.Get<PlayerApps>().Apps.RemoveAll(app => app.AppId == request.AppId && !((AppType)app.CfgId).IsSingle());

    public void UnLock(Player player, UnLockQ request) => player.Get<PlayerApps>().UnLocks |= Bit(request.App);

    public void Guided(Player player, GuidedQ request) => player.Get<PlayerApps>().Guides |= Bit(request.App);

    [Command("sets the phone's level; an online player sees it after the next login")]
    public void PhoneLevel(Player player, int level) => player.Get<PlayerApps>().SystemLevel = level;

    [Command("installs an app of any type, even one in no table; it appears after the next login")]
    public void App(Player player, int kind) => Install(player.Get<PlayerApps>(), kind, null);

    static int Bit(AppType app) => app is > AppType.Invalid and < AppType.End ? 1 << (int)app : 0;

    public GetAppStoreInfoP GetRatings(Player player, GetAppStoreInfoQ _)
    {
        var apps = player.Get<PlayerApps>();
        return new([.. apps.Apps.Select(app => app.CfgId).Distinct().Select(id =>
            new AppCommodity(id, apps.Ratings.TryGetValue(id, out var own) ? new(own.Star, own.Time, own.Text) : null))]);
    }

    public void Rate(Player player, EvaluateQ request)
    {
        var book = player.Get<PlayerApps>();
        if (request.Star is < 1 or > 5 || book.LevelOf((AppType)request.CfgId) == 0 || book.Ratings.ContainsKey(request.CfgId)) return;
        Rating rating = new(request.Star, World.Now, PlayerText.Sanitize(request.Describe, MaxRatingLength));
        book.Ratings[request.CfgId] = rating;
        World.State.Get<AppRatings>(request.CfgId).Add(player.Id, rating);
        player.Role.Gold = Balance.Add(player.Role.Gold, Table<AppStoreCfgs>().CommentGoldRwd);
        World.Module<SettingModule>().CountAchievement(player, AchievementType.AppCommentTimes);
    }

    /// <summary>An app's ratings: the latest of the real players, then those of the bots.</summary>
    public GetCommodityInfoP GetOffer(Player player, GetCommodityInfoQ request)
    {
        var players = World.State.Get<AppRatings>(request.CfgId);
        List<EvaluateInfo> bots = [.. Bots.RatingsOf(request.CfgId, World.Clock.GetLocalNow())];
        var listed = players.Latest.Select(row => new EvaluateInfo(row.PlayerId, row.Rating.Star, row.Rating.Text, row.Rating.Time));
        return new(new(request.CfgId, players.Count + bots.Count, players.Stars + bots.Sum(bot => bot.Star), [.. listed, .. bots]));
    }
}
