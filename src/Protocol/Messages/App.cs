namespace NetMsg.App;

/// <summary><c>Extra</c> is given for an app that stands for one dragon or egg.</summary>
[Request<InstallP>(4)] public partial class InstallQ(int CfgId, AppExtraInfo? Extra);
[Request(5)] public partial class RemoveAppQ(int AppId);
[Request<UpgradeAppP>(6)] public partial class UpgradeAppQ(int AppId);
[Request(7)] public partial class UnLockQ(AppType App);
/// <summary>The app's first-use guide was shown.</summary>
[Request(8)] public partial class GuidedQ(AppType App);
[Request(9)] public partial class OpenAppQ(int CfgId);
[Request(10)] public partial class CloseAppQ(int CfgId);
[Request<GetAppStoreInfoP>(11)] public partial class GetAppStoreInfoQ;
[Request(12)] public partial class EvaluateQ(int CfgId, int Star, string Describe);
[Request<GetCommodityInfoP>(13)] public partial class GetCommodityInfoQ(int CfgId);

[Reply(6)] public partial class InstallP(int AppId, int CfgId, AppExtraInfo? Extra, InstallResult Result);
[Reply(7)] public partial class UpgradeAppP(UpgradeAppResult Result);
[Reply(8)] public partial class GetAppStoreInfoP(List<AppCommodity> Commoditys);
[Reply(9)] public partial class GetCommodityInfoP(AppCommodityInfo Commodity);

/// <summary>The dragon or egg that an app stands for, and its configuration.</summary>
[Record] public partial class AppExtraInfo(int Id, int CfgId);
/// <summary>One installed app: <c>AppId</c> is its own, <c>CfgId</c> its <see cref="AppType"/>.</summary>
[Record] public partial class AppInfo(string Name, int AppId, int CfgId, int Level, AppExtraInfo? Extra);
/// <summary><c>UnLocks</c> and <c>Guides</c> have one bit for each <see cref="AppType"/>.</summary>
[Record] public partial class AppsInfo(int SystemLevel, BitVector32 UnLocks, BitVector32 Guides, List<AppInfo> Apps);
[Record] public partial class SelfEvaluateInfo(int Star, int Time, string Describe);
/// <summary><c>Evaluate</c> is the player's own rating, if there is one.</summary>
[Record] public partial class AppCommodity(int CfgId, SelfEvaluateInfo? Evaluate);
[Record] public partial class EvaluateInfo(long PlayerId, int Star, string Describe, int Time);
[Record] public partial class AppCommodityInfo(int CfgId, int Number, int Star, List<EvaluateInfo> Evaluates);

public enum InstallResult { Success, Again, NeedMoreGold, NeedSystemLevel }
public enum UpgradeAppResult { Success, Invalid, NotFound, NeedGold, NeedSystemLevel }

/// <summary>The kinds of apps on the phone; the numbers are also their configuration ids.</summary>
public enum AppType
{
    Invalid,
    Map,
    Egg,
    Chat,
    AppStore,
    WishMission,
    Phone,
    Breed,
    Duel,
    SIMSet,
    Buy,
    Music,
    Wallpaper,
    ParallelWorld,
    Hatch,
    Upgrade,
    PrisonBreak,
    End,
}
