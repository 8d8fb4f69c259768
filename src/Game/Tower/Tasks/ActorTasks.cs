namespace Script.UI.BabelTowers;

/// <summary>A task for a tree whose owner is an actor of the tower.</summary>
public abstract class ActorTask : BehaviourTask
{
    protected Actor Actor => field ??= Object.Get<Actor>()!;

    public override IEnumerable<string> ValidateOwner(SceneObject owner)
    {
        if (owner.Get<Actor>() is null) yield return "the object is no actor of the tower";
    }
}

[StoredName("SetFacingTargetTask")]
public sealed partial class SetFacingTarget : ActorTask
{
    [Stored] public SharedObject? Target;

    protected override BehaviourStatus OnUpdate()
    {
        Actor.FacingTarget = Target?.Value?.Get<Actor>();
        return BehaviourStatus.Success;
    }
}

[StoredName("PlayAudioTask")]
public sealed partial class PlayAudio : ActorTask
{
    [Stored] public SharedString AudioName;

    protected override BehaviourStatus OnUpdate()
    {
        Actor.PlayAudio(AudioName.Value);
        return BehaviourStatus.Success;
    }
}

/// <summary>Shows one of the owner's effects, and runs until that is hidden again.</summary>
[StoredName("PlayEffectTask")]
public sealed partial class PlayEffect : ActorTask
{
    [Stored] public SharedString Effect;
    [Stored] public SharedFloat Duration;

    ActorEffect _effect = ActorEffect.None;

    protected override void OnStart() => _effect = Actor.PlayEffect(Effect.Value, Duration.Value);
    protected override BehaviourStatus OnUpdate() => _effect.IsCompleted ? BehaviourStatus.Success : BehaviourStatus.Running;
    protected override void OnReset() => _effect = ActorEffect.None;
}

/// <summary>Plays one of the scene's <see cref="TowerEffects"/> where the owner is. It outlasts the owner.</summary>
public sealed partial class LeaveEffectTask : ActorTask
{
    [Stored] public SharedString Effect;
    [Stored] public SharedFloat Scale = 1;

    protected override BehaviourStatus OnUpdate()
    {
        BabelTower.Current.Effects.Play(Effect.Value, Actor.Position, Scale.Value);
        return BehaviourStatus.Success;
    }
}

[StoredName("TriggerActorDeadTask")]
public sealed partial class TriggerActorDead : ActorTask
{
    protected override BehaviourStatus OnUpdate()
    {
        Actor.TriggerDead();
        return BehaviourStatus.Success;
    }
}

/// <summary>Holds while the target is a living actor.</summary>
public sealed partial class IsActorAliveTask : ConditionTask
{
    [Stored] public SharedObject Target;

    protected override bool Holds() => Target.Value?.Get<Actor>() is { IsAlive: true };
}
