/*
 * Checks that battles are deterministic: two machines given the same operations must have equal
 * state hashes after each one, although their clocks differ and only one is watched. Play sends
 * every operation through the wire format to both servers, and also the ends that the rules
 * discover themselves, which Machine holds back in Lost. Another test has StateComparison report a
 * difference made on purpose, and a third runs whole duels between computers. Everything random
 * comes from a seed, and failures name it so that the battle can be repeated.
 */
using Kelvarin.Battles;
using Kelvarin.Data;
using Kelvarin.Rules;
using NetMsg;
using NetMsg.CardBattle;
using NetWorkMsg;
using Script.UI.CardBattle.Agents;
using Script.UI.CardBattle.Servers;

namespace Kelvarin.Tests;

public class LockstepTests
{
    [Fact, Trait("soak", "lockstep")]
    public void Two_machines_that_get_the_same_operations_stay_equal()
    {
        for (int i = 0, count = Soak.Count(300, 10_000); i < count; i++) Play(Soak.Seed + i);
    }

    [Fact, Trait("soak", "battles")]
    public void Every_battle_of_the_computer_ends_and_no_turn_waits_for_its_time()
    {
        for (int i = 0, count = Soak.Count(500, 100_000); i < count; i++)
        {
            // Even runs use all skills and odd ones don't, so both ways of playing are covered.
            var duel = Duel.New(Soak.Seed + i, usesAllSkills: i % 2 == 0);
            duel.Play();
            Assert.True(duel is { Server.IsOver: true, ExpiredTurns: 0 }, $"seed {Soak.Seed + i}");
        }
    }

    [Fact]
    public void Machines_in_different_states_are_reported_once_with_both()
    {
        var setup = Setup(7, new BattleRandom(7));
        Machine[] machines = [new(setup, clock: 1000), new(setup, clock: 2000, viewer: 2)];
        var errors = new List<string>();
        Log.MessageLogged += Note;
        foreach (var machine in machines) Apply(machine, new BeginChose(1030));
        Assert.Empty(errors);
        // The second machine misses a pick.
        Apply(machines[0], new ChoseCard(2, setup.Fighters[1].Decks[..4], setup.Fighters[1].Decks[4..]));
        foreach (var machine in machines) Apply(machine, new EndChose());
        // The states still differ here, but the difference has been reported already and must not
        // be logged again.
        foreach (var machine in machines) Apply(machine, new TurnBegin(1500));
        // The event belongs to the static Log and would otherwise keep calling Note after this
        // test.
        Log.MessageLogged -= Note;
        string error = Assert.Single(errors);
        // States are paired by their place in the sequence, not by operation. The second one of
        // machine 1 follows ChoseCard and that of machine 2 follows EndChose, so the message names
        // both.
        Assert.All(machines, machine =>
            Assert.Contains($" {machine.ViewTargetId} {(machine.ViewTargetId == 1 ? "ChoseCard" : "EndChose")} ", error));

        static void Apply(Machine machine, Operation operation)
        {
            machine.Server.Handle(Sent(operation));
            StateComparison.Compare(StateComparison.Describe(machine.Server, operation));
        }

        void Note(LogEntry entry)
        {
            if (entry.Type == LogType.Error && entry.Message.Contains("machines differ")) errors.Add(entry.Message);
        }
    }

    /// <summary>One of the two is watched, and their clocks differ: neither may matter.</summary>
    static void Play(int seed)
    {
        // One generator deals the decks and then chooses the moves, so the seed alone fixes the
        // whole battle.
        var random = new BattleRandom(seed);
        var setup = Setup(seed, random);
        var one = new Machine(setup, clock: 1000);
        var other = new Machine(setup, clock: 2000);
        one.SetRender(new Recorder());

        void Apply(Operation operation)
        {
            one.Server.Handle(Sent(operation));
            other.Server.Handle(Sent(operation));
            Assert.True(one.Server.StateHash == other.Server.StateHash,
                $"seed {seed}, round {one.Server.Round}: {operation.GetType().Name}");
            // Handling an operation may have filled Lost on both machines. They must agree on the
            // loser before the end is applied.
            if (one.Lost is null) return;
            Assert.Equal(one.Lost.LosterId, other.Lost?.LosterId);
            var lost = one.Lost;
            // Cleared before the nested call, which would otherwise find the same loss again and
            // never finish.
            one.Lost = other.Lost = null;
            Apply(lost);
        }

        Apply(new BeginChose(1030));
        // Player 2 takes the fifth to eighth card and returns the other twelve, so this pick
        // differs from the first four. Player 1 sends none, which covers that path too.
        Apply(new ChoseCard(2, [.. setup.Fighters[1].Decks[4..8]], [.. setup.Fighters[1].Decks[..4], .. setup.Fighters[1].Decks[8..]]));
        Apply(new EndChose());
        while (!one.Server.IsOver)
        {
            // The server doesn't end the battle at the round limit by itself, so the test sends
            // the end, with 0 for no loser.
            if (one.Server.Round == setup.RoundLimit)
            {
                Apply(new GameOver(0));
                break;
            }
            Apply(new TurnBegin(1500));
            for (int step = 0; step < 12 && !one.Server.IsOver; step++) Apply(NetworkPlayer.RandomMove(one.Server, random));
            // One of the random moves may have ended the battle, and then there is no turn left to
            // end.
            if (!one.Server.IsOver) Apply(new EndTurn(one.Server.TurnFighter.PlayerId));
        }
    }

    static BattleInitData Setup(int seed, BattleRandom random)
    {
        // Copied because the seed, decks and stamina are overwritten below, and the loaded row
        // must stay as it is.
        var setup = Tables.Load<CardBattleInitCfgs>()[1]!.Copy();
        (setup.Seed, setup.Offensive) = (seed, 1);
        for (int i = 0; i < 2; i++)
        {
            List<int> all = [.. Tables.Battle.Cards.Table.Where(card => !card.IsFiller).Select(card => card.Id)];
            // Each fighter gets a shuffle of all cards that aren't fillers and keeps the first 16,
            // so a deck holds no card twice but the two decks may overlap.
            random.Shuffle(all);
            (setup.Fighters[i].PlayerId, setup.Fighters[i].Type, setup.Fighters[i].Decks) = (i + 1, (FighterType)i, all[..16]);
            setup.Fighters[i].StaminaUnLocked = 8;
        }
        return setup;
    }

    /// <summary>The operation as it comes out of the wire at the other end.</summary>
    static Operation Sent(Operation operation)
    {
        // Called once per machine, so they never share an operation object, and a field lost in
        // packing can show up as a difference or a failure.
        var stream = new PackStream(new byte[1024]);
        new NoticeOperationP(operation).Pack(ref stream, true);
        return ((NoticeOperationP)Router.Decode(stream.Written)!.Msg).Operation;
    }

    /// <summary>What the rules find out themselves waits until it is sent to both.</summary>
    sealed class Machine(BattleInitData setup, int clock, long viewer = 1)
        : Agent(viewer, setup, new BattleHost(Tables.Battle, new SimulatedClock(clock)))
    {
        public GameOver? Lost;

        /// <summary>
        /// Keeps the first loss until Apply clears it. While Lost is null, the cast throws on
        /// anything but a GameOver, so another operation sent by the rules wouldn't pass unnoticed.
        /// </summary>
        protected override void Dispatch(Operation operation) => Lost ??= (GameOver)operation;
    }
}
