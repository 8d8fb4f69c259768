/*
 * Measures frames of a tower fight under a constant load. The run opens the tower, waits for the
 * player, places the monsters and a weapon, and then refills the shots before every frame. After a
 * warm-up it counts the bytes of 600 frames and times 600 others. The benchmark judges the median
 * of both; the average of the bytes is only told.
 */
using System.Numerics;
using Kelvarin.Engine;
using Kelvarin.Game;
using Kelvarin.Rules;
using Script.UI.BabelTowers;

namespace Kelvarin.Bench;

/// <summary>A room of the tower with 12 monsters and 200 shots, in a window.</summary>
static class Tower
{
    const int Monsters = 12, Shots = 200, Frames = 600;

    [Benchmark("tower")]
    static Figure Measured()
    {
        double[] run = Measure.InNewProcess("tower-room");
        var (frame, steadyBytes, averageBytes) = (run[0], run[1], run[2]);
        return new(frame <= OfflineWindow.FrameBudget && steadyBytes == 0,
            $"{frame * 1000:0.0} ms and {steadyBytes:0} bytes in the median frame; {averageBytes:0} bytes on average, with hits and sounds",
            null,
            $"60 frames a second with {Monsters} monsters and {Shots} shots in a window of 540 × 960; a steady frame allocates nothing");
    }

    [Run("tower-room")]
    static void Fight()
    {
        using var game = new OfflineWindow();
        game.World.Random.Seed(1);
        BabelTower.Open(1, null);
        while (BabelTower.Instance?.Player is null) game.Step();

        var tower = BabelTower.Current;
        // The slots fire in turn, and the count goes on from frame to frame, so that refilling a
        // few shots doesn't favour the first slots.
        var slots = Populate(tower);
        int turn = 0;
        void Step()
        {
            while (tower.InUsedAmmo.Count < Shots) slots[turn++ % slots.Count].ImplShot();
            game.Step();
        }

        // The first round fills the pools and compiles shaders.
        for (int i = 0; i < 2 * Frames; i++) Step();
        // Each frame is counted alone and the counts are sorted, so index 300 is the median. A
        // frame with a hit raises the average but not this value.
        double[] bytes = [.. Enumerable.Range(0, Frames).Select(_ => Measure.AllocatedBy(Step)).Order()];
        Measure.Report(Measure.Median(Frames, Step), bytes[Frames / 2], bytes.Average());
    }

    /// <summary>Places monsters of every kind around a player who can't be hurt. Returns slots that fire in all directions.</summary>
    static List<ShotSlot> Populate(BabelTower tower)
    {
        var room = tower.Player.RoomInfo!.Room;
        var kinds = tower.ActorCfgs.Monsters.Where(monster => !monster.IsBoss).ToList();
        // Two rows of six, at y = 3 and y = -3, with x from -3.5 to 3.5 in steps of 1.4. The kinds
        // repeat when there are fewer than twelve.
        for (int i = 0; i < Monsters; i++) room.GenerateActor(kinds[i % kinds.Count], new Vector2(i % 6 * 1.4f - 3.5f, i < 6 ? 3 : -3));
        tower.Player.SetCanBeHurt(false);

        // A monster holds the weapon, so the monsters have to be placed first.
        var ring = room.GenerateActor((BabelWeaponActorCfg)tower.ActorCfgs[215], default);
        ring.HandTo(room.Monsters[0], room.ActorAnchor);
        return ring.Object.GetAllInChildren<ShotSlot>();
    }
}
