using System.Numerics;
using Kelvarin.Engine;
using Script.UI.BabelTowers;

namespace Kelvarin.Desktop.Drive;

/// <summary>
/// Plays the tower by keys, with a person's limits: it acts on what it saw a quarter of a second ago, misjudges where things are and
/// where they fly, changes its keys eight times a second in a fight, and now and then forgets to shoot.
/// </summary>
sealed class TowerRobot(World world, int seed)
{
    const float DecisionSeconds = 0.125f, LookAheadSeconds = 0.6f, LapseChance = 0.15f;

    static readonly Vector2[] _moves =
    [
        new(0, 0), new(1, 0), new(-1, 0), new(0, 1), new(0, -1), new(1, 1), new(1, -1), new(-1, 1), new(-1, -1),
    ];

    readonly Random _random = new(seed);
    readonly RobotEyes _eyes = new(new Random(seed + 1));
    readonly RobotErrands _errands = new(new Random(seed + 2));
    readonly HashSet<Key> _held = [];
    readonly List<Vector2> _path = [];
    double _nextDecision;
    Vector2 _move;

    /// <summary>Walks straight to each boss, which a person can't find on the map.</summary>
    public bool KnowsTheWay { get => _errands.KnowsTheWay; init => _errands.KnowsTheWay = value; }

    static BabelTower Tower => BabelTower.Current;
    static Player Player => Tower.Player;

    /// <summary>Call it before every frame. After a death it presses the key that returns to the spawn room.</summary>
    public void Update()
    {
        double now = world.Clock.Time;
        if (now < _nextDecision) return;

        // Without enemies a person has the leisure for small steps.
        _nextDecision = now + (Player.RoomInfo!.IsCleared ? DecisionSeconds / 3 : DecisionSeconds) - 0.001;
        if (!Player.IsAlive)
        {
            ReleaseKeys();
            Tap(Key.R);
            return;
        }

        _eyes.Look(Player.RoomInfo!.Room, now);
        if (Player.RoomInfo.IsCleared) RunErrand();
        else Fight();
    }

    public void ReleaseKeys()
    {
        foreach (var key in _held.ToArray()) Hold(key, false);
    }

    void Fight()
    {
        if (Player.CurWeapon != Player.Weapons.MaxBy(RobotErrands.WorthOf)) Tap(Key.Q);
        if (_eyes.NearestMonster(Player.Position) is not { } monster)
        {
            Hold(Key.Space, false);
            Steer(Player.Position);
            return;
        }

        var way = monster - Player.Position;
        float distance = way.Length();
        bool isInSight = !world.Part<Physics2D>().CircleCast(Player.Position, 0.2f, way, distance, out _, Layers.Mask("Wall"));
        Hold(Key.Space, isInSight && _random.NextSingle() > LapseChance);

        if (_errands.UrgentSupply() is { } supply) Steer(supply);
        else if (!isInSight || distance > 4.5f) Steer(monster);
        else Steer(distance < 3 ? Player.Position * 0.7f - way / distance : Player.Position * 0.9f);
    }

    void RunErrand()
    {
        Hold(Key.Space, false);
        var (goal, usesKey) = _errands.Next();
        if (usesKey) Tap(Key.Space);
        Steer(goal);
    }

    /// <summary>Takes the one of the nine key positions that best avoids the dangers and nears the goal.</summary>
    void Steer(Vector2 goal)
    {
        var from = Player.Position;
        Tower.PathFinder.FindPath(from, goal, 0.4f, _path);

        // The path's end is left out, because a door lies beyond the grid.
        var next = _path.Skip(1).SkipLast(1).FirstOrDefault(corner => Vector2.Distance(from, corner) > 0.3f, goal);
        var wish = Vector2.Distance(from, next) < 0.3f ? default : Vector2.Normalize(next - from);
        _move = _moves.MinBy(move => CostOf(move, wish));
        Hold(Key.D, _move.X > 0);
        Hold(Key.A, _move.X < 0);
        Hold(Key.W, _move.Y > 0);
        Hold(Key.S, _move.Y < 0);
    }

    float CostOf(Vector2 move, Vector2 wish)
    {
        var direction = move == default ? move : Vector2.Normalize(move);
        float cost = Vector2.Distance(direction, wish) + (move == _move ? 0 : 0.1f) + _random.NextSingle() * 0.2f;
        float room = Player.Speed * LookAheadSeconds;
        int walls = Tower.PathFinder.ObstacleMask;
        if (move != default && world.Part<Physics2D>().CircleCast(Player.Position, 0.28f, direction, room, out var hit, walls))
            room = hit.Distance;

        // A door is opened by walking against the wall, but no other wall is worth it.
        bool isAtEdge = Math.Max(Math.Abs(Player.Position.X), Math.Abs(Player.Position.Y)) > 4.7f;
        if (room < 0.2f && !(isAtEdge && Player.RoomInfo!.IsCleared)) cost += 1.5f;

        for (float seconds = 0.1f; seconds <= LookAheadSeconds + 0.01f; seconds += 0.1f)
        {
            var position = Player.Position + direction * Math.Min(Player.Speed * seconds, room);
            cost += _eyes.DangerAt(position, world.Clock.Time + seconds) * 4 * (1 - seconds);
        }
        return cost;
    }

    void Hold(Key key, bool isHeld)
    {
        if (isHeld ? _held.Add(key) : _held.Remove(key)) world.Input.Feed(isHeld ? InputEvent.KeyDown(key) : InputEvent.KeyUp(key));
    }

    void Tap(Key key)
    {
        Hold(key, true);
        Hold(key, false);
    }
}
