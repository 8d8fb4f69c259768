namespace Kelvarin.Game.Fight;

/// <summary>The aim in the middle of the screen. Its frame closes in on the monster, in series of three, while that is in sight.</summary>
public sealed partial class FightSnipe : Component
{
    const int LoopTimes = 3, Blinks = 3;
    const float ClosedScale = 0.3f, GlowDelay = 0.1f;

    [Stored] public RectTransform FrameOne;

    /// <summary>The frame, a glow around it, and the point that stays.</summary>
    [Stored] public Image FrameImgOne, FrameImgTwo, FrameImgThree;

    /// <summary>Seconds in which the frame closes, and in which the pictures fade.</summary>
    [Stored] public float Speed = 0.3f, SpeedTwo = 0.12f;

    int _nowCount;
    bool _isPulsing;
    Tween _pulse;

    /// <summary>Begins a series, unless a pulse is still running.</summary>
    public void PlayAnimation()
    {
        if (_nowCount > 0 || _isPulsing) return;
        _nowCount = LoopTimes;
        Pulse();
    }

    /// <summary>Lets the running pulse end.</summary>
    public void StopAnimation() => _nowCount = 0;

    protected override void OnWake()
    {
        FrameImgOne.Color = FrameImgOne.Color.WithAlpha(0);
        FrameImgTwo.Color = FrameImgTwo.Color.WithAlpha(0);
        _pulse = this.Sequence()
            .Insert(0, FrameOne.ScaleTo(ClosedScale, Speed))
            .Insert(GlowDelay, FrameImgTwo.FadeTo(0, SpeedTwo))
            .Insert(Speed, FrameImgOne.FadeTo(0, SpeedTwo).Repeat(Blinks))
            .Insert(Speed, FrameImgThree.FadeTo(1, SpeedTwo))
            .OnComplete(Pulse).KeepAlive().Pause();
    }

    void Pulse()
    {
        _isPulsing = _nowCount > 0;
        if (!_isPulsing) return;
        _nowCount--;
        FrameOne.LocalScale = Vector3.One;
        foreach (var image in (ReadOnlySpan<Image>)[FrameImgOne, FrameImgTwo, FrameImgThree]) image.Color = image.Color.WithAlpha(1);
        _pulse.Restart(fromHere: true);
    }
}
