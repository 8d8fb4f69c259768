/*
 * Opens a seeded run of the tower, moves the player or props about in it, and lets the robot play
 * until a goal holds. Open comes first: the steps that act on the tower reach it through its
 * current instance, and the run's callback fills the result list that the final check reads. Play
 * updates the robot once a frame and ends on the goal, or with an exception at the time limit.
 */
using System.Collections;
using System.Numerics;
using Kelvarin.Game;
using Script.AssetManagers;
using Script.UI.BabelTowers;
using Player = Script.UI.BabelTowers.Player;

namespace Kelvarin.Desktop.Drive;

/// <summary>Opens the tower and plays it with the <see cref="TowerRobot"/>.</summary>
sealed class TowerSteps(Driver driver)
{
    public enum Goal { Fight, Cleared, Chest, Boss, Stairs, Victory }

    public enum Result { Won, Lost }

    /// <summary>Game time after which the robot has failed.</summary>
    const double RobotSeconds = 600;

    /// <summary>
    /// Holds the reports since the last Open. Being a list, it also shows a second report, which
    /// makes HasEnded fail.
    /// </summary>
    readonly List<Result> _results = [];

    static Player Player => BabelTower.Instance?.Player ?? throw new StepException("the tower is not open: use \"tower open\" first");

    [Step("tower open [SEED]", "starts a run of the tower, which ends on the launcher")]
    public IEnumerable Open(int seed = 1)
    {
        yield return driver.Until(() => AssetManager.CurrentScene == "" ? "the game is still installing its assets" : null, 60);
        // Remembered so that the wait below can't take the tower of an earlier run for the new
        // one.
        var former = BabelTower.Instance;
        _results.Clear();
        // Seeding precedes the opening, so that what the run draws from this generator while it
        // opens follows from the seed.
        driver.World.Random.Seed(seed);
        BabelTower.Open(1, isWin =>
        {
            _results.Add(isWin ? Result.Won : Result.Lost);
            LoadScene.Load(LoadScene.DiaryLaunch);
        });
        yield return driver.Until(
            () => BabelTower.Instance is { Player: not null } tower && tower != former ? null : "it doesn't open", 30);
        yield return driver.Until(driver.IsSceneShown);
    }

    [Step("tower floor NUMBER", "takes the player to that floor")]
    public void Jump(int floor) => BabelTower.Current.Jump(Player, floor);

    [Step("tower room LAYOUT", "takes the player into a new room of the current floor, with that layout")]
    public void Enter(string layout)
    {
        var floor = Player.RoomInfo!.Floor;
        int index = floor.RoomInfos.FindIndex(room => room is { Type: RoomType.Normal, IsAlready: false });
        if (index < 0) throw new StepException("no room is left on this floor");
        var cfg = floor.Cfg.NormalRooms.Find(room => room.Prefab == layout) ?? throw new StepException($"this floor has no {layout}");
        // The room keeps its position and takes only the new layout. The jump is given just a
        // position, so the list entry must carry the layout beforehand.
        var room = floor.RoomInfos[index] = floor.RoomInfos[index] with { Cfg = cfg };
        floor.Jump(Player, room.Position, Door.DoorPos.Down);
    }

    [Step("tower drop ID", "puts that prop at the player's feet")]
    public void Drop(int id) => Place(id, Player.Position);

    [Step("tower place ID X Y", "puts that actor into the player's room, whose middle is 0 0")]
    public void Place(int id, Vector2 position) => BabelTower.Current.ActorCfgs[id].OnGenerate(Player.RoomInfo!.Room, position);

    [Step("tower play until GOAL", "lets the robot play by keys: until a fight, cleared, a chest, the boss, the stairs or victory")]
    public IEnumerable Play(Goal goal)
    {
        var robot = new TowerRobot(driver.World, 1) { KnowsTheWay = true };
        double end = driver.World.Clock.UnscaledTime + RobotSeconds;
        // Kept because reaching the stairs shows only as a change of floor, from 2 to 3 for
        // instance.
        int floor = Player.RoomInfo!.Floor.FloorId;
        while (!IsReached(goal, floor))
        {
            if (driver.World.Clock.UnscaledTime > end) throw new StepException($"the robot is still in {Player.RoomInfo}");
            robot.Update();
            yield return null;
        }
        // Keys still held would carry over into the next step; the extra frame lets the game run
        // once with them released.
        robot.ReleaseKeys();
        yield return null;
    }

    [Step("expect tower RESULT", "until the tower has reported this, once: won or lost")]
    public Condition HasEnded(Result result) =>
        () => _results.SequenceEqual([result]) ? null : $"it reported [{string.Join(", ", _results)}]";

    static bool IsReached(Goal goal, int firstFloor)
    {
        var room = Player.RoomInfo!;
        return goal switch
        {
            Goal.Fight => !room.IsCleared,
            Goal.Cleared => room.IsCleared,
            Goal.Chest => room.Room.Object.GetInChildren<TreasuryBox>() is { IsOpened: true },
            Goal.Boss => room.Type == RoomType.Boss,
            Goal.Stairs => room.Floor.FloorId != firstFloor,
            _ => BabelTower.Current.IsWon,
        };
    }
}
