namespace Kelvarin.Game.Pinball;

/// <summary>The plunger: it charges while its control is held, and shoots the lane's front ball on release.</summary>
public sealed partial class StartKicker : TablePiece
{
    const float HeadStart = 3;
    const int MinNudge = 5, MaxNudge = 20;

    /// <summary>Seconds between the repeats of the charge sound. After the first charge it is 0, and the sound plays once.</summary>
    [Stored] public float _gsInterval;

    /// <summary>The launch speed without a charge, and with a full one.</summary>
    [Stored] Vector2 _power;
    [Stored] float _powerGrownSpeed;

    /// <summary>The visible spring, with its local y along the lane.</summary>
    [Stored] Transform _kicker;

    readonly List<Ball> _balls = [];
    readonly TimerValueRef _timerKey = new();
    Routine? _onPushCor;
    Vector3 _idlePos, _idleScale;
    float _currentPower;

    public bool HasBall => _balls.Count > 0;

    public void OnPush()
    {
        // A key and a finger may both be down.
        if (_onPushCor is not null) return;
        Round.Panel.ShowPowerBar(true);
        _onPushCor = Run(Charge());
        this.AddTimer(_gsInterval, () => Play(Cfg.StartKicker), cycle: true, _timerKey);
    }

    public void OnRelease()
    {
        Round.Panel.ShowPowerBar(false);
        if (_onPushCor is null) return;
        _timerKey.Stop();
        _onPushCor.Stop();
        _onPushCor = null;
        KickBall();
        Audio.Pitch = 1;
        _gsInterval = 0;
        (_kicker.LocalPosition, _kicker.LocalScale) = (_idlePos, _idleScale);
        _currentPower = _power.X;
    }

    public void KickBall()
    {
        // Balls that appeared at one point entered in no useful order, so the front one counts as the last.
        if (_balls.MaxBy(ball => ball.Position.Z) is not { } front) return;
        foreach (var ball in _balls) ball.Velocity = new(0, 0, World.Random.Range(MinNudge, MaxNudge));
        front.Velocity = new(0, 0, _currentPower);
        front.BlinkTo(front.Position + new Vector3(0, 0, HeadStart));
        Round.Play(Cfg.Kicker);
        Flash();
    }

    protected override void OnWake()
    {
        _currentPower = _power.X;
        (_idlePos, _idleScale) = (_kicker.LocalPosition, _kicker.LocalScale);
    }

    protected override void OnBallEnter(Ball ball) => _balls.Add(ball);

    protected override void OnBallExit(Ball ball) => _balls.Remove(ball);

    IEnumerator<Wait> Charge()
    {
        while (true)
        {
            float percent = (_currentPower - _power.X) / (_power.Y - _power.X);
            Round.Panel.UpdateUiPower(percent);
            (Audio.Pitch, Audio.Volume) = (1 + percent, 0.5f);
            _currentPower = Math.Clamp(_currentPower + _powerGrownSpeed * World.Clock.Delta, _power.X, _power.Y);
            _kicker.LocalScale = _idleScale with { Y = (1 - percent) * _idleScale.Y };
            _kicker.LocalPosition = _idlePos - new Vector3(0, 0, percent);
            yield return Wait.Frame;
        }
    }
}
