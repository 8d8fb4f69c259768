namespace Script.UI.BabelTowers;

/// <summary>
/// A monster shows its effect "lane" towards the target, and then rushes along it, wherever the target has gone meanwhile. It uses a
/// short-range attack on the way.
/// </summary>
public sealed partial class ChargeTask : ActorTask
{
    [Stored] public SharedObject Target;
    [Stored] public SharedString AttackName;

    /// <summary>Seconds for which the lane is shown.</summary>
    [Stored] public SharedFloat Warning;
    [Stored] public SharedFloat Speed;
    [Stored] public SharedFloat Distance;

    ActorEffect _lane = ActorEffect.None;
    Vector2 _direction;
    float _distanceLeft;

    Body2D Body => field ??= Object.Get<Body2D>()!;

    public override IEnumerable<string> ValidateOwner(SceneObject owner)
    {
        if (owner.Get<Monster>() is null) yield return "the object is no monster";
    }

    protected override void OnStart()
    {
        _direction = (Target.Value!.Transform.Position.AsVector2() - Actor.Position).Normalized();
        _lane = Actor.PlayEffect("lane", Warning.Value);

        // The lane ends at the first wall.
        var (physics, walls) = (World.Part<Physics2D>(), BabelTower.Current.PathFinder.ObstacleMask);
        _distanceLeft = physics.Raycast(Actor.Position, _direction, Distance.Value, out var hit, walls) ? hit.Distance : Distance.Value;
        if (_lane.Object?.Get<SpriteRenderer>() is { } sprite) sprite.Size = sprite.Size with { X = _distanceLeft };
    }

    protected override BehaviourStatus OnUpdate()
    {
        if (!_lane.IsCompleted)
        {
            // The lane would otherwise turn with the monster.
            _lane.Object!.Transform.Rotation = _direction.ToRotation();
            Body.Velocity = default;
            return BehaviourStatus.Running;
        }

        var monster = (Monster)Actor;
        Body.Velocity = _direction * Speed.Value;
        if (monster.CanDoAttack(AttackName.Value)) monster.DoShortRangeAttack(AttackName.Value);
        _distanceLeft -= Speed.Value * World.Clock.Delta;
        return _distanceLeft > 0 ? BehaviourStatus.Running : BehaviourStatus.Success;
    }

    protected override void OnEnd()
    {
        _lane.Hide();
        Body.Velocity = default;
    }
}
