/*
 * Plays a fight of twelve cards in a process of its own and judges its frame times and its
 * allocation. Measured starts the run by name and reads back four numbers by position, so they
 * must stay in the order in which Run reports them. Run steps a logged-in phone to round 2, counts
 * bytes while the battle waits, then ends the turn and times each frame until round 4 or the end
 * of the battle.
 */
using System.Diagnostics;
using Kelvarin.Battles;
using Kelvarin.Game;
using Kelvarin.Rules;
using NetMsg.CardBattle;
using Script.UI.CardBattle.Agents;
using Script.UI.CardBattle.Servers;

namespace Kelvarin.Bench;

/// <summary>The battle scene in its window, while twelve cards fight.</summary>
static class BattleScene
{
    const double Frame = 1 / 60.0, MaxFrame = 0.033;

    /// <summary>By position: all elements, with skills that act in a fight and at death.</summary>
    static readonly int[] _cards = [19, 13, 60, 54, 47, 53, 36, 29, 62, 25, 18, 52];

    [Benchmark("battle-scene")]
    static Figure Measured()
    {
        double[] run = Measure.InNewProcess("battle-scene");
        var (mean, longest, seconds, bytes) = (run[0], run[1], run[2], run[3]);
        return new(mean <= Frame && longest <= MaxFrame && bytes == 0,
            $"{mean * 1000:0.0} ms a frame and {longest * 1000:0.0} ms at most, through a round of {seconds:0.0} s; "
                + $"{bytes:0} bytes a frame while waiting for the player", null,
            "60 frames a second in a window of 540 × 960, no frame over 33 ms, nothing allocated while waiting");
    }

    [Run("battle-scene")]
    static void Run()
    {
        using var phone = new LoggedInPhone();
        var seat = new ComputerSeat(FullBoard());
        CardBattleLoading.Display(seat);
        while (!IsWaiting(round: 2)) phone.Step();
        // The action points are still being counted.
        for (var settling = Stopwatch.StartNew(); settling.Elapsed.TotalSeconds < 3;) phone.Step();
        // Must come before the turn ends, because this figure is for a battle that waits for the
        // player.
        long bytes = Measure.Allocated(300, phone.Step);

        List<double> frames = [];
        seat.Agent.Handle(new EndTurn(seat.Agent.ViewTargetId));
        while (!IsWaiting(round: 4))
        {
            long start = Stopwatch.GetTimestamp();
            phone.Step();
            frames.Add(Stopwatch.GetElapsedTime(start).TotalSeconds);
        }
        Measure.Report(frames.Average(), frames.Max(), frames.Sum(), bytes);

        // A finished battle counts as waiting whatever its round, so a loop can't hang when the
        // fight ends early. Until the renderer is a BattleRenderer the answer is false.
        bool IsWaiting(int round) =>
            seat.Agent.Renderer is BattleRenderer screen && (screen.IsOver || screen.IsIdle && screen.Round == round);
    }

    public static BattleInitData FullBoard()
    {
        var row = Tables.Battle.Computers.Table[0].Copy();
        (row.RandomOffensive, row.NoPickState, row.Round) = (false, true, 1);
        // The position in _cards becomes the FieldId, 0 to 11, so reordering the array moves the
        // cards.
        row.Fields =
        [
            .. _cards.Select((skinId, i) => new FieldInitData { FieldId = i, SkinId = skinId, ModifiyInit = true, Attack = 2, Health = 6 }),
        ];
        var random = new BattleRandom(1);
        return ComputerBattle.Prepare(row, new(Player.Current.PlayerId, "小灯", 1, Duel.RandomDeck(random)), 1, shuffle: false, random);
    }
}
