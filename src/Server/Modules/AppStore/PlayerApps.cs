using NetMsg.App;

namespace Kelvarin.Server;

/// <summary>The apps on a player's phone.</summary>
[StoredName("PlayerApps", Aliases = ["AppBook"])]
sealed partial class PlayerApps
{
    /// <summary>The phone's own level.</summary>
    [Stored] public int SystemLevel = 1;

    /// <summary>A bit for each kind of app that may be installed, and for each whose first-use guide was shown.</summary>
    [Stored] public int UnLocks;
    [Stored] public int Guides;
    [Stored] public List<InstalledApp> Apps = [];

    /// <summary>The id of the next dragon's or egg's app. Ids are never used again, since the home page remembers them.</summary>
    [Stored] public int NextId = 1000;
    [Stored] public Dictionary<int, Rating> Ratings = [];

    public int LevelOf(AppType app) => Apps.Find(installed => installed.CfgId == (int)app)?.Level ?? 0;
}

sealed partial class InstalledApp
{
    /// <summary>For an app that exists once the number of its kind, else one of its own.</summary>
    [Stored] public int AppId;
    [Stored] public int CfgId;
    [Stored] public int Level = 1;
    [Stored] public string Name = "";

    /// <summary>The dragon or egg that it stands for, and its configuration; 0 for others.</summary>
    [Stored] public int ExtraId;
    [Stored] public int ExtraCfgId;

    public AppInfo ToMessage() => new(Name, AppId, CfgId, Level, ExtraId == 0 ? null : new(ExtraId, ExtraCfgId));
}

[Stored]
readonly partial record struct Rating(int Star, int Time, string Text);
