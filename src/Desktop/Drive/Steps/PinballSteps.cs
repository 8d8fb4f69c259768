/*
 * Opens the pinball table, has a robot play or lose on it, and sets up situations that would be
 * slow to reach by play, such as a weak boss or a ball in the shop. Most steps act on the running
 * round through Round, which fails if there is none. Other steps compare the player's candies
 * before and after, and check that the table's special time and physics settings are gone once
 * another scene is shown.
 */
using System.Collections;
using Kelvarin.Engine;
using Kelvarin.Game;
using Kelvarin.Game.Pinball;
using Script.AssetManagers;

namespace Kelvarin.Desktop.Drive;

/// <summary>The pinball table, which is too fast for single key steps.</summary>
sealed class PinballSteps(Driver driver)
{
    const double MaxSeconds = 600;
    const int CandyKinds = 4;

    static Manager Round => Manager.Instance ?? throw new StepException("no round of pinball is running");
    /// <summary>
    /// Counts of the foods with ids 1 to 4, joined by spaces. Remembered and expected lists share
    /// this form, so they can be compared as text.
    /// </summary>
    static string OwnedCandies => string.Join(' ', Enumerable.Range(1, CandyKinds).Select(Player.Current.Food.GetCount));

    [Step("pinball open BOSS", "loads the table with this boss, without paying")]
    public IEnumerable Open(int boss)
    {
        yield return driver.Until(() => AssetManager.CurrentScene == "" ? "the game is still installing its assets" : null, 60);
        // A round may still be running; the wait below accepts only a different instance.
        var former = Manager.Instance;
        // Set before the scene is loaded, so that the new table can find it.
        Manager.BossId = boss;
        LoadScene.Load(LoadScene.Pinball);
        yield return driver.Until(() => Manager.Instance is { } round && round != former ? null : "the table is not there");
    }

    /// <summary>
    /// The robot's seed is drawn from the world's random numbers, so a seeded world gives the same
    /// robot again.
    /// </summary>
    [Step("pinball play [SECONDS]", "a robot plays by keys, until the round is won or lost or the time is up")]
    public IEnumerable Play(double seconds = MaxSeconds) => Run(new(Round, driver.World.Random.Next(int.MaxValue)), seconds);

    [Step("pinball lose", "launches the balls and lets them drain")]
    public IEnumerable Lose() => Run(new(Round, 0) { Flips = false }, MaxSeconds);

    [Step("pinball revive", "takes another ball, if the round is lost")]
    public IEnumerable Revive()
    {
        // Over with health left in the boss means lost. In a round that is won or still going, the
        // step does nothing.
        if (Round.IsOver && Round.Boss.Health > 0) yield return driver.Steps<KeyboardSteps>().Press(Key.Enter);
    }

    [Step("pinball health HITS", "leaves the boss this many hits")]
    public void SetHealth(int hits) => Round.Boss.Health = hits;

    [Step("pinball attack", "has the boss cast its skill")]
    public void Attack() => Round.Boss.Attack();

    [Step("pinball shop GOLD", "puts a ball into the shop, with this much gold to spend")]
    public void Shop(int gold)
    {
        // The gold is set before the ball arrives, so that the shop meets the new amount.
        Round.Gold = gold;
        Round.Balls[^1].BlinkTo(Round.Object.Parent!.GetInChildren<Shop>()!.Transform.Position);
    }

    [Step("expect flippers raised COUNT", "until this many flippers point up the table")]
    public Condition AreRaised(int count) => () =>
    {
        // A flipper counts as raised when its right axis has a positive z part.
        int raised = ((Flipper[])[Round.LeftFlipper, Round.RightFlipper]).Count(flipper => flipper.Transform.Right.Z > 0);
        return raised == count ? null : $"{raised} are raised";
    };

    [Step("remember owned candies as VARIABLE", "keeps the player's numbers of the four candies, as in 1 0 2 1")]
    public IEnumerable RememberCandies(string variable)
    {
        bool isLoaded = false;
        Load();
        yield return driver.Until(() => isLoaded ? null : "the foods are not loaded");
        driver.State.Variables[variable] = OwnedCandies;

        // A null result leaves the flag false, so the wait doesn't take a failed load for a
        // finished one.
        async void Load() => isLoaded = await Player.Current.Food.GetFoodInfoAsync() is not null;
    }

    [Step("expect owned candies SUM...", "until those numbers equal a sum of such lists: $before + $won")]
    public IEnumerable ExpectCandies(string sum)
    {
        // Variables are expanded first, then the lists are added place by place: "1 0 2 1 + 0 1 0
        // 2" becomes "1 1 2 3". Each list needs at least four numbers.
        var lists = driver.Steps<ValueSteps>().Expand(sum).Split(" + ").Select(list => list.Split(' ')).ToList();
        string expected = string.Join(' ', Enumerable.Range(0, CandyKinds).Select(i => lists.Sum(list => int.Parse(list[i]))));
        // Not awaited: the refresh runs while the condition below reads the counts again at each
        // poll.
        _ = Player.Current.Food.GetFoodInfoAsync();
        yield return driver.Until(() => OwnedCandies == expected ? null : $"the player owns {OwnedCandies}, not {expected}");
    }

    [Step("expect normal physics", "until time scale, step, gravity and multi-touch are as in any other scene")]
    public Condition IsNormal() => () =>
    {
        var world = driver.World;
        // The four values are compared together and exactly, so one that is slightly off fails,
        // and the message shows them all.
        var state = (world.Clock.Scale, world.Clock.FixedStep, world.Part<Physics3D>().Gravity.Z, world.Input.MultiTouch);
        return state == (1, 0.02f, 0, false) ? null : $"time scale, step, gravity along z and multi-touch are {state}";
    };

    IEnumerable Run(PinballRobot robot, double seconds)
    {
        // Unscaled time keeps the limit independent of the time scale. Round is read on each pass,
        // so the step fails if the table goes away during play.
        for (double end = driver.World.Clock.UnscaledTime + seconds; !Round.IsOver && driver.World.Clock.UnscaledTime < end;)
        {
            robot.Play();
            yield return null;
        }
        // The robot may stop with a flipper key down, which would carry over into the next step.
        robot.ReleaseKeys();
        yield return null;
    }
}
