namespace Script.UI.BabelTowers;

/// <summary>A lasting effect on the player, which comes and goes with an ornament.</summary>
/// <param name="releaser">The id of that ornament.</param>
public abstract class Buff(int releaser, Player attacher, BabelBuffCfg cfg)
{
    public int Releaser => releaser;
    public Player Attacher => attacher;
    public BabelBuffCfg Cfg => cfg;
    public BabelBuffCfg.TriggerTimeType TriggerTime => cfg.TriggerTime;

    public virtual void Attach() => attacher.AddBuff(this);
    public virtual void Detach() => attacher.RemoveBuff(this);

    /// <summary>Runs at the row's <see cref="TriggerTime"/>.</summary>
    public virtual void Trigger() { }

    /// <summary>Runs in every frame with its game time, so that a pause stops the buff's timers.</summary>
    public virtual void Advance(float seconds) { }

    /// <summary>Hangs a copy of the row's template on the player, inactive.</summary>
    protected SceneObject CreateEffect()
    {
        var effect = BabelTower.Current.GetPrefab(cfg.BuffPrefab);
        effect.SetParent(attacher.BuffAnchor.Object);
        return effect;
    }
}

public static class BabelBuffMap
{
    /// <summary>The buff is not attached yet.</summary>
    public static Buff CreateBuff(int releaser, Player attacher, BabelBuffCfg cfg) => cfg.Type switch
    {
        BuffType.AddSpeed => new AddMoveSpeed(releaser, attacher, cfg),
        BuffType.AddAttack => new AddAttack(releaser, attacher, cfg),
        BuffType.AddWeaponLimit => new AddWeaponLimit(releaser, attacher, cfg),
        BuffType.DefenseDamage => new DefenseDamage(releaser, attacher, cfg),
        BuffType.AmmoAmplify => new AmmunitionAmplify(releaser, attacher, cfg),
        BuffType.BlastAmplify => new BlastRangeAmplify(releaser, attacher, cfg),
        BuffType.AutoAttack => new AutomaticAttack(releaser, attacher, cfg),
        _ => throw new ArgumentException($"Buff {cfg.Id} has the unknown type {cfg.Type}"),
    };
}
