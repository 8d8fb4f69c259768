/*
 * Changes one of the player's stats for as long as a buff is attached. Attach applies an amount
 * read from the buff's config and Detach applies the same amount negated, so the two must come in
 * pairs, with the config unchanged in between.
 */
namespace Script.UI.BabelTowers;

/// <summary>Adds a multiple of the player's own speed. Its effect shows while the player runs.</summary>
public sealed class AddMoveSpeed(int releaser, Player attacher, BabelBuffCfg cfg) : Buff(releaser, attacher, cfg)
{
    SceneObject? _buffPrefab;

    /// <summary>
    /// Taken from the configured speed, not the current one, so Detach subtracts exactly what
    /// Attach added even if other buffs came or went. A speed of 4 and a parameter of 2 give 8.
    /// </summary>
    float Bonus => Attacher.Cfg.MoveSpeed * Cfg.Parameters[0];

    public override void Attach()
    {
        base.Attach();
        Attacher.ModifySpeed(Bonus);
        if (!string.IsNullOrWhiteSpace(Cfg.BuffPrefab)) _buffPrefab = CreateEffect();
        Trigger();
    }

    public override void Trigger() => _buffPrefab?.IsActive = Attacher.MoveState == Actor.MoveStateType.Running;

    public override void Detach()
    {
        base.Detach();
        Attacher.ModifySpeed(-Bonus);
        _buffPrefab?.Destroy();
    }
}

/// <summary>Adds to the damage of all the player's ammunition.</summary>
public sealed class AddAttack(int releaser, Player attacher, BabelBuffCfg cfg) : Buff(releaser, attacher, cfg)
{
    public override void Attach()
    {
        base.Attach();
        AddPower(Cfg.Parameters[0]);
    }

    public override void Detach()
    {
        base.Detach();
        AddPower(-Cfg.Parameters[0]);
    }

    /// <summary>
    /// Adds to the current value and keeps the other additions, so several such buffs stack.
    /// </summary>
    void AddPower(int power) =>
        Attacher.SetAttackAddition(Attacher.AdditionInfo with { PowerAdd = Attacher.AdditionInfo.PowerAdd + power });
}

/// <summary>Lets the player carry more weapons.</summary>
public sealed class AddWeaponLimit(int releaser, Player attacher, BabelBuffCfg cfg) : Buff(releaser, attacher, cfg)
{
    public override void Attach()
    {
        base.Attach();
        Attacher.ModifyWeaponLimit(Cfg.Parameters[0]);
    }

    public override void Detach()
    {
        base.Detach();
        Attacher.ModifyWeaponLimit(-Cfg.Parameters[0]);
    }
}
