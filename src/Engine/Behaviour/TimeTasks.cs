using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Succeeds after some seconds of game time. The time stands still while the tree is paused.</summary>
public sealed partial class WaitTask : BehaviourTask
{
    [Stored] public SharedFloat Seconds;

    /// <summary>When given, each wait is a random time between <see cref="Seconds"/> and this.</summary>
    [Stored] public SharedFloat? UpTo;

    float _remaining;
    int _frame;

    protected override void OnStart()
    {
        _remaining = UpTo is null ? Seconds.Value : World.Random.Range(Seconds.Value, UpTo.Value);
        _frame = World.Clock.Frame;
    }

    protected override BehaviourStatus OnUpdate()
    {
        if (_frame != World.Clock.Frame) _remaining -= World.Clock.Delta;
        return _remaining > 0 ? BehaviourStatus.Running : BehaviourStatus.Success;
    }
}

/// <summary>Runs until something interrupts it.</summary>
public sealed class IdleTask : BehaviourTask
{
    protected override BehaviourStatus OnUpdate() => BehaviourStatus.Running;
}
