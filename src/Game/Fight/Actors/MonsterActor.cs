using NetMsg.Map;

namespace Kelvarin.Game.Fight;

/// <summary>The monster, which circles the player on one of the stored paths.</summary>
public sealed class MonsterActor : FightActor
{
    Image _hpImg = null!, _exrwdImage = null!;
    Label _hText = null!, _nameText = null!, _levelText = null!;
    AttackInterval _attackInterval;
    float _coolDown, _progressDistance;

    /// <summary>It holds its place from the start of an attack to its end.</summary>
    bool _lockFly;
    WaypointPath _circuit = null!;
    Camera _camera = null!;
    FreeUsedList<MonsterProjectileActor> _freeUsedList = null!;
    FreeUsedList<SceneObject> _explosions = null!;

    public IReadOnlyList<MonsterProjectileActor> Shots => _freeUsedList.Used;

    public TargetReward ExtraReward
    {
        get;
        private set
        {
            field = value;
            UpdateUiReward();
        }
    }

    public void Initialize(
        FightManager manager, MonsterCfg cfg, Image hpImg, Label hpText, Image attrImg, Label nameText, Label levelText, Image exrwdImage,
        TargetInfo target)
    {
        (_hpImg, _hText, _nameText, _levelText, _exrwdImage) = (hpImg, hpText, nameText, levelText, exrwdImage);
        attrImg.Sprite = manager.GetDragonAttrIcon(cfg.AttrType);
        _camera = World.Part<Cameras>().Main!;

        _freeUsedList = new(this, () =>
        {
            var shot = manager.GetFightModelObject(AttackEffect).Add<MonsterProjectileActor>();
            shot.Initialize(this, manager.PlayerFightActor, _freeUsedList, _explosions);
            return shot;
        });
        _explosions = new(this, () => manager.GetFightModelObject(manager.FightCfg.Explosion));

        _attackInterval = cfg.AttackInterval;
        CoolDown();
        _circuit = new(Helper.getCfg<FlyWays>(manager.AssetRoot).Ways.RandomOne(), isClosed: true);
        Transform.LocalPosition = _circuit.PointAt(0);
        Transform.LookAt(_camera.Transform.Position);
        Object.Name = Loader.MonsterActorName;
        SetUp(manager, cfg);
        ExtraReward = target.Reward;
        CheckEnter();
        _freeUsedList.Preloading();
        _explosions.Preloading();
        Run(Rehearse());
    }

    public override void PlayFlyAnimation() => Animator?.SetBool("fei1", true);

    public override void PlayAttackAnimation()
    {
        Animator?.SetTrigger("tuhuo1");
        _lockFly = true;
    }

    /// <summary>The shot leaves, unless the fight has ended during the attack.</summary>
    public override void TuHuo()
    {
        if (Manager.State == FightState.End) return;
        _freeUsedList.Alloc().ReBorn();
        Sp -= AttackUseSp;
    }

    public override void TuHuoEnd() => CoolDown();

    /// <summary>A hit ends its attack, though a shot that is due still leaves.</summary>
    public override void BeHit(ProjectileActor projectile)
    {
        base.BeHit(projectile);
        TuHuoEnd();
    }

    public override void Clear() => Object.Destroy();

    protected override void OnTriggerEnter(Collider other)
    {
        if (other.Object.Name != Loader.PlayerAttackActorName) return;
        if (other.Get<PlayerProjectileActor>() is not { IsInFlight: true } shot) return;
        BeHit(shot);
        shot.Destroy();
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        float seconds = World.Clock.Delta;
        if (ActorState == ActorState.Fly)
        {
            if (!_lockFly)
            {
                _progressDistance = (_progressDistance + FlySpeed * seconds) % _circuit.Length;
                Transform.LocalPosition = _circuit.PointAt(_progressDistance);
            }
            Transform.LookAt(_camera.Transform.Position);
        }
        // The player may shoot during the count-down and after the end, the monster only in between.
        if (_coolDown <= 0 || Manager.State != FightState.Running) return;
        _coolDown -= seconds;
        if (_coolDown <= 0) PlayAttackAnimation();
    }

    protected override void UpdateUiHp()
    {
        _hpImg.FillAmount = HpPercent;
        _hText.Text = $"{Hp}/{HpMax}";
    }

    protected override void UpdateUiName() => _nameText.Text = Name;
    protected override void UpdateUiLevel() => _levelText.Text = $"Lv.{Level}";

    void UpdateUiReward()
    {
        _exrwdImage.Object.IsActive = ExtraReward != TargetReward.None;
        if (ExtraReward != TargetReward.None) _exrwdImage.Sprite = Manager.GetExtraRwdIcon((int)ExtraReward);
    }

    void CoolDown()
    {
        _coolDown = World.Random.Range(_attackInterval.Min, _attackInterval.Max);
        _lockFly = false;
    }
}
