namespace Kelvarin.Game.Pinball;

/// <summary>Throws a ball back at a fixed speed, and pays.</summary>
public sealed partial class Bumper : TablePiece
{
    [Stored] float _outSpeed, _randomRant, _jumpHeight, _jumpRant;
    [Stored] int _gold;

    /// <summary>The model, which dips when it is hit.</summary>
    [Stored] Transform _cap;

    Vector3 _upPosition;
    Routine? _rise;

    protected override void OnWake() => _upPosition = _cap.LocalPosition;

    protected override void OnBallExit(Ball ball)
    {
        Play(Cfg.HitBumber);
        Pay(_gold);
        Flash();
        _cap.LocalPosition = _upPosition - new Vector3(0, _jumpHeight, 0);
        _rise?.Stop();
        _rise = Run(Approach(_cap, _upPosition, _jumpRant));
        ball.Velocity = Direction(ball.Velocity + Scatter(_randomRant)) * _outSpeed;
    }
}

/// <summary>A slingshot: a trigger in front of a wall.</summary>
public sealed partial class Rebound : TablePiece
{
    [Stored] Vector3 _boundDir;
    [Stored] float _power, _randomRant;

    protected override void OnBallEnter(Ball ball)
    {
        Play(Cfg.HitRebound);
        Flash();
        ball.Velocity = Direction(Direction(_boundDir) + Direction(ball.Velocity) + Scatter(_randomRant)) * _power;
    }
}

/// <summary>Gives a small push to a ball that bounces off it.</summary>
[StoredName("PinballStage")]
public sealed partial class Stage : TablePiece
{
    [Stored] Vector3 _speedPlus;

    protected override void OnBallExit(Ball ball)
    {
        Flash();
        ball.Velocity += Direction(_speedPlus) * 2;
    }
}

/// <summary>Changes a ball's velocity in every physics step in which it is inside the trigger, or once when it collides.</summary>
public sealed partial class SpeedShifter : TablePiece, IContactStay
{
    [Stored] public Vector3 PlusSpeed;
    [Stored] public float MultSpeed = 1;

    public void OnContactStay(Contact contact)
    {
        if (contact.IsTrigger && Ball.Of(contact) is { } ball) Shift(ball);
    }

    protected override void OnBallEnter(Ball ball) => Shift(ball);

    void Shift(Ball ball) => ball.Velocity = (ball.Velocity + PlusSpeed) * MultSpeed;
}
