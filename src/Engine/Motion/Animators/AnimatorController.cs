using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum ParameterType
{
    Bool,
    Int,
    Float,

    /// <summary>A bool that is reset by the transition that it causes.</summary>
    Trigger,
}

/// <summary>An input that code sets on an animator. Bools and triggers are 0 or 1.</summary>
[Stored]
public readonly partial record struct AnimatorParameter(string Name, ParameterType Type, float Default = 0);

public enum Comparison
{
    Equal,
    NotEqual,
    Greater,
    Less,
}

/// <summary>Compares a parameter with a value; by default it tests that a bool or trigger is set.</summary>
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

/// <summary>A change to another state, made as soon as all its conditions hold.</summary>
public sealed partial class AnimatorTransition
{
    public const float AtOnce = -1;

    [Stored] public string To = "";
    [Stored] public AnimatorCondition[] Conditions = [];

    /// <summary>The fraction of the clip to wait for; 1 is its end. A looping clip reaches it in every loop.</summary>
    [Stored] public float ExitTime = AtOnce;

    /// <summary>Length of the cross-fade, in seconds.</summary>
    [Stored] public float Duration;
}

public sealed partial class AnimatorState
{
    [Stored] public string Name = "";
    [Stored] public AnimationClip? Clip;
    [Stored] public float Speed = 1;

    /// <summary>The first one whose conditions hold is taken.</summary>
    [Stored] public AnimatorTransition[] Transitions = [];

    internal float ClipLength => Clip?.Length ?? 0;

    public override string ToString() => Name;
}

/// <summary>The state machine of an <see cref="Animator"/>: parameters, states with their clips, and transitions.</summary>
public sealed partial class AnimatorController : IStoredReference
{
    [Stored] public string Name = "";
    [Stored] public AnimatorParameter[] Parameters = [];

    /// <summary>The first one is the initial state.</summary>
    [Stored] public AnimatorState[] States = [];

    /// <summary>Transitions from any state, tested before the state's own. Only a trigger re-enters the current state.</summary>
    [Stored] public AnimatorTransition[] FromAny = [];

    /// <summary>The sprites that keys refer to by index.</summary>
    [Stored] public Sprite[] Sprites = [];

    public override string ToString() => Name;
}
