using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Alignment within a box.</summary>
public enum Alignment { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight }

/// <summary>
/// Lays out one text in a box: lines, glyphs, metrics and caret positions. All values are in the units of the box, y up, and don't depend
/// on a window. Lines are rebuilt lazily after a property changes.
/// </summary>
public sealed partial class TextLayout
{
    PlacedGlyph[] _letters = [];
    Line[] _lines = [new()];
    int _letterCount, _lineCount;
    bool _lettersValid, _linesValid;

    public string Text { get; set => ChangeLetters(ref field, value); } = "";
    public Font Font { get; set => ChangeLetters(ref field, value); } = Font.Default;
    public float Size { get; set => ChangeLetters(ref field, Math.Max(value, 0.01f)); } = 36;
    public FontStyle Style { get; set => ChangeLetters(ref field, value); }

    /// <summary>Whether &lt;b&gt;, &lt;i&gt;, &lt;color=#RRGGBB&gt; and &lt;size=40&gt; are parsed as tags.</summary>
    public bool RichText { get; set => ChangeLetters(ref field, value); }

    /// <summary>The box. Only its size affects line breaking.</summary>
    public Rect Area
    {
        get;
        set
        {
            if (value.Size != field.Size) _linesValid = false;
            field = value;
        }
    }

    public Alignment Alignment { get; set => ChangeLines(ref field, value); }

    /// <summary>
    /// Aligns the visible shapes of the characters instead of their advance widths and the line height, so that a number stands exactly in
    /// the middle of its badge. A text that keeps changing would jitter.
    /// </summary>
    public bool AlignByGeometry { get; set => ChangeLines(ref field, value); }

    /// <summary>Line spacing as a multiple of the font's line height.</summary>
    public float LineSpacing { get; set => ChangeLines(ref field, value); } = 1;

    /// <summary>Whether lines wrap at the width of the box or overflow it.</summary>
    public bool Wrap { get; set => ChangeLines(ref field, value); } = true;

    /// <summary>Whether lines below the box are dropped (the first always stays) or overflow it.</summary>
    public bool Truncate { get; set => ChangeLines(ref field, value); }

    /// <summary>Uses the largest size from <see cref="MinSize"/> to <see cref="MaxSize"/> at which the text fits its box.</summary>
    public bool BestFit { get; set => ChangeLines(ref field, value); }

    public float MinSize { get; set => ChangeLines(ref field, value); } = 10;
    public float MaxSize { get; set => ChangeLines(ref field, value); } = 40;

    /// <summary>
    /// Whether a character that would stand alone on the last line gets company from the line before. Not for a text that is being typed,
    /// whose characters would jump. Centred text is balanced anyway.
    /// </summary>
    public bool AvoidsLoneEnd { get; set => ChangeLines(ref field, value); }

    public int LineCount => Arranged()._lineCount;

    /// <summary>The effective font size: <see cref="Size"/>, or the result of <see cref="BestFit"/>.</summary>
    public float ShownSize => Size * Arranged()._scale;

    /// <summary>The number of visible characters: tags don't count, and a letter with its accents is one.</summary>
    public int CharacterCount => Read()._characterCount;

    /// <summary>The width of the longest line without wrapping.</summary>
    public float PreferredWidth => Read()._preferredWidth ??= Flow(float.PositiveInfinity, 1, keep: false).Width;

    /// <summary>Returns the height of the text when wrapped at this width.</summary>
    public float PreferredHeight(float width)
    {
        Read();
        if (_preferredHeight is { } known && known.Width == width && known.Spacing == LineSpacing && known.Wrap == Wrap)
            return known.Height;
        float height = Flow(Wrap ? width : float.PositiveInfinity, 1, keep: false).Height;
        _preferredHeight = (width, LineSpacing, Wrap, height);
        return height;
    }

    int _characterCount;
    float? _preferredWidth;
    (float Width, float Spacing, bool Wrap, float Height)? _preferredHeight;

    void ChangeLetters<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        _lettersValid = _linesValid = false;
    }

    void ChangeLines<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        _linesValid = false;
    }

    /// <summary>Converts from the box's upper left corner (y down) to the caller's coordinates.</summary>
    Vector2 FromCorner(float x, float y) => new(Area.X + x, Area.YMax - y);
}
