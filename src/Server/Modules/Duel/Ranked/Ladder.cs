using NetMsg.Card;

namespace Kelvarin.Server;

/// <summary>The ranked scores of the current season.</summary>
sealed partial class Ladder
{
    [Stored] public int Season;

    /// <summary>By id, for everybody who has played. Bots and rivals who haven't have the score from their table.</summary>
    [Stored] public Dictionary<long, int> Scores = [];

    /// <summary>Seasons that were ended from the console.</summary>
    [Stored] public int EndedSeasons;

    public int ScoreOf(long id) => Scores.GetValueOrDefault(id, Bots.Find(id)?.Score ?? 0);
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
