using System.IO.Compression;
using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Game;
using Script.AssetManagers;
using Script.UI.BabelTowers;
using Player = Script.UI.BabelTowers.Player;

namespace Kelvarin.Desktop.Tests;

/// <summary>The real tower without a window, a login or services. Any logged error fails the test.</summary>
public sealed class TowerGame : IDisposable
{
    readonly string _formerRoot = DataFolder.Root;
    readonly ManualTime _time = new(DateTimeOffset.Now);
    readonly List<string> _errors = [];
    int _seed;

    public TowerGame()
    {
        DataFolder.Root = Directory.CreateTempSubdirectory("kelvarin-tower-").FullName;
        string built = AppContext.BaseDirectory.Replace("Desktop.Tests", "Desktop");
        ZipFile.ExtractToDirectory(Path.Combine(built, "BuiltIn", "assets"), Path.Combine(DataFolder.Root, "Assets"));
        World = new(_time);
        Log.MessageLogged += Hear;
        Logic.Initialize();
        AssetManager.InitDatabase();
    }

    public World World { get; }

    /// <summary>What the tower has reported in this run.</summary>
    public List<bool> Results { get; } = [];

    public static BabelTower Tower => BabelTower.Current;
    public static Player Hero => Tower.Player;
    public static Room Here => Hero.RoomInfo!.Room;

    /// <summary>Starts a new run and waits until it takes keys.</summary>
    public void Open(int seed = 1)
    {
        var former = BabelTower.Instance;
        _seed = seed;
        Results.Clear();
        World.Random.Seed(seed);
        World.Input.Feed(InputEvent.FocusLost);
        (BabelTower.CurTowerIndex, BabelTower.OnGameEnd) = (1, Results.Add);
        LoadScene.Load(LoadScene.BabelTower, silent: true);
        for (int frames = 0; BabelTower.Instance == former || BabelTower.Instance?.Player is null; frames++, Thread.Sleep(1))
        {
            Assert.True(frames < 60_000, "the tower doesn't open");
            Frame(0);
        }
        Run(1);
    }

    public void Frame(double seconds = 1 / 60.0)
    {
        _time.Advance(seconds);
        World.NextFrame();
        if (_errors.Count > 0) Assert.Fail($"Seed {_seed}: {_errors[0]}");
    }

    public void Run(double seconds, double frame = 1 / 60.0)
    {
        for (double passed = 0; passed < seconds; passed += frame) Frame(frame);
    }

    public void Press(Key key)
    {
        World.Input.Feed(InputEvent.KeyDown(key));
        World.Input.Feed(InputEvent.KeyUp(key));
        Frame();
    }

    /// <summary>Places an actor in the player's room and returns it.</summary>
    public static T Place<T>(int id, Vector2 position) where T : Actor
    {
        Tower.ActorCfgs[id].OnGenerate(Here, position);
        return Here.ActorAnchor.Object.Children[^1].Get<T>()!;
    }

    /// <summary>A monster that only stands there.</summary>
    public static Monster PlaceDummy(Vector2 position)
    {
        var monster = Place<Monster>(151, position);
        monster.Get<BehaviourTree>()!.IsEnabled = false;
        return monster;
    }

    /// <summary>Drops a prop at the player's feet and presses the action key.</summary>
    public void PickUp(int id)
    {
        Place<Prop>(id, Hero.Position);
        Run(0.1);
        Press(Key.Space);
        Run(0.4);
    }

    public void Dispose()
    {
        Log.MessageLogged -= Hear;
        BabelTower.OnGameEnd = null;
        World.Dispose();
        Directory.Delete(DataFolder.Root, recursive: true);
        DataFolder.Root = _formerRoot;
    }

    void Hear(LogEntry entry)
    {
        if (entry.Type is LogType.Exception or LogType.Error) _errors.Add($"{entry.Message}\n{entry.StackTrace}");
    }
}
