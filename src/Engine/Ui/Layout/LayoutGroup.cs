using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Space inside the four edges.</summary>
[Stored]
public readonly partial record struct Padding(float Left, float Right, float Top, float Bottom)
{
    public Padding(float all) : this(all, all, all, all) { }

    public float Horizontal => Left + Right;
    public float Down => Top + Bottom;
}

/// <summary>
/// Arranges the active children of its object and anchors them to its upper left corner. <see cref="LayoutElement.IgnoreLayout"/> exempts a
/// child.
/// </summary>
public abstract partial class LayoutGroup : UiComponent
{
    [Stored] public Padding Padding { get; set => Change(ref field, value); }

    /// <summary>How the children are aligned when there is space left.</summary>
    [Stored] public Alignment ChildAlignment { get; set => Change(ref field, value); }

    /// <summary>0 at the start, 1 at the end.</summary>
    private protected float HorizontalAlignment => (int)ChildAlignment % 3 / 2f;
    private protected float VerticalAlignment => (int)ChildAlignment / 3 / 2f;

    internal abstract LayoutSize MeasureWidth();
    internal abstract LayoutSize MeasureHeight(float width);
    internal abstract void Arrange(Vector2 size);

    protected override void OnEnable()
    {
        RectTransform.Layout = this;
        RectTransform.InvalidateLayout();
    }

    protected override void OnDisable()
    {
        RectTransform.InvalidateLayout();
        RectTransform.Layout = null;
        if (!Object.IsActivated) return;
        // The children size themselves from now on.
        foreach (var child in Object.ChildSpan) child.Rect?.InvalidateLayout();
    }

    private protected void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        if (IsRunning) RectTransform.InvalidateLayout();
    }

    private protected static RectTransform? LayoutChildren(SceneObject child) => child.Rect is { IsLaidOut: true } rect ? rect : null;
}
