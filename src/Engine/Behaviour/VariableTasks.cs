using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>A task that takes a variable of any type and a second value of the same type.</summary>
static class VariablePair
{
    public static IEnumerable<string> Validate(SharedVariable variable, SharedVariable other)
    {
        if (variable.GetType() != other.GetType())
            yield return $"${variable.Name} is a {variable.GetType().Name} and ${other.Name} a {other.GetType().Name}: use one type";
    }
}

/// <summary>Gives a variable a constant value or that of another variable.</summary>
public sealed partial class SetTask : BehaviourTask
{
    [Stored] public SharedVariable Variable;
    [Stored] public SharedVariable To;

    protected override BehaviourStatus OnUpdate()
    {
        To.CopyTo(Variable);
        return BehaviourStatus.Success;
    }

    public override IEnumerable<string> Validate() => VariablePair.Validate(Variable, To);
}

/// <summary>Compares a variable of any type, texts included, with a constant or another variable.</summary>
public sealed partial class EqualTask : ConditionTask
{
    [Stored] public SharedVariable Variable;
    [Stored] public SharedVariable To;

    protected override bool Holds() => Variable.HasSameValue(To);

    public override IEnumerable<string> Validate() => VariablePair.Validate(Variable, To);
}

/// <summary>See <see cref="SharedVariable.IsEmpty"/>.</summary>
public sealed partial class IsEmptyTask : ConditionTask
{
    [Stored] public SharedVariable Variable;

    protected override bool Holds() => Variable.IsEmpty;
}

/// <summary>The opposite of <see cref="IsEmptyTask"/>.</summary>
public sealed partial class IsSetTask : ConditionTask
{
    [Stored] public SharedVariable Variable;

    protected override bool Holds() => !Variable.IsEmpty;
}
