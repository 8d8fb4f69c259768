using NetMsg.Card;

namespace Logics.Players;

// Ranked matches: the player's figures, the ladder and the ranked deck.
partial class Card
{
    readonly List<RankInfo> _gameRanks = [];
    readonly Dictionary<int, List<int>> _rankedCardGroup = [];
    RankedGameInfo? _rankedGameInfo;

    /// <summary>Loaded once per login; after that only <see cref="RankedGameEnd"/> changes it.</summary>
    public async CoroutineTask<RankedGameInfo> GetRankedGameInfoAsync()
    {
        if (_rankedGameInfo is not null) return _rankedGameInfo;
        var reply = await Gate.SendAsync(new GetWinProbabilityQ());
        return _rankedGameInfo ??= new(reply);
    }

    /// <summary>Scores a ranked battle as the server does, unless the figures aren't loaded. The ladder is loaded again.</summary>
    public void RankedGameEnd(BattleResult result)
    {
        _rankedGameInfo?.OnBattleEnd(result);
        _gameRanks.Clear();
    }

    /// <summary>Returns all loaded entries of the ladder, after loading a page if <paramref name="offset"/> is their number.</summary>
    public async CoroutineTask<List<RankInfo>> GetRankedGameRanksAsync(int offset, int number)
    {
        if (offset != _gameRanks.Count) return _gameRanks;
        var reply = await Gate.SendAsync(new GetRankedGameRanksQ(offset, number));
        // Another caller may have loaded the same page meanwhile.
        if (offset == _gameRanks.Count) _gameRanks.AddRange(reply.Ranks);
        return _gameRanks;
    }

    /// <summary>The server keeps a single ranked deck, in slot 0.</summary>
    public async CoroutineTask<List<int>> GetRankedGroupAsync(int index)
    {
        // While there is none, it may still begin as a normal deck that the player has changed.
        if (_rankedCardGroup.TryGetValue(index, out var known) && known.Count > 0) return known;
        var reply = await Gate.SendAsync(new GetRankedGroupQ(0));
        return _rankedCardGroup[index] = reply.CardIds;
    }

    /// <inheritdoc cref="SetCardGroupInfo"/>
    public async CoroutineTask SetRankedGroup(int index, List<int> group)
    {
        _rankedCardGroup[index] = group;
        await Gate.SendAsync(new SetRankedGroupQ(index, group));
    }

    public async CoroutineTask<SignRankedResult> SignRankedAsync(int index) => (await Gate.SendAsync(new SignRankedQ(index))).Result;

    public void CancelRanked() => Gate.Send(new CancelRankedQ());

    /// <summary>The player's ranked figures. A session is a season.</summary>
    public sealed class RankedGameInfo(GetWinProbabilityP info)
    {
        bool _isNewSession = info.IsNewSession;

        public int SessionBattle { get; private set; } = info.SessionBattle;
        public int SessionWin { get; private set; } = info.SessionWin;
        public int TotalBattle { get; private set; } = info.TotalBattle;
        public int TotalWin { get; private set; } = info.TotalWin;
        public int Score { get; private set; } = info.Score;

        /// <summary>True only for the first read after a new season has begun.</summary>
        public bool IsNewSession
        {
            get
            {
                (bool isNew, _isNewSession) = (_isNewSession, false);
                return isNew;
            }
        }

        /// <summary>A tie counts as lost.</summary>
        public void OnBattleEnd(BattleResult result)
        {
            bool isWon = result == BattleResult.Win;
            SessionBattle++;
            TotalBattle++;
            if (isWon) (SessionWin, TotalWin) = (SessionWin + 1, TotalWin + 1);
            Score = Player.Current.Cfg<DuelDanCfgs>().ChangeScore(Score, isWon);
        }
    }
}
