namespace Script.UI.BabelTowers;

/// <summary>Fires through its shot slots. It aims where its holder faces.</summary>
[StoredName("TowerWeapon")]
public sealed partial class Weapon : Actor
{
    /// <summary>In firing order; all below the weapon when left empty.</summary>
    [Stored] ShotSlot[] _shotSlots = [];

    BabelWeaponActorCfg _cfg = null!;
    float _beginCool;

    public override BabelActorCfg ActorCfg => _cfg;
    public BabelWeaponActorCfg Cfg => _cfg;
    public Actor? Holder { get; private set; }
    public bool IsPlayerHolding => Holder is Player;

    /// <summary>Only stops the player's weapons; a monster's count goes below 0.</summary>
    public int AmmoCount { get; private set; }

    /// <summary>Monsters are limited by their attack modes instead.</summary>
    public bool CanShot => !IsPlayerHolding || AmmoCount > 0 && _beginCool < Now - _cfg.Interval && Holder!.IsAlive;

    /// <summary>How far its ammunition gets.</summary>
    public float Reach => Tower.ActorCfgs[_cfg.AmmoId] switch
    {
        BabelLaserActorCfg laser => laser.LaserLength,
        var ammo => ((BabelAmmunitionActorCfg)ammo).Duration * _cfg.ImpactForce,
    };

    public override Actor? FacingTarget => Holder?.FacingTarget;
    public override Vector2 MovingDirection => Holder?.MovingDirection ?? default;
    public override RoomInfo? RoomInfo => Holder?.RoomInfo;

    public void Initlialize(BabelWeaponActorCfg cfg)
    {
        (_cfg, AmmoCount, _beginCool) = (cfg, cfg.AmmoNumber, 0);
        OnInitlialize();
    }

    public void SetHolder(Actor? actor) => Holder = actor;
    public void SetAmmoCount(int count) => AmmoCount = count;

    /// <summary>Sets the holder and shows the weapon at one of its anchors.</summary>
    public void HandTo(Actor holder, Transform anchor)
    {
        SetHolder(holder);
        Object.SetParent(anchor.Object);
        Object.IsActive = true;
    }

    /// <summary>Hides the weapon, which ends its delayed shots and its beams.</summary>
    public void PutAway()
    {
        foreach (var slot in _shotSlots) slot.Cancel();
        Object.IsActive = false;
    }

    public void Shot()
    {
        if (!CanShot) return;

        // The holder may have turned since the weapon's last frame.
        FixOrientation();
        SendEvent("Shot");
        foreach (var slot in _shotSlots) slot.Shot();
        AmmoCount--;
        _beginCool = Now;
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        if (_shotSlots.Length == 0) _shotSlots = [.. Object.GetAllInChildren<ShotSlot>()];
        foreach (var slot in _shotSlots) slot.Initlialize(this);
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        foreach (var slot in _shotSlots) slot.Advance(World.Clock.Delta);
    }

    protected override void OnDispose()
    {
        PutAway();
        Holder = null;
    }
}
