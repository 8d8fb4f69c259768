using System.Collections;
using Kelvarin.Engine;
using Kelvarin.Game;
using Kelvarin.Game.Pinball;

namespace Kelvarin.Desktop.Drive;

/// <summary>The pinball table, which is too fast for single key steps.</summary>
sealed class PinballSteps(Driver driver)
{
    const double MaxSeconds = 600;

    static Manager Round => Manager.Instance ?? throw new StepException("no round of pinball is running");

    [Step("pinball open BOSS", "loads the table with this boss, without paying")]
    public IEnumerable Open(int boss)
    {
        var former = Manager.Instance;
        Manager.BossId = boss;
        LoadScene.Load(LoadScene.Pinball);
        yield return driver.Until(() => Manager.Instance is { } round && round != former ? null : "the table is not there");
    }

    [Step("pinball play [SECONDS]", "a robot plays by keys, until the round is won or lost or the time is up")]
    public IEnumerable Play(double seconds = MaxSeconds) => Run(new(Round, driver.World.Random.Next(int.MaxValue)), seconds);

    [Step("pinball lose", "launches the balls and lets them drain")]
    public IEnumerable Lose() => Run(new(Round, 0) { Flips = false }, MaxSeconds);

    [Step("pinball health HITS", "leaves the boss this many hits")]
    public void SetHealth(int hits) => Round.Boss.Health = hits;

    [Step("pinball attack", "has the boss cast its skill")]
    public void Attack() => Round.Boss.Attack();

    [Step("pinball shop GOLD", "puts a ball into the shop, with this much gold to spend")]
    public void Shop(int gold)
    {
        Round.Gold = gold;
        Round.Balls[^1].BlinkTo(Round.Object.Parent!.GetInChildren<Shop>()!.Transform.Position);
    }

    [Step("expect normal physics", "until time scale, step, gravity and multi-touch are as in any other scene")]
    public Condition IsNormal() => () =>
    {
        var world = driver.World;
        var state = (world.Clock.Scale, world.Clock.FixedStep, world.Part<Physics3D>().Gravity.Z, world.Input.MultiTouch);
        return state == (1, 0.02f, 0, false) ? null : $"time scale, step, gravity along z and multi-touch are {state}";
    };

    IEnumerable Run(PinballRobot robot, double seconds)
    {
        for (double end = driver.World.Clock.UnscaledTime + seconds; !Round.IsOver && driver.World.Clock.UnscaledTime < end;)
        {
            robot.Play();
            yield return null;
        }
        robot.ReleaseKeys();
        yield return null;
    }
}
