using NetMsg.Gate;

namespace Kelvarin.Server;

/// <summary>Who somebody is in the world, and what is in the purse.</summary>
sealed partial class Role
{
    /// <summary>Empty for an id that nobody has.</summary>
    [Stored] public string Name = "";
    [Stored] public Sex Sex;
    [Stored] public int Gold;
    [Stored] public int Diamond;

    /// <summary>Data experience, for the phone's levels.</summary>
    [Stored] public int DataExp;
    [Stored] public Stamina Stamina;

    /// <summary>A bit for each guide that was shown.</summary>
    [Stored] public int Guides;
    [Stored] public bool Idle = true;

    /// <summary>A bit for each kind of purchase that was made before.</summary>
    [Stored] public List<int> Paid = [];

    /// <summary>The last day seen, and the seconds spent here on it before the time in <see cref="Since"/>.</summary>
    [Stored] public int Day;
    [Stored] public int OnlineToday;
    [Stored] public int Since;

    /// <summary>The modules that have given their welcome.</summary>
    [Stored] public HashSet<string> Welcomed = [];
}
