namespace Kelvarin.Game.Pinball;

/// <summary>Swallows a ball, and has another wormhole shoot it out.</summary>
public sealed partial class Wormhole : TablePiece
{
    const float ExitScatter = 2;

    /// <summary>The exits. Of several, the last is a spare that is never chosen.</summary>
    [Stored] Wormhole[] _wormholes = [];

    /// <summary>In world space, outside the trigger.</summary>
    [Stored] Vector3 _outPos;
    [Stored] Vector3 _outVelocity;
    [Stored] Renderer _meshRenderer;
    [Stored] Color _bright, _dark;
    [Stored] float _flashInterval;

    FlashingLight _light = null!;
    Transform _wormholeTF = null!;
    Routine? _recoil;

    public void ShootBall(Ball ball)
    {
        Recoil();
        ball.BlinkTo(_outPos);
        ball.Velocity = _outVelocity + Scatter(ExitScatter);
    }

    public void LightFlashing() => _light.Start();

    protected override void OnWake()
    {
        _light = new(_meshRenderer, _bright, _dark, _flashInterval);
        _wormholeTF = Object.Find(nameof(Wormhole))!.Transform;
    }

    protected override async void OnBallEnter(Ball ball)
    {
        ball.Freeze(this, show: false);
        LightFlashing();
        Play(Cfg.EnterWormhole);
        Recoil();
        await PlayToEnd(Cfg.OutWormhole);
        ball.Thaw(this);
        _wormholes[World.Random.Next(_wormholes.Length - 1)].ShootBall(ball);
        _light.Stop();
    }

    void Recoil()
    {
        Flash();
        _wormholeTF.LocalPosition = -Vector3.UnitZ;
        _recoil?.Stop();
        _recoil = Run(Approach(_wormholeTF, default, 0.1f));
    }
}

/// <summary>Swallows a ball and spits it out again.</summary>
public sealed partial class Blackhole : TablePiece
{
    [Stored] float _randomRant;
    [Stored] Vector3 _kickVelocity;

    /// <summary>In world space.</summary>
    [Stored] Vector3 _kickPos;

    protected override async void OnBallEnter(Ball ball)
    {
        ball.Freeze(this, show: false);
        ball.BlinkTo(Transform.Position);
        Flash();
        await PlayToEnd(Cfg.EnterBlackhole);
        ball.Thaw(this);
        ball.BlinkTo(_kickPos);
        ball.Velocity = _kickVelocity + Scatter(_randomRant);
        Flash();
    }
}

/// <summary>Swallows a ball, shoots it out, and then hatches one more.</summary>
[StoredName("PinballIncubator")]
public sealed partial class Incubator : TablePiece
{
    const float ExitScatter = 2;

    /// <summary>In world space, outside the trigger.</summary>
    [Stored] Vector3 _outPos;
    [Stored] Vector3 _outVelocity;

    /// <summary>Seconds from the first ball to the extra one.</summary>
    [Stored] float _launchInterval;
    [Stored] Renderer _meshRenderer;
    [Stored] Color _bright, _dark;
    [Stored] float _flashInterval;

    FlashingLight _light = null!;

    public void ShootBall(Ball ball, string clip)
    {
        ball.BlinkTo(_outPos);
        ball.Velocity = _outVelocity + Scatter(ExitScatter);
        Play(clip);
        Flash();
    }

    public void LightFlashing() => _light.Start();

    protected override void OnWake() => _light = new(_meshRenderer, _bright, _dark, _flashInterval);

    protected override async void OnBallEnter(Ball ball)
    {
        ball.Freeze(this, show: false);
        LightFlashing();
        await PlayToEnd(Cfg.EnterWormhole);
        ball.Thaw(this);
        ShootBall(ball, Cfg.OutWormhole);
        await this.Delay(_launchInterval);
        ShootBall(Round.AllocBall(), Cfg.OutWormhole);
        _light.Stop();
    }
}
