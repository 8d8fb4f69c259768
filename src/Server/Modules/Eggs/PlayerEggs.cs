using NetMsg.Hatch;

namespace Kelvarin.Server;

sealed partial class PlayerEggs
{
    /// <summary>The eggs outside the hatcher.</summary>
    [Stored] public List<Egg> Eggs = [];
    [Stored] public List<Egg> Hatching = [];
    [Stored] public int NextId = 1;

    /// <summary>Speed-ups by advert that were used today.</summary>
    [Stored] public int AdvertsWatched;

    public Egg? Find(int eggId) => Eggs.Find(egg => egg.Id == eggId);

    public Egg? FindHatching(int eggId) => Hatching.Find(egg => egg.Id == eggId);
}

sealed partial class Egg
{
    [Stored] public int Id;
    [Stored] public int CfgId = EggCfgs.UndefinedCfgId;
    [Stored] public bool IsAnalyzed;

    /// <summary>The element that each slot needs; empty until the egg is identified.</summary>
    [Stored] public List<EggType> Slots = [];

    /// <summary>In the hatcher: the kind of egg in each slot, or 0.</summary>
    [Stored] public List<int> Sacrifices = [];

    /// <summary>In the hatcher: when it can be opened, in Unix seconds.</summary>
    [Stored] public int ReadyAt;
    [Stored] public bool IsSpedUp;
    [Stored] public int Growth;

    public EggInfo ToMessage() => new(Id, CfgId, IsAnalyzed, [.. Slots]);

    public HatchEggInfo ToHatchingMessage() => new(Id, CfgId, IsAnalyzed, [.. Slots], [.. Sacrifices], ReadyAt, Growth);
}

/// <summary>How often an unidentified egg turns out to be of a kind, and how many slots that kind has: a row of EggOdds.json.</summary>
sealed record EggOdds(int CfgId, int Weight, int MinSlots, int MaxSlots)
{
    static readonly EggOdds[] All = EmbeddedTable.Read<EggOdds>("EggOdds");

    public static EggOdds Of(int cfgId) => All.Single(odds => odds.CfgId == cfgId);

    public static EggOdds Draw(Random random)
    {
        int draw = random.Next(All.Sum(odds => odds.Weight));
        return All.First(odds => (draw -= odds.Weight) < 0);
    }
}
