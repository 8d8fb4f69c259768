using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Holds while the target is at most that far from the tree's owner, in the XY plane; never without a target.</summary>
public sealed partial class WithinTask : ConditionTask
{
    [Stored] public SharedFloat Distance;
    [Stored] public SharedObject Of;

    protected override bool Holds() => Of.Value is { IsActiveInTree: true } target
        && Vector2.Distance(Transform.Position.AsVector2(), target.Transform.Position.AsVector2()) <= Distance.Value;
}

/// <summary>Sets the velocity of the owner's <see cref="Body2D"/>; fails when there is none.</summary>
public sealed partial class SetVelocityTask : BehaviourTask
{
    [Stored] public SharedVector2 Direction;

    /// <summary>When given, the direction is scaled to this length; otherwise it is the velocity as it stands.</summary>
    [Stored] public SharedFloat? Speed;

    protected override BehaviourStatus OnUpdate()
    {
        if (Object.Get<Body2D>() is not { } body) return BehaviourStatus.Failure;
        var direction = Direction.Value;
        body.Velocity = Speed is null || direction == default ? direction : Vector2.Normalize(direction) * Speed.Value;
        return BehaviourStatus.Success;
    }

    public override IEnumerable<string> ValidateOwner(SceneObject owner)
    {
        if (owner.Get<Body2D>() is null) yield return "the object has no Body2D";
    }
}

/// <summary>A task that takes the tree's owner to an object, which may move, or to a point. It fails when the object is gone.</summary>
public abstract partial class TravelTask : BehaviourTask
{
    [Stored] public SharedObject? Target;
    [Stored] public SharedVector2? Point;

    /// <summary>It succeeds this near to where it is going.</summary>
    [Stored] public SharedFloat Within = 0.1f;

    /// <summary>Takes the next step; <paramref name="distance"/> is what is left in a straight line.</summary>
    private protected abstract BehaviourStatus Approach(Vector2 destination, float distance);

    /// <summary>Stops the motion that the task has started.</summary>
    private protected abstract void Halt();

    protected sealed override BehaviourStatus OnUpdate()
    {
        var destination = Target?.Value is { IsActiveInTree: true } target ? target.Transform.Position.AsVector2() : Point?.Value;
        if (destination is not { } point || !float.IsFinite(point.X + point.Y)) return BehaviourStatus.Failure;
        float distance = Vector2.Distance(Transform.Position.AsVector2(), point);
        return distance <= Math.Max(Within.Value, 0.001f) ? BehaviourStatus.Success : Approach(point, distance);
    }

    protected sealed override void OnEnd() => Halt();

    protected sealed override void OnPause(bool isPaused)
    {
        if (isPaused) Halt();
    }

    public override IEnumerable<string> Validate()
    {
        if (Target is null == Point is null) yield return "give either a Target or a Point";
    }
}

/// <summary>Walks along paths with the owner's <see cref="PathFollower"/>. It fails at the end of a path that doesn't get there.</summary>
public sealed class WalkToTask : TravelTask
{
    PathFollower? _follower;

    protected override void OnStart() => _follower = Object.Get<PathFollower>();

    private protected override BehaviourStatus Approach(Vector2 destination, float distance)
    {
        if (_follower.Live() is not { } follower) return BehaviourStatus.Failure;
        follower.Destination = destination;
        return follower.ReachedEndOfPath ? SuccessIf(follower.ReachedDestination) : BehaviourStatus.Running;
    }

    private protected override void Halt() => _follower.Live()?.Destination = null;

    public override IEnumerable<string> ValidateOwner(SceneObject owner)
    {
        if (owner.Get<PathFollower>() is null) yield return "the object has neither a PathSteer nor a PathLerp";
    }
}

/// <summary>Moves in a straight line: by the owner's <see cref="Body2D"/> where it has one, so that walls stop it.</summary>
public sealed partial class MoveToTask : TravelTask
{
    /// <summary>World units a second.</summary>
    [Stored] public SharedFloat Speed;

    Body2D? _body;

    protected override void OnStart() => _body = Object.Get<Body2D>();

    private protected override BehaviourStatus Approach(Vector2 destination, float distance)
    {
        var direction = (destination - Transform.Position.AsVector2()) / distance;
        float seconds = World.Clock.Delta;
        if (_body.Live() is { } body)
            body.Velocity = direction * Math.Min(Speed.Value, distance / Math.Max(seconds, 2 * World.Clock.FixedStep));
        else if (float.IsFinite(Speed.Value))
            Transform.Position += new Vector3(direction * Math.Min(Speed.Value * seconds, distance), 0);
        return BehaviourStatus.Running;
    }

    private protected override void Halt() => _body.Live()?.Velocity = default;
}
