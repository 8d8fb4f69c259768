/*
 * Measures the pinball table in play: the median frame time, the bytes a frame allocates between
 * hits, and how many frames a flipper needs to answer its key. Measured starts Run in a new
 * process and reads back three numbers, whose order must match the call of Measure.Report. Run
 * loads the scene, lets it settle for 30 frames and then takes the delay, the play and the
 * allocation in turn on the same round. KeepBallCount holds the number of balls at five throughout
 * the latter two.
 */
using System.Numerics;
using Kelvarin.Engine;
using Kelvarin.Game;
using Kelvarin.Game.Pinball;

namespace Kelvarin.Bench;

/// <summary>The pinball table with five balls, in its window.</summary>
static class PinballBench
{
    const double FrameBudget = 1 / 60.0;
    const int Balls = 5, Frames = 600;

    [Benchmark("pinball")]
    static Figure Measured()
    {
        double[] run = Measure.InNewProcess("pinball");
        var (frame, bytes, delay) = (run[0], run[1], run[2]);
        return new(frame <= FrameBudget && bytes == 0 && delay <= 1,
            $"{frame * 1000:0.0} ms a frame with {Balls} balls, {bytes:0} bytes a frame between hits, a flipper moves in frame {delay:0}",
            null, "60 frames a second in a window of 540 × 960, nothing allocated, a flipper moves in the first frame after its key");
    }

    [Run("pinball")]
    static void Run()
    {
        using var phone = new LoggedInPhone();
        LoadScene.Load(LoadScene.Pinball, silent: true);
        while (Manager.Instance is null) phone.Step();
        var round = Manager.Instance;
        round.Object.Parent!.GetInChildren<Shop>()!.IsEnabled = false;
        for (int i = 0; i < 30; i++) phone.Step();

        // Comes before the play, while no other key has been fed that could move the flipper.
        int delay = MeasureDelay(phone, round.LeftFlipper.Transform);
        // The first round of play only warms up, and its result is dropped.
        MeasurePlay(phone, round);
        double frame = MeasurePlay(phone, round);
        Measure.Report(frame, MeasureSteadyAllocation(phone, round), delay);
    }

    static int MeasureDelay(LoggedInPhone phone, Transform blade)
    {
        var rest = blade.Rotation;
        phone.World.Input.Feed(InputEvent.KeyDown(Key.Left));
        int frames = 0;
        // Gives 1 if the blade has turned after the first frame. A blade that never turns gives
        // 60, which misses the goal instead of hanging.
        for (; blade.Rotation == rest && frames < 60; frames++) phone.Step();
        phone.World.Input.Feed(InputEvent.KeyUp(Key.Left));
        return frames;
    }

    /// <summary>The median frame time while the flippers beat. A ball that gets past them is put back at the top.</summary>
    static double MeasurePlay(LoggedInPhone phone, Manager round)
    {
        int frame = 0;
        return Measure.Median(Frames, () =>
        {
            // Refilled before each frame so that the boss outlasts the measurement and play goes
            // on.
            round.Boss.Health = round.Boss.Cfg.Health;
            KeepBallCount(round);
            foreach (var ball in round.Balls)
                if (!ball.IsFrozen && (ball.Position.Z < 3 || ball.Position.X > 10.4f)) ball.BlinkTo(round.ManagerCfg.ResetPoint);
            // Left goes down in frame 0 and up in 10, right goes down in 20 and up in 30, and then
            // it starts over. The 120 warm-up and 600 timed frames are whole cycles of 40, so no
            // key stays down.
            var key = frame / 20 % 2 == 0 ? Key.Left : Key.Right;
            if (frame % 10 == 0) phone.World.Input.Feed(frame % 20 == 0 ? InputEvent.KeyDown(key) : InputEvent.KeyUp(key));
            frame++;
            phone.Step();
        });
    }

    /// <summary>
    /// A hit starts a sound and writes a number, and the reset button's count-down rasterizes each digit once. Here the count-down is over
    /// and the balls only bounce up and down the plunger lane.
    /// </summary>
    static long MeasureSteadyAllocation(LoggedInPhone phone, Manager round)
    {
        round.Panel.Object.GetInChildren<LeftPanel>()!.ResetTimer();
        var start = round.ManagerCfg.StartPoint;
        for (double end = phone.World.Clock.RealTime + 5; phone.World.Clock.RealTime < end;)
        {
            KeepBallCount(round);
            round.Boss.OnPause();
            // Balls outside the lane are put back 1.5 apart so that they don't land on one spot.
            foreach (var (i, ball) in round.Balls.Index())
                if (ball.Position.X < start.X - 0.5f) ball.BlinkTo(start + new Vector3(0, 0, i * 1.5f));
            Bounce();
        }
        // Only Bounce is measured, because the loop above allocates by itself when it enumerates
        // the balls through Index.
        return Measure.Allocated(Frames, Bounce);

        void Bounce()
        {
            // Throws a ball up again when it falls below the start, and resets one that has become
            // faster than 25.
            foreach (var ball in round.Balls)
                if (ball.Position.Z < start.Z || ball.Velocity.Length() > 25) ball.Velocity = new(0, 0, 20);
            phone.Step();
        }
    }

    /// <summary>
    /// No frame runs inside these loops, so GenerateBall must add its ball at once. Frozen balls
    /// are spared, even if more than five then remain.
    /// </summary>
    static void KeepBallCount(Manager round)
    {
        while (round.Balls.Count < Balls) round.GenerateBall();
        while (round.Balls.Count > Balls && round.Balls.Find(ball => !ball.IsFrozen) is { } spare) spare.Kill();
    }
}
