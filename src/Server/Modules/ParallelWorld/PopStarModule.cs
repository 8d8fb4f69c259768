using NetMsg.ParallelWorld;

namespace Kelvarin.Server;

/// <summary>The star game's records and its ranking, in which real players compete with the bots.</summary>
sealed class PopStarModule : Module
{
    PopStarCfg Cfg => Table<PopStarCfg>();

    /// <summary>No adverts: nothing in the game uses them.</summary>
    public GetPopStarP GetRecord(Player player, GetPopStarQ _) => new(player.Get<PlayerParallelWorld>().BestScore, AdTimes: 0);

    /// <summary>
    /// Books a finished level. A score that can't have been reached since the last one is ignored, and so is a reward for it or for a score
    /// that hasn't risen; the client, which has added that reward already, then gets its true stamina.
    /// </summary>
    public void FinishLevel(Player player, PassGameQ request)
    {
        var record = player.Get<PlayerParallelWorld>();
        bool isPossible = request.Score >= 0 && request.Score <= record.LastScore + Cfg.MaxLevelScore
            && World.Now - record.LastScoreAt >= Cfg.MinLevelSeconds;
        bool isPassed = isPossible && request.Score > record.LastScore && request.Score >= PopStarCfg.GetScoreByLevel(Cfg.RewardLevel);
        if (isPossible)
        {
            (record.LastScore, record.LastScoreAt) = (request.Score, World.Now);
            if (request.Score > record.BestScore)
            {
                record.BestScore = request.Score;
                World.State.Get<PopStarRanks>(0).Set(player.Id, request.Score);
            }
        }
        if (!request.HasReward) return;
        if (isPassed) World.Grant(player, new(RewardType.Stamina, [], Cfg.RewardNum));
        else World.Module<PlayerModule>().PushStamina(player);
    }

    /// <summary>0 without a score.</summary>
    public GetSelfRankP GetOwnRank(Player player, GetSelfRankQ _) => new(Ranking().FindIndex(row => row.PlayerId == player.Id) + 1);

    public GetRankP GetRanks(Player _, GetRankQ request) =>
        new([.. Ranking().Take(Cfg.RankLimit).Skip(Math.Max(0, request.Start)).Take(Math.Max(0, request.Number))]);

    /// <summary>Nothing in the game shows an advert for this game.</summary>
    public void WatchAdvert(Player _, WatchAdQ __) { }

    List<RankInfo> Ranking() =>
    [
        .. World.State.Get<PopStarRanks>(0).Scores.Select(row => new RankInfo(row.PlayerId, row.Score))
            .Concat(Bots.All.Select(bot => new RankInfo(bot.Id, ScoreOf(bot))))
            .OrderByDescending(row => row.Score),
    ];

    /// <summary>Spread over the first twelve levels, so that every player soon overtakes somebody.</summary>
    static int ScoreOf(Bot bot) => PopStarCfg.GetScoreByLevel(1 + bot.Index * 7 % 12) + bot.Index * 35;
}
