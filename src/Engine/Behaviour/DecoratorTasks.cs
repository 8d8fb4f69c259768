using Kelvarin.Data;

namespace Kelvarin.Engine;

// A decorator runs its children as a sequence and changes the result.

/// <summary>Turns success into failure and failure into success.</summary>
public sealed class InvertTask : SequenceTask
{
    protected override BehaviourStatus OnUpdate()
    {
        var status = base.OnUpdate();
        return status == BehaviourStatus.Running ? status : SuccessIf(status == BehaviourStatus.Failure);
    }

    internal override bool? CheckGuard() => IsCondition ? !base.CheckGuard() : null;
}

/// <summary>Succeeds however its children end.</summary>
public sealed class TryTask : SequenceTask
{
    protected override BehaviourStatus OnUpdate() =>
        base.OnUpdate() == BehaviourStatus.Running ? BehaviourStatus.Running : BehaviourStatus.Success;

    internal override bool IsCondition => false;

    internal override bool? CheckGuard() => null;
}

/// <summary>Runs its children again and again. A new round begins in the next frame, so no tree can loop within one.</summary>
public sealed partial class RepeatTask : SequenceTask
{
    /// <summary>0 means without end.</summary>
    [Stored] public SharedInt Times = 0;

    /// <summary>Success or Failure: the task succeeds as soon as a round ends that way.</summary>
    [Stored] public BehaviourStatus Until;

    int _rounds;

    protected override void OnStart()
    {
        base.OnStart();
        _rounds = 0;
    }

    protected override BehaviourStatus OnUpdate()
    {
        var status = base.OnUpdate();
        if (status == BehaviourStatus.Running) return status;
        if (status == Until) return BehaviourStatus.Success;
        if (++_rounds == Times.Value) return SuccessIf(Until == BehaviourStatus.Inactive);
        base.OnStart();
        return BehaviourStatus.Running;
    }

    internal override bool IsCondition => false;

    internal override bool? CheckGuard() => null;

    public override IEnumerable<string> Validate()
    {
        if (Until == BehaviourStatus.Running) yield return "Until takes Success or Failure";
        if (Times.Value < 0) yield return "Times can't be negative";
    }
}
