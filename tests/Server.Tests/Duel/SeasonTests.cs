using Kelvarin.Battles;
using Kelvarin.Rules;
using Kelvarin.Server;
using NetMsg.Card;

namespace Kelvarin.Tests;

/// <summary>The ranked seasons on a machine whose clock is wrong for a while.</summary>
public sealed class SeasonTests : IDisposable
{
    const string Name = "ranked";
    const int Score = 1600;

    readonly TestServer _server = new();

    public void Dispose() => _server.Dispose();

    /// <summary>The clock's seasons, one after another, with the number of seasons that have ended for the player by then.</summary>
    [Theory]
    [InlineData(new[] { 1, 2, 3 }, new[] { 0, 1, 2 })]
    // Ahead, and put right. The real end of the season comes after that.
    [InlineData(new[] { 1, 2, 1, 2, 3 }, new[] { 0, 1, 1, 1, 2 })]
    [InlineData(new[] { 1, 40, 1, 2, 3 }, new[] { 0, 1, 1, 1, 2 })]
    // Behind, and put right.
    [InlineData(new[] { 5, 2, 5, 6 }, new[] { 0, 0, 0, 1 })]
    // Years ahead when the player began.
    [InlineData(new[] { 40, 1, 2, 3 }, new[] { 0, 0, 0, 1 })]
    public void A_wrong_clock_ends_a_season_once_at_most(int[] seasons, int[] ended)
    {
        SetClock(seasons[0]);
        _server.LogInNewPlayer(Name).Dispose();
        _server.Command($"rankscore {Name} {Score}");
        foreach (var (season, count) in seasons.Zip(ended)) ExpectEnded(season, count);
    }

    [Fact]
    public void Nobody_hears_of_a_new_season_before_the_first_match()
    {
        SetClock(1);
        _server.LogInNewPlayer(Name).Dispose();
        SetClock(2);
        using var line = _server.LogInAgain(Name);
        Assert.False(line.Request(new GetWinProbabilityQ()).IsNewSession);
    }

    /// <summary>It had counted the season by the clock and those that were ended from the console, and stored no more than that.</summary>
    [Fact]
    public void An_earlier_versions_ladder_goes_on_with_its_season()
    {
        SetClock(5);
        _server.LogInNewPlayer(Name).Dispose();
        _server.Command($"rankscore {Name} {Score}");
        _server.Run(() =>
        {
            var world = _server.Services.World;
            var ladder = world.State.Get<Ladder>(0);
            (ladder.Season, ladder.EndedSeasons, ladder.ClockSeason) = (7, 2, 0);
            Player(world).Get<PlayerRank>().Season = 7;
        });
        ExpectEnded(5, 0);
        ExpectEnded(4, 0);
        ExpectEnded(5, 0);
        ExpectEnded(6, 1);
    }

    /// <summary>Logs the player in at the beginning of the clock's season, and plays a match after that.</summary>
    void ExpectEnded(int season, int count)
    {
        SetClock(season);
        var dans = Tables.Load<DuelDanCfgs>();
        int score = Score;
        for (int i = 0; i < count; i++) score = dans.InheritScore(score);
        using var line = _server.LogInAgain(Name);
        Assert.Equal(score, line.Request(new GetWinProbabilityQ()).Score);
        _server.Run(() =>
        {
            var player = Player(_server.Services.World);
            string reward = Tables.Load<DuelRankedCfg>().RewardMailTitle;
            Assert.Equal(count, player.Get<MailBox>().Mails.Count(mail => mail.Title == reward));
            player.Get<PlayerRank>().SeasonBattles++;
        });
    }

    static Player Player(GameWorld world) => world.FindPlayer(world.State.Get<Account>(Name).PlayerId)!;

    void SetClock(int season)
    {
        var cfg = Tables.Load<DuelRankedCfg>();
        var start = cfg.SeasonAt(default).Start;
        while (cfg.SeasonAt(start).Number < season) start = cfg.SeasonAt(start).End.AddDays(1);
        _server.Clock.Advance(new DateTimeOffset(start.AddDays(10)) - _server.Clock.GetUtcNow());
    }
}
