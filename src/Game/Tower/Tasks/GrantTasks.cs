namespace Script.UI.BabelTowers;

/// <summary>Gives something to the player that is its <see cref="Target"/>; fails for any other target.</summary>
public abstract partial class GrantTask : BehaviourTask
{
    [Stored] public SharedObject Target;

    protected sealed override BehaviourStatus OnUpdate() => SuccessIf(Target.Value?.Get<Player>() is { } player && Grant(player));

    /// <summary>False if the player has no use for it.</summary>
    protected abstract bool Grant(Player player);
}

[StoredName("AddBuffTask")]
public sealed partial class AddBuff : GrantTask
{
    /// <summary>The id of the ornament with which the buff ends.</summary>
    [Stored] public SharedInt Releaser;
    [Stored] public SharedInt BuffId;

    protected override bool Grant(Player player)
    {
        var cfg = BabelTower.Current.BabelBuffCfgs[BuffId.Value] ?? throw new InvalidOperationException($"There is no buff {BuffId.Value}");
        BabelBuffMap.CreateBuff(Releaser.Value, player, cfg).Attach();
        return true;
    }
}

/// <summary>Fails at full health.</summary>
[StoredName("AddHpTask")]
public sealed partial class AddHp : GrantTask
{
    [Stored] public SharedInt Hp;

    protected override bool Grant(Player player) => player.AddHp(Hp.Value);
}

[StoredName("AddOrnamentsTask")]
public sealed partial class AddOrnaments : GrantTask
{
    [Stored] public SharedInt OrnamentsId;

    /// <summary>Gets the prop of the ornament given up, or null.</summary>
    [Stored] public SharedObject BeThrowed;

    protected override bool Grant(Player player)
    {
        BeThrowed.Value = player.AddOrnaments(OrnamentsId.Value)?.Object;
        return true;
    }
}

[StoredName("AddWeaponTask")]
public sealed partial class AddWeapon : GrantTask
{
    [Stored] public SharedInt WeaponId;

    /// <summary>-1 is a full weapon.</summary>
    [Stored] public SharedInt AmmoCount;

    /// <summary>Gets the prop of the weapon given up, or null.</summary>
    [Stored] public SharedObject BeThrowed;

    protected override bool Grant(Player player)
    {
        BeThrowed.Value = player.AddWeapon(WeaponId.Value, AmmoCount.Value)?.Object;
        return true;
    }
}

/// <summary>Fails if all weapons are full.</summary>
[StoredName("RecoveryAmmoTask")]
public sealed partial class RecoveryAmmo : GrantTask
{
    protected override bool Grant(Player player) => player.RecoveryAmmo();
}
