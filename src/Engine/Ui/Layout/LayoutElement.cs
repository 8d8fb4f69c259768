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

    internal LayoutSize Width(LayoutSize own) => Combine(own, MinWidth, PreferredWidth, FlexibleWidth);
    internal LayoutSize Height(LayoutSize own) => Combine(own, MinHeight, PreferredHeight, FlexibleHeight);

    static LayoutSize Combine(LayoutSize own, float min, float preferred, float flexible)
    {
        if (min < 0) min = own.Min;
        if (preferred < 0) preferred = own.Preferred;
        return new(min, Math.Max(min, preferred), flexible < 0 ? own.Flexible : flexible);
    }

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
