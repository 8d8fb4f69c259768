using Kelvarin.Battles;
using Kelvarin.Rules;
using Script.UI.CardBattle.Agents;
using Script.UI.CardBattle.Servers;
using Script.UI.CardBattle.Servers.Skills;

namespace Kelvarin.Tests;

public class TableTests
{
    /// <summary>The screen goes by the tables, the rules by the classes.</summary>
    [Fact]
    public void The_tables_fit_the_skills()
    {
        var tables = Tables.Battle;
        var cards = tables.Cards.Table.Where(card => !card.IsFiller).ToList();
        foreach (var card in cards)
        {
            var (id, skill) = (card.Id, tables.Skills[card.Id]!);
            Assert.Equal((id, id, id), (card.Id, skill.Id, tables.CardOfSkin(id).Id));
            Assert.True(card is { Price: > 0, Hp: > 0 } && skill.Describe != "", card.Name);
            bool isActive = Arena.With($"0:{id}").Server.Board[0].Card!.Skill is ActiveSkill;
            Assert.True(isActive == (skill.UseType == CardSkillCfg.SkillUseType.ActiveSkill), card.Name);
        }
        Assert.Equal(cards.Count, cards.Select(card => card.Name).Distinct().Count());
    }

    [Fact]
    public void Every_battle_in_the_tables_can_be_played()
    {
        var player = new LocalPlayer(7, "我", 0, [4, 16, 27, 56, 58, 70, 7, 22, 52, 54]);
        foreach (var row in Tables.Load<CardAIInitCfgs>().Table)
        {
            var setup = ComputerBattle.Prepare(row, player, time: row.Id, shuffle: true, new BattleRandom(row.Id));
            foreach (var fighter in setup.Fighters)
            {
                List<int> cards = [.. fighter.Hands, .. fighter.Decks];
                Assert.Equal((10, 10, false), (cards.Count, cards.Distinct().Count(), cards.Contains(65)));
                fighter.RealPlayer = false;
            }
            var seen = new Recorder();
            var seat = new AIAgent(player.PlayerId, setup, new BattleHost(Tables.Battle, seen.Clock) { Log = seen });
            seat.Start();
            while (!seat.Server.IsOver && seen.Clock.Step()) { }
            Assert.True(seat.Server.Round > 3);
            Assert.Empty(seen.Errors);
        }
    }

    [Theory]
    [InlineData(0, DanType.BlueDragon, "I", 1)]
    [InlineData(250, DanType.BlueDragon, "III", 3)]
    [InlineData(1499, DanType.Master, "III", 5)]
    [InlineData(1500, DanType.DuelKing, "", 1)]
    [InlineData(1560, DanType.DuelKing, "", 4)]
    public void A_score_has_a_rank(int score, DanType type, string numeral, int stars)
    {
        var ranks = new DuelDanCfgs { DanCriterion = 100, WinScore = 20, RomanSuffix = ["I", "II", "III"] };
        Assert.Equal(new Dan(type, numeral, stars), ranks.CalculateDan(score));
    }
}
