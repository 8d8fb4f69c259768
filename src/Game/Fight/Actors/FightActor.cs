using NetMsg.Dragon;

namespace Kelvarin.Game.Fight;

public enum ActorState { Idle, Fly, LookAt, Attack, Elapse, Death }

[Flags]
public enum ActorEffectState { Normal, Elapse, Flash }

/// <summary>One of the two fighters: its values, the hits it takes, and the characters that help it.</summary>
public abstract class FightActor : AnimatorBehaviour
{
    readonly List<FightSkill> _buffers = [];
    protected readonly List<FightSkill> _skills = [];
    int _hp, _fireDef, _iceDef, _stormDef, _poisonDef;
    float _sp, _spMax, _reainSpSpeed, _flashLeft;
    string _name = "";
    int _level;
    Material _material = null!;
    Color _flashColor, _restColor;
    ActorEffectState _effectState;

    protected FightManager Manager { get; private set; } = null!;

    public int HpMax { get; private set; }

    public int Hp
    {
        get => _hp;
        private set
        {
            _hp = Math.Clamp(value, 0, HpMax);
            UpdateUiHp();
        }
    }

    public float Sp
    {
        get => _sp;
        protected set
        {
            _sp = Math.Clamp(value, 0, _spMax);
            UpdateUiSp();
        }
    }

    public float HpPercent => Math.Max(0, (float)_hp / HpMax);
    public float SpPercent => _sp / _spMax;

    /// <summary>The attack now, and the one with which the fight began.</summary>
    public int Attack { get; private set; }
    public int BaseAttack { get; private set; }
    public DragonAttribute Attribute { get; private set; }

    /// <summary>World units.</summary>
    public int AttackMaxDistance { get; private set; }

    /// <summary>World units a second.</summary>
    public float AttackSpeed { get; private set; }
    public float AttackUseSp { get; private set; }

    /// <summary>The template of its shots.</summary>
    protected string AttackEffect { get; private set; } = "";

    /// <summary>World units a second along its path; 0 for the player's dragon, which has none.</summary>
    protected float FlySpeed { get; private set; }
    public ActorState ActorState { get; private set; }

    /// <summary>Its last health is gone, but it can still be seen.</summary>
    public bool IsDissolving => _hp == 0 && ActorState != ActorState.Death;

    public string Name
    {
        get => _name;
        private set
        {
            _name = value;
            UpdateUiName();
        }
    }

    public int Level
    {
        get => _level;
        private set
        {
            _level = value;
            UpdateUiLevel();
        }
    }

    /// <summary>Takes a shot of the other fighter. One who has no health left takes no more.</summary>
    public virtual void BeHit(ProjectileActor projectile)
    {
        if (Manager.State == FightState.End || _hp == 0) return;
        var attacker = projectile.FightActor;
        int damage = FightRules.GetDamage(attacker.Attack, DefenseAgainst(attacker.Attribute));
        Hp -= damage;
        Manager.ShowDamage(projectile.Transform.Position, damage);
        if (_hp > 0)
        {
            BeginFlash();
            return;
        }
        Manager.Dead(isPlayerWin: this != Manager.PlayerFightActor);
        Run(Dissolve());
    }

    public void ChangeActorState(ActorState state) => ActorState = state;

    /// <summary>Called when the scene ends.</summary>
    public abstract void Clear();

    public void ModifyAttack(int change) => Attack += change;

    public void CheckEnter() => Check(static skill => skill.CheckEnter);
    public void CheckHpChange() => Check(static skill => skill.CheckHpChange);
    public void CheckEnd() => Check(static skill => skill.CheckEnd);

    protected virtual void UpdateUiSp() { }
    protected virtual void UpdateUiHp() { }
    protected virtual void UpdateUiName() { }
    protected virtual void UpdateUiLevel() { }

    protected void SetUp(FightManager manager, MonsterCfg cfg)
    {
        Manager = manager;
        (_fireDef, _iceDef, _stormDef, _poisonDef) = (cfg.FireDef, cfg.IceDef, cfg.StormDef, cfg.PoisonDef);
        (Attribute, AttackEffect) = (cfg.AttrType, cfg.AttackEffect);
        (AttackSpeed, AttackMaxDistance, AttackUseSp) = (cfg.AttackSpeed, cfg.AttackMaxDistance, cfg.AttackUseSp);
        (HpMax, _spMax, _reainSpSpeed) = (cfg.Health, cfg.Magic, cfg.SpRegain);
        (Attack, BaseAttack, FlySpeed) = (cfg.Attack, cfg.Attack, cfg.Speed);
        Begin(cfg.Name, cfg.Level, cfg.Health, cfg.Magic, manager.FightCfg.InitDragonActor(Object, cfg.Model));
    }

    protected void SetUp(FightManager manager, Dragon dragon, DragonCfg cfg)
    {
        Manager = manager;
        (_fireDef, _iceDef, _stormDef, _poisonDef) = (dragon.FireDef, dragon.IceDef, dragon.StormDef, dragon.PoisonDef);
        (Attribute, AttackEffect) = (cfg.AttrType, cfg.AttackEffect);
        (AttackSpeed, AttackMaxDistance, AttackUseSp) = (cfg.AttackSpeed, cfg.AttackMaxDistance, cfg.AttackUseSp);
        (HpMax, _spMax, _reainSpSpeed) = (dragon.HpMax, dragon.SpMax, cfg.SpRegain);
        Attack = BaseAttack = dragon.Attack;
        // Equipment that was taken off may have left it without health.
        var model = manager.FightCfg.InitPlayerActor(Object, cfg.Model);
        Begin(dragon.DisplayName, dragon.Level, Math.Max(1, dragon.NowHp), dragon.NowSp, model);
    }

    protected override void OnFrame()
    {
        float seconds = World.Clock.Delta;
        if (_sp < _spMax) Sp += seconds * _reainSpSpeed;
        if (!_effectState.HasFlag(ActorEffectState.Flash)) return;
        _flashLeft -= seconds;
        if (_flashLeft > 0) return;
        _material.Set(Manager.FightCfg.FlashProperty, _restColor);
        _effectState &= ~ActorEffectState.Flash;
    }

    void Begin(string name, int level, int hp, float sp, ModelFightInfo model)
    {
        (Name, Level, Hp, Sp) = (name, level, hp, sp);
        _material = Object.GetInChildren<Renderer>()!.OwnMaterial();
        _flashColor = model.Flash;
        PlayFlyAnimation();
    }

    /// <summary>
    /// Shows its shot, its explosion and the dissolving model for a frame that the loading screen still hides. Drivers compile a shader
    /// when it is first drawn, and would otherwise stop the fight for up to half a second. The other fighter needs the same shaders.
    /// </summary>
    protected IEnumerator<Wait> Rehearse()
    {
        SceneObject[] effects = [Manager.GetFightModelObject(AttackEffect), Manager.GetFightModelObject(Manager.FightCfg.Explosion)];
        foreach (var effect in effects) effect.Transform.Position = Transform.Position;
        float whole = _material.GetFloat(Manager.FightCfg.ElapseProperty);
        _material.Set(Manager.FightCfg.ElapseProperty, whole * 0.99f);
        yield return Wait.Frame;
        _material.Set(Manager.FightCfg.ElapseProperty, whole);
        foreach (var effect in effects) effect.Destroy();
    }

    int DefenseAgainst(DragonAttribute attribute) => attribute switch
    {
        DragonAttribute.Ice => _iceDef,
        DragonAttribute.Fire => _fireDef,
        DragonAttribute.Storm => _stormDef,
        DragonAttribute.Poison => _poisonDef,
        _ => 0,
    };

    /// <summary>A hit during a flash must not take the flash for the model's own colour.</summary>
    void BeginFlash()
    {
        PlayBeHitAnimation();
        _flashLeft = Manager.FightCfg.FlashTime;
        if (_effectState.HasFlag(ActorEffectState.Flash)) return;
        _effectState |= ActorEffectState.Flash;
        _restColor = _material.GetColor(Manager.FightCfg.FlashProperty);
        _material.Set(Manager.FightCfg.FlashProperty, _flashColor);
    }

    /// <summary>The model dissolves for as long as its last clip takes.</summary>
    IEnumerator<Wait> Dissolve()
    {
        var cfg = Manager.FightCfg;
        PlayDeathAnimation();
        _effectState |= ActorEffectState.Elapse;
        ActorState = ActorState.Elapse;

        // The animator enters the clip in this frame.
        yield return Wait.Frame;
        float whole = _material.GetFloat(cfg.ElapseProperty), left = whole;
        float speed = (whole + Math.Abs(cfg.ElapseFinalValue)) / Math.Max(Animator!.StateLength, 0.1f);
        while (left > cfg.ElapseFinalValue)
        {
            left -= speed * World.Clock.Delta;
            _material.Set(cfg.ElapseProperty, left);
            yield return Wait.Frame;
        }
        _effectState &= ~ActorEffectState.Elapse;
        ChangeActorState(ActorState.Death);
        Object.IsActive = false;
        _material.Set(cfg.ElapseProperty, whole);
    }

    /// <summary>Applies the skills that have come to hold, and takes back those that no longer do.</summary>
    void Check(Predicate<FightSkill> isDue)
    {
        foreach (var skill in _skills)
        {
            if (!isDue(skill)) continue;
            bool isApplied = _buffers.Contains(skill), holds = skill.ApplyCheck;
            if (holds == isApplied) continue;
            if (holds)
            {
                _buffers.Add(skill);
                skill.ApplySkill();
            }
            else
            {
                _buffers.Remove(skill);
                skill.UnApply();
            }
        }
    }
}
