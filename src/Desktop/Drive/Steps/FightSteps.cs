/*
 * Starts a fight directly from a monster's row, lets a robot play it and checks how it ended. The
 * steps find the fight through the static Loader.Instance and read its state from the Manager:
 * past Init it is open, at End it is over. Playing doesn't judge the result, so a script follows
 * it with the expectation.
 */
using System.Collections;
using Kelvarin.Game;
using Kelvarin.Game.Fight;
using NetMsg.Map;

namespace Kelvarin.Desktop.Drive;

/// <summary>Opens fights without the map, and fights with the <see cref="FightRobot"/>.</summary>
sealed class FightSteps(Driver driver)
{
    /// <summary>Game time after which a fight must be over.</summary>
    const double LongestFight = 120;

    public enum Result { Won, Lost }

    [Step("fight open MONSTER [SEED]", "starts a fight against this row of MonsterCfgs, with the dragon in the centre")]
    public IEnumerable Open(int monster, int seed = 1)
    {
        var player = Player.Current;
        // Kept so that a fight left over from before isn't mistaken for the new one.
        var former = Loader.Instance;
        bool isLoaded = false;
        Load();
        yield return driver.Until(() => isLoaded ? null : "the fighters are not loaded");
        // Seeded after loading and right before the fight, so that random numbers drawn while
        // loading don't shift those of the fight.
        driver.World.Random.Seed(seed);
        player.Map.BeginFight(new TargetInfo(monster, 0, 0, TargetReward.Candy));
        yield return driver.Until(IsOpen, 30);

        string? IsOpen() => Loader.Instance == former ? "it doesn't open" : IsFightOpen();

        // A step can't await a task, so this sets a flag that the step polls.
        async void Load()
        {
            await player.Map.LoadFightersAsync();
            isLoaded = true;
        }
    }

    static string? IsFightOpen() => Loader.Instance is { Manager.State: not FightState.Init } ? null : "no fight is open";

    [Step("fight play [SECONDS]", "lets the robot fight by mouse, for some seconds or to the end")]
    public IEnumerable Play(double seconds = LongestFight)
    {
        yield return driver.Until(IsFightOpen, 30);
        var robot = new FightRobot(driver.World, 1, skill: 0.8f);
        // Measured in game time, unlike the limits in unscaled time, so a paused clock also pauses
        // this limit.
        double end = driver.World.Clock.Time + seconds;
        while (Loader.Instance is { Manager.State: not FightState.End } && driver.World.Clock.Time < end)
        {
            robot.Update();
            yield return null;
        }
        robot.LetGo();
        yield return null;
    }

    /// <summary>
    /// The two comparisons are compared with each other: a monster with 0 Hp matches Won, one with
    /// Hp left matches Lost.
    /// </summary>
    [Step("expect fight RESULT", "until the fight has ended like this: won or lost")]
    public Condition HasEnded(Result result) => () => Loader.Instance?.Manager is not { State: FightState.End } fight ? "it goes on"
        : fight.MonsterFightActor.Hp == 0 == (result == Result.Won) ? null : "it ended otherwise";
}
