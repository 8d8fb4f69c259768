using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum BehaviourStatus { Inactive, Running, Success, Failure }

/// <summary>
/// A node of a behaviour tree. Every class that derives from it can be written in a tree's source, under its stored name without the
/// suffix "Task". A task that throws is logged and fails.
/// </summary>
public abstract partial class BehaviourTask
{
    /// <summary>File and line of its source, for the log.</summary>
    [Stored] public string SourceLine = "";

    public BehaviourTree Tree { get; private set; } = null!;

    /// <summary>The object that owns the tree.</summary>
    public SceneObject Object => Tree.Object;

    public Transform Transform => Tree.Transform;
    public World World => Tree.World;

    /// <summary>True between its start and its end hook.</summary>
    public bool IsRunning { get; private set; }

    /// <summary>Runs once per tree, before the tree's first update or event.</summary>
    protected virtual void OnWake() { }

    /// <summary>Runs each time the task begins, before its first update.</summary>
    protected virtual void OnStart() { }

    /// <summary>Runs once a frame until it returns Success or Failure.</summary>
    protected abstract BehaviourStatus OnUpdate();

    /// <summary>Runs after the last update, and when the task is interrupted.</summary>
    protected virtual void OnEnd() { }

    /// <summary>Runs when a tree with <see cref="BehaviourTree.ResetValuesOnRestart"/> restarts, before its values are restored.</summary>
    protected virtual void OnReset() { }

    /// <summary>The tree was paused or resumed while this task was running.</summary>
    protected virtual void OnPause(bool isPaused) { }

    /// <summary>Mistakes in the task's own members, one sentence each; the content build reports them with file and line.</summary>
    public virtual IEnumerable<string> Validate() => [];

    /// <summary>What the task needs of the object that owns the tree and doesn't find there, one sentence each.</summary>
    public virtual IEnumerable<string> ValidateOwner(SceneObject owner) => [];

    /// <summary>Itself and all tasks below it, depth first.</summary>
    public virtual IEnumerable<BehaviourTask> All() => [this];

    /// <summary>Whether the conditions that it begins with hold, without running anything; null when it begins with none.</summary>
    internal virtual bool? CheckGuard() => null;

    /// <summary>It is a condition, or combines nothing but conditions.</summary>
    internal virtual bool IsCondition => false;

    internal void Attach(BehaviourTree tree) => Tree = tree;
    internal void Wake() => Guarded(static task => task.OnWake());
    internal void Reset() => Guarded(static task => task.OnReset());
    internal void Pause(bool isPaused) => Guarded(isPaused ? static task => task.OnPause(true) : static task => task.OnPause(false));

    internal BehaviourStatus Tick()
    {
        // An earlier task of this update may have paused the tree.
        if (Tree.IsPaused) return BehaviourStatus.Running;
        var status = BehaviourStatus.Failure;
        try
        {
            if (!IsRunning)
            {
                IsRunning = true;
                LogChange("starts");
                OnStart();
            }
            // Any hook may stop the tree, and with it this task.
            if (IsRunning) status = OnUpdate();
        }
        catch (Exception e)
        {
            Log.Exception(e, ToString());
        }
        if (!IsRunning) return BehaviourStatus.Failure;
        if (status == BehaviourStatus.Running) return status;
        bool hasSucceeded = status == BehaviourStatus.Success;
        End(hasSucceeded ? "succeeds" : "fails");
        return hasSucceeded ? BehaviourStatus.Success : BehaviourStatus.Failure;
    }

    internal void Interrupt()
    {
        if (IsRunning) End("is interrupted");
    }

    private protected virtual void InterruptChildren() { }

    protected static BehaviourStatus SuccessIf(bool condition) => condition ? BehaviourStatus.Success : BehaviourStatus.Failure;

    void End(string change)
    {
        IsRunning = false;
        InterruptChildren();
        LogChange(change);
        Guarded(static task => task.OnEnd());
    }

    void LogChange(string change)
    {
        if (Tree.LogTaskChanges) Log.Info($"{this} {change}");
    }

    void Guarded(Action<BehaviourTask> hook)
    {
        try
        {
            hook(this);
        }
        catch (Exception e)
        {
            Log.Exception(e, ToString());
        }
    }

    public override string ToString() => $"{GetType().Name} ({SourceLine}) on {Tree?.Object.Path}";
}

/// <summary>
/// A test that answers at once and changes nothing, so that <see cref="WhileTask"/> and <see cref="PriorityTask"/> can repeat it.
/// </summary>
public abstract class ConditionTask : BehaviourTask
{
    protected abstract bool Holds();

    protected sealed override BehaviourStatus OnUpdate() => SuccessIf(Holds());

    internal sealed override bool? CheckGuard() => Holds();

    internal sealed override bool IsCondition => true;
}
