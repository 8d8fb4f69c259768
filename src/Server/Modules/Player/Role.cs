using NetMsg.Gate;

namespace Kelvarin.Server;

/// <summary>A player's core data: name, balances, stamina and guide progress.</summary>
sealed partial class Role
{
    /// <summary>Empty if no player has this id.</summary>
    [Stored] public string Name = "";
    [Stored] public Sex Sex;
    [Stored] public int Gold;
    [Stored] public int Diamond;

    /// <summary>Data experience, spent on phone levels.</summary>
    [Stored] public int DataExp;
    [Stored] public Stamina Stamina;

    /// <summary>Bit mask of the guides already shown.</summary>
    [Stored] public int Guides;
    [Stored] public bool Idle = true;

    /// <summary>Bit masks of the kinds of purchase made before.</summary>
    [Stored] public List<int> Paid = [];

    /// <summary>The last day the player was seen, and the seconds online on that day before <see cref="Since"/>.</summary>
    [Stored] public int Day;
    [Stored] public int OnlineToday;
    [Stored] public int Since;

    /// <summary>The modules whose <see cref="Module.OnFirstLogin"/> has run for this player.</summary>
    [Stored] public HashSet<string> Welcomed = [];

    public bool HasSeen(GuideNameEnum guide) => (Guides & 1 << (int)guide) != 0;

    public void MarkSeen(params ReadOnlySpan<GuideNameEnum> guides)
    {
        foreach (var guide in guides) Guides |= 1 << (int)guide;
    }
}
