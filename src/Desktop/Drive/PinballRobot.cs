using System.Numerics;
using Kelvarin.Engine;
using Kelvarin.Game.Pinball;

namespace Kelvarin.Desktop.Drive;

/// <summary>
/// Plays a round of pinball by keys, as a casual player would: one ball at a time, no cradling, no reset button, and every press up to
/// 60 ms early or late. It leaves the shop at once and stops at any other dialog.
/// </summary>
sealed class PinballRobot
{
    const float MaxError = 0.06f, HoldSeconds = 0.16f, LookAhead = 0.1f;

    /// <summary>What a player has learnt about the table: a blade's reach, and gravity across and along a blade at rest.</summary>
    const float Reach = 3.5f, Clearance = 0.95f, FallAcceleration = 26, RollAcceleration = 14;

    readonly Manager _round;
    readonly Random _random;
    readonly Finger _plunger = new(Key.Space), _confirm = new(Key.Enter);
    readonly Hand[] _hands;

    /// <summary>Create it while the flippers are at rest.</summary>
    public PinballRobot(Manager round, int seed)
    {
        (_round, _random) = (round, new Random(seed));
        _hands = [new(new(Key.Left), round.LeftFlipper.Transform), new(new(Key.Right), round.RightFlipper.Transform)];
    }

    /// <summary>If false, it only launches balls and lets them drain.</summary>
    public bool Flips { get; init; } = true;

    double Now => _round.World.Clock.UnscaledTime;

    /// <summary>Call it before each frame.</summary>
    public void Play()
    {
        bool isShopOpen = _round.IsPaused && _round.Panel.Messages.ShowType == MsgboxShowType.Store;
        if (isShopOpen && _confirm.IsFree) _confirm.Plan(Now + 0.5, 0.05);
        if (!_round.IsPaused && _plunger.IsFree && _round.Balls.TrueForAll(IsWaiting)) _plunger.Plan(Now + 0.5, Any(0.2f, 1.1f));
        foreach (var hand in _hands)
        {
            if (Flips && hand.Finger.IsFree) Watch(hand);
            hand.Finger.Move(_round.World.Input, Now);
        }
        _plunger.Move(_round.World.Input, Now);
        _confirm.Move(_round.World.Input, Now);
    }

    public void ReleaseKeys()
    {
        foreach (var finger in (Finger[])[_plunger, _confirm, _hands[0].Finger, _hands[1].Finger]) finger.Lift(_round.World.Input);
    }

    /// <summary>Whether the ball is at the bottom of the plunger lane.</summary>
    public bool IsWaiting(Ball ball) =>
        _round.StartKicker.Transform.ToLocalPoint(ball.Position) is { X: > -0.6f, Z: < 3 } && !ball.IsFrozen;

    void Watch(Hand hand)
    {
        foreach (var ball in _round.Balls)
        {
            if (ball.IsFrozen || SecondsToShot(hand, ball) is not (< LookAhead and var seconds)) continue;
            hand.Finger.Plan(Now + seconds + Any(-MaxError, MaxError) - 0.03, HoldSeconds);
            hand.Aim = Any(1.3f, 2.6f);
            return;
        }
    }

    /// <summary>Until the ball lands on the blade, or has rolled to the place from which to shoot; null if it does neither.</summary>
    static float? SecondsToShot(Hand hand, Ball ball)
    {
        var (place, velocity) = (hand.ToBlade(ball.Position - hand.Pivot), hand.ToBlade(ball.Velocity));
        float height = place.Y - Clearance;
        if (height < -0.6f || place.X > Reach + 6) return null;
        if (height < 0.5f && MathF.Abs(velocity.Y) < 5)
            return place.X < Reach ? SecondsToCover(hand.Aim - place.X, velocity.X, RollAcceleration) : null;
        float seconds = SecondsToCover(height, -velocity.Y, FallAcceleration);
        return velocity.Y < 0 && place.X + velocity.X * seconds is > 0.6f and < Reach ? seconds : null;
    }

    static float SecondsToCover(float distance, float speed, float acceleration) =>
        distance <= 0 ? 0 : (MathF.Sqrt(speed * speed + 2 * acceleration * distance) - speed) / acceleration;

    float Any(float min, float max) => float.Lerp(min, max, _random.NextSingle());

    sealed class Hand(Finger finger, Transform blade)
    {
        readonly Vector3 _along = blade.Right, _across = blade.Forward * MathF.Sign(blade.Forward.Z);

        public Finger Finger => finger;
        public Vector3 Pivot { get; } = blade.Position;

        /// <summary>The distance from the pivot at which the next rolling ball is shot.</summary>
        public float Aim { get; set; } = 2;

        public Vector2 ToBlade(Vector3 vector) => new(Vector3.Dot(vector, _along), Vector3.Dot(vector, _across));
    }

    sealed class Finger(Key key)
    {
        double _pressAt, _releaseAt;
        bool _isDown;

        public bool IsFree { get; private set; } = true;

        public void Plan(double at, double seconds) => (_pressAt, _releaseAt, IsFree) = (at, at + seconds, false);

        public void Move(Input input, double now)
        {
            if (IsFree || now < _pressAt) return;
            if (_isDown && now >= _releaseAt) Lift(input);
            else if (!_isDown)
            {
                input.Feed(InputEvent.KeyDown(key));
                _isDown = true;
            }
        }

        public void Lift(Input input)
        {
            if (_isDown) input.Feed(InputEvent.KeyUp(key));
            (_isDown, IsFree) = (false, true);
        }
    }
}
