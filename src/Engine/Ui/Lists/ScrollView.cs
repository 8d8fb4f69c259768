using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum MovementType
{
    Unrestricted,

    /// <summary>The content can be dragged beyond its ends and springs back.</summary>
    Elastic,
    Clamped,
}

public enum ScrollBarVisibility
{
    Permanent,

    /// <summary>Shown only while there is something to scroll.</summary>
    AutoHide,

    /// <summary>Also makes the <see cref="ScrollView.Viewport"/> fill the view up to the bars that are shown.</summary>
    AutoHideAndExpandViewport,
}

/// <summary>
/// Scrolls content that is larger than the view: by dragging, the wheel, scroll bars or code (also during a drag). A drag along an axis
/// that it doesn't scroll is forwarded to the nearest draggable ancestor.
/// </summary>
public partial class ScrollView : UiComponent
{
    [Stored] public RectTransform? Content { get; set; }

    /// <summary>The visible area; null means the content's parent.</summary>
    [Stored] public RectTransform? Viewport { get; set; }

    internal RectTransform Window => Viewport.Live() ?? Content.Live()?.Parent as RectTransform ?? RectTransform;

    [Stored] public bool Horizontal { get; set; } = true;
    [Stored] public bool Vertical { get; set; } = true;
    [Stored] public MovementType MovementType { get; set; } = MovementType.Elastic;

    /// <summary>The approximate time, in seconds, to spring back from beyond an end.</summary>
    [Stored] public float Elasticity { get; set; } = 0.1f;

    /// <summary>Whether the content keeps moving after it is released.</summary>
    [Stored] public bool Inertia { get; set; } = true;

    /// <summary>The fraction of the speed that remains after one second.</summary>
    [Stored] public float DecelerationRate { get; set; } = 0.135f;

    /// <summary>Units scrolled per wheel notch. A list that snaps moves at least to its next item.</summary>
    [Stored] public float ScrollSensitivity { get; set; } = 160;

    [Stored] public ScrollBar? HorizontalScrollbar { get; set => Link(ref field, value, OnHorizontalBar); }
    [Stored] public ScrollBar? VerticalScrollbar { get; set => Link(ref field, value, OnVerticalBar); }
    [Stored] public ScrollBarVisibility HorizontalScrollbarVisibility { get; set; }
    [Stored] public ScrollBarVisibility VerticalScrollbarVisibility { get; set; }

    /// <summary>The gap between an expanding viewport and the bar below it.</summary>
    [Stored] public float HorizontalScrollbarSpacing { get; set; }

    /// <summary>The gap between an expanding viewport and the bar on its right.</summary>
    [Stored] public float VerticalScrollbarSpacing { get; set; }

    /// <summary>The scroll position: x from 0 (left) to 1 (right), y from 0 (bottom) to 1 (top).</summary>
    public Vector2 NormalizedPosition
    {
        get => new(HorizontalNormalizedPosition, VerticalNormalizedPosition);
        set => (HorizontalNormalizedPosition, VerticalNormalizedPosition) = (value.X, value.Y);
    }

    public float HorizontalNormalizedPosition
    {
        get => NormalizedOffset(Axis.X);
        set => SetNormalizedOffset(Axis.X, value);
    }

    public float VerticalNormalizedPosition
    {
        get => 1 - NormalizedOffset(Axis.Y);
        set => SetNormalizedOffset(Axis.Y, 1 - value);
    }

    /// <summary>The content's velocity in units per second: x to the right, y up.</summary>
    public Vector2 Velocity
    {
        get => new(-_speed.X, _speed.Y);
        set => _speed = new(-value.X, value.Y);
    }

    /// <summary>Raised with the normalized position when it has changed, at most once per frame.</summary>
    public Signal<Vector2> ValueChanged { get; } = new();

    /// <summary>Raised when a drag ends; <see cref="Velocity"/> is still that of the drag.</summary>
    public Signal DragEnded { get; } = new();

    /// <summary>
    /// Raised when less than half a view is left before the end (the right or bottom; a list's last item), however the view came there, and
    /// also if the content doesn't fill it. While it stays there, each change of the content's length, each drag and each turn of the wheel
    /// raises it again, so a listener may ignore it while it is loading, and what has failed is tried again.
    /// </summary>
    public Signal EndNear { get; } = new();

    /// <summary>Raised when less than half a view is left before the start (the left or top), as often as <see cref="EndNear"/>.</summary>
    public Signal StartNear { get; } = new();

    public void StopMovement() => _speed = _glide = default;

    // The members that a list overrides. Offsets are positive towards the end: right or down.

    private protected enum Axis { X, Y }

    /// <summary>Returns how far the view is before the start (negative) or past the end (positive).</summary>
    private protected virtual float Overshoot(Axis axis)
    {
        var (passed, length, view) = Measure(axis);
        float most = Math.Max(0, length - view);
        return passed < 0 ? passed : passed > most ? passed - most : 0;
    }

    private protected virtual void Shift(Axis axis, float delta)
    {
        if (Content.Live() is { } content) content.AnchoredPosition += axis == Axis.X ? new(-delta, 0) : new(0, delta);
    }

    /// <summary>Returns 0 at the start and 1 at the end. With nothing to scroll, it is 1 vertically and 0 horizontally.</summary>
    float NormalizedOffset(Axis axis)
    {
        World.Part<Layouts>().Flush();
        var (before, after) = Hidden(axis);
        return before + after > 0.01f ? before / (before + after) : axis == Axis.X ? 0 : 1;
    }

    /// <summary>Returns the lengths of the content on both sides of the view; negative where there is a gap instead.</summary>
    private protected virtual (float Before, float After) Hidden(Axis axis)
    {
        var (passed, length, view) = Measure(axis);
        return (passed, length - view - passed);
    }

    /// <summary>A measure of the content that changes when it has become longer or shorter.</summary>
    private protected virtual float Extent => MathF.Round(Measure(Vertical ? Axis.Y : Axis.X).Length);

    /// <summary>Whether the content starts at the right or bottom.</summary>
    private protected virtual bool IsReversed => false;

    private protected virtual void SetNormalizedOffset(Axis axis, float share)
    {
        World.Part<Layouts>().Flush();
        var (passed, length, view) = Measure(axis);
        StopMovement();
        if (length > view) Shift(axis, share * (length - view) - passed);
    }

    /// <summary>Returns the visible fraction of the content, at most 1.</summary>
    private protected virtual float VisibleFraction(Axis axis)
    {
        var (_, length, view) = Measure(axis);
        return length > view ? view / length : 1;
    }

    private protected float ViewLength(Axis axis) => axis == Axis.X ? Window.Size.X : Window.Size.Y;

    (float Passed, float Length, float View) Measure(Axis axis)
    {
        if (Content.Live() is not { } content || content.Parent is not RectTransform parent) return (0, 0, ViewLength(axis));
        var (view, own, scale, place) = (parent.Rect, content.Rect, content.LocalScale, content.LocalPosition);
        return axis == Axis.X
            ? (view.X - (place.X + own.X * scale.X), own.Width * scale.X, view.Width)
            : (place.Y + own.YMax * scale.Y - view.YMax, own.Height * scale.Y, view.Height);
    }
}
