using NetMsg.ParallelWorld;

namespace Kelvarin.Server;

/// <summary>Where a player is in the cycle of eggs and bottles, and their record in the star game.</summary>
sealed partial class PlayerParallelWorld
{
    const int MaxRemembered = 50;

    [Stored] public ParallelWorldState State = ParallelWorldState.Reward;

    /// <summary>The time, in Unix seconds, at which the current wait ends.</summary>
    [Stored] public int CoolTime;

    /// <summary>Redraws of the theme, and bottles, that are left until the next eggs.</summary>
    [Stored] public int ThemeTimes;
    [Stored] public int MatchTimes;

    /// <summary>The app level that both counters include.</summary>
    [Stored] public int Level;

    /// <summary>The players' bottles that this player has read lately, oldest first.</summary>
    [Stored] public List<int> ReadBottles = [];

    [Stored] public int BestScore;

    /// <summary>The score and the time, in Unix seconds, of the last finished star level.</summary>
    [Stored] public int LastScore;
    [Stored] public int LastScoreAt;

    public void Remember(int bottleId)
    {
        ReadBottles.Add(bottleId);
        if (ReadBottles.Count > MaxRemembered) ReadBottles.RemoveAt(0);
    }
}
