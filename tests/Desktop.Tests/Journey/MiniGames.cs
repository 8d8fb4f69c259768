using Kelvarin.Desktop.Drive;
using Kelvarin.Engine;
using Kelvarin.Game.Pinball;
using Script.UI.BabelTowers;

namespace Kelvarin.Desktop.Tests;

/// <summary>Robots for the games that open in scenes of their own.</summary>
static class MiniGames
{
    /// <summary>Plays the round that is opening, and leaves it.</summary>
    public static bool PlayPinball(Phone phone, int seed)
    {
        phone.Until(() => Manager.Instance is not null);
        phone.Settle();
        var round = Manager.Instance!;
        round.SkipEffects();
        var robot = new PinballRobot(round, seed);
        while (!round.IsOver)
        {
            robot.Play();
            phone.Frame();
        }
        robot.ReleaseKeys();
        bool isWon = round.Boss.Health == 0;
        round.Leave(isWon);
        return isWon;
    }

    /// <summary>Climbs the tower that is opening to its end, however often it takes, and leaves it.</summary>
    public static void ClimbTower(Phone phone, int seed)
    {
        phone.Until(() => BabelTower.Instance?.Player is not null);
        phone.Settle();
        var robot = new TowerRobot(phone.World, seed);
        while (!BabelTower.Current.IsWon)
        {
            robot.Update();
            phone.Frame(1 / 40.0);
        }
        robot.ReleaseKeys();
        phone.Settle(210);
        phone.Feed(InputEvent.KeyDown(Key.Enter), InputEvent.KeyUp(Key.Enter));
    }
}
