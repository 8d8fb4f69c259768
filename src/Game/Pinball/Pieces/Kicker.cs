namespace Kelvarin.Game.Pinball;

/// <summary>Guards an outlane: it catches balls on its board and kicks them back into play, once in a round.</summary>
public sealed partial class Kicker : TablePiece, IInterruptedable
{
    const float WaitSeconds = 2.5f, ReturnShare = 0.8f;

    /// <summary>Its child "WallCollider" blocks the lane.</summary>
    [Stored] Transform _boardTrans;
    [Stored] float _jumpHeight, _kickPower, _flashInterval;
    [Stored] Renderer _noticeRenderer;
    [Stored] Color _bright, _dark;

    readonly List<Ball> _balls = [];
    readonly TimerValueRef _kickBallTimer = new();
    FlashingLight _light = null!;

    public void KickBall()
    {
        var jump = new Vector3(0, 0, _jumpHeight);
        foreach (var ball in _balls)
        {
            ball.Velocity = new(0, 0, _kickPower);
            ball.BlinkTo(ball.Position + jump);
        }
        _balls.Clear();
        Play(Cfg.Kicker);
        Flash();

        var rest = Transform.LocalPosition;
        Transform.LocalPosition = rest + jump;
        Run(Approach(Transform, rest, ReturnShare));
        Run(Approach(_boardTrans, _boardTrans.LocalPosition + jump, ReturnShare));
        _light.Stop();
        // An unlit lane tells the player that it is open now.
        _noticeRenderer.IsEnabled = false;
        _boardTrans.Object.Find("WallCollider")!.IsActive = false;
        Get<Collider>()!.IsEnabled = false;
    }

    public void LightFlashing() => _light.Start();

    public void OnBallReset()
    {
        if (!_kickBallTimer.IsInRunning) return;
        _kickBallTimer.Stop();
        _balls.Clear();
        _light.Stop();
    }

    protected override void OnWake() => _light = new(_noticeRenderer, _bright, _dark, _flashInterval);

    protected override void OnFirstFrame() => Round.Register(this);

    protected override void OnBallEnter(Ball ball)
    {
        if (!_balls.Contains(ball)) _balls.Add(ball);
        if (_kickBallTimer.IsInRunning) return;
        LightFlashing();
        this.AddTimer(WaitSeconds, KickBall, valueRef: _kickBallTimer);
    }
}
