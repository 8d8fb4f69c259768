namespace Script.UI.BabelTowers;

[StoredName("GetMoveDirectionTask")]
public sealed partial class GetMoveDirection : ActorTask
{
    [Stored] public SharedVector3 Direction;

    protected override BehaviourStatus OnUpdate()
    {
        Direction.Value = new Vector3(Actor.MovingDirection, 0);
        return BehaviourStatus.Success;
    }
}

/// <summary>Moves the owner along its own axes without end. The direction is read once, when the tree wakes.</summary>
[StoredName("MoveDirectionTask")]
public sealed partial class MoveDirection : BehaviourTask
{
    [Stored] public SharedFloat Speed;
    [Stored] public SharedVector2 Direction;

    Vector3 _direction;

    protected override void OnWake() => _direction = new Vector3(Direction.Value.Normalized(), 0);

    protected override BehaviourStatus OnUpdate()
    {
        Transform.Position += Vector3.Transform(_direction, Transform.Rotation) * (Speed.Value * World.Clock.Delta);
        return BehaviourStatus.Running;
    }
}

/// <summary>Succeeds without a target too.</summary>
[StoredName("PlaceTargetTask")]
public sealed partial class PlaceTarget : BehaviourTask
{
    [Stored] public SharedObject Target;
    [Stored] public SharedVector3 ThePosition;

    protected override BehaviourStatus OnUpdate()
    {
        Target.Value?.Transform.Position = ThePosition.Value;
        return BehaviourStatus.Success;
    }
}

/// <summary>Picks a walkable point at a distance from the target, some way round it from where the owner is.</summary>
public sealed partial class PickPointAroundTask : ActorTask
{
    [Stored] public SharedObject Target;
    [Stored] public SharedFloat Distance;

    /// <summary>How far round, to either side.</summary>
    [Stored] public SharedFloat Degrees;
    [Stored] public SharedVector2 Point;

    protected override BehaviourStatus OnUpdate()
    {
        if (Target.Value is not { } target) return BehaviourStatus.Failure;
        var grid = BabelTower.Current.PathFinder.Grid;
        var center = target.Transform.Position.AsVector2();
        var away = Actor.Position - center;
        float angle = MathF.Atan2(away.Y, away.X);
        float turn = float.DegreesToRadians(Degrees.Value) * (World.Random.Next(2) * 2 - 1);

        Vector2 At(float radians) => center + new Vector2(MathF.Cos(radians), MathF.Sin(radians)) * Distance.Value;
        var wanted = grid.IsWalkable(At(angle + turn)) ? At(angle + turn) : At(angle - turn);
        if (grid.FindNearest(wanted, float.PositiveInfinity) is not { } node) return BehaviourStatus.Failure;
        Point.Value = grid.CenterOf(node);
        return BehaviourStatus.Success;
    }
}

/// <summary>Holds while no wall or obstacle stands between the owner and the target.</summary>
public sealed partial class CanSeeTask : ConditionTask
{
    [Stored] public SharedObject Target;

    protected override bool Holds() =>
        Target.Value is { } target && BabelTower.Current.IsInSight(Transform.Position.AsVector2(), target.Transform.Position.AsVector2());
}
