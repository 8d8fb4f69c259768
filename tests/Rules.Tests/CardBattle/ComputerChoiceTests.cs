/*
 * Checks the computer's decisions on small boards: which targets it proposes for a skill, and in
 * which row it puts a card. The first test asks the skill directly for its parameters without
 * playing them; the second lets an AI follow the Recorder's events and play through the simulated
 * clock.
 */
using Script.UI.CardBattle.Agents;
using Script.UI.CardBattle.Servers;
using Script.UI.CardBattle.Servers.Skills;

namespace Kelvarin.Tests;

public class ComputerChoiceTests
{
    /// <summary>The skill is that of the card at position 0. Each board leaves one best choice; "" leaves the skill unused.</summary>
    [Theory]
    [InlineData("0:1 6:53", "0")]
    [InlineData("0:3 2:53/2/2 6:53/2/1", "2")]
    [InlineData("0:3 2:53/2/3", "")]
    [InlineData("0:12 2:53/2/1 6:53/2/3 8:53/2/9", "2 8")]
    [InlineData("0:12 2:53", "")]
    [InlineData("0:15 2:53/4/1 6:53/2/2 8:53/3/2", "8")]
    [InlineData("0:20 6:53 8:53 9:53", "1")]
    [InlineData("0:21 6:53 8:54", "8")]
    [InlineData("0:22 2:53/2/7 6:53/2/9", "2")]
    [InlineData("0:22/2/1", "")]
    [InlineData("0:23 6:53/1/5 8:53/2/5", "8")]
    [InlineData("0:24 6:53 10:53 11:53", "2")]
    [InlineData("0:27 2:53/2/9 6:53/2/3 8:53/2/4", "8")]
    [InlineData("0:30 1:53 7:53 8:53", "7")]
    [InlineData("0:32 6:54/9/5 8:53/3/5 10:53/2/5", "8")]
    [InlineData("0:34 2:53", "4")]
    [InlineData("0:39 6:53/1/5 8:53/3/5", "8")]
    [InlineData("0:40 6:53/2/3 8:53/2/4", "8")]
    [InlineData("0:42 6:53 7:53 9:53", "3")]
    [InlineData("0:61 6:53", "0")]
    public void The_computer_aims_a_skill_at_its_best_target(string board, string targets)
    {
        var skill = (ActiveSkill)Arena.With(board).Server.Board[0].Card!.Skill;
        // Parameters and choosers are paired by index, and Single demands one position in each, so
        // "2 8" is two parameters and not one with two targets. Null means that the skill is
        // better left unused and ends up as "".
        var picks = skill.GetAIParameters()?.Zip(skill.GetChoser(), (parameter, choser) => choser.Picks(parameter)!.Single());
        Assert.Equal(targets, string.Join(' ', picks ?? []));
    }

    [Theory]
    [InlineData(100, 0)]
    [InlineData(-1, 1)]
    public void The_computer_puts_a_card_in_the_row_that_it_prefers(float frontProbability, int row)
    {
        var arena = Arena.Fresh("", setup => (setup.NoPickState, setup.Round) = (true, 1),
            card => card.FrontProbability = frontProbability);
        arena.Do(new NetMsg.CardBattle.EndChose()).Play("begin; end");
        // Attached after player 1's turn and before the next "begin", so the first event that the
        // AI sees is from its own turn.
        arena.Seen.Follower = new AI(arena, arena.Server.Fighters[2], new BattleRandom(1));
        // The AI doesn't act inside the event; its move waits on the clock until this step runs
        // it.
        arena.Play("begin").Seen.Clock.Step();
        // The board started empty, so Single also proves that exactly one card was played.
        Assert.Equal(row, arena.Server.Board.Single(field => field.Card is not null).PositionToRow());
    }
}
