namespace Script.UI.BabelTowers;

/// <summary>
/// What a weapon fires. This class fills the variables of its tree and ends its life; the tree moves it and deals the damage.
/// </summary>
[StoredName("TowerAmmunition")]
public abstract partial class Ammunition : Actor
{
    BabelAmmunitionActorCfg _cfg = null!;
    Body2D? _rigidbody;
    Vector3 _initScale;
    float _deadTime;

    public override BabelActorCfg ActorCfg => _cfg;

    /// <summary>Units a second; zero for a beam.</summary>
    public Vector2 Velocity => _rigidbody?.Velocity ?? default;

    /// <summary>What the shooter's buffs added when it was fired.</summary>
    protected AtkAdditionInfo Addition { get; private set; }

    public virtual void Initlialize(Vector2 flyDir, BabelAmmunitionActorCfg cfg, Weapon shooter)
    {
        var holder = shooter.Holder as IWeaponUsable ?? throw new InvalidOperationException($"The holder of {shooter} can't use weapons");
        (_cfg, RoomInfo, Addition) = (cfg, shooter.RoomInfo, holder.AdditionInfo);
        MovingDirection = flyDir.Normalized();
        _deadTime = Now + cfg.Duration;
        _initScale = Transform.LocalScale;
        Transform.LocalScale *= Addition.SizeAdd + 1;
        Tower.InUsedAmmo.Add(this);

        Tree?.SetVariable("FlyDir", MovingDirection);
        Tree?.SetVariable("PlayerDemage", cfg.PlayerDamage + Addition.PowerAdd);
        Tree?.SetVariable("MonsterDemage", cfg.NpcDamage + Addition.PowerAdd);
        Tree?.SetVariable("DrawBack", cfg.DrawBack);
        Tree?.SetVariable("ImpactForce", shooter.Cfg.ImpactForce);
        OnInitlialize();
    }

    /// <summary>Recycles it at once, without a blast or a death clip.</summary>
    public void Discard()
    {
        Tower.InUsedAmmo.Remove(this);
        Dispose();
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        Object.Tag = "Ammunition";
        _rigidbody = Get<Body2D>();
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        if (Now >= _deadTime) TriggerDead();
    }

    protected override void OnDying()
    {
        Halt();
        Tower.InUsedAmmo.Remove(this);
    }

    protected override void OnDispose() => Transform.LocalScale = _initScale;

    protected void Halt() => _rigidbody?.Velocity = default;

    protected void SendHit(SceneObject other, Vector2 direction) =>
        Tree?.SendEvent<string, Vector2, SceneObject?>("Hit", other.Tag, direction, other);
}

/// <summary>Stops at the first thing that it touches, and sends its tree "Hit".</summary>
[StoredName("TowerBullet")]
public sealed partial class Bullet : Ammunition, IContactBegin
{
    public void OnContactBegin(Contact contact)
    {
        if (!IsAlive) return;
        Halt();
        SendHit(contact.Other.Object, MovingDirection);
    }
}
