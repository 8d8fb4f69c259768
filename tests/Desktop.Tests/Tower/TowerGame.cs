using System.Numerics;
using Kelvarin.Engine;
using Kelvarin.Game;
using Script.UI.BabelTowers;
using Player = Script.UI.BabelTowers.Player;

namespace Kelvarin.Desktop.Tests;

/// <summary>The tower, played without a window.</summary>
public sealed class TowerGame : OfflineGame
{
    /// <summary>What the tower has reported in this run.</summary>
    public List<bool> Results { get; } = [];

    public static BabelTower Tower => BabelTower.Current;
    public static Player Hero => Tower.Player;
    public static Room Here => Hero.RoomInfo!.Room;

    /// <summary>Starts a new run and waits until it takes keys.</summary>
    public void Open(int seed = 1)
    {
        World.Enter();
        var former = BabelTower.Instance;
        Seed = seed;
        Results.Clear();
        World.Random.Seed(seed);
        World.Input.Feed(InputEvent.FocusLost);
        World.Input.Feed(InputEvent.FocusGained);
        (BabelTower.CurTowerIndex, BabelTower.OnGameEnd) = (1, Results.Add);
        LoadScene.Load(LoadScene.BabelTower, silent: true);
        WaitUntil(() => BabelTower.Instance != former && BabelTower.Instance?.Player is not null, "the tower doesn't open");
        Run(1);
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

    public override void Dispose()
    {
        BabelTower.OnGameEnd = null;
        base.Dispose();
    }
}
