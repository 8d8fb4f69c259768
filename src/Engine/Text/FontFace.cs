using System.Globalization;
using System.Runtime.CompilerServices;
using System.Text;
using Kelvarin.Data;
using SkiaSharp;

namespace Kelvarin.Engine;

/// <summary>How a character is drawn. Advance and shape are in em units, so they apply to every size.</summary>
abstract class Glyph(float advance)
{
    public float Advance => advance;

    /// <summary>The box around its visible shape, from the pen with y down; empty for a blank.</summary>
    public abstract Rect Shape { get; }
}

/// <summary>One character's glyph in one face.</summary>
sealed class FontGlyph(FontFace face, ushort id, float advance, bool isBlank = false) : Glyph(advance)
{
    public FontFace Face => face;
    public ushort Id => id;
    public bool IsBlank => isBlank;

    public override Rect Shape => (_shape ??= new(isBlank ? default : face.ShapeOf(id))).Value;

    /// <summary>Boxed, so that another thread never reads half of it.</summary>
    StrongBox<Rect>? _shape;
}

/// <summary>One installed typeface in one weight.</summary>
sealed class FontFace
{
    static readonly Dictionary<(string Family, int Weight), FontFace?> Known = [];

    readonly SKTypeface _typeface;
    readonly SKFont _measure;
    readonly AdvanceTable? _advances;
    readonly bool _embolden;

    FontFace(SKTypeface typeface, int weight)
    {
        _typeface = typeface;
        // Synthesize bold for a family without a bold face.
        _embolden = weight >= 600 && typeface.FontWeight < 600;
        // At this size the font's own units are whole numbers.
        _measure = NewFont(Math.Max(typeface.UnitsPerEm, 1));
        _advances = AdvanceTable.Read(typeface);
    }

    /// <summary>Returns null if the family isn't installed. The first call scans all system fonts (0.1 seconds).</summary>
    public static FontFace? Find(string family, int weight)
    {
        lock (Known)
        {
            if (Known.TryGetValue((family, weight), out var face)) return face;
            // Other look-ups answer an unknown family with a default font that lacks Chinese.
            var typeface = SKFontManager.Default.MatchFamily(
                family, new SKFontStyle(weight, (int)SKFontStyleWidth.Normal, SKFontStyleSlant.Upright));
            return Known[(family, weight)] = typeface is null ? null : new FontFace(typeface, weight);
        }
    }

    /// <summary>Returns any face that has the character; the fallback when none of the requested families does.</summary>
    public static FontFace? With(char character, int weight) =>
        SKFontManager.Default.FontFamilies.Select(family => Find(family, weight)).FirstOrDefault(face => face?.Find(character) is not null);

    /// <summary>The last resort, for a system without fonts.</summary>
    public static FontFace Any(int weight)
    {
        lock (Known)
        {
            if (Known.TryGetValue(("", weight), out var face)) return face!;
            return (Known[("", weight)] = new FontFace(SKTypeface.Default, weight))!;
        }
    }

    /// <summary>Returns null if the face lacks the character.</summary>
    public FontGlyph? Find(int character)
    {
        lock (_measure)
        {
            ushort id = _measure.GetGlyph(character);
            return id == 0 ? null : new FontGlyph(this, id, AdvanceOf(id));
        }
    }

    /// <summary>Returns the placeholder box for a character that no face has. Its width keeps line breaks about the same.</summary>
    public FontGlyph Missing(int character)
    {
        var category = Rune.IsValid(character) ? Rune.GetUnicodeCategory(new Rune(character)) : UnicodeCategory.OtherNotAssigned;
        if (category is UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark or UnicodeCategory.Format) return Blank();
        lock (_measure) return new FontGlyph(this, 0, Math.Max(AdvanceOf(0), LineBreaks.IsWide(character) ? 1 : 0.5f));
    }

    /// <summary>Returns an invisible glyph, for control characters, joiners and variation selectors.</summary>
    public FontGlyph Blank() => new(this, 0, 0, isBlank: true);

    public Rect ShapeOf(ushort id)
    {
        lock (_measure)
        {
            using var path = _measure.GetGlyphPath(id);
            if (path is null) return default;
            var (bounds, size) = (path.TightBounds, _measure.Size);
            return new(bounds.Left / size, bounds.Top / size, bounds.Width / size, bounds.Height / size);
        }
    }

    /// <summary>Creates a font without hinting or rounding, so that widths scale linearly with the size.</summary>
    public SKFont NewFont(float size) => new(_typeface, size)
    {
        LinearMetrics = true,
        Subpixel = true,
        Hinting = SKFontHinting.None,
        Embolden = _embolden,
    };

    float AdvanceOf(ushort id)
    {
        if (_advances is not null) return _advances[id] / _measure.Size;
        Span<float> width = stackalloc float[1];
        _measure.GetGlyphWidths([id], width, default);
        return MathF.Round(width[0]) / _measure.Size;
    }
}
