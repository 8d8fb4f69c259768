using NetMsg.App;

namespace Kelvarin.Server;

/// <summary>The apps on a player's phone.</summary>
[StoredName("PlayerApps", Aliases = ["AppBook"])]
sealed partial class PlayerApps
{
    /// <summary>The phone's level.</summary>
    [Stored] public int SystemLevel = 1;

    /// <summary>Bit masks by app type: which apps may be installed, and which have shown their first-use guide.</summary>
    [Stored] public int UnLocks;
    [Stored] public int Guides;
    [Stored] public List<InstalledApp> Apps = [];

    /// <summary>The id of the next dragon or egg app. Ids are never reused, because the home page's layout stores them.</summary>
    [Stored] public int NextId = 1000;
    [Stored] public Dictionary<int, Rating> Ratings = [];

    /// <summary>0 while the app isn't installed.</summary>
    public int LevelOf(AppType app) => Apps.Find(installed => installed.CfgId == (int)app)?.Level ?? 0;

    /// <summary>The level that the app's limits and rewards go by, which is 1 while it isn't installed.</summary>
    public int LimitLevelOf(AppType app) => Math.Max(1, LevelOf(app));

    /// <summary>Returns the app that stands for a dragon or egg.</summary>
    public InstalledApp? Find(AppType app, int extraId) =>
        Apps.Find(installed => installed.CfgId == (int)app && installed.ExtraId == extraId);

    /// <summary>Removes the app of a dragon or egg that no longer exists.</summary>
    public void Remove(AppType app, int extraId) =>
        Apps.RemoveAll(installed => installed.CfgId == (int)app && installed.ExtraId == extraId);
}

sealed partial class InstalledApp
{
    /// <summary>The app type for a single-instance app; otherwise a unique id.</summary>
    [Stored] public int AppId;
    [Stored] public int CfgId;
    [Stored] public int Level = 1;
    [Stored] public string Name = "";

    /// <summary>The id and configuration of the app's dragon or egg; 0 for other apps.</summary>
    [Stored] public int ExtraId;
    [Stored] public int ExtraCfgId;

    public AppInfo ToMessage() => new(Name, AppId, CfgId, Level, ExtraId == 0 ? null : new(ExtraId, ExtraCfgId));
}

[Stored]
readonly partial record struct Rating(int Star, int Time, string Text);
