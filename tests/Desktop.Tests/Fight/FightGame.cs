using Kelvarin.Desktop.Drive;
using Kelvarin.Engine;
using Kelvarin.Game;
using Kelvarin.Game.Fight;
using Kelvarin.Rules;
using NetMsg.Map;
using Script.AssetManagers;

namespace Kelvarin.Desktop.Tests;

/// <summary>Real fights without a window, by a player who is logged in.</summary>
public sealed class FightGame : IDisposable
{
    readonly Phone _phone = new();

    public FightGame()
    {
        bool isLoaded = false;
        Load();
        _phone.Until(() => isLoaded);

        async void Load()
        {
            int centre = (await Player.Current.Map.GetMapFightersAsync())[(int)FighterPos.Centre];
            await Player.Current.Dragons.CheckDragonSynchronized(centre);
            isLoaded = true;
        }
    }

    public World World => _phone.World;

    public static FightManager Fight => Loader.Fight;
    public static Map Map => Player.Current.Map;
    public static Dragon Dragon => Map.GetFighter((int)FighterPos.Centre)!;

    /// <summary>Ends in the count-down.</summary>
    public void Open(int monster, int seed = 1, TargetReward reward = TargetReward.None)
    {
        var former = Loader.Instance;
        World.Random.Seed(seed);
        World.Input.Feed(InputEvent.Move(Screen.Area.Size / 2));
        Map.BeginFight(new TargetInfo(monster, 0, 0, reward));
        _phone.Until(() => Loader.Instance is { Manager.State: FightState.Wait } fight && fight != former);
    }

    public void Run(double seconds, double frame = 1 / 60.0)
    {
        for (double passed = 0; passed < seconds; passed += frame) _phone.Frame(frame);
    }

    public void Until(Func<bool> isDone) => _phone.Until(isDone);

    /// <summary>Lets a robot fight to the end. Returns the seconds that were left, or null for a defeat.</summary>
    internal double? Play(float skill, int seed)
    {
        var robot = new FightRobot(World, seed, skill);
        double start = World.Clock.Time;
        while (Fight.State != FightState.End)
        {
            robot.Update();
            _phone.Frame();
        }
        return Fight.MonsterFightActor.Hp == 0 ? Fight.FightCfg.Countdown + Fight.FightCfg.FightTime - (World.Clock.Time - start) : null;
    }

    public void Dispose() => _phone.Dispose();
}
