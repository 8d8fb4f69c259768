namespace Script.UI.BabelTowers;

public sealed partial class Player
{
    /// <summary>The ammunition count that stands for a full weapon.</summary>
    public const int FullAmmo = -1;

    readonly List<Weapon> _weapons = [];
    int _inUsedWeapon = -1, _weaponLimit;

    public IReadOnlyList<Weapon> Weapons => _weapons;

    /// <summary>Null only while the player is dead.</summary>
    public Weapon? CurWeapon => _inUsedWeapon < 0 ? null : _weapons[_inUsedWeapon];

    public void Shot()
    {
        if (!IsAlive || CurWeapon is not { } weapon) return;
        Trigger(BabelBuffCfg.TriggerTimeType.BeforeShoot);
        weapon.Shot();
        Tower.BabelUI.AmmoNumber(weapon.AmmoCount);
    }

    public void SwitchWeapon()
    {
        if (!IsAlive) return;
        CurWeapon!.PutAway();
        TakeOut((_inUsedWeapon + 1) % _weapons.Count);
    }

    /// <summary>Takes a weapon in hand. Returns the prop of the weapon that had to make room, or null.</summary>
    public Prop? AddWeapon(int weaponId, int ammoCount)
    {
        var cfg = (BabelWeaponActorCfg)Tower.ActorCfgs[weaponId];
        Prop? dropped = null;
        if (_weapons.Count < _weaponLimit || CurWeapon is null) CurWeapon?.PutAway();
        else dropped = GiveUp(CurWeapon);

        var weapon = RoomInfo!.Room.GenerateActor(cfg, Position);
        if (ammoCount != FullAmmo) weapon.SetAmmoCount(ammoCount);
        weapon.HandTo(this, _weaponAnchor);
        _weapons.Add(weapon);
        TakeOut(_weapons.Count - 1);
        return dropped;
    }

    /// <summary>Refills all carried weapons; false if they were full.</summary>
    public bool RecoveryAmmo()
    {
        bool hasRefilled = false;
        foreach (var weapon in _weapons)
        {
            if (weapon.AmmoCount >= weapon.Cfg.AmmoNumber) continue;
            weapon.SetAmmoCount(weapon.Cfg.AmmoNumber);
            if (weapon == CurWeapon) Tower.BabelUI.AmmoNumber(weapon.AmmoCount);
            hasRefilled = true;
        }
        return hasRefilled;
    }

    /// <summary>Weapons beyond a lowered limit stay carried.</summary>
    public void ModifyWeaponLimit(int value) => _weaponLimit += value;

    void TakeOut(int index)
    {
        _inUsedWeapon = index;
        var weapon = _weapons[index];
        weapon.Object.IsActive = true;
        Tower.BabelUI.ShowCurrentWeapon(weapon.Cfg, weapon.AmmoCount);
        Tower.BabelUI.ShowNextWeapon(_weapons.Count > 1 ? _weapons[(index + 1) % _weapons.Count].Cfg : null);
    }

    Prop? GiveUp(Weapon weapon)
    {
        var prop = weapon.Cfg.HasProp ? Drop(weapon.Cfg.PropId) : null;
        prop?.SetAmmoCount(weapon.AmmoCount);
        _weapons.Remove(weapon);
        _inUsedWeapon = -1;
        weapon.Dispose();
        return prop;
    }

    void DisposeWeapons()
    {
        foreach (var weapon in _weapons) weapon.Dispose();
        _weapons.Clear();
        _inUsedWeapon = -1;
    }
}
