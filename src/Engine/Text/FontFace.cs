using System.Globalization;
using System.Text;
using SkiaSharp;

namespace Kelvarin.Engine;

/// <summary>One character's shape in one face. Advance and height are parts of the font size, so they hold at every size.</summary>
sealed class Glyph(FontFace face, ushort id, float advance, float height)
{
    public FontFace Face => face;
    public ushort Id => id;
    public float Advance => advance;
    public float Height => height;
}

/// <summary>One typeface that the system has, in one weight.</summary>
sealed class FontFace
{
    static readonly Dictionary<(string Family, int Weight), FontFace?> Known = [];

    readonly SKFont _measure;

    FontFace(SKTypeface typeface, int weight)
    {
        Typeface = typeface;
        // A family without a bold face has its strokes thickened.
        Embolden = weight >= 600 && typeface.FontWeight < 600;
        _measure = NewFont(Math.Max(typeface.UnitsPerEm, 1));
    }

    public SKTypeface Typeface { get; }
    public bool Embolden { get; }

    /// <summary>None when the system doesn't have the family. The first call looks through all the system's fonts (0.1 seconds).</summary>
    public static FontFace? Find(string family, int weight)
    {
        lock (Known)
        {
            if (Known.TryGetValue((family, weight), out var face)) return face;
            // Asked for an unknown family by any other way, the system answers with some font that has no Chinese.
            var typeface = SKFontManager.Default.MatchFamily(family, new SKFontStyle(weight, (int)SKFontStyleWidth.Normal, SKFontStyleSlant.Upright));
            return Known[(family, weight)] = typeface is null ? null : new FontFace(typeface, weight);
        }
    }

    /// <summary>Whatever the system has, when it has none of the families that were asked for.</summary>
    public static FontFace Any(int weight)
    {
        lock (Known)
        {
            if (Known.TryGetValue(("", weight), out var face)) return face!;
            return (Known[("", weight)] = new FontFace(SKTypeface.Default, weight))!;
        }
    }

    /// <summary>None when the face lacks the character.</summary>
    public Glyph? Find(int character)
    {
        lock (_measure)
        {
            ushort id = _measure.GetGlyph(character);
            return id == 0 ? null : Measure(id);
        }
    }

    /// <summary>The box that stands for a character that no face has.</summary>
    public Glyph Missing(int character)
    {
        var category = Rune.IsValid(character) ? Rune.GetUnicodeCategory(new Rune(character)) : UnicodeCategory.OtherNotAssigned;
        if (category is UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark or UnicodeCategory.Format) return Empty();
        lock (_measure)
        {
            var box = Measure(0);
            // Lines break about the same as they would with the right font.
            return new Glyph(this, 0, Math.Max(box.Advance, LineBreaks.IsWide(character) ? 1 : 0.5f), box.Height);
        }
    }

    /// <summary>For characters that are never seen: control characters, joiners, selectors.</summary>
    public Glyph Empty() => new(this, 0, 0, 0);

    /// <summary>Neither hinting nor rounding: a text is as wide at one size as at another, in proportion.</summary>
    public SKFont NewFont(float size) => new(Typeface, size)
    {
        LinearMetrics = true,
        Subpixel = true,
        Hinting = SKFontHinting.None,
        Edging = SKFontEdging.Antialias,
        BaselineSnap = false,
        Embolden = Embolden,
    };

    Glyph Measure(ushort id)
    {
        Span<ushort> ids = [id];
        Span<float> widths = stackalloc float[1];
        Span<SKRect> bounds = stackalloc SKRect[1];
        _measure.GetGlyphWidths(ids, widths, bounds);
        // At this size the font's own units are whole numbers, but Skia returns them a little off.
        return new Glyph(this, id, MathF.Round(widths[0]) / _measure.Size, bounds[0].Height / _measure.Size);
    }
}
