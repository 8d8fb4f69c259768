namespace Kelvarin.Game.Pinball;

/// <summary>
/// The opponent in the middle of the table. Left alone, it lights its altars one by one and then casts its skill; every hit costs it one
/// health and puts the altars out.
/// </summary>
[StoredName("PinballBoss")]
public sealed partial class Boss : AnimatorBehaviour
{
    readonly TimerValueRef _altarTimer = new();
    ParticleSystem[] _altars = [];
    SceneObject? _castEffect;
    Vector3 _skillEffectPoint;
    int _litAltar;

    public PinballBossCfg Cfg { get; private set; } = null!;
    public PinballSkillCfg Skill => Helper.getCfg<PinballSkillCfgs>(AssetRoot)[Cfg.SkillId]!;

    /// <summary>The hits that are left.</summary>
    public int Health
    {
        get;
        set
        {
            field = value;
            Manager.Instance!.Panel.UpdateUiHealthPercent((float)value / Cfg.Health);
        }
    }

    public Boss Initialize(PinballBossCfg cfg, Vector3 skillEffectPoint, ParticleSystem[] altars)
    {
        (Cfg, _skillEffectPoint, _altars) = (cfg, skillEffectPoint, altars);
        Health = cfg.Health;
        PutOutAltars();
        (Transform.LocalAngles, Transform.LocalScale) = (cfg.Rotation, cfg.Scale);
        PlayBackgroundMusic();
        BeginFireTimer();
        return this;
    }

    /// <summary>Does nothing while the timer runs or the round is paused.</summary>
    public void BeginFireTimer()
    {
        if (_altarTimer.IsInRunning || Manager.Instance is not { IsPaused: false }) return;
        this.AddTimer(Cfg.FireInterval, LightAltar, cycle: true, _altarTimer);
    }

    public void Attack()
    {
        PlayAttackAnimation();
        if (_castEffect is null)
        {
            _castEffect = Skill.CastEffect.LoadGameObject(AssetRoot).Copy(Object);
            _castEffect.Transform.LocalPosition = _skillEffectPoint;
        }
        _castEffect.IsActive = false;
        _castEffect.IsActive = true;
        Skill.Apply();
        Manager.Instance!.Panel.AnnounceSkill(Skill);
        PutOutAltars();
    }

    public void PlayBackgroundMusic() => AudioManager.Play(AudioChannelType.Background, Cfg.Music, isLoop: true);

    public override void PlayAttackAnimation() => Animator?.SetTrigger(Cfg.AttackAction);

    public override void PlayBeHitAnimation() => Animator?.SetTrigger(Cfg.BeHitAction);

    public void OnPause() => _altarTimer.Stop();

    public void OnResume() => BeginFireTimer();

    protected override void OnCollisionEnter(Contact contact)
    {
        if (Health <= 0 || Manager.Instance is not { } round) return;
        PlayBeHitAnimation();
        Get<HitFlash>()?.Play();
        round.Play(round.ManagerCfg.HitBoss);
        _altarTimer.Stop();
        PutOutAltars();
        if (--Health > 0) return;
        round.Gold += Cfg.Reward;
        round.GameEnd(true);
    }

    protected override void OnCollisionExit(Contact contact) => BeginFireTimer();

    protected override void OnDestroy()
    {
        _altarTimer.Stop();
        if (AudioManager.IsReady) AudioManager.Stop(AudioChannelType.Background);
    }

    void LightAltar()
    {
        // The timer counts real seconds.
        if (World.Clock.Scale == 0) return;
        _altars[_litAltar++].Play();
        if (_litAltar == _altars.Length) Attack();
    }

    void PutOutAltars()
    {
        _litAltar = 0;
        foreach (var altar in _altars) altar.Stop();
    }
}
