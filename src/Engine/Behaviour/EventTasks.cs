using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>A task that waits for a named event of its tree.</summary>
interface IEventReceiver
{
    string Event { get; }

    /// <summary>The variables that take the event's arguments, in order.</summary>
    SharedVariable[] Into { get; }

    /// <summary>False while it can't take the event; its variables then keep their values.</summary>
    bool IsListening { get; }

    void Receive();
}

/// <summary>
/// An event handler at the top of a tree. Its children begin as a sequence inside the call that sends the event, and go on beside the
/// rest of the tree. A second event starts them over; one that they send themselves is ignored.
/// </summary>
public sealed partial class OnTask : SequenceTask, IEventReceiver
{
    [Stored] public string Event { get; set; } = "";

    /// <summary>The variables that take the event's arguments, in order.</summary>
    [Stored] public SharedVariable[] Into { get; set; } = [];

    bool _isUpdating;

    bool IEventReceiver.IsListening => !_isUpdating;

    void IEventReceiver.Receive()
    {
        Interrupt();
        if (Tree.IsStarted) Tick();
    }

    protected override BehaviourStatus OnUpdate()
    {
        _isUpdating = true;
        var status = base.OnUpdate();
        _isUpdating = false;
        return status;
    }

    public override IEnumerable<string> Validate() => ReceivedTask.ValidateEvent(this);
}

/// <summary>Holds once after the event was sent to the tree.</summary>
public sealed partial class ReceivedTask : ConditionTask, IEventReceiver
{
    [Stored] public string Event { get; set; } = "";

    /// <summary>The variables that take the event's arguments, in order.</summary>
    [Stored] public SharedVariable[] Into { get; set; } = [];

    internal bool IsPending { get; set; }

    bool IEventReceiver.IsListening => true;

    void IEventReceiver.Receive() => IsPending = true;

    protected override bool Holds() => IsPending;

    protected override void OnEnd() => IsPending = false;

    public override IEnumerable<string> Validate() => ValidateEvent(this);

    internal static IEnumerable<string> ValidateEvent(IEventReceiver receiver)
    {
        if (receiver.Event == "") yield return "name the event: Event=\"…\"";
        if (receiver.Into.Length > 3) yield return "an event has at most three arguments";
    }
}

/// <summary>Sends an event without arguments to a tree; fails when the target has no tree of that group.</summary>
public sealed partial class SendTask : BehaviourTask
{
    [Stored] public SharedString Event;

    /// <summary>The owner of the tree when left out.</summary>
    [Stored] public SharedObject? To;

    [Stored] public int Group;

    protected override BehaviourStatus OnUpdate()
    {
        var target = To is null ? Object : To.Value;
        if (target is null || BehaviourTree.Find(target, Group) is not { } tree) return BehaviourStatus.Failure;
        tree.SendEvent(Event.Value);
        return BehaviourStatus.Success;
    }
}
