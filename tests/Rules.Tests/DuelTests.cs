using Kelvarin.Battles;
using Kelvarin.Rules;

namespace Kelvarin.Tests;

public sealed class DuelTests
{
    [Theory]
    [InlineData(CardType.Vanguard, 3, DeckRefusal.VanguardsFull)]
    [InlineData(CardType.Guard, 3, DeckRefusal.TooCostly)]
    [InlineData(CardType.Guard, 2, DeckRefusal.None)]
    public void A_full_row_is_reported_before_the_price_and_the_limit_itself_is_allowed(CardType type, int price, DeckRefusal expected)
    {
        var limit = new DeckCardLimt(VanguardNum: 2, GuardNum: 3, ApCost: 10, DeckSpacing: 0);
        Assert.Equal(expected, limit.CheckInsert(new(VanguardNum: 2, GuardNum: 0, ApCost: 8), new() { Type = type, Price = price }));
    }

    [Theory]
    [InlineData(9, 1)]
    [InlineData(10, 0)]
    [InlineData(12, 8)]
    [InlineData(21, 0)]
    [InlineData(23, 11)]
    public void Ranked_matches_open_at_the_next_window_or_tomorrows_first(int hour, int hoursToWait)
    {
        var cfg = new DuelCfg { RankOpenSegment = [new(new(10, 0, 0), new(12, 0, 0)), new(new(20, 0, 0), new(22, 0, 0))] };
        Assert.Equal(TimeSpan.FromHours(hoursToWait), cfg.TimeUntilRankOpens(TimeSpan.FromHours(hour)));
    }

    [Theory]
    [InlineData("2026-09-30", 3, "2026.10.01-2026.12.31")]
    [InlineData("2026-12-31", 3, "2026.10.01-2026.12.31")]
    [InlineData("2027-01-01", 4, "2027.01.01-2027.03.31")]
    [InlineData("2028-02-29", 8, "2028.01.01-2028.03.31")]
    public void Seasons_follow_one_another(string day, int number, string dates)
    {
        var cfg = new DuelRankedCfg { SeasonStartTime = "2026.10.01", SeasonEndTime = "2026.12.31", SeasonNumber = 3 };
        var season = cfg.SeasonAt(DateTime.Parse(day, System.Globalization.CultureInfo.InvariantCulture));
        Assert.Equal((number, dates), (season.Number, $"{season}"));
    }

    [Fact]
    public void An_announced_battle_needs_both_players_and_leaves_the_table_alone()
    {
        var row = Tables.Load<CardBattleInitCfgs>()[1]!;
        var battle = new AnnouncedBattle(row, new(7, 42, new(100, [1, 2]), new(200, [3, 4])));
        battle.Introduce(200, "乙", 2);
        battle.Introduce(300, "路人", 3);
        Assert.False(battle.IsComplete);
        battle.Introduce(100, "甲", 1);

        Assert.True(battle.IsComplete);
        Assert.Equal([("甲", FighterType.Offensive, 1), ("乙", FighterType.Defensive, 3)],
            battle.Setup.Fighters.Select(fighter => (fighter.Name, fighter.Type, fighter.Decks[0])));
        Assert.All(row.Fighters, fighter => Assert.Equal(0, fighter.PlayerId));
    }

    [Fact]
    public void The_starter_deck_has_a_fair_chance_against_every_computer_opponent() =>
        Assert.All(Opponents.All, opponent => Assert.InRange(Opponents.StarterWinRate(opponent, battles: 200), 0.35, 0.75));
}
