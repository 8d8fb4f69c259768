using NetMsg.App;

namespace Kelvarin.Rules;

/// <summary>What an app costs, and who may have it.</summary>
public static class AppOffers
{
    /// <summary>Dragons and hatching eggs have an app each; of every other kind the phone has one at most.</summary>
    public static bool IsSingle(this AppType app) => app is not (AppType.Breed or AppType.Hatch);

    /// <summary>Null for an app that the store doesn't sell.</summary>
    public static AppStoreCfg? OfferOf(this AppStoreCfgs store, int appCfgId) =>
        Array.Find(store.Table, offer => offer.AppCfgId == appCfgId);

    /// <summary>What the next level of an app costs and needs, from 0 for one that isn't installed; null at the top.</summary>
    public static AppUpgradeReq? NextStep(this AppStoreCfg offer, int level) =>
        level > 0
            ? offer.GetInstallReq(level)
            : new() { Level = 1, Gold = offer.Gold, SystemLevel = offer.SystemLevel, NewInfo = offer.NewInfo };

    public static InstallResult CheckInstall(this AppStoreCfg offer, int systemLevel, int gold) =>
        systemLevel < offer.SystemLevel ? InstallResult.NeedSystemLevel
            : gold < offer.Gold ? InstallResult.NeedMoreGold
            : InstallResult.Success;

    /// <summary>Checks whether an app of that level can be upgraded.</summary>
    public static UpgradeAppResult CheckUpgrade(this AppStoreCfg offer, int level, int systemLevel, int gold) =>
        offer.GetInstallReq(level) switch
        {
            null => UpgradeAppResult.Invalid,
            var need when systemLevel < need.SystemLevel => UpgradeAppResult.NeedSystemLevel,
            var need when gold < need.Gold => UpgradeAppResult.NeedGold,
            _ => UpgradeAppResult.Success,
        };
}
