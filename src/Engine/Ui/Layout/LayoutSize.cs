namespace Kelvarin.Engine;

/// <summary>
/// The sizes that an element asks for along one axis. Leftover space is distributed in proportion to <see cref="Flexible"/>.
/// </summary>
public readonly record struct LayoutSize(float Min, float Preferred, float Flexible)
{
    public static LayoutSize operator +(LayoutSize a, LayoutSize b) =>
        new(a.Min + b.Min, a.Preferred + b.Preferred, a.Flexible + b.Flexible);

    public static LayoutSize operator *(LayoutSize size, float scale) =>
        new(size.Min * scale, size.Preferred * scale, size.Flexible * scale);

    public static LayoutSize Max(LayoutSize a, LayoutSize b) =>
        new(Math.Max(a.Min, b.Min), Math.Max(a.Preferred, b.Preferred), Math.Max(a.Flexible, b.Flexible));

    /// <summary>Returns this size with fixed padding added.</summary>
    internal LayoutSize Plus(float padding) => new(Min + padding, Preferred + padding, Flexible);

    /// <summary>Returns a size that can neither shrink nor grow.</summary>
    public static LayoutSize Fixed(float length) => new(length, length, 0);
}

/// <summary>Distributes a length among siblings: first their minimum sizes, then their preferred sizes, then the flexible rest.</summary>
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

    /// <summary>The length that no sibling takes.</summary>
    public float Remaining { get; }

    public float Of(LayoutSize size) => size.Min + Math.Max(0, size.Preferred - size.Min) * _wish + size.Flexible * _rest;
}
