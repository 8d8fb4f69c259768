using NetMsg.ParallelWorld;

namespace Kelvarin.Game;

partial class ParallelWorld
{
    /// <summary>The ranking, as far as it has been loaded.</summary>
    public sealed class PopStarRankInfo
    {
        /// <summary>Whether the last request went to the server.</summary>
        public bool NeedRefresh { get; internal set; }

        /// <summary>The player's own rank; 0 for none.</summary>
        public int Rank { get; internal set; }

        /// <summary>By position; null where nothing has been loaded.</summary>
        public List<RankInfo?> Ranks { get; } = [];
    }

    /// <summary>
    /// The player's record in the star game, and a cache of its ranking that empties itself every few minutes, and with every new record.
    /// </summary>
    public sealed class PopStar(GetPopStarP record, PopStarCfg cfg)
    {
        /// <summary>Minutes.</summary>
        const int _refreshInterval = 7;
        const int _outdated = -1;

        readonly PopStarRankInfo _rankInfo = new();

        /// <summary>The part of the hour in which the cache was last emptied; <see cref="_outdated"/> before the next request.</summary>
        int _rankVersion = _outdated;

        /// <summary>The best score.</summary>
        public int Score { get; set; } = record.Score;
        public int AdTimes { get; set; } = record.AdTimes;

        /// <summary>The player's place in the ranking as last loaded; 0 for none.</summary>
        public int Rank => _rankInfo.Rank;

        static int CurrentBlock => World.Current.Clock.LocalNow.Minute / _refreshInterval;

        /// <summary>Reports a finished level, with or without its stamina reward.</summary>
        public void PassGame(int score, bool hasReward)
        {
            if (score > Score) (Score, _rankVersion) = (score, _outdated);
            if (hasReward) Player.Current.ModifyStamina(cfg.RewardNum);
            Gate.Send(new PassGameQ(score, hasReward));
        }

        public void WatchAd()
        {
            if (AdTimes > 0) AdTimes--;
            Gate.Send(new WatchAdQ());
        }

        public void UpdateRankVersion() => _rankVersion = CurrentBlock;

        /// <summary>Whether the cache is out of date.</summary>
        public bool CheckRankVersion() => _rankVersion != CurrentBlock;

        /// <summary>Whether any of these positions is missing in the cache.</summary>
        public bool CheckRangeSync(int start, int number) =>
            _rankInfo.Ranks.Count < start + number || _rankInfo.Ranks.GetRange(start, number).Contains(null);

        /// <summary>Returns the entries at these positions: fewer at the end, and null for one that couldn't be loaded.</summary>
        public async CoroutineTask<List<RankInfo?>> GetRangeRanks(int offset, int limit)
        {
            var ranks = (await GetRank(offset, limit)).Ranks;
            return ranks.GetRange(Math.Min(offset, ranks.Count), Math.Clamp(ranks.Count - offset, 0, limit));
        }

        /// <summary>Returns the cache after loading these positions.</summary>
        public async CoroutineTask<PopStarRankInfo> GetRank(int offset, int limit)
        {
            bool isOutdated = CheckRankVersion();
            if (isOutdated)
            {
                UpdateRankVersion();
                for (int i = 0; i < _rankInfo.Ranks.Count; i++) _rankInfo.Ranks[i] = null;
                _rankInfo.Rank = (await Gate.SendAsync(new GetSelfRankQ())).Rank;
            }

            _rankInfo.NeedRefresh = isOutdated || CheckRangeSync(offset, limit);
            if (!_rankInfo.NeedRefresh) return _rankInfo;

            var loaded = (await Gate.SendAsync(new GetRankQ(offset, limit))).Ranks;
            int count = Math.Min(limit, loaded.Count);
            while (_rankInfo.Ranks.Count < offset + count) _rankInfo.Ranks.Add(null);
            for (int i = 0; i < count; i++) _rankInfo.Ranks[offset + i] = loaded[i];
            return _rankInfo;
        }
    }
}
