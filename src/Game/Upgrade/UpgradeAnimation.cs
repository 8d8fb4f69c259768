namespace Kelvarin.Game;

/// <summary>
/// The level emblem and its celebration: the dial charges, a triangle turns into place, and the new level appears. The template holds
/// the state before the animation; its last frame is the emblem at rest.
/// </summary>
public partial class UpgradeAnimation : Component
{
    const float PopTime = 0.05f, PopScale = 1.3f, RiseHeight = 35, OrbitDelay = 0.1f, SparkleTime = 0.3f;

    /// <summary>Seconds for each opening step, the core, the charging arcs, the triangles, the rings and the final fade.</summary>
    [Stored] public float OneTime, TwoTime, TreeTime, FourTime, FiveTime, SixTime;
    [Stored] public Label SysNowLvl;
    [Stored] public SceneObject LevelDesc, TreeGo;

    // Optional decoration that the timeline leaves alone.
    [Stored] public float SevenTime;
    [Stored] public Button? MaskButton;
    [Stored] public Label? DetailTaskText;
    [Stored] public SceneObject? TaskDetailHint, FinishTask, TitleGO;
    [Stored] public GiftPanel? GiftPanel;

    /// <summary>The glow, the dial, the flash and the core.</summary>
    [Stored] Image _effect01, _effect02, _effect03, _blackhole;

    /// <summary>The two charging arcs, the inner ring, the orbit and the sparkles.</summary>
    [Stored] Image _effect04One, _effect04Two, _effect05, _effect06, _effect07;

    /// <summary>The arrow that rises and fades, and the plate that carries the level.</summary>
    [Stored] Image _triangle01, _triangle02;
    [Stored] ParticleSystem _rays, _confetti;
    [Stored, Sound] string _chargeSound = "", _burstSound = "";
    [Stored] UpgradeManager _manager;

    Tween _animSeq;

    /// <summary>Separate from the timeline, so that jumping to the last frame sets off no fireworks.</summary>
    Tween _burstSeq;

    /// <summary>True from <see cref="Play"/> until the burst.</summary>
    public bool IsCharging => _burstSeq.IsPlaying;

    float ChargeTime => 3 * OneTime + TwoTime + TreeTime;

    public UpgradeAnimation Initialize()
    {
        _animSeq = CombineAnim().KeepAlive().Pause();
        _burstSeq = this.Sequence().Wait(ChargeTime).Append(Burst).KeepAlive().Pause();
        return this;
    }

    /// <summary>Celebrates from the beginning, with sound and particles.</summary>
    public void Play()
    {
        _animSeq.Restart();
        _burstSeq.Restart();
        AudioManager.Play(AudioChannelType.Foreground, _chargeSound);
    }

    /// <summary>Silently jumps to the last frame, which shows the current level.</summary>
    public void Complete()
    {
        _burstSeq.Pause();
        _animSeq.Complete();
    }

    public void HideMiddleText()
    {
        SysNowLvl.Object.IsActive = false;
        LevelDesc.IsActive = false;
    }

    public void OnDesTextShow()
    {
        // The connection may have been lost during the animation.
        if (Player.Instance is null) return;
        SysNowLvl.Text = string.Format(_manager.StrCfg.Level, _manager.Level);
        SysNowLvl.Object.IsActive = true;
        LevelDesc.IsActive = true;
        TreeGo.IsActive = true;
    }

    Tween CombineAnim() => this.Sequence()
        .Append(HideMiddleText)
        .Append(_effect02.Transform.ScaleTo(1, OneTime))
        .Append(_effect03.Transform.ScaleTo(1, OneTime))
        .Append(_effect03.FadeTo(0, OneTime)).Join(_effect01.Transform.ScaleTo(1, OneTime))
        .Append(_blackhole.Transform.ScaleTo(1, TwoTime))
        .Append(_effect04One.FillTo(1, TreeTime)).Join(_effect04Two.FillTo(1, TreeTime))
        .Append(_triangle02.Transform.ScaleTo(1, 0)).Join(_triangle02.FadeTo(1, PopTime))
        .Join(PopTriangles())
        .Join(RevealLevel());

    Tween PopTriangles()
    {
        float settleTime = FourTime - PopTime;
        return this.Sequence()
            .Append(_triangle02.Transform.ScaleTo(PopScale, PopTime))
            .Append(_triangle01.FadeTo(1, settleTime))
            .Join(_triangle02.Transform.ScaleTo(1, settleTime))
            .Join(_triangle01.Transform.MoveLocalYTo(RiseHeight, settleTime));
    }

    Tween RevealLevel() => this.Sequence()
        .Append(_triangle02.Transform.RotateTo(Vector3.Zero, FourTime))
        .Append(_effect05.FadeTo(1, FiveTime)).Join(_effect05.Transform.ScaleTo(1, FiveTime))
        .Join(_effect06.Transform.ScaleTo(1, FiveTime).Delay(OrbitDelay)).Join(_effect06.FadeTo(1, FiveTime).Delay(OrbitDelay))
        .Append(_effect07.FadeTo(1, SparkleTime))
        .Append(_triangle01.FadeTo(0, SixTime))
        .Append(OnDesTextShow);

    void Burst()
    {
        if (!Object.IsActiveInTree) return;
        _rays.Restart();
        _confetti.Restart();
        AudioManager.Play(AudioChannelType.Foreground, _burstSound);
    }
}
