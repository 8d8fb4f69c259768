/*
 * Declares what a room can generate and describes players, monsters, traps, obstacles and props,
 * along with the ways monsters attack. A caller that holds only a BabelActorCfg calls OnGenerate,
 * and the override passes itself to the GenerateActor overload for its own class, so no switch
 * over ActorType is needed. Players are the exception, as their override throws. Each class
 * returns its stored Id as ActorId, the key by which BabelActorCfgs finds it. Constructors preset
 * the inherited flags that suit their kind.
 */
using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>A room of the tower, which makes actors of every kind but players and ammunition.</summary>
public interface IBabelActorGenerator
{
    void GenerateActor(BabelMonsterActorCfg monster, Vector2 position);
    /// <summary>
    /// Returns an object, as the prop overload does. OnGenerate drops this result, so code that
    /// needs it must call the overload directly.
    /// </summary>
    object GenerateActor(BabelWeaponActorCfg weapon, Vector2 position);
    object GenerateActor(BabelPropActorCfg prop, Vector2 position);
    void GenerateActor(BabelTrapActorCfg trap, Vector2 position);
    void GenerateActor(BabelObstacleActorCfg obstacle, Vector2 position);
}

public sealed partial class BabelPlayerActorCfg : BabelActorCfg
{
    [Stored] public int Id;

    /// <summary>Weapons that the player can carry.</summary>
    [Stored] public int WeaponLimit;
    [Stored] public float MoveSpeed;

    public override int ActorId => Id;
    public override ActorType Type => ActorType.Player;

    /// <summary>
    /// IBabelActorGenerator has no overload for players, so there is nothing to forward to.
    /// TowerChecks reports a room that lists a player's id.
    /// </summary>
    public override void OnGenerate(IBabelActorGenerator generator, Vector2 position) => throw new NotImplementedException();
}

public sealed partial class BabelMonsterActorCfg : BabelActorCfg
{
    [Stored] public int Id;
    [Stored] public bool IsBoss;
    [Stored] public string Describe = "";
    [Stored, Sprite] public string Head = "";
    [Stored] public List<BabelNpcAttackModeCfg> AttackModes = [];

    public BabelMonsterActorCfg()
    {
        CanBeDestroy = CanRecycle = CanMove = CanChangeOrientation = true;
        // Without this, the orientation would be Movement, the enum's zero value.
        Orientation = OrientationType.LookAtTarget;
    }

    public override int ActorId => Id;
    public override ActorType Type => ActorType.Monster;

    public override void OnGenerate(IBabelActorGenerator generator, Vector2 position) => generator.GenerateActor(this, position);
}

public abstract partial class BabelNpcAttackModeCfg
{
    [Stored] public string Name = "";

    /// <summary>Seconds.</summary>
    [Stored] public float Interval;
}

public sealed partial class BabelNpcShortRangeAttackCfg : BabelNpcAttackModeCfg
{
    [Stored] public float DrawBack;
    [Stored] public float EffectiveDistance;
    [Stored] public int Damage;
}

public sealed partial class BabelNpcLongRangeAttackCfg : BabelNpcAttackModeCfg
{
    /// <summary>
    /// The Id of a row in BabelActorCfgs.Weapons; TowerChecks reports an id that no weapon has.
    /// </summary>
    [Stored] public int WeaponId;
}

public sealed partial class BabelTrapActorCfg : BabelActorCfg
{
    [Stored] public int Id;
    [Stored] public bool Continuous;
    [Stored] public float PlayerDamage;
    [Stored] public float NpcDamage;
    [Stored] public float DrawBack;

    public override int ActorId => Id;
    public override ActorType Type => ActorType.Trap;

    public override void OnGenerate(IBabelActorGenerator generator, Vector2 position) => generator.GenerateActor(this, position);
}

public sealed partial class BabelObstacleActorCfg : BabelActorCfg
{
    [Stored] public int Id;

    /// <summary>
    /// The other flags stay false, so by default an obstacle neither moves nor turns.
    /// </summary>
    public BabelObstacleActorCfg() => CanBeDestroy = true;

    public override int ActorId => Id;
    public override ActorType Type => ActorType.Obstacle;

    public override void OnGenerate(IBabelActorGenerator generator, Vector2 position) => generator.GenerateActor(this, position);
}

public sealed partial class BabelPropActorCfg : BabelActorCfg
{
    /// <summary>
    /// A Weapon prop stands for the weapon whose PropId names it, and rooms may not list it. They
    /// may list the other two kinds.
    /// </summary>
    public enum PropType { Weapon, Ornament, Supply }

    [Stored] public int Id;
    [Stored, Sprite] public string Icon = "";
    [Stored] public string Desc = "";
    /// <summary>
    /// Weapon is the zero value, so a prop without a set type counts as one and needs a weapon that
    /// names it.
    /// </summary>
    [Stored] public PropType ProType;

    public BabelPropActorCfg() => CanRecycle = true;

    public override int ActorId => Id;
    public override ActorType Type => ActorType.Prop;

    public override void OnGenerate(IBabelActorGenerator generator, Vector2 position) => generator.GenerateActor(this, position);
}
