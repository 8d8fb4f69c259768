using NetMsg.App;
using NetMsg.Player;

namespace Kelvarin.Game;

partial class Player
{
    public ApplicationSets AppSets { get; } = new();
}

/// <summary>One app on the phone.</summary>
public sealed class App(int appId, int cfgId, AppExtraInfo? extraInfo)
{
    public const int DefaultLevel = 1;

    public App(AppInfo info) : this(info.AppId, info.CfgId, info.Extra) => (Name, Level) = (info.Name, info.Level);

    public int AppId => appId;

    /// <summary>Its <see cref="AppType"/>.</summary>
    public int CfgId => cfgId;
    public int Level { get; internal set; } = DefaultLevel;

    /// <summary>The name that the player gave a dragon.</summary>
    public string? Name { get; internal set; }

    /// <summary>The dragon or egg that it stands for.</summary>
    public AppExtraInfo? ExtraInfo => extraInfo;
}

/// <summary>The apps on the phone, the phone's own level, and the player's ratings.</summary>
public sealed class ApplicationSets() : ServerModule(ModuleEnum.App)
{
    readonly OrderedDictionary<int, App> _apps = [];
    int _unlocks, _guides;
    Dictionary<int, SelfEvaluateInfo?>? _selfEvaluate;

    public int SystemLevel
    {
        get;
        private set
        {
            field = value;
            Notifier.Dispatch(NotifierEventType.UpdateSystemLevel);
        }
    }

    internal void Initialize(AppsInfo info)
    {
        (SystemLevel, _unlocks, _guides) = (info.SystemLevel, info.UnLocks.Data, info.Guides.Data);
        _apps.Clear();
        foreach (var app in info.Apps) _apps[app.AppId] = new(app);
    }

    public override void Dispatch(IUnPackable msg, IServerCallbackable? request)
    {
        if (msg is InstallP { Result: InstallResult.Success } install) OnInstalled(install);
        else if (msg is UpgradeAppP { Result: UpgradeAppResult.Success } && request is UpgradeAppQ upgrade) OnUpgraded(upgrade.AppId);
    }

    void OnInstalled(InstallP install)
    {
        _apps[install.AppId] = new(install.AppId, install.CfgId, install.Extra);
        _unlocks |= Bit((AppType)install.CfgId);
        _selfEvaluate?.TryAdd(install.CfgId, null);
    }

    void OnUpgraded(int appId)
    {
        if (GetApplication(appId) is not { } app) return;
        app.Level++;
        Player.Current.OnAppUpgraded((AppType)app.CfgId, app.Level);
    }

    static int Bit(AppType type) => 1 << (int)type;

    /// <summary>Does nothing if there is too little data experience.</summary>
    public void UpgradeSystemLevel(int dataExpCost)
    {
        if (!Player.Current.CheckDeductDataExp(dataExpCost)) return;
        SystemLevel++;
        Gate.Send(new UpgradeSystemLevelQ());
    }

    public bool HasGuided(AppType type) => (_guides & Bit(type)) != 0;

    public void GuideComplete(AppType type)
    {
        _guides |= Bit(type);
        Gate.Send(new GuidedQ(type));
    }

    /// <summary>Whether the store lets it be installed.</summary>
    public bool IsUnLocked(AppType type) => (_unlocks & Bit(type)) != 0;

    public void UnLockApp(AppType type)
    {
        _unlocks |= Bit(type);
        Gate.Send(new UnLockQ(type));
    }

    /// <summary>Loads the player's own ratings.</summary>
    public async CoroutineTask CheckSelfEvaluateSync()
    {
        if (_selfEvaluate is not null) return;
        var reply = await Gate.SendAsync(new GetAppStoreInfoQ());
        _selfEvaluate ??= reply.Commoditys.ToDictionary(app => app.CfgId, app => app.Evaluate);
    }

    /// <summary>Found means that the app can be rated; the rating is null before the player has done so.</summary>
    public async CoroutineTask<(bool Found, SelfEvaluateInfo? Info)> GetSelfEvaluateInfo(AppType type)
    {
        await CheckSelfEvaluateSync();
        return (_selfEvaluate!.TryGetValue((int)type, out var info), info);
    }

    /// <summary>Rates an app, which brings some gold. Ask for the rating first.</summary>
    public SelfEvaluateInfo EvaluateReq(AppType type, int star, string describe, int goldNum)
    {
        if (_selfEvaluate is null) throw new InvalidOperationException("the ratings were never asked for");
        Gate.Send(new EvaluateQ((int)type, star, describe));
        var info = new SelfEvaluateInfo(star, Gate.ServerTime, describe);
        _selfEvaluate[(int)type] = info;
        Player.Current.ModifyGold(goldNum);
        return info;
    }

    /// <summary>The app is installed when this completes. The caller deducts the price first and refunds it on failure.</summary>
    public async CoroutineTask<InstallP> InstallAsync(int cfgId, AppExtraInfo? extra) => await Gate.SendAsync(new InstallQ(cfgId, extra));

    /// <summary>The app has its new level when this completes. The caller deducts the price first and refunds it on failure.</summary>
    public async CoroutineTask<UpgradeAppP> UpgradeAsync(App app) => await Gate.SendAsync(new UpgradeAppQ(app.AppId));

    public void RemoveAppReq(int appId)
    {
        Gate.Send(new RemoveAppQ(appId));
        _apps.Remove(appId);
    }

    /// <summary>Removes the app of a dragon or egg that no longer exists.</summary>
    public void RemoveAppReq(AppType type, int extId)
    {
        if (Find(type, extId) is { } app) RemoveAppReq(app.AppId);
    }

    App? Find(AppType type, int extId) => _apps.Values.FirstOrDefault(app => app.CfgId == (int)type && app.ExtraInfo?.Id == extId);

    public App? GetAppByCfgId(int cfgId) => _apps.Values.FirstOrDefault(app => app.CfgId == cfgId);

    /// <summary>0 when there is none.</summary>
    public int GetAppLevelByCfgId(int cfgId) => GetAppByCfgId(cfgId)?.Level ?? 0;

    public int GetAppNumByType(AppType type) => _apps.Values.Count(app => app.CfgId == (int)type);

    public App? GetApplication(int appId) => _apps.GetValueOrDefault(appId);

    public HashSet<int> GetApplicationIds() => [.. _apps.Keys];

    /// <summary>Called when an app's window opens. Sends nothing to the server.</summary>
    public void NoticeEnterApp(int appCfgId) { }

    /// <summary>Called when the player returns to the home page. Sends nothing to the server.</summary>
    public void NoticeEnterHomePage() { }

    public App? GetAppByDragonId(int dragonId) => Find(AppType.Breed, dragonId);

    public void ChangeDragonAppName(int dragonId, string name)
    {
        if (GetAppByDragonId(dragonId) is { } app) app.Name = name;
    }

    public void DragonAppEvolve(int dragonId, int evolveId)
    {
        foreach (var app in _apps.Values)
            if (app.CfgId == (int)AppType.Breed && app.ExtraInfo?.Id == dragonId) app.ExtraInfo.CfgId = evolveId;
    }
}
