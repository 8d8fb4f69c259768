using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum FitMode { Unconstrained, MinSize, PreferredSize }

/// <summary>Makes its object as large as its content: text, picture or layout group.</summary>
public sealed partial class ContentSizeFitter : UiComponent
{
    [Stored] public FitMode HorizontalFit { get; set => Change(ref field, value); }
    [Stored] public FitMode VerticalFit { get; set => Change(ref field, value); }

    /// <summary>None when the object keeps its own width.</summary>
    internal float? Width(RectTransform rect) => HorizontalFit == FitMode.Unconstrained ? null : Choose(HorizontalFit, rect.MeasureWidth());

    internal float? Height(RectTransform rect, float width) =>
        VerticalFit == FitMode.Unconstrained ? null : Choose(VerticalFit, rect.MeasureHeight(width));

    static float Choose(FitMode mode, LayoutSize wanted) => mode == FitMode.MinSize ? wanted.Min : Math.Max(wanted.Min, wanted.Preferred);

    protected override void OnEnable()
    {
        RectTransform.Fitter = this;
        RectTransform.InvalidateLayout();
    }

    protected override void OnDisable() => RectTransform.Fitter = null;

    void Change(ref FitMode field, FitMode value)
    {
        field = value;
        if (IsRunning) RectTransform.InvalidateLayout();
    }
}
