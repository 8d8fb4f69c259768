using Kelvarin.Desktop.Drive;
using Kelvarin.Engine;
using Kelvarin.Tests;
using Script.UI.BabelTowers;
using static Kelvarin.Desktop.Tests.TowerGame;

namespace Kelvarin.Desktop.Tests;

public sealed class TowerRobotTests(TowerGame game) : IClassFixture<TowerGame>
{
    const double LongestRoomSeconds = 400;

    readonly Dictionary<string, float> _lostHearts = [];

    [Fact, Trait("soak", "tower")]
    public void The_robot_finishes_every_run_and_wins_about_half_without_dying()
    {
        int count = int.TryParse(Environment.GetEnvironmentVariable("KELVARIN_RUNS"), out int given) ? given : Soak.Count(2, 200);
        var runs = Enumerable.Range(0, count).Select(run => Play(unchecked(Soak.Seed + run))).ToList();
        double flawless = runs.Count(run => run.FloorOfFirstDeath == 0) / (double)count;

        var firstDeaths = Enumerable.Range(1, Tower.FloorMax).Select(floor => runs.Count(run => run.FloorOfFirstDeath == floor));
        Console.WriteLine($"{flawless:P0} of {count} runs without a death, {runs.Average(run => run.Seconds) / 60:0.0} minutes each");
        Console.WriteLine($"first deaths by floor: {string.Join(", ", firstDeaths)}");
        Console.WriteLine($"hearts lost a run: {string.Join(", ", _lostHearts.Select(lost => $"{lost.Key} {lost.Value / count:0.0}"))}");
        if (count >= 200) Assert.InRange(flawless, 0.35, 0.65);
    }

    (int FloorOfFirstDeath, double Seconds) Play(int seed)
    {
        game.Open(seed);
        var robot = new TowerRobot(game.World, seed);
        var clock = game.World.Clock;
        var (room, enteredAt, health, floorOfFirstDeath) = (Here, 0.0, Hero.Health, 0);
        while (!Tower.IsWon)
        {
            robot.Update();
            game.Frame(1 / 40.0);
            if (Here != room) (room, enteredAt) = (Here, clock.SceneTime);
            if (clock.SceneTime > enteredAt + LongestRoomSeconds || clock.SceneTime > 3600)
                Assert.Fail($"Seed {seed}: stuck at {Hero.Position} in {room.RoomInfo}, with {room.Monsters.Count} monsters");

            int floor = room.RoomInfo.Floor.FloorId;
            string place = $"{room.RoomInfo.Type} {floor}";
            if (Hero.Health < health) _lostHearts[place] = _lostHearts.GetValueOrDefault(place) + health - Hero.Health;
            health = Hero.Health;
            if (!Hero.IsAlive && floorOfFirstDeath == 0) floorOfFirstDeath = floor;
            if (clock.Frame % 8 == 0) CheckActors(seed);
        }

        robot.ReleaseKeys();
        game.Run(3.5);
        game.Press(Key.Enter);
        Assert.Equal([true], game.Results);
        return (floorOfFirstDeath, clock.SceneTime);
    }

    /// <summary>An actor that went into the pool twice is an error of the tower itself, which fails the frame.</summary>
    static void CheckActors(int seed)
    {
        foreach (var actor in Here.Monsters.Append<Actor>(Hero))
        {
            if (actor.Object.Parent != Here.ActorAnchor.Object) Assert.Fail($"Seed {seed}: {actor} is used elsewhere too");
            var position = actor.Position;
            bool isInside = Math.Max(Math.Abs(position.X), Math.Abs(position.Y)) < 5.5f && Tower.PathFinder.Grid.IsWalkable(position);
            if (!isInside) Assert.Fail($"Seed {seed}: {actor} is in a wall, at {position} in {Here.RoomInfo}");
        }
        Assert.Distinct(Here.Monsters);
        Assert.Distinct(Tower.InUsedAmmo);
        Assert.DoesNotContain(Tower.InUsedAmmo, ammo => !ammo.IsAlive || !ammo.Object.IsActiveInTree);
    }
}
