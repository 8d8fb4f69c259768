using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Arranges children in a row.</summary>
public sealed partial class HorizontalLayoutGroup : LineLayoutGroup
{
    internal override LayoutSize MeasureWidth() => Lengths(float.NaN).Plus(Padding.Horizontal + Gaps());

    internal override LayoutSize MeasureHeight(float width)
    {
        float inner = width - Padding.Horizontal - Gaps();
        var shares = new LayoutDistribution(Lengths(float.NaN), inner);
        var highest = new LayoutSize();
        foreach (var child in Object.ChildSpan)
        {
            if (LayoutChildren(child) is not { } rect) continue;
            highest = LayoutSize.Max(highest, HeightOf(rect, LengthOf(rect, shares)));
        }
        return highest.Plus(Padding.Down);
    }

    internal override void Arrange(Vector2 size)
    {
        float inner = size.Y - Padding.Down;
        var shares = new LayoutDistribution(Lengths(float.NaN), size.X - Padding.Horizontal - Gaps());
        float left = Padding.Left + shares.Remaining * HorizontalAlignment;
        foreach (var child in Object.ChildSpan)
        {
            if (LayoutChildren(child) is not { } rect) continue;
            float slot = shares.Of(WidthOf(rect)), width = LengthOf(rect, shares);
            float height = Across(HeightOf(rect, width), inner, ChildControlHeight, ChildForceExpandHeight);
            rect.Place(left + (slot - width) * HorizontalAlignment, Padding.Top + (inner - height) * VerticalAlignment, width, height,
                ScaleOf(rect));
            left += slot + Spacing;
        }
    }

    float LengthOf(RectTransform rect, LayoutDistribution shares) =>
        ChildControlWidth ? shares.Of(WidthOf(rect)) : rect.OwnWidth * ScaleOf(rect).X;

    private protected override LayoutSize LengthOf(RectTransform rect, float across) => WidthOf(rect);
}

/// <summary>Arranges children in a column.</summary>
public sealed partial class VerticalLayoutGroup : LineLayoutGroup
{
    internal override LayoutSize MeasureWidth()
    {
        var widest = new LayoutSize();
        foreach (var child in Object.ChildSpan)
            if (LayoutChildren(child) is { } rect) widest = LayoutSize.Max(widest, WidthOf(rect));
        return widest.Plus(Padding.Horizontal);
    }

    internal override LayoutSize MeasureHeight(float width) => Lengths(width - Padding.Horizontal).Plus(Padding.Down + Gaps());

    internal override void Arrange(Vector2 size)
    {
        float inner = size.X - Padding.Horizontal;
        var shares = new LayoutDistribution(Lengths(inner), size.Y - Padding.Down - Gaps());
        float down = Padding.Top + shares.Remaining * VerticalAlignment;
        foreach (var child in Object.ChildSpan)
        {
            if (LayoutChildren(child) is not { } rect) continue;
            float width = Across(WidthOf(rect), inner, ChildControlWidth, ChildForceExpandWidth);
            var wanted = HeightOf(rect, width);
            float slot = shares.Of(wanted), height = ChildControlHeight ? slot : wanted.Preferred;
            rect.Place(Padding.Left + (inner - width) * HorizontalAlignment, down + (slot - height) * VerticalAlignment, width, height,
                ScaleOf(rect));
            down += slot + Spacing;
        }
    }

    private protected override LayoutSize LengthOf(RectTransform rect, float across) =>
        HeightOf(rect, Across(WidthOf(rect), across, ChildControlWidth, ChildForceExpandWidth));
}

/// <summary>Base of the horizontal and vertical layout groups.</summary>
public abstract partial class LineLayoutGroup : LayoutGroup
{
    /// <summary>The gap between children; a negative one makes them overlap.</summary>
    [Stored] public float Spacing { get; set => Change(ref field, value); }

    /// <summary>Whether the group sets its children's widths; otherwise they keep their own.</summary>
    [Stored] public bool ChildControlWidth { get; set => Change(ref field, value); } = true;
    [Stored] public bool ChildControlHeight { get; set => Change(ref field, value); } = true;

    /// <summary>Whether children share the leftover space even if none is flexible.</summary>
    [Stored] public bool ChildForceExpandWidth { get; set => Change(ref field, value); }
    [Stored] public bool ChildForceExpandHeight { get; set => Change(ref field, value); }

    /// <summary>Whether a child that is scaled takes as much room as it covers. Otherwise it is measured unscaled.</summary>
    [Stored] public bool ChildScaleWidth { get; set => Change(ref field, value); }
    [Stored] public bool ChildScaleHeight { get; set => Change(ref field, value); }

    internal bool CountsChildScale => ChildScaleWidth || ChildScaleHeight;

    private protected abstract LayoutSize LengthOf(RectTransform rect, float across);

    /// <summary>Returns the summed sizes of all children along the main axis, without spacing.</summary>
    private protected LayoutSize Lengths(float across)
    {
        var total = new LayoutSize();
        foreach (var child in Object.ChildSpan)
            if (LayoutChildren(child) is { } rect) total += LengthOf(rect, across);
        return total;
    }

    private protected float Gaps()
    {
        int count = 0;
        foreach (var child in Object.ChildSpan)
            if (LayoutChildren(child) is not null) count++;
        return Math.Max(0, count - 1) * Spacing;
    }

    /// <summary>The part of a child's scale that counts.</summary>
    private protected Vector2 ScaleOf(RectTransform rect) =>
        new(ChildScaleWidth ? Math.Abs(rect.LocalScale.X) : 1, ChildScaleHeight ? Math.Abs(rect.LocalScale.Y) : 1);

    private protected LayoutSize WidthOf(RectTransform rect)
    {
        var own = ChildControlWidth ? rect.MeasureWidth() : LayoutSize.Fixed(rect.OwnWidth);
        return Expand(own * ScaleOf(rect).X, ChildForceExpandWidth);
    }

    private protected LayoutSize HeightOf(RectTransform rect, float width)
    {
        var scale = ScaleOf(rect);
        if (scale.X > 0) width /= scale.X;
        var own = ChildControlHeight ? rect.MeasureHeight(width) : LayoutSize.Fixed(rect.OwnHeight(width));
        return Expand(own * scale.Y, ChildForceExpandHeight);
    }

    /// <summary>Returns a child's size on the cross axis: its preferred size, or all available space if it is flexible.</summary>
    private protected static float Across(LayoutSize wanted, float available, bool controls, bool expands) =>
        !controls
            ? wanted.Preferred
            : Math.Max(wanted.Min, expands || wanted.Flexible > 0 ? available : Math.Min(wanted.Preferred, available));

    static LayoutSize Expand(LayoutSize size, bool expands) => expands ? size with { Flexible = Math.Max(size.Flexible, 1) } : size;
}
