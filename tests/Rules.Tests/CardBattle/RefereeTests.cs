using Kelvarin.Battles;
using Kelvarin.Rules;
using NetMsg.CardBattle;
using Script.UI.CardBattle.Agents;
using Script.UI.CardBattle.Agents.Contexts;
using Script.UI.CardBattle.Renderers;
using Script.UI.CardBattle.Servers;
using Script.UI.CardBattle.Servers.Battlefields;
using Script.UI.CardBattle.Servers.Skills;

namespace Kelvarin.Tests;

public class RefereeTests
{
    const long Computer = 1001;

    readonly Recorder _seen = new();

    /// <summary>Player 1 sits here and begins.</summary>
    AIAgent Seat(Action<BattleInitData>? change = null)
    {
        var player = new LocalPlayer(1, "我", 1, [53, 13, 27, 58, 20, 6, 54, 28, 1, 2]);
        var row = Tables.Load<CardAIInitCfgs>()[1]!;
        row.RandomOffensive = false;
        var setup = ComputerBattle.Prepare(row, player, time: 3, shuffle: false, new BattleRandom(1));
        change?.Invoke(setup);
        var seat = new AIAgent(1, setup, new BattleHost(Tables.Battle, _seen.Clock) { Log = _seen });
        seat.SetRender(_seen);
        seat.Start();
        return seat;
    }

    int Turns => _seen.Events.OfType<RenderTurnStart>().Count();

    [Fact]
    public void A_row_is_filled_for_one_battle_and_stays_as_it_was()
    {
        var row = Tables.Load<CardAIInitCfgs>()[1]!;
        var player = new LocalPlayer(7, "我", 3, [.. Enumerable.Range(1, 10)]);
        var first = new HashSet<long>();
        for (int i = 0; i < 20; i++)
        {
            var setup = ComputerBattle.Prepare(row, player, time: 99, shuffle: true, new BattleRandom(i));
            first.Add(setup.Offensive);
            Assert.Equal((99, 99, 7L), (setup.Seed, setup.BattleId, setup.Fighters[0].PlayerId));
            Assert.Equal(player.Deck, setup.Fighters[0].Decks.Order());
            Assert.Equal(setup.Offensive == 7 ? FighterType.Offensive : FighterType.Defensive, setup.Fighters[0].Type);
            Assert.NotEqual(setup.Fighters[0].Type, setup.Fighters[1].Type);
        }
        Assert.Equal([7, Computer], first.Order());
        Assert.Equal((0L, 0), (row.Fighters[0].PlayerId, row.Fighters[0].Decks.Count));
    }

    [Fact]
    public void A_late_pick_does_not_hurry_the_turns()
    {
        var seat = Seat();
        _seen.Clock.RunTo(30);
        Assert.Equal((1, 30), (Turns, _seen.Clock.Now));

        // The pick's countdown on screen runs a little behind the referee's.
        seat.Handle(new ChoseCard(1, [.. seat.Server.Fighters[1].Hands], []));
        seat.Handle(new FightFinished());
        seat.Handle(new EndTurn(1));
        Assert.Equal(1, Turns);
        seat.Handle(new FightFinished());
        Assert.Equal(2, Turns);
        seat.Handle(new FightFinished());
        Assert.Equal((2, Computer), (Turns, seat.Server.TurnFighter.PlayerId));
    }

    [Fact]
    public void What_comes_too_early_is_logged_and_the_pick_still_ends_in_time()
    {
        var seat = Seat();
        seat.Handle(new EndTurn(1));
        seat.Handle(new FightFinished());
        Assert.Equal((0, 2), (Turns, _seen.Errors.Count));
        _seen.Clock.RunTo(30);
        Assert.Equal(1, Turns);
    }

    [Fact]
    public void Time_ends_a_turn_that_nobody_ends()
    {
        var seat = Seat(s => s.NoPickState = true);
        _seen.Clock.RunTo(59);
        Assert.Equal(1, seat.Server.TurnFighter.PlayerId);
        _seen.Clock.RunTo(60);
        Assert.Equal((Computer, 1), (seat.Server.TurnFighter.PlayerId, seat.ExpiredTurns));
        seat.Handle(new EndTurn(1));
        Assert.Single(_seen.Errors);
    }

    [Fact]
    public void After_the_last_round_it_is_a_tie()
    {
        var seat = Seat(s => s.RoundLimit = 1);
        _seen.Clock.RunTo(30);
        seat.Handle(new EndTurn(1));
        seat.Handle(new FightFinished());
        Assert.Equal((true, 0L, 1), (seat.Server.IsOver, seat.Server.LosterId, Turns));
        Assert.False(_seen.Clock.Step());
    }

    /// <summary>Board, the computer's hand and crystals, the player's crystals, and the computer's first move.</summary>
    [Theory]
    [InlineData("0:53/2/3 2:53/2/1 11:4", new[] { 53 }, "333", "333", "use 11 on 2")]
    [InlineData("0:53 2:53", new[] { 28, 54, 53 }, "303", "333", "play 28 in column 1")]
    [InlineData("0:53", new[] { 54, 53 }, "333", "132", "play 53 in column 2")]
    [InlineData("0:53/2/4 1:53/2/1 3:53/2/2 4:53/2/3", new[] { 53 }, "333", "333", "play 53 in column 1")]
    [InlineData("6:53 11:53", new[] { 54 }, "333", "333", "play 54 in column 1")]
    [InlineData("6:54 8:54/2/1 10:54/2/3", new[] { 28 }, "333", "333", "play 28 in column 1")]
    [InlineData("6:53 8:53 10:53", new[] { 54 }, "333", "333", "end")]
    public void The_computer_takes_the_first_step_that_it_can(string board, int[] hand, string own, string other, string move)
    {
        var arena = Arena.Fresh(board, s =>
        {
            (s.NoPickState, s.Fighters[1].Hands, s.Fighters[1].Decks) = (true, [.. hand], []);
            s.Fighters[0].Crystals = [.. other.Select(c => c - '0')];
            s.Fighters[1].Crystals = [.. own.Select(c => c - '0')];
        });
        arena.Do(new EndChose()).Play("begin; end");
        arena.Seen.Follower = new AI(arena, arena.Server.Fighters[2], new BattleRandom(1));
        arena.Play("begin").Seen.Clock.Step();
        Assert.Equal(move, arena.Seen.Events.Last(e => e is RenderUseSkill or RenderPlayCard or RenderTurnStart or RenderAutoFight) switch
        {
            RenderUseSkill { Parameters: [SkillCardParameter target] } use => $"use {use.Position} on {target.Cards[0]}",
            RenderPlayCard play => $"play {play.SkinId} in column {arena.Server.Board[play.Position].PositionToColumn()}",
            RenderAutoFight => "end",
            _ => "nothing",
        });
    }

    /// <summary>All positions taken or locked once left the computer idle until its time was up.</summary>
    [Theory]
    [InlineData("6:53 7:53 8:53 9:53 10:53 11:53")]
    [InlineData("6:54 7:54 8:54 9:54 10:54 11:54")]
    [InlineData("0:57 6:53 7:53 8:53 9:53 10:53")]
    public void The_computer_ends_its_turn_when_there_is_no_place(string board)
    {
        var arena = Arena.With(board, 53, 54);
        if (board.StartsWith('0')) arena.Play("use 0 11");
        var computer = new AI(arena, arena.Server.Fighters[2], new BattleRandom(1));
        arena.Seen.Follower = computer;
        arena.Play("end; begin");
        while (arena.Server.TurnFighter.PlayerId == 2 && arena.Seen.Clock.Step()) { }
        Assert.Equal(1, arena.Server.TurnFighter.PlayerId);
        Assert.Empty(arena.Seen.Errors);
    }

    [Fact]
    public void The_scripted_computer_plays_its_two_places_and_no_more()
    {
        var arena = Arena.With("");
        arena.Seen.Follower = new TutorialAI(arena, arena.Server.Fighters[2]);
        arena.Play("end; begin");
        while (arena.Server.TurnFighter.PlayerId == 2 && arena.Seen.Clock.Step()) { }
        Assert.Equal([6, 9], arena.Seen.Events.OfType<RenderPlayCard>().Select(p => p.Position));
    }

    [Fact]
    public void While_a_skill_is_aimed_only_clicks_pass()
    {
        var arena = Arena.With("0:4 6:53");
        var selector = new Selector();
        arena.SkillSelector = selector;
        var card = arena.Server.Board[0].Card!;

        arena.UseSkill(card);
        arena.Do(new EndTurn(1), new Surrender(1));
        Assert.Equal(1, arena.Server.TurnFighter.PlayerId);
        arena.CancelUseSkill();
        Assert.Equal("0 2/5, 6 2/5", arena.State);

        arena.UseSkill(card);
        arena.Do(new ClickField(6));
        Assert.Equal("0 2/5, 6 2/4", arena.State);
        arena.Do(new EndTurn(1));
        Assert.Equal(2, arena.Server.TurnFighter.PlayerId);
    }

    [Fact]
    public void A_guided_player_can_only_do_what_is_asked()
    {
        var arena = Arena.With("0:4 6:53 8:53", 53, 54);
        arena.Seen.Take();

        arena.Push(new AppointCardEnter(arena, 53, 2));
        arena.Do(new EndTurn(1), new PlayCard(1, 54, 2), new PlayCard(1, 53, 4), new PlayCard(1, 53, 2));
        Assert.Equal("AppointCardEnter StaminaModify PlayCard AppointCardEnterDone", arena.Seen.Take());

        arena.Push(new AppointSkillTarget(arena, arena.Server.Board[0].Card!, new SkillCardParameter(1, [8])));
        arena.Do(new ClickField(6), new ClickField(10), new EndTurn(1), new ClickField(8));
        Assert.Equal("AppointSkillTarget AppointSkillTargetDone", arena.Seen.Take());

        arena.Push(new ForceEndTurn(arena));
        arena.Do(new PlayCard(1, 54, 4), new EndTurn(1));
        Assert.Equal("ForceEndTurn AutoFight Attack PropertyModify Attack PropertyModify AutoFightFinished ForceEndTurnDone",
            arena.Seen.Take());
        Assert.Equal("0 2/5, 2 2/5, 6 2/3, 8 2/3", arena.State);
    }

    sealed class Selector : ISkillSelector
    {
        Card? _card;

        public bool IsComplete { get; private set; }
        public List<SkillParameter> Parameters { get; } = [];

        public void Display(Card card) => _card = card;

        public void OnFieldSelect(int position)
        {
            var parameter = ((ActiveSkill)_card!.Skill).GetChoser()[0].MakeSkillParameter();
            ((SkillCardParameter)parameter).Cards.Add(position);
            Parameters.Add(parameter);
            IsComplete = true;
        }

        public void OnRowSelect(int row) { }
        public void OnColumnSelect(int column) { }
        public void ShowSelect(ActiveSkillCardChoser choser) { }
        public void ShowSelect(ActiveSkillFieldChoser choser) { }
        public void ShowSelect(ActiveSkillRowChoser choser) { }
        public void ShowSelect(ActiveSkillColumnChoser choser) { }
    }
}
