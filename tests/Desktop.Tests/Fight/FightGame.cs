using Kelvarin.Desktop.Drive;
using Kelvarin.Engine;
using Kelvarin.Game;
using Kelvarin.Game.Fight;
using Kelvarin.Rules;
using Logics.Gates;
using NetMsg.Dragon;
using NetMsg.Map;
using Script.AssetManagers;

namespace Kelvarin.Desktop.Tests;

/// <summary>Real fights without a window, by a player who is logged in.</summary>
public sealed class FightGame : IDisposable
{
    /// <summary>One that doesn't change the fight. It is random at birth.</summary>
    const int GoldCharacter = 2;

    readonly Phone _phone = new();

    public FightGame()
    {
        bool isLoaded = false;
        Load();
        _phone.Until(() => isLoaded);

        Fighter.CharacterId = GoldCharacter;

        async void Load()
        {
            await Player.Current.Map.LoadFightersAsync();
            isLoaded = true;
        }
    }

    public World World => _phone.World;

    public static FightManager Fight => Loader.Fight;
    public static Map Map => Player.Current.Map;
    public static Dragon Fighter => Map.GetFighter((int)FighterPos.Centre)!;

    /// <summary>Ends in the count-down.</summary>
    /// <param name="health">That of the dragon; full by default.</param>
    public void Open(int monster, int seed = 1, TargetReward reward = TargetReward.None, int? health = null)
    {
        World.Enter();
        // Time for the first shot not to be taken for the second half of a double click.
        Run(1, frame: 0.3);
        var former = Loader.Instance;
        Map.BeginFight(new TargetInfo(monster, 0, 0, reward));

        // The former fight stores the dragon's health when it is destroyed.
        _phone.Until(() => former is not { IsDestroyed: false }, frame: 0);
        Fighter.NowHp = health ?? Fighter.HpMax;
        // Loading takes as many frames as it takes. So that the same seed means the same fight, no time passes meanwhile.
        World.Random.Seed(seed);
        _phone.Until(() => Loader.Instance is { Manager.State: FightState.Wait } fight && fight != former
            && World.Part<KeyFocus>().Top is not LoadScene, frame: 0);
        World.Random.Seed(seed);
    }

    public void Run(double seconds, double frame = 1 / 60.0)
    {
        for (double passed = 0; passed < seconds; passed += frame) _phone.Frame(frame);
    }

    /// <summary>Returns to the phone. The dragon's health is then stored.</summary>
    public void Leave()
    {
        LoadScene.Load(LoadScene.MainScene, silent: true);
        Until(() => HomePage.Instance is not null && Loader.Instance is null);
    }

    public void Until(Func<bool> isDone) => _phone.Until(isDone);

    /// <summary>Puts a new dragon of that kind and level into the centre slot.</summary>
    public void Raise(int kind, int level)
    {
        World.Enter();
        var dragons = Player.Current.Dragons;
        _phone.Command($"adddragon 小灯 {kind} {level}");
        _phone.Wait(async CoroutineTask () => await Gate.SendAsync(new GetDragonsQ(), block: false));
        int id = dragons.DragonDict.Keys.Max();
        _phone.Command($"fighter 小灯 Centre {id}");
        Until(() => Map.Info!.Fighters[(int)FighterPos.Centre] == id);
        Fighter.CharacterId = GoldCharacter;
    }

    /// <summary>Lets a robot fight to the end, and returns whether it has won.</summary>
    internal bool Play(float skill, int seed)
    {
        var robot = new FightRobot(World, seed, skill);
        while (Fight.State != FightState.End)
        {
            robot.Update();
            _phone.Frame();
        }
        robot.LetGo();
        return Fight.MonsterFightActor.Hp == 0;
    }

    public void Dispose() => _phone.Dispose();
}
