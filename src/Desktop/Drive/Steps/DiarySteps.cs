/*
 * Drives the diary from scripted steps: one opens a chapter, others let a robot walk up to a
 * character and press through the talk, and another ends the mini-game that a talk has opened. The
 * steps are iterators that poll a condition or act once and then yield, so the game runs on
 * between passes. They share one DiaryRobot, whose keys stay pressed until they are released. A
 * usual order is open, approach, talk, game and talk again, because ending a game waits until a
 * conversation is running.
 */
using System.Collections;
using Kelvarin.Game;
using Kelvarin.Game.Pinball;
using Kelvarin.Rules;
using NetMsg.Journal;
using Script.UI.BabelTowers;
using Script.UI.Diary;

namespace Kelvarin.Desktop.Drive;

/// <summary>Walks through the diary and talks to its characters.</summary>
sealed class DiarySteps(Driver driver)
{
    public enum Result { Won, Lost }

    const double MaxSeconds = 60;

    readonly DiaryRobot _robot = new(driver.World);

    [Step("diary open POINT", "opens the chapter at this transport point, opened or not")]
    public IEnumerable Open(int point)
    {
        var diaries = Helper.getCfg<DiaryCfgs>(null);
        var diary = diaries[DiaryPersistent.DiaryId]!;
        DiaryScene.Open(diary, diary.GetChapter(DiaryPersistent.ChapterId), point);
        yield return driver.Until(() => DiaryScene.Instance?.Player is null ? "the diary doesn't open" : null, 30);
    }

    [Step("diary approach NAME", "walks to this character until the two can talk")]
    public IEnumerable Approach(string name)
    {
        yield return driver.Until(() => DiaryScene.Instance?.GetActor(name) is null ? $"{name} isn't there" : null, 30);
        // The character is looked up anew on each pass, so the loop also ends, without an error,
        // when it disappears or isn't an Npc. The deadline is in unscaled time, which runs on
        // while the game's time is slowed or stopped.
        for (double end = Seconds + MaxSeconds; DiaryScene.Current.GetActor(name) is Npc npc && !_robot.Approach(npc);)
        {
            if (Seconds > end) throw new StepException($"{name} is out of reach");
            yield return null;
        }
    }

    [Step("diary talk", "presses the action key until the talk is over or a game opens")]
    public IEnumerable Talk()
    {
        for (double end = Seconds + MaxSeconds; IsTalking;)
        {
            if (Seconds > end) throw new StepException("the talk never ends");
            _robot.Talk();
            yield return null;
        }
        // Keys from the last Talk would otherwise stay down during the next step; the yield lets
        // the game see the release.
        _robot.ReleaseKeys();
        yield return null;
    }

    [Step("diary game RESULT", "ends the pinball or the tower that a talk has opened: won or lost")]
    public IEnumerable End(Result result)
    {
        yield return driver.Until(() => BabelTower.Instance is null && Manager.Instance is null ? "no game is open" : null, 30);
        // A tower takes precedence. Without one, the wait above has ensured that the pinball
        // Manager exists.
        if (BabelTower.Instance is not null) BabelTower.GameEnd(result == Result.Won);
        else Manager.OnGameEnd!(result == Result.Won);
        yield return driver.Until(() => IsTalking ? null : "nobody goes on talking in the diary", 30);
    }

    [Step("expect mission NUMBER STATUS", "until this mission of the diary is none, running or done")]
    public Condition HasStatus(int mission, MissionStatus status) =>
        () => DiaryPersistent.Instance.GetTaskStatus(mission) is var current && current == status ? null : $"it is {current}";

    /// <summary>
    /// Without a scene or a room the count is null, which fails the pattern and reads as fewer, so
    /// even COUNT 0 needs a room.
    /// </summary>
    [Step("expect visitors COUNT", "until so many other players or more are seen in the diary")]
    public Condition SeesVisitors(int count) =>
        () => DiaryScene.Instance?.RoomManager?.Agents.Count is { } seen && seen >= count ? null : "there are fewer";

    double Seconds => driver.World.Clock.UnscaledTime;

    /// <summary>
    /// A partner alone is not enough: once DiaryOver is active the talk counts as over, although
    /// the partner may still be set.
    /// </summary>
    static bool IsTalking =>
        DiaryScene.Instance is { } scene && DiaryRobot.Partner is not null && !scene.DiaryUIController.DiaryOver.Object.IsActive;
}
