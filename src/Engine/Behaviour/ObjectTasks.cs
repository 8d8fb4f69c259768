/*
 * Switches scene objects on or off and sets animator parameters as steps of a behaviour tree,
 * where the result tells only whether there was something to act on. The animator base class does
 * the search and the validation; its subclasses supply the parameter type, which only validation
 * reads, and the call that sets it.
 */
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Activates or deactivates an object; fails when there is none.</summary>
public sealed partial class SetActiveTask : BehaviourTask
{
    /// <summary>The owner of the tree when left out.</summary>
    [Stored] public SharedObject? Target;

    /// <summary>A path of names below the target.</summary>
    [Stored] public string Child = "";

    [Stored] public SharedBool To = true;

    protected override BehaviourStatus OnUpdate()
    {
        // A given variable that holds no live object yields null and fails the task; it doesn't
        // fall back to the owner.
        var target = Target is null ? Object : Target.Value;
        if (Child != "") target = target?.Find(Child);
        target?.IsActive = To.Value;
        return SuccessIf(target is not null);
    }

    public override IEnumerable<string> ValidateOwner(SceneObject owner)
    {
        // With a target variable the child is looked up below another object, so the owner can't
        // be checked for it.
        if (Target is null && Child != "" && owner.Find(Child) is null) yield return $"the object has no child \"{Child}\"";
    }
}

/// <summary>Sets a parameter of the first animator on or below the tree's owner; fails when there is none.</summary>
public abstract partial class AnimatorParameterTask : BehaviourTask
{
    [Stored] public string Name = "";

    Animator? _animator;

    private protected abstract ParameterType Type { get; }

    private protected abstract void Set(Animator animator);

    protected override BehaviourStatus OnUpdate()
    {
        // The found animator is kept between updates and searched for again once it is destroyed.
        _animator = _animator.Live() ?? Object.GetInChildren<Animator>();
        if (_animator is not null) Set(_animator);
        return SuccessIf(_animator is not null);
    }

    public override IEnumerable<string> ValidateOwner(SceneObject owner)
    {
        var parameters = owner.GetInChildren<Animator>()?.Controller?.Parameters ?? [];
        // Name and type must both match: a bool "Open" doesn't satisfy a trigger "Open". A missing
        // animator or controller gives an empty list and the same message.
        if (!parameters.Any(parameter => parameter.Name == Name && parameter.Type == Type))
            yield return $"the object has no animator with the {Type.ToString().ToLowerInvariant()} \"{Name}\"";
    }
}

public sealed class SetTriggerTask : AnimatorParameterTask
{
    private protected override ParameterType Type => ParameterType.Trigger;

    private protected override void Set(Animator animator) => animator.SetTrigger(Name);
}

public sealed partial class SetBoolTask : AnimatorParameterTask
{
    [Stored] public SharedBool To = true;

    private protected override ParameterType Type => ParameterType.Bool;

    private protected override void Set(Animator animator) => animator.SetBool(Name, To.Value);
}
