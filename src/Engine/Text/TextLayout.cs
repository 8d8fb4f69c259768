using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Where something lies in its box.</summary>
public enum Alignment { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight }

/// <summary>
/// One text in its box: its lines and glyphs, its measures, and what a text field needs. Everything is in the units of the box with y
/// upwards, and the same with and without a window. Set what changed and read or draw: lines are made anew only when they have to be.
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

    /// <summary>Whether &lt;b&gt;, &lt;i&gt;, &lt;color=#RRGGBB&gt; and &lt;size=40&gt; are tags.</summary>
    public bool RichText { get; set => ChangeLetters(ref field, value); }

    /// <summary>The box. Only its size has an influence on the lines.</summary>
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

    /// <summary>Distance between lines as a multiple of the font's own.</summary>
    public float LineSpacing { get; set => ChangeLines(ref field, value); } = 1;

    /// <summary>Lines break at the width of the box; otherwise they run over it.</summary>
    public bool Wrap { get; set => ChangeLines(ref field, value); } = true;

    /// <summary>Lines that don't fit into the height of the box are left out (the first one stays); otherwise they run over it.</summary>
    public bool Truncate { get; set => ChangeLines(ref field, value); }

    /// <summary>Takes the largest size from <see cref="MinSize"/> to <see cref="MaxSize"/> at which the text fits into its box.</summary>
    public bool BestFit { get; set => ChangeLines(ref field, value); }

    public float MinSize { get; set => ChangeLines(ref field, value); } = 10;
    public float MaxSize { get; set => ChangeLines(ref field, value); } = 40;

    public int LineCount => Arranged()._lineCount;

    /// <summary>The size that the text is shown at: <see cref="Size"/>, or what <see cref="BestFit"/> found.</summary>
    public float ShownSize => Size * Arranged()._scale;

    /// <summary>How many characters a reader sees: without tags, a letter with its accents as one.</summary>
    public int CharacterCount => Read()._characterCount;

    /// <summary>Width of the longest line when only line feeds end lines.</summary>
    public float PreferredWidth => Read()._preferredWidth ??= Flow(float.PositiveInfinity, 1, keep: false).Width;

    /// <summary>Height of all lines in a box of this width.</summary>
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

    /// <summary>From the upper left corner of the box, with y downwards, to the units of the caller.</summary>
    Vector2 FromCorner(float x, float y) => new(Area.X + x, Area.YMax - y);
}
