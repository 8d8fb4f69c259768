using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Overrides the sizes that its object asks for in a layout. Negative values override nothing.</summary>
public sealed partial class LayoutElement : UiComponent
{
    [Stored] public bool IgnoreLayout { get; set => Change(ref field, value); }
    [Stored] public float MinWidth { get; set => Change(ref field, value); } = -1;
    [Stored] public float MinHeight { get; set => Change(ref field, value); } = -1;
    [Stored] public float PreferredWidth { get; set => Change(ref field, value); } = -1;
    [Stored] public float PreferredHeight { get; set => Change(ref field, value); } = -1;
    [Stored] public float FlexibleWidth { get; set => Change(ref field, value); } = -1;
    [Stored] public float FlexibleHeight { get; set => Change(ref field, value); } = -1;

    /// <summary>
    /// Above 0, these sizes replace those of the content (a text, a picture, a group). At 0 the larger one counts, and below 0 they only
    /// stand in for what the content leaves open.
    /// </summary>
    [Stored] public int LayoutPriority { get; set => Change(ref field, value); } = 1;

    internal LayoutSize Width(LayoutSize own) => Combine(own, MinWidth, PreferredWidth, FlexibleWidth);
    internal LayoutSize Height(LayoutSize own) => Combine(own, MinHeight, PreferredHeight, FlexibleHeight);

    LayoutSize Combine(LayoutSize own, float min, float preferred, float flexible)
    {
        min = Choose(min, own.Min);
        return new(min, Math.Max(min, Choose(preferred, own.Preferred)), Choose(flexible, own.Flexible));
    }

    float Choose(float given, float own) => given < 0 ? own : LayoutPriority switch
    {
        > 0 => given,
        0 => Math.Max(given, own),
        _ => own > 0 ? own : given,
    };

    protected override void OnEnable()
    {
        RectTransform.Element = this;
        Mark();
    }

    protected override void OnDisable()
    {
        RectTransform.Element = null;
        Mark();
    }

    void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        if (IsRunning) Mark();
    }

    void Mark()
    {
        RectTransform.InvalidateLayout();
        // Notify the parent explicitly: an element that has just left the layout no longer invalidates it.
        Object.Parent?.Transform.OnChildrenChanged();
    }
}
