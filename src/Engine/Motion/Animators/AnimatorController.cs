using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum ParameterType
{
    Bool,
    Int,
    Float,

    /// <summary>A switch that the transition it leads to turns off again.</summary>
    Trigger,
}

/// <summary>Something that code tells an animator. Switches are 0 or 1.</summary>
[Stored]
public readonly partial record struct AnimatorParameter(string Name, ParameterType Type, float Default = 0);

public enum Comparison
{
    Equal,
    NotEqual,
    Greater,
    Less,
}

/// <summary>Without a value: the switch is on.</summary>
[Stored]
public readonly partial record struct AnimatorCondition(string Parameter, float Value = 1, Comparison Comparison = Comparison.Equal)
{
    internal bool Holds(float value) => Comparison switch
    {
        Comparison.Equal => value == Value,
        Comparison.NotEqual => value != Value,
        Comparison.Greater => value > Value,
        _ => value < Value,
    };
}

/// <summary>The way to another state, taken as soon as all its conditions hold.</summary>
public sealed partial class AnimatorTransition
{
    public const float AtOnce = -1;

    [Stored] public string To = "";
    [Stored] public AnimatorCondition[] Conditions = [];

    /// <summary>Waits for this share of the clip; 1 is its end. In a looping clip that place comes round again.</summary>
    [Stored] public float ExitTime = AtOnce;

    /// <summary>Seconds in which one pose passes into the other.</summary>
    [Stored] public float Duration;
}

public sealed partial class AnimatorState
{
    [Stored] public string Name = "";
    [Stored] public AnimationClip? Clip;
    [Stored] public float Speed = 1;

    /// <summary>The first one that is open is taken.</summary>
    [Stored] public AnimatorTransition[] Transitions = [];

    internal float ClipLength => Clip?.Length ?? 0;

    public override string ToString() => Name;
}

/// <summary>Which clips an <see cref="Animator"/> has and what leads from one to the next.</summary>
public sealed partial class AnimatorController : IStoredReference
{
    [Stored] public string Name = "";
    [Stored] public AnimatorParameter[] Parameters = [];

    /// <summary>It begins with the first.</summary>
    [Stored] public AnimatorState[] States = [];

    /// <summary>Open in every state, and before its own. Only a trigger leads back into the same state.</summary>
    [Stored] public AnimatorTransition[] FromAny = [];

    /// <summary>All that its clips show.</summary>
    [Stored] public Sprite[] Sprites = [];

    public override string ToString() => Name;
}
