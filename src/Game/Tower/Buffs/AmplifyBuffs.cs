namespace Script.UI.BabelTowers;

/// <summary>A bonus for one weapon. The parameters are the weapon's id and the bonus.</summary>
public abstract class WeaponAmplify(int releaser, Player attacher, BabelBuffCfg cfg) : Buff(releaser, attacher, cfg)
{
    public override void Trigger() => SetBonus(Attacher.CurWeapon?.Cfg.Id == Cfg.Parameters[0] ? Cfg.Parameters[1] : 0);

    public override void Detach()
    {
        base.Detach();
        SetBonus(0);
    }

    protected abstract void SetBonus(int bonus);
}

/// <summary>Makes a weapon's ammunition larger.</summary>
public sealed class AmmunitionAmplify(int releaser, Player attacher, BabelBuffCfg cfg) : WeaponAmplify(releaser, attacher, cfg)
{
    protected override void SetBonus(int bonus) => Attacher.SetAttackAddition(Attacher.AdditionInfo with { SizeAdd = bonus });
}

/// <summary>Makes a weapon's blasts reach farther.</summary>
public sealed class BlastRangeAmplify(int releaser, Player attacher, BabelBuffCfg cfg) : WeaponAmplify(releaser, attacher, cfg)
{
    protected override void SetBonus(int bonus) => Attacher.SetAttackAddition(Attacher.AdditionInfo with { RangeAdd = bonus });
}
