using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Slants the text of the label on its object.</summary>
public sealed partial class ItalicEffect : UiComponent
{
    [Stored] float _slope;

    /// <summary>How far the top edge of each glyph moves to the right, in logical units.</summary>
    public float Slope
    {
        get => _slope;
        set => _slope = value;
    }

    protected override void OnEnable() => RectTransform.Italic = this;

    protected override void OnDisable()
    {
        if (RectTransform.Italic == this) RectTransform.Italic = null;
    }
}
