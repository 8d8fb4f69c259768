/*
 * Looks after the phone itself: mails, its level, the rewards of frames, the apps and their
 * ratings. Each class does one piece of work per DoNext and returns false when nothing is due or
 * affordable, which lets the evening go on to less urgent work. Much of the player's state, such
 * as the gold for an app, is changed here next to the request to the server, so the two have to
 * agree when the journey compares itself with a new login.
 */
using Kelvarin.Game;
using Kelvarin.Rules;
using Logics.Gates;
using NetMsg.App;
using NetMsg.Setting;

namespace Kelvarin.Desktop.Tests;

sealed class ReadMails(Journey journey) : DayWork(journey)
{
    protected override bool DoNext()
    {
        if (!Player.Mail.HasUnreadMail) return false;
        // The mails are fetched before their rewards are picked up, and deleted only after that.
        Wait(() => Player.Mail.RefreshMailAsync(0));
        Wait(Player.Mail.PickUpAllMailReward);
        Player.Mail.NoticeMailHasRead();
        Player.Mail.DeleteMailInBatches();
        Spend(40);
        return true;
    }
}

/// <summary>Raises the phone's level as soon as there is enough data, and takes the call that follows.</summary>
sealed class RaisePhoneLevel(Journey journey) : DayWork(journey)
{
    protected override bool DoNext()
    {
        // The row of the current level holds the cost of the next one. At the top level there is
        // no row, and the work is over.
        if (Table<UpgradeCfg>()[Player.AppSets.SystemLevel] is not { } step || Player.DataExp < step.ExpDataCost) return false;
        Spend(20);
        Journey.Story.LevelUp(step.ExpDataCost);
        return true;
    }
}

/// <summary>Takes the rewards of the frames that achievements have unlocked.</summary>
sealed class ClaimFrames(Journey journey) : DayWork(journey)
{
    protected override bool DoNext()
    {
        Wait(Player.Setting.SynchronizedFrames);
        // Claiming a reward makes the frame fail this test, so repeated calls go through the due
        // frames one by one.
        bool IsDue(FrameCfg frame) => Player.Setting.IsFrameUnlock(frame.FrameId) && !Player.Setting.IsFrameRwdGeted(frame.FrameId);
        if (Table<SetCfg>().UsableFrames.FirstOrDefault(IsDue) is not { } due) return false;
        Assert.Equal(ClickFrameResult.GetedReward, Wait(() => Claim(due)));
        Spend(20);
        return true;
    }

    /// <summary>Adds the reward as soon as the reply is here, like the screen: a push of the new stamina may come right after it.</summary>
    static async CoroutineTask<ClickFrameResult> Claim(FrameCfg frame)
    {
        var result = await Player.Setting.ClickHeadFrame(frame.FrameId);
        if (frame.ExtraReward.ToCompound() is { } reward) Player.AddReward(reward);
        return result;
    }
}

/// <summary>Buys what the player wishes for, in that order, and then the cheapest next level of any app.</summary>
sealed class BuyApps(Journey journey) : DayWork(journey)
{
    /// <summary>What the player keeps when all wishes are fulfilled.</summary>
    const int GoldReserve = 3000;

    /// <summary>
    /// An app stands here once for each level that is wanted, and the order is strict: while the
    /// first open wish is too expensive, the player saves for it and buys nothing else.
    /// </summary>
    static readonly (AppType App, int Level)[] _wishes =
    [
        (AppType.Duel, 1), (AppType.Music, 1), (AppType.Buy, 1), (AppType.ParallelWorld, 1), (AppType.Wallpaper, 1), (AppType.Egg, 2),
        (AppType.Map, 2), (AppType.Duel, 2), (AppType.Egg, 3), (AppType.Map, 3), (AppType.ParallelWorld, 2), (AppType.Wallpaper, 2),
    ];

    protected override bool DoNext()
    {
        // Find gives a default tuple when all wishes are fulfilled, and its app is then taken as
        // Invalid.
        var app = Array.Find(_wishes, wish => LevelOf(wish.App) < wish.Level).App;
        return app != AppType.Invalid ? Buy(app, reserve: 0) : Buy(CheapestNextLevel(), GoldReserve);
    }

    static int LevelOf(AppType app) => Player.AppSets.GetAppLevelByCfgId((int)app);

    /// <summary>
    /// An app without a next level counts as the most expensive, so it is picked only when no other
    /// has one. Buy then finds no step and returns false.
    /// </summary>
    static AppType CheapestNextLevel() => (AppType)Table<AppStoreCfgs>().Table
        .MinBy(offer => offer.NextStep(LevelOf((AppType)offer.AppCfgId))?.Gold ?? int.MaxValue)!.AppCfgId;

    bool Buy(AppType app, int reserve)
    {
        int level = LevelOf(app);
        if (Table<AppStoreCfgs>().OfferOf((int)app)!.NextStep(level) is not { } step) return false;
        // The reserve has to remain after the purchase: a step of 500 gold with a reserve of 3000
        // needs 3500.
        if (Player.AppSets.SystemLevel < step.SystemLevel || Player.Gold < step.Gold + reserve) return false;
        // The price is taken off here, and the asserts below make sure that the server has agreed
        // to the purchase.
        Player.ModifyGold(-step.Gold);
        if (Player.AppSets.GetAppByCfgId((int)app) is { } installed)
            Assert.Equal(UpgradeAppResult.Success, Wait(() => Player.AppSets.UpgradeAsync(installed)).Result);
        else
            Assert.Equal(InstallResult.Success, Wait(() => Player.AppSets.InstallAsync((int)app, null)).Result);
        Journey.Count($"bought {app} {level + 1}");
        Spend(30);
        return true;
    }
}

sealed class RateApps(Journey journey) : DayWork(journey)
{
    protected override int TimesPerDay => 1;

    protected override bool DoNext()
    {
        var cfg = Table<AppStoreCfgs>();
        // An app qualifies when its evaluation info is found but holds no rating yet. The query is
        // lazy, so the server is asked only up to the first such app.
        var unrated = cfg.Table.Select(offer => (AppType)offer.AppCfgId)
            .Where(app => Wait(() => Player.AppSets.GetSelfEvaluateInfo(app)) is { Found: true, Info: null });
        if (unrated.FirstOrDefault() is not (> AppType.Invalid and var app)) return false;
        Player.AppSets.EvaluateReq(app, 5, "好玩", cfg.CommentGoldRwd);
        Spend(40);
        return true;
    }
}
