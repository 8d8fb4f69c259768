/*
 * Describes weapons and the ammunition they shoot, which is a bullet, an explosive or a laser. A
 * weapon refers to its ammunition by AmmoId and to the prop that stands for it by PropId, and
 * TowerChecks verifies both links. A room can generate a weapon through OnGenerate, but ammunition
 * refuses the call.
 */
using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class BabelWeaponActorCfg : BabelActorCfg
{
    [Stored] public int Id;
    [Stored] public string Describe = "";
    [Stored, Sprite] public string Icon = "";

    /// <summary>Seconds between shots.</summary>
    [Stored] public float Interval;
    [Stored] public int AmmoNumber;
    [Stored] public int AmmoId;
    [Stored] public float ImpactForce;

    /// <summary>The weapon leaves a prop on the floor when it is put down.</summary>
    [Stored] public bool HasProp;
    /// <summary>
    /// BabelActorCfgs.WeaponOfProp returns the first weapon with the PropId it is given, so two
    /// weapons shouldn't share one.
    /// </summary>
    [Stored] public int PropId;

    public BabelWeaponActorCfg()
    {
        // CanMove and CanBeDestroy stay false unless they are set.
        CanRecycle = CanChangeOrientation = true;
        Orientation = OrientationType.FacingTarget;
    }

    public override int ActorId => Id;
    public override ActorType Type => ActorType.Weapon;

    public override void OnGenerate(IBabelActorGenerator generator, Vector2 position) => generator.GenerateActor(this, position);
}

/// <summary>What weapons shoot. Rooms never place it.</summary>
public abstract partial class BabelAmmunitionActorCfg : BabelActorCfg
{
    [Stored] public int Id;
    [Stored] public float PlayerDamage;
    [Stored] public float NpcDamage;
    [Stored] public float DrawBack;

    /// <summary>Seconds.</summary>
    [Stored] public float Duration;

    /// <summary>
    /// TowerChecks insists on CanBeDestroy and CanRecycle for every ammunition, so a row that turns
    /// either off is reported.
    /// </summary>
    protected BabelAmmunitionActorCfg() => CanBeDestroy = CanRecycle = CanMove = true;

    public override int ActorId => Id;
    public override ActorType Type => ActorType.Ammo;

    /// <summary>
    /// IBabelActorGenerator has no overload for ammunition, and TowerChecks reports a room that
    /// lists its id.
    /// </summary>
    public override void OnGenerate(IBabelActorGenerator generator, Vector2 position) => throw new InvalidOperationException("不应该在场景中生成弹药");
}

public sealed partial class BabelBulletActorCfg : BabelAmmunitionActorCfg;

public sealed partial class BabelExplosiveActorCfg : BabelAmmunitionActorCfg
{
    public enum DetonateType { Contact, Timing }

    [Stored] public DetonateType DetType;
    [Stored] public float ExplosionRange;
}

public sealed partial class BabelLaserActorCfg : BabelAmmunitionActorCfg
{
    [Stored] public float LaserLength;
}
