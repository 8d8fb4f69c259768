/*
 * Plays scripted battles on Arena boards and checks the order of events, the refusal of bad
 * operations and the ways a battle ends. Operations or step texts drive the server, while the
 * Recorder in Seen collects events and errors. Its Take empties the event list, so a test calls it
 * once to drop the preparation and again to read what the step under test made. StateHash serves
 * as a fingerprint of the battle: equal hashes before and after an operation are taken to mean
 * that nothing changed.
 */
using NetMsg.CardBattle;
using Script.UI.CardBattle.Agents.Contexts;
using Script.UI.CardBattle.Renderers;
using Script.UI.CardBattle.Servers;
using Script.UI.CardBattle.Servers.Battlefields;

namespace Kelvarin.Tests;

public class BattleTests
{
    /// <summary>Board, steps, one more step, and the events that this one makes. Both screens play them in just this order.</summary>
    [Theory]
    [InlineData("", "end", "begin", "TurnStart UnLockedStaminaModify StaminaModify DrawCard")]
    [InlineData("", "end; begin; end", "begin", "TurnStart UnLockedStaminaModify StaminaModify")]
    [InlineData("", "", "play 53 0", "StaminaModify PlayCard")]
    [InlineData("0:54", "", "play 54 0", "StaminaModify ReCallFromField PlayCard")]
    [InlineData("0:53 2:54", "", "end", "AutoFight Attack PropertyModify AutoFightFinished")]
    [InlineData("0:53 6:53/2/1", "", "end", "AutoFight Attack PropertyModify CardDeath AutoFightFinished")]
    [InlineData("0:19 6:53/2/2", "", "end",
        "AutoFight TriggerPassiveSkill Attack PropertyModify CardDeath Attack PropertyModify AutoFightFinished")]
    [InlineData("0:53 1:53 2:53/1/9", "end; begin; end; begin", "end",
        "AutoFight Attack PropertyModify Attack CrystalResonance Attack PropertyModify GameOver AutoFightFinished")]
    [InlineData("0:32 6:53", "", "use 0 6", "UseSkill BuffAttach")]
    [InlineData("0:32 6:53", "use 0 6; end; begin; end", "begin", "TurnStart BuffDetach UnLockedStaminaModify StaminaModify")]
    [InlineData("0:34", "", "use 0 2", "UseSkill MoveCard")]
    public void Events_come_in_order(string board, string before, string step, string events)
    {
        var arena = Arena.With(board, 53, 54, 53, 54).Play(before);
        // Drops the events of the preparation and of the earlier steps, so that the second Take
        // returns those of the last step alone.
        arena.Seen.Take();
        arena.Play(step);
        Assert.Equal(events, arena.Seen.Take());
        Assert.Empty(arena.Seen.Errors);
    }

    [Fact]
    public void An_event_remembers_where_its_cards_stood()
    {
        var arena = Arena.With("0:34 6:53").Play("end; begin; end; begin; use 0 2");
        // The earliest attack belongs to the first "end", when card 34 still stood at 0. "use 0 2"
        // moved it only two turns later.
        var attack = arena.Seen.Events.OfType<RenderAttack>().First();
        Assert.Equal((0, 6), (attack.Position, attack.TargetPositions[0]));
        // The attacker is the live card and reports its present position 2. The event must
        // therefore keep its own copy of the positions, or a screen that plays it late would show
        // the blow coming from the wrong place.
        Assert.Equal(2, attack.Attacker.Field.Position);
    }

    [Fact]
    public void Positions_have_neighbours_in_rows_columns_and_across()
    {
        var server = Arena.Fresh().Server;
        var (board, defender) = (server.Board, server.Fighters[2]);
        // Opposite positions are 6 apart (3 and 9, 8 and 2). Within a side, even positions are the
        // front row and the odd one after each is the back; -1 means that there is none, as behind
        // 3 or in front of 8.
        Assert.Equal((9, 2, -1), (board.GetEnemyField(3).Position, board[3].GetFrontPosition(), board[3].GetBackPosition()));
        Assert.Equal((2, -1, 9), (board.GetEnemyField(8).Position, board[8].GetFrontPosition(), board[8].GetBackPosition()));
        // The camp is seen from the given fighter, so Enemy of player 2 is player 1. Column 2 then
        // holds 4 and 5, which is twice the column and the position after it.
        Assert.Equal([4, 5], board.GetColumnFields(defender, Camp.Enemy, 2).Select(field => field.Position));
        Assert.Equal([0, 1, 6, 7], board.GetColumnFields(defender, Camp.Both, 0).Select(field => field.Position));
        // Row 1 is the back row, hence the odd positions of player 2's side.
        Assert.Equal([7, 9, 11], board.GetRowFields(defender, Camp.Self, 1).Select(field => field.Position));
        // A row can be asked for one side only, whereas columns accept both.
        Assert.Throws<ArgumentException>(() => board.GetRowFields(defender, Camp.Both, 0));
    }

    [Fact]
    public void The_first_turn_has_no_fight_and_no_draw()
    {
        // The compensation cards are given as 11 and 12, which aren't in the decks, so they can be
        // told apart in the hand.
        var arena = Arena.Fresh("0:53", s => s.Compensation = [11, 12]);
        arena.Do(new BeginChose(30), new ChoseCard(1, [54, 53, 53, 54], [54, 53]), new EndChose());
        // Player 2 sent no pick and so receives the first four cards of the deck 53, 53, 53, 54,
        // 54, 54.
        Assert.Equal([53, 53, 53, 54], arena.Server.Fighters[2].Hands);
        arena.Seen.Take();
        arena.Play("begin; end");
        // AutoFight is followed at once by its end, with no Attack between them, although a card
        // stands at 0.
        Assert.Equal("TurnStart DrawCard AutoFight AutoFightFinished", arena.Seen.Take());
        // The DrawCard event above stands for the compensation: 11 and 12 join the four picked
        // cards, and nothing comes from the two that were put back.
        Assert.Equal([54, 53, 53, 54, 11, 12], arena.Server.Fighters[1].Hands);
        Assert.Equal(2, arena.Server.TurnFighter.PlayerId);
    }

    [Fact]
    public void Cards_on_the_board_cost_their_price_each_turn()
    {
        var arena = Arena.Fresh("0:53 1:53 2:53 3:53", s =>
        {
            // With the round already at 1, the turn that begins next isn't the first, so stamina
            // is unlocked and the board is paid for.
            s.Round = 1;
            s.Fighters[0].StaminaUnLocked = 2;
        });
        arena.Do(new EndChose(), new TurnBegin(9), new PlayCard(1, 53, 4));
        // 2 unlocked plus the unit of 1 makes 3; four cards at a price of 1 leave 3 - 4 = -1.
        // Stamina may thus go below zero through upkeep, but a card can't be played from there.
        Assert.Equal(-1, arena.Server.TurnFighter.Stamina);
        Assert.Equal(["玩家1体力不足:1"], arena.Seen.Errors);
    }

    /// <summary>Player 1 has the turn, holds 53 and 54, and has a 4 at 0, a 53 at 2 and a 54 at 4; 6 has an enemy, 8 is locked.</summary>
    public static TheoryData<string, Operation> BadOperations => new()
    {
        { "play for the other side", new PlayCard(2, 53, 7) },
        { "play for nobody", new PlayCard(9, 53, 1) },
        { "play on the other side", new PlayCard(1, 53, 7) },
        { "play beside the board", new PlayCard(1, 53, 12) },
        { "play far beside the board", new PlayCard(1, 53, int.MinValue) },
        { "play on a vanguard", new PlayCard(1, 54, 2) },
        { "play a vanguard on a guard", new PlayCard(1, 53, 4) },
        { "play a card that isn't in the hand", new PlayCard(1, 12, 1) },
        { "play a card that doesn't exist", new PlayCard(1, -5, 4) },
        { "use a skill for the other side", new UseSkill(2, 6, [new SkillCardParameter(2, [0])]) },
        { "use the enemy's card", new UseSkill(1, 6, [new SkillCardParameter(1, [0])]) },
        { "use an empty position", new UseSkill(1, 1, [new SkillCardParameter(1, [6])]) },
        { "use a position beside the board", new UseSkill(1, 99, [new SkillCardParameter(1, [6])]) },
        { "use a passive card", new UseSkill(1, 2, [new SkillCardParameter(1, [6])]) },
        { "use without a target", new UseSkill(1, 0, []) },
        { "use with an empty target", new UseSkill(1, 0, [new SkillCardParameter(1, [])]) },
        { "use on an empty position", new UseSkill(1, 0, [new SkillCardParameter(1, [7])]) },
        { "use with a position beside the board", new UseSkill(1, 0, [new SkillCardParameter(1, [-1])]) },
        { "use with two targets", new UseSkill(1, 0, [new SkillCardParameter(1, [6, 2])]) },
        { "use with another kind of target", new UseSkill(1, 0, [new SkillFieldParameter(1, [6])]) },
        { "use with one target too many", new UseSkill(1, 0, [new SkillCardParameter(1, [6]), new SkillCardParameter(1, [6])]) },
        { "end the other side's turn", new EndTurn(2) },
        { "begin a turn within a turn", new TurnBegin(50) },
        { "pick again", new BeginChose(50) },
        { "pick late", new ChoseCard(1, [53, 53, 53, 54], [54, 54]) },
        { "end the pick again", new EndChose() },
        { "give up for nobody", new Surrender(3) },
        { "let nobody lose", new GameOver(3) },
        { "click", new ClickField(2) },
    };

    [Theory]
    [MemberData(nameof(BadOperations))]
    public void A_bad_operation_is_logged_and_changes_nothing(string what, Operation operation)
    {
        // The board and hand that BadOperations is written against. Changing either can make a bad
        // operation legal, or have it refused for another reason than its label says.
        var arena = Arena.With("0:4 2:53 4:54 6:4 8:53", 53, 54);
        arena.Seen.Take();
        ulong before = arena.Server.StateHash;
        arena.Do(operation);
        // A refusal has three marks: the same hash, no event and exactly one error. The label is
        // passed as the message because two differing hashes wouldn't tell which case failed.
        Assert.True(before == arena.Server.StateHash, what);
        Assert.Equal("", arena.Seen.Take());
        Assert.Single(arena.Seen.Errors);
    }

    [Fact]
    public void A_pick_must_be_four_of_the_dealt_cards()
    {
        var arena = Arena.Fresh().Do(new BeginChose(30));
        ulong before = arena.Server.StateHash;
        // The deck has three 53 and three 54. The first pick is one card short, the second takes a
        // fourth 53, and the third names cards that weren't dealt.
        arena.Do(new ChoseCard(1, [53, 53, 53], [54, 54, 54]), new ChoseCard(1, [53, 53, 53, 53], [54, 54]),
            new ChoseCard(1, [1, 2, 3, 4], []));
        Assert.Equal((before, 3), (arena.Server.StateHash, arena.Seen.Errors.Count));
        // Both picks are valid on their own, but the first one stands: a second doesn't replace
        // it.
        arena.Do(new ChoseCard(1, [54, 54, 54, 53], [53, 53]), new ChoseCard(1, [53, 53, 53, 54], [54, 54]));
        Assert.Equal([54, 54, 54, 53], arena.Server.Fighters[1].Hands);
    }

    [Fact]
    public void The_first_end_counts_and_nothing_follows_it()
    {
        var arena = Arena.With("0:53", 53).Do(new Surrender(2));
        ulong end = arena.Server.StateHash;
        // Five operations follow the end, yet only four errors are expected below.
        arena.Do(new GameOver(1), new Surrender(1), new PlayCard(1, 53, 1), new EndTurn(1), new SendEmoji(1, 2));
        Assert.Equal((end, 2L, Server.StateType.End), (arena.Server.StateHash, arena.Server.LosterId, arena.Server.State));
        Assert.Single(arena.Seen.Events.OfType<RenderGameOver>());
        // Both machines report a loss, so a second end is no fault.
        Assert.Equal(4, arena.Seen.Errors.Count);
        // The same battle lost by the other side must hash differently, so the loser is part of
        // the hash.
        Assert.NotEqual(end, Arena.With("0:53", 53).Do(new Surrender(1)).Server.StateHash);
    }

    /// <summary>A machine that only hears of the end finds the reason in its own copy of the battle.</summary>
    [Fact]
    public void The_end_knows_its_reason()
    {
        AssertEnd(2, EndReason.Surrender, Arena.With("0:53", 53).Do(new Surrender(2)));
        AssertEnd(1, EndReason.Left, Arena.With("0:53", 53).Do(new GameOver(1)));
        // Loser 0 means that nobody lost. The operation carries only this number, so the reason
        // has to be worked out from it and the state of the battle.
        AssertEnd(0, EndReason.Rounds, Arena.With("0:53", 53).Do(new GameOver(0)));
        AssertEnd(2, EndReason.Crystals, Arena.With("0:53 1:53 2:53/1/9", 53, 54, 53, 54).Play("end; begin; end; begin; end"));
    }

    /// <summary>
    /// Compares the whole list, so a second end event fails just as a wrong loser or reason does.
    /// </summary>
    static void AssertEnd(long loser, EndReason reason, Arena arena) =>
        Assert.Equal([new RenderGameOver(loser, reason)], arena.Seen.Events.OfType<RenderGameOver>());

    [Fact]
    public void A_side_without_a_card_anywhere_has_lost()
    {
        var arena = Arena.Fresh("0:53 6:53/2/1", s =>
        {
            (s.Round, s.NoPickState) = (1, true);
            // With no deck and no hand, the card at 6 is all that player 2 has. It has 1 health
            // and takes 2 from the card opposite, which leaves that side with nothing.
            s.Fighters[1].Decks = [];
        });
        arena.Do(new EndChose()).Play("begin; end");
        AssertEnd(2, EndReason.Cards, arena);
    }

    /// <summary>Two cards that stand in for each other would pass one blow to and fro without end.</summary>
    [Fact]
    public void Mutual_stand_ins_take_a_blow_once()
    {
        var arena = Arena.With("0:53 2:53 6:53", 68, 68).Play("play 68 4; use 4 0; play 68 5; use 5 2; end; begin; end");
        // The card at 6 strikes straight across at 0, yet 0 keeps its 5 health and 2 drops from 5
        // to 3: the blow was passed on once and didn't come back. Player 2's middle crystal lost a
        // point because no card stands in front of it.
        Assert.Equal("0 2/5, 2 2/3, 4 2/5, 5 2/5, 6 2/3, crystals2 323", arena.State);
    }
}
