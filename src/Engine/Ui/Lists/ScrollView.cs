using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum MovementType
{
    Unrestricted,

    /// <summary>Gives way beyond the ends and comes back.</summary>
    Elastic,
    Clamped,
}

public enum ScrollBarVisibility
{
    Permanent,

    /// <summary>Only while there is something to scroll.</summary>
    AutoHide,
}

/// <summary>
/// Moves a content that is larger than the view: by dragging, with the wheel, with its bars or by code, also while it is dragged.
/// A drag along a direction that it doesn't scroll goes to whoever can be dragged around it.
/// </summary>
public partial class ScrollView : UiComponent
{
    [Stored] public RectTransform? Content { get; set; }

    /// <summary>The window onto the content; none means the content's parent.</summary>
    [Stored] public RectTransform? Viewport { get; set; }

    internal RectTransform Window => Viewport.Live() ?? Content.Live()?.Parent as RectTransform ?? RectTransform;

    [Stored] public bool Horizontal { get; set; } = true;
    [Stored] public bool Vertical { get; set; } = true;
    [Stored] public MovementType MovementType { get; set; } = MovementType.Elastic;

    /// <summary>Seconds, about, in which it comes back from beyond an end.</summary>
    [Stored] public float Elasticity { get; set; } = 0.1f;

    /// <summary>Goes on after it was let go.</summary>
    [Stored] public bool Inertia { get; set; } = true;

    /// <summary>The share of its speed that is left after a second.</summary>
    [Stored] public float DecelerationRate { get; set; } = 0.135f;

    /// <summary>Units for one notch of the wheel.</summary>
    [Stored] public float ScrollSensitivity { get; set; } = 160;

    [Stored] public ScrollBar? HorizontalScrollbar { get; set => Link(ref field, value, OnHorizontalBar); }
    [Stored] public ScrollBar? VerticalScrollbar { get; set => Link(ref field, value, OnVerticalBar); }
    [Stored] public ScrollBarVisibility HorizontalScrollbarVisibility { get; set; }
    [Stored] public ScrollBarVisibility VerticalScrollbarVisibility { get; set; }

    /// <summary>Where the view lies on the content: x from 0 (left) to 1, y from 0 (the lower end) to 1 (the upper end).</summary>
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

    /// <summary>How fast the content moves, in units a second: x to the right, y upwards.</summary>
    public Vector2 Velocity
    {
        get => new(-_speed.X, _speed.Y);
        set => _speed = new(-value.X, value.Y);
    }

    /// <summary>Tells the normalized position whenever it has changed, once a frame.</summary>
    public Signal<Vector2> ValueChanged { get; } = new();

    /// <summary>The player lets go. The velocity is still the one of the drag.</summary>
    public Signal DragEnded { get; } = new();

    public void StopMovement() => _speed = _glide = default;

    // What follows is all that a list of another kind has to do differently. Ways are positive towards the end: right or down.

    private protected enum Axis { X, Y }

    /// <summary>How far the view is before the start (negative) or past the end.</summary>
    private protected virtual float Overshoot(Axis axis)
    {
        var (passed, length, view) = Measure(axis);
        float most = Math.Max(0, length - view);
        return passed < 0 ? passed : passed > most ? passed - most : 0;
    }

    private protected virtual void Shift(Axis axis, float way)
    {
        if (Content.Live() is { } content) content.AnchoredPosition += axis == Axis.X ? new(-way, 0) : new(0, way);
    }

    /// <summary>
    /// From 0 at the start to 1 at the end; 1 when there is nothing to scroll down, 0 when there is nothing to the right.
    /// </summary>
    private protected virtual float NormalizedOffset(Axis axis)
    {
        World.Part<Layouts>().Flush();
        var (passed, length, view) = Measure(axis);
        return length - view > 0.01f ? passed / (length - view) : axis == Axis.X ? 0 : 1;
    }

    private protected virtual void SetNormalizedOffset(Axis axis, float share)
    {
        World.Part<Layouts>().Flush();
        var (passed, length, view) = Measure(axis);
        StopMovement();
        if (length > view) Shift(axis, share * (length - view) - passed);
    }

    /// <summary>The part of the content that is in view, up to 1.</summary>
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
