using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum FitMode { Unconstrained, MinSize, PreferredSize }

/// <summary>Resizes its object to fit its content: text, image or layout group.</summary>
public sealed partial class ContentSizeFitter : UiComponent
{
    [Stored] public FitMode HorizontalFit { get; set => Change(ref field, value); }
    [Stored] public FitMode VerticalFit { get; set => Change(ref field, value); }

    /// <summary>Returns the fitted width, or null if the width is unconstrained.</summary>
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
