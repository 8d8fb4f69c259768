namespace Kelvarin.Game.Pinball;

/// <summary>The drain below the flippers.</summary>
public sealed partial class ExitArea : TablePiece
{
    protected override void OnBallEnter(Ball ball) => ball.Kill();
}

/// <summary>A switch in a lane, which beeps.</summary>
[StoredName("PinballBar")]
public sealed partial class Bar : TablePiece
{
    protected override void OnBallEnter(Ball ball)
    {
        Play(Cfg.BibiRight);
        Flash();
    }
}

/// <summary>A spinner across a lane. It turns about its local x axis.</summary>
[StoredName("PinballFlag")]
public sealed partial class Flag : TablePiece
{
    [Stored] float _rotateTime;

    /// <summary>The part that spins; the trigger stays.</summary>
    [Stored] Transform _blade;

    Routine? _spin;

    protected override void OnBallEnter(Ball ball)
    {
        Play(Cfg.HitFlag);
        _spin?.Stop();
        _spin = Run(Spin(-0.1f * ball.Velocity.LengthSquared()));
    }

    IEnumerator<Wait> Spin(float degreesPerFrame)
    {
        for (float time = 0; time < _rotateTime; time += World.Clock.Delta)
        {
            if (World.Clock.Delta > 0) _blade.Rotate(new(degreesPerFrame, 0, 0));
            degreesPerFrame *= 1 - 0.8f * World.Clock.Delta;
            yield return Wait.Frame;
        }
    }
}

/// <summary>A lane whose light flashes once for each ball.</summary>
public sealed partial class DeploymentLight : TablePiece
{
    [Stored] public Color Bright, Dark;

    /// <summary>The flash's length in seconds.</summary>
    [Stored] public float FlaseInterval;
    [Stored] public Renderer Renderer;

    Material _material = null!;
    Tween _flash;

    protected override void OnWake()
    {
        _material = Renderer.OwnMaterial();
        _material.Set(Material.MainColor, Dark);
        _flash = this.Sequence()
            .Append(_material.ColorTo(Material.MainColor, Bright, FlaseInterval / 2))
            .Append(_material.ColorTo(Material.MainColor, Dark, FlaseInterval / 2))
            .KeepAlive().Pause();
    }

    protected override void OnBallEnter(Ball ball)
    {
        Play(Cfg.BibiRight);
        if (_material.GetColor(Material.MainColor) == Bright) return;
        if (Audio.Clip is { } own) Audio.PlayEffect(own);
        _flash.Restart();
    }
}
