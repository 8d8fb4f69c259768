/*
 * Plays the tutorial battles with their taught moves and checks that the pupil wins at the last
 * step and not before. Begin builds a battle from its table row, Operation turns step text into
 * the pupil's operations, and AwaitTurn runs the simulated clock through the coach's turn. The
 * draw number seeds the preparation, so each lesson is repeated with twenty different seeds. A
 * Viewer answers every finished fight at once, in place of a screen that would play it first.
 */
using Kelvarin.Battles;
using Kelvarin.Rules;
using NetMsg.CardBattle;
using Script.UI.CardBattle.Agents;
using Script.UI.CardBattle.Renderers;
using Script.UI.CardBattle.Servers;
using Script.UI.CardBattle.Servers.Skills;

namespace Kelvarin.Tests;

/// <summary>The lessons' battles, in which the move that is taught must win whatever the coach draws.</summary>
public class LessonTests
{
    const long Pupil = 7;

    /// <summary>Steps: "play CARD POSITION", "use POSITION TARGET", "end" of the turn and of the coach's next one.</summary>
    [Theory]
    [InlineData(1, "play 6 4; play 13 0; play 58 1; end")]
    [InlineData(2, "play 54 0; play 28 2; end; play 25 0; play 6 4; end")]
    [InlineData(3, "use 0 6; play 27 4; use 4 10; end")]
    [InlineData(4, "play 8 0; use 0 6; play 59 2; use 2 6; end")]
    [InlineData(5, "play 8 2; use 2 8; play 59 0; use 0 8; play 4 1; use 1 6; end")]
    public void The_taught_move_wins(int lesson, string steps)
    {
        for (int draw = 0; draw < 20; draw++)
        {
            var (battle, seen) = Begin(lesson, draw);
            foreach (string step in steps.Split("; "))
            {
                // Checked before each step, so a battle that is won early fails as well: every
                // listed move must still be needed.
                Assert.False(battle.Server.IsOver);
                battle.Handle(Operation(battle.Server, step));
                if (step == "end") AwaitTurn(battle, seen);
            }
            Assert.Empty(seen.Errors);
            Assert.True(battle.Server.IsOver && battle.Server.LosterId != Pupil, $"lesson {lesson}: {battle.Server.LosterId} lost");
        }
    }

    [Fact]
    public void A_lesson_without_an_end_is_lost()
    {
        // The limit of 2 rounds is reached after one turn of each side. Neither has won by then,
        // and the lesson counts that as the pupil's loss.
        var (battle, seen) = Begin(lesson: 1, draw: 1, setup => setup.RoundLimit = 2);
        battle.Handle(new EndTurn(Pupil));
        AwaitTurn(battle, seen);
        Assert.Equal(Pupil, battle.Server.LosterId);
    }

    static (LessonAgent Battle, Recorder Seen) Begin(int lesson, int draw, Action<BattleInitData>? change = null)
    {
        var row = Tables.Load<CardTutorialInitCfgs>()[lesson]!;
        // Only lessons 1 and 2 have their cards shuffled; from 3 on they keep the order of the
        // table.
        var setup = ComputerBattle.Prepare(row, new LocalPlayer(Pupil, "我", 0, []), draw, shuffle: lesson < 3, new BattleRandom(draw));
        change?.Invoke(setup);
        var seen = new Recorder();
        var battle = new LessonAgent(Pupil, setup, new BattleHost(Tables.Battle, seen.Clock) { Log = seen });
        // The order matters: the battle needs the recorder's clock, the Viewer needs the battle,
        // and both must be attached before Start so that no early event is missed.
        seen.Follower = new Viewer(battle);
        battle.SetRender(seen);
        battle.Start();
        return (battle, seen);
    }

    static void AwaitTurn(LessonAgent battle, Recorder seen)
    {
        // Stops at the battle's end, at the pupil's turn, or when Step returns false, which keeps
        // a stalled coach from looping here forever.
        while (!battle.Server.IsOver && battle.Server.TurnFighter.PlayerId != Pupil && seen.Clock.Step()) { }
    }

    static Operation Operation(Server server, string step)
    {
        string[] words = step.Split(' ');
        int[] n = [.. words.Skip(1).Select(int.Parse)];
        if (words[0] == "end") return new EndTurn(Pupil);
        if (words[0] == "play") return new PlayCard(Pupil, n[0], n[1]);
        // The step format has room for one target, so a skill with more choosers fails here
        // instead of being sent half filled.
        var choser = Assert.Single(((ActiveSkill)server.Board[n[0]].Card!.Skill).GetChoser());
        var target = choser.MakeSkillParameter();
        choser.Picks(target)!.Add(n[1]);
        return new UseSkill(Pupil, n[0], [target]);
    }

    /// <summary>Has seen each fight as soon as it is over.</summary>
    sealed class Viewer(LessonAgent battle) : IRenderer
    {
        public void HandleRendering(RenderAutoFightFinished finished) => battle.Handle(new FightFinished());
    }
}
