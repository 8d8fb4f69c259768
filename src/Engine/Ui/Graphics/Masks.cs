using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Cuts everything below it to its area, which must stand upright. The cheap mask, for scrolled contents.</summary>
public sealed partial class RectMask : UiComponent
{
    protected override void OnEnable() => RectTransform.RectMask = this;
    protected override void OnDisable() => RectTransform.RectMask = null;
}

/// <summary>Cuts everything below it to the opaque parts of the picture on the same object.</summary>
public sealed partial class ShapeMask : UiComponent
{
    /// <summary>The picture itself is seen as well.</summary>
    [Stored] public bool ShowMaskGraphic { get; set; } = true;

    protected override void OnEnable() => RectTransform.ShapeMask = this;
    protected override void OnDisable() => RectTransform.ShapeMask = null;
}
