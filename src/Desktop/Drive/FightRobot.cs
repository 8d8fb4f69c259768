using System.Numerics;
using Kelvarin.Engine;
using Kelvarin.Game.Fight;

namespace Kelvarin.Desktop.Drive;

/// <summary>
/// Fights by captured mouse, with a person's limits: it acts on what it saw a fifth of a second ago, moves the mouse no faster than a hand
/// does, aims beside the monster by up to some degrees, and pauses between clicks.
/// </summary>
/// <param name="skill">From 0, somebody's first fight, to 1, somebody with practice.</param>
sealed class FightRobot(World world, int seed, float skill = 0.5f)
{
    const double ReactionSeconds = 0.2;

    /// <summary>Mouse units for each degree of the view, as in <see cref="Gyroscope"/> at its lowest sensitivity.</summary>
    const float UnitsPerDegree = 10;

    readonly Random _random = new(seed);
    readonly Queue<(double Time, Vector3 Position)> _seen = [];
    Vector2 _miss;
    double _nextClick, _nextMiss;
    bool _isPressed;

    /// <summary>Seconds by which it aims ahead of a moving monster; a beginner doesn't.</summary>
    float Lead => float.Lerp(0, 0.5f, skill);

    float HandSpeed => float.Lerp(900, 2400, skill);
    float LargestMiss => float.Lerp(7, 2, skill);

    /// <summary>Call it before every frame.</summary>
    public void Update()
    {
        double now = world.Clock.Time;
        float seconds = Math.Max(world.Clock.Delta, 1 / 120f);
        LetGo();

        // It knows its own movement at once, but the monster's only late.
        _seen.Enqueue((now, Loader.Fight.MonsterFightActor.Transform.Position));
        while (_seen.Count > 1 && _seen.Peek().Time < now - ReactionSeconds) _seen.Dequeue();
        var (seenAt, seen) = _seen.Peek();
        var pace = now > seenAt ? (_seen.Last().Position - seen) / (float)(now - seenAt) : default;
        var error = ErrorOf(seen + pace * Lead);
        if (now >= _nextMiss)
        {
            _miss = new Vector2(_random.NextSingle() - 0.5f, _random.NextSingle() - 0.5f) * 2 * LargestMiss;
            _nextMiss = now + 0.4 + _random.NextDouble();
        }

        // A hand approaches its goal, and slows down before it.
        var way = (error + _miss) * UnitsPerDegree * Math.Min(1, 5 * seconds);
        float reach = HandSpeed * seconds;
        if (way.Length() > reach) way *= reach / way.Length();
        Feed(InputEvent.MouseMovement(way));

        if (now < _nextClick || error.Length() > 9) return;
        Feed(InputEvent.Press(Screen.Area.Center));
        _isPressed = true;
        _nextClick = now + float.Lerp(1.1f, 0.45f, skill) * (0.7 + 0.6 * _random.NextDouble());
    }

    /// <summary>Releases the mouse. Call it when the robot stops, or the next press is ignored.</summary>
    public void LetGo()
    {
        if (_isPressed) Feed(InputEvent.Release(Screen.Area.Center));
        _isPressed = false;
    }

    /// <summary>Degrees to the right and upwards from the line of sight.</summary>
    Vector2 ErrorOf(Vector3 target)
    {
        var camera = world.Part<Cameras>().Main!.Transform;
        var seen = Vector3.Transform(target - camera.Position, Quaternion.Inverse(camera.Rotation));
        float across = MathF.Atan2(seen.X, seen.Z), up = MathF.Atan2(seen.Y, new Vector2(seen.X, seen.Z).Length());
        return new Vector2(across, up) * (180 / MathF.PI);
    }

    void Feed(InputEvent input) => world.Input.Feed(input);
}
