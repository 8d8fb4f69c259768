namespace Kelvarin.Engine;

/// <summary>A component that needs a <see cref="RectTransform"/>, and adds one if its object has none.</summary>
public abstract class UiComponent : Component
{
    public RectTransform RectTransform => Object.Rect ?? Object.Add<RectTransform>();

    internal override void Attach(SceneObject owner)
    {
        base.Attach(owner);
        _ = RectTransform;
    }

    /// <summary>The nearest canvas on this object or its ancestors, or null.</summary>
    public Canvas? Canvas => Object.GetInParents<Canvas>();
}
