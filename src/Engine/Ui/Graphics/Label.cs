using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum TextOverflow
{
    /// <summary>Horizontal only: lines wrap at the edge.</summary>
    Wrap,

    /// <summary>The text extends beyond the edge.</summary>
    Overflow,

    /// <summary>Vertical only: lines that don't fit are dropped.</summary>
    Truncate,
}

/// <summary>Draws text in a rectangle.</summary>
public partial class Label : Graphic
{
    /// <summary>The text's layout. Its area is only guaranteed to be current during drawing.</summary>
    public TextLayout Layout { get; } = new() { RichText = true, Truncate = true, AvoidsLoneEnd = true };

    [Stored]
    public string Text
    {
        get => Layout.Text;
        set
        {
            if (Layout.Text == value) return;
            Layout.Text = value ?? "";
            InvalidateLayout();
        }
    }

    [Stored]
    public Font Font
    {
        get => Layout.Font;
        set
        {
            Layout.Font = value ?? Font.Default;
            InvalidateLayout();
        }
    }

    [Stored]
    public float FontSize
    {
        get => Layout.Size;
        set
        {
            Layout.Size = value;
            InvalidateLayout();
        }
    }

    [Stored]
    public FontStyle FontStyle
    {
        get => Layout.Style;
        set
        {
            Layout.Style = value;
            InvalidateLayout();
        }
    }

    [Stored] public Alignment Alignment { get => Layout.Alignment; set => Layout.Alignment = value; }

    /// <inheritdoc cref="TextLayout.AlignByGeometry"/>
    [Stored] public bool AlignByGeometry { get => Layout.AlignByGeometry; set => Layout.AlignByGeometry = value; }

    /// <summary>Line spacing as a multiple of the font's line height.</summary>
    [Stored]
    public float LineSpacing
    {
        get => Layout.LineSpacing;
        set
        {
            Layout.LineSpacing = value;
            InvalidateLayout();
        }
    }

    /// <inheritdoc cref="TextLayout.RichText"/>
    [Stored]
    public bool SupportRichText
    {
        get => Layout.RichText;
        set
        {
            Layout.RichText = value;
            InvalidateLayout();
        }
    }

    [Stored]
    public TextOverflow HorizontalOverflow
    {
        get => Layout.Wrap ? TextOverflow.Wrap : TextOverflow.Overflow;
        set
        {
            Layout.Wrap = value == TextOverflow.Wrap;
            InvalidateLayout();
        }
    }

    [Stored]
    public TextOverflow VerticalOverflow
    {
        get => Layout.Truncate ? TextOverflow.Truncate : TextOverflow.Overflow;
        set => Layout.Truncate = value == TextOverflow.Truncate;
    }

    /// <summary>
    /// Uses the largest size from <see cref="ResizeTextMinSize"/> to <see cref="ResizeTextMaxSize"/> at which the text fits.
    /// </summary>
    [Stored] public bool ResizeTextForBestFit { get => Layout.BestFit; set => Layout.BestFit = value; }

    [Stored] public float ResizeTextMinSize { get => Layout.MinSize; set => Layout.MinSize = value; }
    [Stored] public float ResizeTextMaxSize { get => Layout.MaxSize; set => Layout.MaxSize = value; }

    protected internal override float PreferredWidth => Layout.PreferredWidth;
    protected internal override float PreferredHeight(float width) => Layout.PreferredHeight(width);

    protected internal override bool DrawsEffect => true;

    /// <summary>Set by a text field: the caret, the selection and the scroll offset.</summary>
    internal TextMarks? Marks
    {
        get;
        set
        {
            field = value;
            Layout.AvoidsLoneEnd = value is null;
        }
    }

    /// <summary>Updates the layout's area and returns the layout, for position queries.</summary>
    internal TextLayout UpdateLayout()
    {
        var area = RectTransform.Rect;
        var shift = Marks?.Shift ?? default;
        Layout.Area = area with { X = area.X + shift.X, Y = area.Y + shift.Y };
        return Layout;
    }

    protected internal override void Draw(DrawQueue queue, in Matrix4x4 world, Color color)
    {
        UpdateLayout();
        var (outline, shadow) = (RectTransform.Outline, RectTransform.Shadow);
        Layout.OutlineWidth = outline is null ? 0 : Math.Max(Math.Abs(outline.EffectDistance.X), Math.Abs(outline.EffectDistance.Y));
        Layout.ShadowOffset = shadow?.EffectDistance ?? default;
        Layout.Slant = RectTransform.Italic?.Slope ?? 0;
        if (outline is not null) (Layout.OutlineColor, Layout.OutlineUsesAlpha) = (outline.EffectColor, outline.UseGraphicAlpha);
        if (shadow is not null) (Layout.ShadowColor, Layout.ShadowUsesAlpha) = (shadow.EffectColor, shadow.UseGraphicAlpha);
        if (Marks is null)
        {
            Layout.Draw(queue, world, color, Material);
            return;
        }
        bool isCut = (Marks.Shift != Vector2.Zero || Layout.PreferredWidth > RectTransform.Rect.Width) && Canvas is { IsOverlay: true };
        if (isCut) queue.PushClip(RectTransform.WorldBounds);
        Marks.Draw(queue, world, color);
        Layout.Draw(queue, world, color, Material);
        if (isCut) queue.PopClip();
    }
}
