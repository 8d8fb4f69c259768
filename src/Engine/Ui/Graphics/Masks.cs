using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Clips its descendants to its rectangle, which must be axis-aligned. The cheaper mask, for scroll views.</summary>
public sealed partial class RectMask : UiComponent
{
    protected override void OnEnable() => RectTransform.RectMask = this;
    protected override void OnDisable() => RectTransform.RectMask = null;
}

/// <summary>Clips its descendants to the opaque parts of the graphic on the same object.</summary>
public sealed partial class ShapeMask : UiComponent
{
    /// <summary>Whether the mask's graphic is drawn too.</summary>
    [Stored] public bool ShowMaskGraphic { get; set; } = true;

    protected override void OnEnable() => RectTransform.ShapeMask = this;
    protected override void OnDisable() => RectTransform.ShapeMask = null;
}
