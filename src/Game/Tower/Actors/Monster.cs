/*
 * Runs an enemy's life in a room, from Initlialize, which sets the row that ActorCfg returns and
 * builds the attack modes from it, to the return to the pool. Damage enters through BeAttacked and
 * lowers Health, whose setter in the base class refreshes the health display and at 0 triggers the
 * death, with OnDying, OnDead and OnDispose as its steps. Attacks are found by name in
 * _attackModes, while the weapons of long-range modes are held at _weaponAnchor until
 * DisposeWeapons clears both.
 */
namespace Script.UI.BabelTowers;

/// <summary>An enemy. Its behaviour tree moves it and picks among the attack modes of its row.</summary>
[StoredName("TowerMonster")]
public partial class Monster : Actor, IBeAttackedable, IWeaponUsable
{
    [Stored] Transform _weaponAnchor;
    [Stored] SpriteRenderer _hpBar, _sprite;

    readonly Dictionary<string, AttackMode> _attackModes = [];
    BabelMonsterActorCfg _cfg = null!;
    Body2D _rigidbody = null!;
    HitFlash _flash = null!;
    Vector2 _initPosition;
    float _hpBarHideTime;

    public override BabelActorCfg ActorCfg => _cfg;
    public BabelMonsterActorCfg Cfg => _cfg;
    public AtkAdditionInfo AdditionInfo { get; private set; }
    public bool IsInViewField => _sprite.IsVisible;

    public void Initlialize(RoomInfo roomInfo, BabelMonsterActorCfg cfg, Vector2 position)
    {
        (_cfg, RoomInfo, AdditionInfo) = (cfg, roomInfo, default);
        // No bar is waiting to be hidden, so the test in OnFrame stays false until the first hit.
        _hpBarHideTime = float.MaxValue;
        // OnDying has switched this off if the monster comes from the pool after a death.
        _rigidbody.Simulated = true;
        _initPosition = position;
        ResetPosition();
        OnInitlialize();
        // HealthMax is assigned first, so OnHealthChanged already divides by the new maximum: 100
        // plus an increment of 20 gives 120 / 120 = 1.
        Health = HealthMax = cfg.Health + roomInfo.Floor.Cfg.HpIncrement;

        _attackModes.Clear();
        foreach (var mode in cfg.AttackModes)
        {
            if (mode is BabelNpcShortRangeAttackCfg shortRange) AddAttackMode(mode.Name, shortRange);
            else if (mode is BabelNpcLongRangeAttackCfg longRange) AddAttackMode(mode.Name, longRange);
        }
    }

    public void AddAttackMode(string attackName, BabelNpcShortRangeAttackCfg cfg) =>
        _attackModes[attackName] = new ShortRangeAttack(cfg, World.Clock);

    public void AddAttackMode(string attackName, BabelNpcLongRangeAttackCfg cfg)
    {
        // Needs RoomInfo to be set, and WeaponId must name a weapon's row, or the cast throws.
        var weapon = RoomInfo!.Room.GenerateActor((BabelWeaponActorCfg)Tower.ActorCfgs[cfg.WeaponId], Position);
        weapon.HandTo(this, _weaponAnchor);
        _attackModes[attackName] = new LongRangeAttack(cfg, weapon, World.Clock);
    }

    /// <summary>Whether that attack has cooled down, which a new monster's attacks must first do too.</summary>
    public bool CanDoAttack(string attackName) => FindMode(attackName)?.CanDoAttack() ?? false;

    /// <summary>A short-range mode hits at any distance this way.</summary>
    public void DoLongRangeAttack(string attackName, Actor? actor)
    {
        if (IsAlive) FindMode(attackName)?.DoAttack(this, actor);
    }

    /// <summary>Hits the player if in reach. A miss starts no cool-down.</summary>
    [ClipCall(IsOptional = true)]
    public void DoShortRangeAttack(string attackName)
    {
        // The name must belong to a short-range mode: an unknown one is logged and ignored, but
        // the cast throws for a long-range one.
        if (!IsAlive || (ShortRangeAttack?)FindMode(attackName) is not { } mode) return;
        if (DistanceTo(Tower.Player) <= mode.Cfg.EffectiveDistance) mode.DoAttack(this, Tower.Player);
    }

    public void BeAttacked(AttackInfo info)
    {
        if (!IsAlive) return;
        _flash.Show();
        _rigidbody.AddForce(info.Direction * info.DrawBack, ForceMode.Impulse);
        _hpBar.Object.IsActive = !_cfg.IsBoss;
        _hpBarHideTime = Now + Tower.BabelTowerCfgs.HpShowDuration;
        Tower.Effects.ShowDamage(_hpBar.Transform.Position, info.Demage);
        // Comes last because the setter may start the death, in which OnDying hides the bar and
        // stops the body that the lines above use.
        Health -= info.Demage;
    }

    /// <summary>Puts the monster back where it was placed.</summary>
    public void ResetPosition()
    {
        Position = _initPosition;
        _rigidbody.Velocity = default;
        HideEffects();
    }

    public void SetAttackAddition(AtkAdditionInfo info) => AdditionInfo = info;

    protected override void OnCreate()
    {
        base.OnCreate();
        Object.Classify("Monster");
        _rigidbody = Get<Body2D>()!;
        _flash = new HitFlash(_sprite);
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        // Also runs while dying, when the base method returns early, so the flash of the last hit
        // still ends.
        _flash.Advance(World.Clock.Delta);
        if (_hpBarHideTime <= Now) _hpBar.Object.IsActive = false;
    }

    protected override void OnHealthChanged() => _hpBar.OwnMaterial().Set("_Process", Health / HealthMax);

    protected override void OnDying()
    {
        _hpBar.Object.IsActive = false;
        _rigidbody.Simulated = false;
        // The base class stops the tree only in Dead, after the death clip.
        Tree?.IsEnabled = false;
        DisposeWeapons();
        Tower.Effects.Play(_cfg.IsBoss ? "boss_death" : "death", Position);
    }

    protected override void OnDead() => RoomInfo!.Room.OnActorDead(this);

    protected override void OnDispose()
    {
        _flash.Hide();
        // A monster disposed of while alive hasn't been through OnDying, so its weapons are still
        // there.
        DisposeWeapons();
    }

    void DisposeWeapons()
    {
        _attackModes.Clear();
        var anchor = _weaponAnchor.Object;
        // Counts down, so that a weapon leaving the anchor doesn't shift the index of those still
        // to come.
        for (int i = anchor.ChildCount - 1; i >= 0; i--) anchor.Child(i).Get<Weapon>()?.Dispose();
    }

    AttackMode? FindMode(string attackName)
    {
        if (!_attackModes.TryGetValue(attackName, out var mode)) Log.Error($"攻击{attackName}不存在");
        return mode;
    }
}

/// <summary>The monster that guards a floor. Its health is shown on the display.</summary>
[StoredName("TowerBoss")]
public sealed partial class Boss : Monster
{
    protected override void OnHealthChanged() => Tower.BabelUI.OnBossHealthChanged(Health / HealthMax);
}
