using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>A task that runs other tasks. When it ends, those still running are interrupted.</summary>
public abstract partial class CompositeTask : BehaviourTask
{
    [Stored] public BehaviourTask[] Children = [];

    public override IEnumerable<BehaviourTask> All() => Children.SelectMany(child => child.All()).Prepend(this);

    private protected bool HasOnlyConditions => Array.TrueForAll(Children, static child => child.IsCondition);

    private protected override void InterruptChildren()
    {
        foreach (var child in Children) child.Interrupt();
    }
}

/// <summary>Runs its children one after the other, and fails with the first that fails.</summary>
public class SequenceTask : CompositeTask
{
    private protected int Current { get; private set; }

    protected override void OnStart() => Current = 0;

    protected override BehaviourStatus OnUpdate()
    {
        for (; Current < Children.Length && IsRunning; Current++)
        {
            var status = Children[Current].Tick();
            if (status != BehaviourStatus.Success) return status;
        }
        return BehaviourStatus.Success;
    }

    internal override bool IsCondition => HasOnlyConditions;

    internal override bool? CheckGuard() => CheckLeadingConditions(Children.Length);

    /// <summary>Tests the conditions among the first <paramref name="count"/> children, up to the first child that is none.</summary>
    private protected bool? CheckLeadingConditions(int count)
    {
        bool? holds = null;
        for (int i = 0; i < count && Children[i].CheckGuard() is { } one; i++)
        {
            if (!one) return false;
            holds = true;
            if (!Children[i].IsCondition) break;
        }
        return holds;
    }
}

/// <summary>A sequence that tests its leading conditions again in every frame, and fails as soon as one no longer holds.</summary>
public sealed class WhileTask : SequenceTask
{
    protected override BehaviourStatus OnUpdate() => CheckLeadingConditions(Current) == false ? BehaviourStatus.Failure : base.OnUpdate();

    public override IEnumerable<string> Validate()
    {
        if (Children is not [{ IsCondition: true }, ..]) yield return "it must begin with a condition";
    }
}

/// <summary>Tries its children one after the other, and succeeds with the first that succeeds.</summary>
public class SelectorTask : CompositeTask
{
    private protected int Current { get; set; }

    protected override void OnStart() => Current = 0;

    protected override BehaviourStatus OnUpdate()
    {
        for (; Current < Children.Length && IsRunning; Current++)
        {
            var status = Children[Current].Tick();
            if (status != BehaviourStatus.Failure) return status;
        }
        return BehaviourStatus.Failure;
    }

    internal override bool IsCondition => HasOnlyConditions;

    internal override bool? CheckGuard()
    {
        foreach (var child in Children)
            if (child.CheckGuard() is var holds and not false) return holds;
        return false;
    }
}

/// <summary>A selector whose running child is interrupted as soon as the leading conditions of an earlier child hold.</summary>
public sealed class PriorityTask : SelectorTask
{
    protected override BehaviourStatus OnUpdate()
    {
        for (int i = 0; i < Current; i++)
        {
            if (Children[i].CheckGuard() != true) continue;
            Children[Current].Interrupt();
            Current = i;
        }
        return base.OnUpdate();
    }
}

public enum ParallelEnd
{
    /// <summary>Succeeds when all children have, fails with the first that fails.</summary>
    All,

    /// <summary>Succeeds with the first child that succeeds, fails when all have failed.</summary>
    Any,

    /// <summary>Ends with the first child that ends, either way.</summary>
    First,
}

/// <summary>Runs all its children in every frame.</summary>
public sealed partial class ParallelTask : CompositeTask
{
    [Stored] public ParallelEnd Until;

    int _startedCount;

    protected override void OnStart() => _startedCount = 0;

    protected override BehaviourStatus OnUpdate()
    {
        var usualResult = SuccessIf(Until != ParallelEnd.Any);
        var result = usualResult;
        for (int i = 0; i < Children.Length && IsRunning; i++)
        {
            var child = Children[i];
            if (i < _startedCount && !child.IsRunning) continue;
            if (Tree.IsPaused) return BehaviourStatus.Running;
            _startedCount = Math.Max(_startedCount, i + 1);
            var status = child.Tick();
            if (status == BehaviourStatus.Running) result = status;
            else if (status != usualResult || Until == ParallelEnd.First) return status;
        }
        return result;
    }
}

/// <summary>Runs one of its children, chosen by the world's dice.</summary>
public sealed partial class RandomChoiceTask : CompositeTask
{
    /// <summary>One for each child; without them all are equally likely.</summary>
    [Stored] public float[] Weights = [];

    int _chosen;

    protected override void OnStart()
    {
        float total = 0;
        for (int i = 0; i < Children.Length; i++) total += WeightOf(i);
        float roll = World.Random.Range(0, total);
        for (_chosen = 0; _chosen < Children.Length - 1 && roll >= WeightOf(_chosen); _chosen++) roll -= WeightOf(_chosen);
    }

    protected override BehaviourStatus OnUpdate() => Children.Length == 0 ? BehaviourStatus.Failure : Children[_chosen].Tick();

    public override IEnumerable<string> Validate()
    {
        if (Weights.Length > 0 && Weights.Length != Children.Length)
            yield return $"it has {Children.Length} tasks and {Weights.Length} weights: give one weight for each";
        if (Weights.Any(weight => weight < 0)) yield return "a weight can't be negative";
    }

    float WeightOf(int child) => child < Weights.Length ? Weights[child] : 1;
}
