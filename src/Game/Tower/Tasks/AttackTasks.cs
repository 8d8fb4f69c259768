namespace Script.UI.BabelTowers;

/// <summary>Hits one object along <see cref="Direction"/>, and those of a list away from the attacker.</summary>
[StoredName("AttackTask")]
public sealed partial class Attack : BehaviourTask
{
    /// <summary>The owner of the tree when empty.</summary>
    [Stored] public SharedObject? Attacker;
    [Stored] public SharedObject? TargetGameObject;
    [Stored] public SharedObjectList? TargetGameObjects;
    [Stored] public SharedFloat Demage;
    [Stored] public SharedFloat DrawBack = 0;
    [Stored] public SharedVector2 Direction = Vector2.Zero;

    /// <exception cref="ArgumentException">The object can't be hit: trees test its tag first.</exception>
    public static void DoAttack(SceneObject target, AttackInfo info) =>
        (target.Get<IBeAttackedable>() ?? throw new ArgumentException($"{target.Name}不能被攻击")).BeAttacked(info);

    protected override BehaviourStatus OnUpdate()
    {
        if (Attacker?.Value is null) Attacker = new SharedObject { Value = Object };
        if (TargetGameObject?.Value is { } single) DoAttack(single, new(Demage.Value, DrawBack.Value, Direction.Value));
        if (TargetGameObjects?.Value is not { } targets) return BehaviourStatus.Success;
        foreach (var target in targets)
        {
            var away = (target.Transform.Position - Attacker.Value!.Transform.Position).AsVector2().Normalized();
            DoAttack(target, new(Demage.Value, DrawBack.Value, away));
        }
        return BehaviourStatus.Success;
    }

    protected override void OnReset() => TargetGameObjects?.Value = null;
}

/// <summary>Holds when that attack of the owner, a monster, has cooled down.</summary>
[StoredName("CanUseAttackTask")]
public sealed partial class CanUseAttack : ConditionTask
{
    [Stored] public SharedString AttackName;

    protected override bool Holds() => Object.Get<Monster>()?.CanDoAttack(AttackName.Value) ?? false;
}

/// <summary>Makes the owner, a monster, use that attack at once.</summary>
[StoredName("UseAttackTask")]
public sealed partial class UseAttack : BehaviourTask
{
    [Stored] public SharedString AttackName;
    [Stored] public SharedObject? Target;

    protected override BehaviourStatus OnUpdate()
    {
        if (Object.Get<Monster>() is not { } monster || Target is null) return BehaviourStatus.Failure;
        monster.DoLongRangeAttack(AttackName.Value, Target.Value?.Get<Actor>());
        return BehaviourStatus.Success;
    }
}

/// <summary>Finds the player and the monsters around the owner.</summary>
[StoredName("GetActorInRangeTask")]
public sealed partial class GetActorInRange : ActorTask
{
    [Stored] public SharedFloat Range;

    /// <summary>"Player", "Monster" or both.</summary>
    [Stored] public string[] Layer = [];
    [Stored] public SharedObjectList Actors;

    public override IEnumerable<string> Validate()
    {
        if (Layer.Length == 0 || Layer.Except(["Player", "Monster"]).Any()) yield return "Layer takes Player, Monster or both";
    }

    protected override BehaviourStatus OnUpdate()
    {
        Actors.Value = Actor.RoomInfo!.Room.GetActorInRange(Actor, Range.Value, Layers.Mask(Layer));
        return BehaviourStatus.Success;
    }

    protected override void OnReset() => (Range.Value, Actors.Value) = (0, null);
}
