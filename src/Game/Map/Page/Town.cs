namespace Kelvarin.Game;

enum TownBlock
{
    Homes, Yards, Lane, Shops, Towers, Park, Wood, Square, Pagoda, Field,
    /// <summary>The kinds from here on are pieces of a river, named by the sides that it crosses.</summary>
    River, LeftUp, DownRight, LeftDown, UpRight,
}

/// <summary>
/// A town without an end. Everything follows from a hash of the column and the row, so nothing is stored and no cell needs another.
/// Every third street is an avenue, and a river runs through every twelfth pair of rows.
/// </summary>
static class Town
{
    const int RiverPeriod = 12, RiverRow = 2, AvenuePeriod = 3, Avenue = 1;

    /// <summary>With this one, a new player stands on a bridge, with a pagoda in view.</summary>
    const long Seed = 6783;

    public static bool IsAvenue(long street) => Mod(street, AvenuePeriod) == Avenue;

    public static TownBlock BlockAt(long column, long row)
    {
        if (RiverAt(column, row) is { } river) return river;
        return (Hash(column, row) % 100) switch
        {
            < 16 => TownBlock.Homes,
            < 30 => TownBlock.Yards,
            < 42 => TownBlock.Lane,
            < 62 => TownBlock.Shops,
            < 76 => TownBlock.Towers,
            < 84 => TownBlock.Park,
            < 91 => TownBlock.Wood,
            < 94 => TownBlock.Square,
            < 97 => TownBlock.Pagoda,
            _ => TownBlock.Field,
        };
    }

    /// <summary>Whether the street to the left of this cell crosses the river there.</summary>
    public static bool HasBridge(long column, long row) =>
        IsAvenue(column) && Mod(row, RiverPeriod) - RiverRow is 0 or 1 && Entry(column, row) == Mod(row, RiverPeriod) - RiverRow;

    static TownBlock? RiverAt(long column, long row)
    {
        long place = Mod(row, RiverPeriod) - RiverRow;
        if (place is not (0 or 1)) return null;
        return (Entry(column, row), Entry(column + 1, row)) switch
        {
            (0, 0) => place == 0 ? TownBlock.River : null,
            (1, 1) => place == 1 ? TownBlock.River : null,
            (1, 0) => place == 1 ? TownBlock.LeftUp : TownBlock.DownRight,
            _ => place == 0 ? TownBlock.LeftDown : TownBlock.UpRight,
        };
    }

    /// <summary>In which of its two rows the river crosses the left side of a column. It changes at most once between avenues.</summary>
    static long Entry(long column, long row) => Hash(Div(column + 1, AvenuePeriod), Div(row, RiverPeriod) + 1_000_003) & 1;

    public static uint Hash(long a, long b)
    {
        ulong hash = (ulong)(a + Seed) * 0x9E3779B97F4A7C15 ^ (ulong)b * 0xC2B2AE3D27D4EB4F;
        hash = (hash ^ hash >> 29) * 0xBF58476D1CE4E5B9;
        hash = (hash ^ hash >> 32) * 0x94D049BB133111EB;
        return (uint)(hash >> 33);
    }

    static long Div(long value, long by) => (value - Mod(value, by)) / by;

    static long Mod(long value, long by) => (value % by + by) % by;
}
