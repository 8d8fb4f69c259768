using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>An actor that can be placed in a room of the tower.</summary>
public abstract partial class BabelActorCfg
{
    public enum ActorType { Player, Monster, Weapon, Ammo, Trap, Obstacle, Prop }

    public enum OrientationType { Movement, LookAtMovement, FacingTarget, LookAtTarget }

    public sealed partial class AnimationCfg
    {
        [Stored] public string Alive = "";
        [Stored] public string Walk = "";
    }

    [Stored] public string Name = "";
    [Stored, Template] public string Prefab = "";
    [Stored] public bool CanBeDestroy;
    [Stored] public bool CanRecycle;
    [Stored] public int Health;
    [Stored] public bool CanMove;
    [Stored] public bool CanChangeOrientation;
    [Stored] public OrientationType Orientation;
    [Stored] public AnimationCfg Animation = new();

    public abstract int ActorId { get; }

    public abstract ActorType Type { get; }

    /// <summary>Asks the room to make one of this kind.</summary>
    public abstract void OnGenerate(IBabelActorGenerator generator, Vector2 position);
}
