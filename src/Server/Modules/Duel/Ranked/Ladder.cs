using NetMsg.Card;

namespace Kelvarin.Server;

/// <summary>The ranked scores of the current season.</summary>
sealed partial class Ladder
{
    /// <summary>Counts the seasons that this ladder has seen, from 1.</summary>
    [Stored] public int Season;

    /// <summary>The season's number by the clock, when it was last read.</summary>
    [Stored] public int ClockSeason;

    /// <summary>The clock's number has fallen since it last rose.</summary>
    [Stored] public bool HasFallen;

    /// <summary>By id, for everybody who has played. Bots and rivals who haven't have the score from their table.</summary>
    [Stored] public Dictionary<long, int> Scores = [];

    /// <summary>By how much <see cref="Season"/> was ahead of the clock's number in an earlier version, which didn't store that.</summary>
    [Stored] public int EndedSeasons;

    public int ScoreOf(long id) => Scores.GetValueOrDefault(id, Bots.Find(id)?.Score ?? 0);

    /// <summary>
    /// Stores the clock's current season, and returns whether one has ended: the number has risen, and not for the first time after a fall.
    /// So a clock that was wrong for a while ends one season at most.
    /// </summary>
    public bool ReadClock(int season)
    {
        int last = ClockSeason == 0 ? Season - EndedSeasons : ClockSeason;
        ClockSeason = season;
        if (season == last) return false;
        bool isOver = season > last && !HasFallen;
        HasFallen = season < last;
        return isOver;
    }
}

/// <summary>A player's ranked figures. The client computes the same ones after each battle.</summary>
sealed partial class PlayerRank
{
    /// <summary>The season that the figures belong to; 0 before the first visit.</summary>
    [Stored] public int Season;
    [Stored] public bool IsNewSeason;

    /// <summary>The ladder's, but from a change of season to the next login still that of the old season.</summary>
    [Stored] public int Score;
    [Stored] public int SeasonBattles;
    [Stored] public int SeasonWins;
    [Stored] public int Battles;
    [Stored] public int Wins;
    [Stored] public List<int> Deck = [];
}

/// <summary>
/// A name on the ladder, and no more: rivals are never online. They give the ladder its length. Their ids lie between the bots' and the
/// players'.
/// </summary>
sealed record Rival(string Name, int Head, int Frame, int Score)
{
    const long FirstId = 10_000_000_101;

    public static IReadOnlyList<Rival> All { get; } = EmbeddedTable.Read<Rival>("Rivals");

    public static IEnumerable<RankInfo> Ranks => All.Select((rival, i) => new RankInfo(FirstId + i, rival.Score));

    public static Profile? FindProfile(long id)
    {
        if (id < FirstId || id >= FirstId + All.Count) return null;
        var rival = All[(int)(id - FirstId)];
        return new(id, rival.Name, rival.Head, rival.Frame, IsOnline: false, IsIdle: false, TutorialProgress.End);
    }
}
