namespace Kelvarin.Server;

/// <summary>The best scores of real players in the star game. Stored under key 0.</summary>
sealed partial class PopStarRanks
{
    const int Capacity = 100;

    /// <summary>Best first.</summary>
    [Stored] public List<PopStarScore> Scores = [];

    public void Set(long playerId, int score)
    {
        Scores.RemoveAll(row => row.PlayerId == playerId);
        int rank = Scores.FindIndex(row => row.Score < score);
        Scores.Insert(rank < 0 ? Scores.Count : rank, new(playerId, score));
        if (Scores.Count > Capacity) Scores.RemoveAt(Capacity);
    }
}

[Stored]
readonly partial record struct PopStarScore(long PlayerId, int Score);
