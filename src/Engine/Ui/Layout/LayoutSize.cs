namespace Kelvarin.Engine;

/// <summary>What something would like to measure in one direction. What is left over is shared out by <see cref="Flexible"/>.</summary>
public readonly record struct LayoutSize(float Min, float Preferred, float Flexible)
{
    public static LayoutSize operator +(LayoutSize a, LayoutSize b) =>
        new(a.Min + b.Min, a.Preferred + b.Preferred, a.Flexible + b.Flexible);

    public static LayoutSize Max(LayoutSize a, LayoutSize b) =>
        new(Math.Max(a.Min, b.Min), Math.Max(a.Preferred, b.Preferred), Math.Max(a.Flexible, b.Flexible));

    /// <summary>With room around it that is always there.</summary>
    internal LayoutSize Plus(float room) => new(Min + room, Preferred + room, Flexible);

    /// <summary>A length that nobody may change.</summary>
    public static LayoutSize Fixed(float length) => new(length, length, 0);
}

/// <summary>Gives each of several neighbours its part of a length: first the least they need, then what they want, then the rest.</summary>
readonly struct LayoutDistribution
{
    readonly float _wish, _rest;

    public LayoutDistribution(LayoutSize total, float length)
    {
        float wishes = total.Preferred - total.Min;
        _wish = wishes > 0 ? Math.Clamp((length - total.Min) / wishes, 0, 1) : 1;
        _rest = total.Flexible > 0 ? Math.Max(0, length - Math.Max(total.Preferred, total.Min)) / total.Flexible : 0;
        Remaining = total.Flexible > 0 ? 0 : Math.Max(0, length - Math.Max(total.Preferred, total.Min));
    }

    /// <summary>What nobody takes.</summary>
    public float Remaining { get; }

    public float Of(LayoutSize size) => size.Min + Math.Max(0, size.Preferred - size.Min) * _wish + size.Flexible * _rest;
}
