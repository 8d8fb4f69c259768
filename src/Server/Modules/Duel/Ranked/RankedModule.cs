using NetMsg.Card;
using NetMsg.Setting;
using Script.AOT.Jsons;

namespace Kelvarin.Server;

/// <summary>Ranked matches, the ladder, and its seasons.</summary>
sealed class RankedModule : Module
{
    const int MaxPerPage = 50;

    /// <summary>Seconds after which a bot takes the other seat, from the first to below the second.</summary>
    const int MinWait = 3, MaxWait = 9;

    /// <summary>Decks for the bots, from weak to strong; see <c>./battles decks</c>.</summary>
    static readonly BotDeck[] _decks = EmbeddedTable.Read<BotDeck>("LadderDecks");

    /// <summary>Who is looking for an opponent, and when a bot may step in.</summary>
    readonly List<(long PlayerId, int BotTime)> _waiting = [];

    /// <param name="WinRate">In percent, against random decks.</param>
    sealed record BotDeck(int WinRate, int[] Cards);

    BattleModule Battles => World.Module<BattleModule>();
    CardModule Cards => World.Module<CardModule>();
    DuelRankedCfg Cfg => Table<DuelRankedCfg>();

    public SignRankedP SignUp(Player player, SignRankedQ _)
    {
        var duel = Table<DuelCfg>();
        if (duel.TimeUntilRankOpens(World.Clock.GetLocalNow().TimeOfDay) > TimeSpan.Zero) return new(SignRankedResult.NotInTime);
        bool canPlay = CardModule.AppLevel(player) >= duel.RankOpenLevel
            && Cards.IsAllowedDeck(player, player.Get<PlayerRank>().Deck, Rules.MatchType.Rank)
            && !Battles.IsInBattle(player.Id);
        if (!canPlay) return new(SignRankedResult.Invalid);
        Wait(player);
        return new(SignRankedResult.Success);
    }

    /// <summary>Lets a player who has signed up look for an opponent from now on.</summary>
    public void Wait(Player player)
    {
        _waiting.RemoveAll(entry => entry.PlayerId == player.Id);
        _waiting.Add((player.Id, World.Now + World.Random.Next(MinWait, MaxWait)));
    }

    public void Cancel(Player player, CancelRankedQ _)
    {
        _waiting.RemoveAll(entry => entry.PlayerId == player.Id);
        Battles.CallOff(player);
    }

    public override void OnLogout(Player player) => Cancel(player, new());

    public override void OnWorldTick()
    {
        _waiting.RemoveAll(entry => Battles.IsInBattle(entry.PlayerId));
        while (_waiting.Count >= 2) Open(_waiting[0].PlayerId, _waiting[1].PlayerId);
        if (_waiting is [var (playerId, botTime)] && World.Now >= botTime) Open(playerId, FindBot(playerId).Id);
    }

    void Open(long playerId, long otherId)
    {
        _waiting.RemoveAll(entry => entry.PlayerId == playerId || entry.PlayerId == otherId);
        Battles.Open(Rules.MatchType.Rank, new(playerId, DeckOf(playerId)), new(otherId, DeckOf(otherId)));
    }

    /// <summary>The bot with the closest score among those online, or among all if none is.</summary>
    Bot FindBot(long playerId)
    {
        var ladder = CurrentLadder();
        int score = ladder.ScoreOf(playerId);
        return Bots.All.OrderByDescending(World.IsOnline).ThenBy(bot => Math.Abs(ladder.ScoreOf(bot.Id) - score)).First();
    }

    List<int> DeckOf(long id) =>
        Bots.Find(id) is { } bot ? BotDeckAt(CurrentLadder().ScoreOf(bot.Id))
            : World.FindPlayer(id) is { } player ? Cards.Dress(player, player.Get<PlayerRank>().Deck) : [];

    /// <summary>The higher the rank, the stronger the deck. Bots wear base skins, whose ids are the cards'.</summary>
    public List<int> BotDeckAt(int score)
    {
        int top = Table<DuelDanCfgs>().KingScore;
        return [.. _decks[Math.Clamp(score * _decks.Length / top, 0, _decks.Length - 1)].Cards];
    }

    /// <summary>Scores a battle for a player or a bot.</summary>
    public void Settle(long id, BattleResult result)
    {
        var (ladder, cfg) = (CurrentLadder(), Table<DuelDanCfgs>());
        bool isWon = result == BattleResult.Win;
        if (World.FindPlayer(id) is not { } player)
        {
            ladder.Scores[id] = cfg.ChangeScore(ladder.ScoreOf(id), isWon);
            return;
        }
        var rank = player.Get<PlayerRank>();
        rank.Score = cfg.ChangeScore(rank.Score, isWon);
        ladder.Scores[id] = rank.Season == ladder.Season ? rank.Score : cfg.InheritScore(rank.Score);
        (rank.SeasonBattles, rank.Battles) = (rank.SeasonBattles + 1, rank.Battles + 1);
        if (!isWon) return;
        (rank.SeasonWins, rank.Wins) = (rank.SeasonWins + 1, rank.Wins + 1);
        World.Module<SettingModule>().CountAchievement(player, AchievementType.CardFightWinTimes);
    }

    /// <summary>Reports a new season once, and only to those who have a rank to carry over.</summary>
    public GetWinProbabilityP GetFigures(Player player, GetWinProbabilityQ _)
    {
        var rank = player.Get<PlayerRank>();
        (bool isNew, rank.IsNewSeason) = (rank.IsNewSeason && rank.Battles > 0, false);
        return new(isNew, rank.SeasonBattles, rank.SeasonWins, rank.Battles, rank.Wins, rank.Score);
    }

    /// <summary>The first one is a normal deck that keeps to the ranked limits, if there is one.</summary>
    public GetRankedGroupP GetDeck(Player player, GetRankedGroupQ _)
    {
        var rank = player.Get<PlayerRank>();
        if (rank.Deck.Count == 0)
        {
            var decks = player.Get<PlayerCards>().Decks.Values;
            rank.Deck = [.. decks.FirstOrDefault(deck => Cards.IsAllowedDeck(player, deck, Rules.MatchType.Rank), [])];
        }
        return new([.. rank.Deck]);
    }

    /// <summary>The reply has no result: a deck that isn't allowed changes nothing.</summary>
    public SetRankedGroupP SetDeck(Player player, SetRankedGroupQ request)
    {
        if (Cards.IsAllowedDeck(player, request.CardIds, Rules.MatchType.Rank)) player.Get<PlayerRank>().Deck = [.. request.CardIds];
        return new();
    }

    public GetRankedGameRanksP GetPage(Player _, GetRankedGameRanksQ request) =>
        new([.. Ranks().Skip(Math.Max(0, request.Offset)).Take(Math.Clamp(request.Number, 0, MaxPerPage))]);

    public GetRankedGameInfoP GetRank(Player player, GetRankedGameInfoQ _) =>
        new(Ranks().TakeWhile(entry => entry.PlayerId != player.Id).Count() + 1, player.Get<PlayerRank>().Score);

    /// <summary>Everybody on the ladder, best first.</summary>
    IEnumerable<RankInfo> Ranks()
    {
        var ladder = CurrentLadder();
        var bots = Bots.All.Select(bot => new RankInfo(bot.Id, ladder.ScoreOf(bot.Id)));
        var players = ladder.Scores.Where(entry => Bots.Find(entry.Key) is null).Select(entry => new RankInfo(entry.Key, entry.Value));
        return bots.Concat(players).Concat(Rival.Ranks).OrderByDescending(entry => entry.Score).ThenBy(entry => entry.PlayerId)
            .Take(Cfg.MaxRank);
    }

    /// <summary>The ladder, after the change of season if one is due.</summary>
    Ladder CurrentLadder()
    {
        var ladder = World.State.Get<Ladder>(0);
        if (ladder.ReadClock(Cfg.SeasonAt(World.Clock.GetLocalNow().DateTime).Number)) EndSeason(ladder);
        return ladder;
    }

    /// <summary>Players keep half of their scores. Bots start over from their tables.</summary>
    void EndSeason(Ladder ladder)
    {
        var cfg = Table<DuelDanCfgs>();
        ladder.Season++;
        ladder.Scores = ladder.Scores.Where(entry => Bots.Find(entry.Key) is null)
            .ToDictionary(entry => entry.Key, entry => cfg.InheritScore(entry.Value));
    }

    /// <summary>The client keeps its figures for a whole login, so a player changes season at the next one.</summary>
    public override void OnLogin(Player player)
    {
        var (rank, ladder) = (player.Get<PlayerRank>(), CurrentLadder());
        if (rank.Season == ladder.Season) return;
        if (rank.SeasonBattles > 0) SendReward(player, rank.Score);
        rank.Score = ladder.ScoreOf(player.Id);
        rank.IsNewSeason = rank.Season > 0;
        (rank.Season, rank.SeasonBattles, rank.SeasonWins) = (ladder.Season, 0, 0);
    }

    void SendReward(Player player, int score)
    {
        var dans = Table<DuelDanCfgs>();
        var dan = dans.CalculateDan(score);
        var row = dans[dan.Type]!;
        CompoundRewardWrapper season = row.SeasonRwd == SeasonRwdType.Card
            ? new() { RTValue = (int)RewardType.Skin, Args = [row.SkinId], Amount = 1 }
            : new() { RTValue = (int)RewardType.Diamond, Amount = row.DiamondAmount };
        World.Module<MailModule>().Send(player, new(Cfg.RewardMailTitle, string.Format(Cfg.RewardMailFmt, row.DanName + dan.RomanSuff),
            [
                new() { RTValue = (int)RewardType.Gold, Amount = row.CoinAmount },
                new() { RTValue = (int)RewardType.DuelGold, Amount = row.DuelAmount },
                season,
            ]));
    }

    [Command("ends the ranked season; each player sees the new one at the next login")]
    public void EndSeason() => EndSeason(CurrentLadder());

    [Command("sets the player's ranked score, as seen after the next login")]
    public void RankScore(Player player, int score) =>
        CurrentLadder().Scores[player.Id] = player.Get<PlayerRank>().Score = Math.Max(0, score);
}
