namespace Kelvarin.Engine;

/// <summary>A component that needs an area, and gives its object one where it has none.</summary>
public abstract class UiComponent : Component
{
    public RectTransform RectTransform => Object.Rect ?? Object.Add<RectTransform>();

    internal override void Attach(SceneObject owner)
    {
        base.Attach(owner);
        _ = RectTransform;
    }

    /// <summary>The canvas that shows it, if it is on one.</summary>
    public Canvas? Canvas => Object.GetInParents<Canvas>();
}
