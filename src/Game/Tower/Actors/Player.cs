namespace Script.UI.BabelTowers;

/// <summary>The figure that the stick steers. It is born in a spawn room; its ornament and buffs survive its death.</summary>
[StoredName("TowerPlayer")]
public sealed partial class Player : Actor, IBeAttackedable, IWeaponUsable
{
    /// <summary>Holds the effects of buffs and the automatic weapon.</summary>
    [Stored] public Transform BuffAnchor;
    [Stored] Transform _weaponAnchor;
    [Stored] SpriteRenderer _sprite;

    readonly List<Buff> _buffs = [];
    BabelPlayerActorCfg _cfg = null!;
    Body2D _rigidbody = null!;
    HitFlash _flash = null!;
    Vector2 _velocity, _lastHeading = Vector2.UnitX;
    bool _canBeHurt = true;

    public override BabelActorCfg ActorCfg => _cfg;
    public BabelPlayerActorCfg Cfg => _cfg;
    public AtkAdditionInfo AdditionInfo { get; private set; }
    public TouchedTargets Touched { get; } = new();

    /// <summary>Units a second at full deflection of the stick.</summary>
    public float Speed { get; private set; }

    /// <summary>The unit vector of the stick; zero while it rests.</summary>
    public Vector2 Heading => _velocity.Normalized();

    /// <summary>Where the stick last pointed. The body's own last movement may be a rebound from a wall.</summary>
    public override Vector2 MovingDirection => _lastHeading;

    /// <summary>The id of the carried ornament; 0 for none.</summary>
    public int Ornaments { get; private set; }

    /// <summary>The player, if that is the other side of the contact and alive.</summary>
    public static Player? Living(Contact contact) => contact.Other.Get<Player>() is { IsAlive: true } player ? player : null;

    public void Initlialize(BabelPlayerActorCfg cfg)
    {
        _cfg = cfg;
        Health = HealthMax = cfg.Health;
        (_weaponLimit, Speed, AdditionInfo) = (cfg.WeaponLimit, cfg.MoveSpeed, default);
    }

    public void OnEnterRoom(RoomInfo info, Door.DoorPos door)
    {
        RoomInfo = info;
        FacingTarget = null;
        _rigidbody.Velocity = _velocity = default;
        Touched.Clear();
        Position = info.Room.GetSpawnPosition(door);
        Object.SetParent(info.Room.ActorAnchor.Object);
        Object.IsActive = true;
        OnMoveStateChange(MoveStateType.Idle);
        if (IsAlive || info.Cfg is not SpawnRoomCfg spawn) return;

        OnInitlialize();
        _rigidbody.Simulated = true;
        JoyStick.OnJoyKeyClick = OnKeyClick;
        Health = spawn.Health;
        AddWeapon(spawn.WeaponId, FullAmmo);
        Tower.Effects.Play("birth", Position);
    }

    /// <param name="percentage">The stick's deflection, from 0 to 1.</param>
    public void Move(Vector2 direction, float percentage)
    {
        _velocity = direction * Speed * percentage;
        if (Heading != default) _lastHeading = Heading;
    }

    public void MoveEnd() => _velocity = default;

    public void BeAttacked(AttackInfo info)
    {
        if (!IsAlive || Tower.IsWon) return;
        Trigger(BabelBuffCfg.TriggerTimeType.BeforeHurt);
        if (!_canBeHurt) return;
        _flash.Show();
        _rigidbody.AddForce(info.Direction * info.DrawBack, ForceMode.Impulse);
        Tower.Effects.ShowPlayerHurt(Position);
        Health -= info.Demage;
    }

    /// <summary>False at full health.</summary>
    public bool AddHp(int value)
    {
        if (Health >= HealthMax) return false;
        Health = Math.Min(Health + value, HealthMax);
        return true;
    }

    /// <summary>Takes an ornament, whose buffs its prop then attaches. Returns the prop of the one given up, or null.</summary>
    public Prop? AddOrnaments(int ornamentsId)
    {
        var cfg = (BabelPropActorCfg)Tower.ActorCfgs[ornamentsId];
        Prop? dropped = null;
        if (Ornaments != 0)
        {
            for (int i = _buffs.Count - 1; i >= 0; i--)
                if (_buffs[i].Releaser == Ornaments) _buffs[i].Detach();
            dropped = Drop(Ornaments);
        }
        Ornaments = ornamentsId;
        Tower.BabelUI.ShowCurOrnaments(cfg);
        return dropped;
    }

    public void AddBuff(Buff buff) => _buffs.Add(buff);
    public void RemoveBuff(Buff buff) => _buffs.Remove(buff);

    public void Trigger(BabelBuffCfg.TriggerTimeType triggerTime)
    {
        foreach (var buff in _buffs)
            if (buff.TriggerTime == triggerTime) buff.Trigger();
    }

    public void SetCanBeHurt(bool value) => _canBeHurt = value;
    public void ModifySpeed(float value) => Speed += value;
    public void SetAttackAddition(AtkAdditionInfo info) => AdditionInfo = info;

    protected override void OnCreate()
    {
        base.OnCreate();
        Object.Classify("Player");
        _rigidbody = Get<Body2D>()!;
        _flash = new HitFlash(_sprite);
    }

    protected override void OnEnable() =>
        (JoyStick.OnJoyKeyClick, JoyStick.OnStickMove, JoyStick.OnStickMoveEnd) = (OnKeyClick, Move, MoveEnd);

    protected override void OnDisable() => (JoyStick.OnJoyKeyClick, JoyStick.OnStickMove, JoyStick.OnStickMoveEnd) = (null, null, null);

    protected override void OnFrame()
    {
        base.OnFrame();
        _flash.Advance(World.Clock.Delta);
        FacingTarget = RoomInfo?.Room.FindNearestMonster(this);
        foreach (var buff in _buffs) buff.Advance(World.Clock.Delta);
    }

    protected override void OnFixedStep()
    {
        if (IsAlive && _velocity != default) _rigidbody.MovePosition(_rigidbody.Position + _velocity * World.Clock.FixedStep);
    }

    protected override void OnHealthChanged() => Tower.BabelUI.OnPlayerHpChanged((int)Health);

    protected override void OnMoveStateChange(MoveStateType type)
    {
        base.OnMoveStateChange(type);
        Trigger(BabelBuffCfg.TriggerTimeType.MoveStateChange);
    }

    protected override void OnDying()
    {
        Touched.Clear();
        OnMoveStateChange(MoveStateType.Idle);
        _rigidbody.Simulated = false;
    }

    protected override void OnDead()
    {
        DisposeWeapons();
        Tower.OnPlayerDead();
        JoyStick.OnJoyKeyClick = null;
    }

    void OnKeyClick()
    {
        if (Touched.KeyOwner is { } target) target.Use();
        else Shot();
    }

    Prop Drop(int propId) => RoomInfo!.Room.GenerateActor((BabelPropActorCfg)Tower.ActorCfgs[propId], Position);
}
