namespace Kelvarin.Server;

sealed partial class PlayerDragons
{
    [Stored] public List<Dragon> Dragons = [];

    /// <summary>Ids are never reused, so that a late request can't reach another dragon.</summary>
    [Stored] public int NextId = 1;

    /// <summary>When the player last logged out, in Unix seconds; 0 while online and after a server crash.</summary>
    [Stored] public int RestingSince;
}

/// <summary>What a dragon of a kind is born with: a row of Births.json.</summary>
/// <param name="Defense">Against its own element, in percent.</param>
sealed record Birth(int CfgId, int Health, int Attack, int Energy, int Defense)
{
    static readonly Birth[] All = EmbeddedTable.Read<Birth>("Births");

    public static Birth Of(int cfgId) => All.Single(birth => birth.CfgId == cfgId);
}
