namespace Script.UI.BabelTowers;

/// <summary>An invisible weapon that fires by itself. The parameters are the weapon's id and the seconds between its shots.</summary>
public sealed class AutomaticAttack(int releaser, Player attacher, BabelBuffCfg cfg) : Buff(releaser, attacher, cfg)
{
    Weapon _agentWeapon = null!;
    float _seconds;

    public override void Attach()
    {
        base.Attach();
        var weaponCfg = (BabelWeaponActorCfg)BabelTower.Current.ActorCfgs[Cfg.Parameters[0]];
        _agentWeapon = Attacher.RoomInfo!.Room.GenerateActor(weaponCfg, Attacher.Position);
        _agentWeapon.SetAmmoCount(int.MaxValue);
        _agentWeapon.HandTo(Attacher, Attacher.BuffAnchor);
        Tint(Color.Clear);
    }

    public override void Advance(float seconds)
    {
        _seconds += seconds;
        if (_seconds < Cfg.Parameters[1]) return;
        _seconds -= Cfg.Parameters[1];
        Trigger();
    }

    public override void Trigger() => _agentWeapon.Shot();

    public override void Detach()
    {
        base.Detach();
        Tint(Color.White);
        _agentWeapon.Dispose();
    }

    void Tint(Color color)
    {
        foreach (var sprite in _agentWeapon.Object.GetAllInChildren<SpriteRenderer>()) sprite.Color = color;
    }
}
