/*
 * Measures how long a fight takes to appear and what its frames cost in time and bytes while shots
 * are fired. Run loads the fighters, starts the fight, steps the phone until the fight waits, and
 * then lets nine seconds pass before it measures. Measured runs this in a new process and reads
 * the four numbers in the order in which Run reports them.
 */
using System.Diagnostics;
using Kelvarin.Game;
using Kelvarin.Game.Fight;
using NetMsg.Map;

namespace Kelvarin.Bench;

/// <summary>A fight in its window: how long it takes to open, and what a frame costs while both sides shoot.</summary>
static class FightScene
{
    const double FrameBudget = 1 / 60.0, OpenBudget = 0.7;
    const int Frames = 600, ShotInterval = 60;

    [Benchmark("fight")]
    static Figure Measured()
    {
        double[] run = Measure.InNewProcess("fight-scene");
        var (opening, frame, steadyBytes, averageBytes) = (run[0], run[1], run[2], run[3]);
        return new(opening <= OpenBudget && frame <= FrameBudget && steadyBytes == 0,
            $"{opening:0.00} s until the fight is drawn, then {frame * 1000:0.0} ms and {steadyBytes:0} bytes in the median frame; "
                + $"{averageBytes:0} bytes on average, with shots and sounds",
            null, "0.7 seconds, 60 frames a second in a window of 540 × 960, and nothing allocated in a steady frame");
    }

    [Run("fight-scene")]
    static void Run()
    {
        using var phone = new LoggedInPhone();
        // Done before the clock starts, so loading the fighters isn't part of the opening time.
        LoadDragon(phone);
        long start = Stopwatch.GetTimestamp();
        Begin();
        while (Loader.Instance is not { Manager.State: FightState.Wait }) phone.Step();
        phone.Step();
        double opening = Stopwatch.GetElapsedTime(start).TotalSeconds;

        // The loading screen and the key caps leave, and the first shots compile their shaders.
        int turn = 0;
        void Step()
        {
            // Any 600 frames in a row contain ten shots, too few to shift the median, so their
            // cost shows in the average instead.
            if (++turn % ShotInterval == 0) Loader.Fight.PlayerFightActor.AttackAction();
            phone.Step();
        }

        for (var settling = Stopwatch.StartNew(); settling.Elapsed.TotalSeconds < 9;) Step();
        double frame = Measure.Median(Frames, Step);
        double[] bytes = [.. Enumerable.Range(0, Frames).Select(_ => Measure.AllocatedBy(Step)).Order()];
        Measure.Report(opening, frame, bytes[Frames / 2], bytes.Average());
    }

    /// <summary>
    /// Loads the fighters before the fight begins, so that the changed health is in place when it
    /// starts.
    /// </summary>
    public static void Begin(LoggedInPhone phone)
    {
        LoadDragon(phone);
        Begin();
    }

    static void Begin() => Player.Current.Map.BeginFight(new TargetInfo(7, 0, 0, TargetReward.None));

    static void LoadDragon(LoggedInPhone phone)
    {
        bool isLoaded = false;
        Load();
        while (!isLoaded) phone.Step();
        // It outlasts the measurement, which would otherwise show the defeat.
        var dragon = Player.Current.Map.GetFighter((int)FighterPos.Centre)!;
        dragon.HpMax = dragon.NowHp = 100_000;

        // Not awaited, so that the loop above can go on stepping frames until the flag is set.
        async void Load()
        {
            await Player.Current.Map.LoadFightersAsync();
            isLoaded = true;
        }
    }
}
