using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>How the values of two materials become one. If the two disagree, the later entry here wins.</summary>
public enum MaterialCombine
{
    Average,
    Minimum,
    Multiply,
    Maximum,
}

/// <summary>The surface of a 3D collider.</summary>
public sealed partial class PhysicsMaterial
{
    internal static readonly PhysicsMaterial Default = new();

    /// <summary>The share of the impact speed that comes back, from 0 to 1.</summary>
    [Stored] public float Bounciness;

    /// <summary>Holds while the surfaces slide over each other.</summary>
    [Stored] public float DynamicFriction = 0.6f;

    /// <summary>Holds while they rest or roll on each other.</summary>
    [Stored] public float StaticFriction = 0.6f;

    [Stored] public MaterialCombine FrictionCombine;
    [Stored] public MaterialCombine BounceCombine;

    internal float BouncinessWith(PhysicsMaterial other) =>
        Math.Min(1, Combine(Bounciness, other.Bounciness, BounceCombine, other.BounceCombine));

    internal float FrictionWith(PhysicsMaterial other, bool isSliding) => isSliding
        ? Combine(DynamicFriction, other.DynamicFriction, FrictionCombine, other.FrictionCombine)
        : Combine(StaticFriction, other.StaticFriction, FrictionCombine, other.FrictionCombine);

    static float Combine(float a, float b, MaterialCombine modeA, MaterialCombine modeB)
    {
        float combined = (modeA > modeB ? modeA : modeB) switch
        {
            MaterialCombine.Minimum => Math.Min(a, b),
            MaterialCombine.Multiply => a * b,
            MaterialCombine.Maximum => Math.Max(a, b),
            _ => (a + b) / 2,
        };
        return combined > 0 ? Math.Min(combined, Pose.Limit) : 0;
    }
}

/// <summary>The surface of a 2D collider. Of two that meet, the greater bounciness and the geometric mean of the frictions count.</summary>
public sealed partial class PhysicsMaterial2D
{
    internal static readonly PhysicsMaterial2D Default = new();

    /// <summary>The share of the impact speed that comes back, from 0 to 1.</summary>
    [Stored] public float Bounciness;

    /// <summary>None by default, so that a figure seen from above slides along a wall.</summary>
    [Stored] public float Friction;

    internal float BouncinessWith(PhysicsMaterial2D other) =>
        Math.Max(Bounciness, other.Bounciness) is > 0 and var bounciness ? Math.Min(bounciness, 1) : 0;

    internal float FrictionWith(PhysicsMaterial2D other) =>
        Friction * other.Friction is > 0 and var product ? MathF.Sqrt(Math.Min(product, Pose.Limit)) : 0;
}
