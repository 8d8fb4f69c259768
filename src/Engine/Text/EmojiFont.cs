using System.Numerics;
using System.Text;
using Kelvarin.Data;
using SkiaSharp;
using HarfBuzz = HarfBuzzSharp;

namespace Kelvarin.Engine;

/// <summary>
/// The system's emoji font, opened with the first emoji. HarfBuzz turns several code points, such as those of a family or a flag, into the
/// font's one picture. Thread-safe.
/// </summary>
sealed class EmojiFont
{
    static readonly string[] Families = ["Apple Color Emoji", "Segoe UI Emoji", "Noto Color Emoji"];

    /// <summary>The space on both sides in em; many pictures fill their whole width.</summary>
    const float Gap = 0.04f;

    static readonly Lazy<EmojiFont?> Installed = new(Open);

    /// <summary>
    /// Of the emoji that a font can't join, the longest is a family of four. Joiners and skin tones can go on without end, and one picture
    /// of all of them would be too large to draw.
    /// </summary>
    const int MostGlyphs = 4;

    readonly SKTypeface _typeface;
    readonly HarfBuzz.Font _shaper;
    readonly Dictionary<string, EmojiGlyph?> _known = [];

    /// <summary>From the font's own units to em, so that an emoji has the same width in every font.</summary>
    readonly float _scale;

    EmojiFont(SKTypeface typeface)
    {
        _typeface = typeface;
        _shaper = new(new HarfBuzz.Face((_, tag) => ReadTable(typeface, tag)));
        _shaper.SetFunctionsOpenType();
        using var sample = Shape("😀");
        _scale = (EmojiGlyph.Width - 2 * Gap) / Math.Max(sample.GlyphPositions.Sum(glyph => glyph.XAdvance), 1);
    }

    /// <summary>Returns null if there is no emoji font or it lacks this character.</summary>
    public static EmojiGlyph? Find(ReadOnlySpan<char> character) => Installed.Value?.Get(character);

    public static EmojiGlyph? Find(int codePoint)
    {
        if (!Rune.IsValid(codePoint)) return null;
        Span<char> units = stackalloc char[2];
        return Find(units[..new Rune(codePoint).EncodeToUtf16(units)]);
    }

    static EmojiFont? Open() =>
        Families.Select(SKFontManager.Default.MatchFamily).FirstOrDefault(face => face is not null) is { } typeface
            ? new EmojiFont(typeface)
            : null;

    /// <summary>Copies the table, because Blob.FromStream would keep a pointer to an array that the garbage collector may move.</summary>
    static unsafe HarfBuzz.Blob ReadTable(SKTypeface typeface, HarfBuzz.Tag tag)
    {
        if (!typeface.TryGetTableData(tag, out byte[] data)) return HarfBuzz.Blob.Empty;
        fixed (byte* start = data) return new HarfBuzz.Blob((nint)start, data.Length, HarfBuzz.MemoryMode.Duplicate);
    }

    EmojiGlyph? Get(ReadOnlySpan<char> character)
    {
        lock (_known)
        {
            var known = _known.GetAlternateLookup<ReadOnlySpan<char>>();
            if (!known.TryGetValue(character, out var glyph)) known[character] = glyph = Make(character);
            return glyph;
        }
    }

    EmojiGlyph? Make(ReadOnlySpan<char> character)
    {
        using var shaped = Shape(character);
        var (infos, places) = (shaped.GlyphInfos, shaped.GlyphPositions);
        if (infos.Length is 0 or > MostGlyphs || infos.Any(info => info.Codepoint == 0)) return null;

        var positions = new SKPoint[infos.Length];
        float advance = 0;
        for (int i = 0; i < places.Length; i++)
        {
            positions[i] = new(Gap + (advance + places[i].XOffset) * _scale, -places[i].YOffset * _scale);
            advance += places[i].XAdvance;
        }
        ushort[] ids = [.. infos.Select(info => (ushort)info.Codepoint)];
        float size = _scale * _typeface.UnitsPerEm;
        return new EmojiGlyph(_typeface, size, ids, positions, advance * _scale + 2 * Gap, BoxAround(ids, positions, size));
    }

    HarfBuzz.Buffer Shape(ReadOnlySpan<char> character)
    {
        var buffer = new HarfBuzz.Buffer { Flags = HarfBuzz.BufferFlags.RemoveDefaultIgnorables };
        buffer.AddUtf16(character);
        buffer.GuessSegmentProperties();
        _shaper.Shape(buffer);
        return buffer;
    }

    /// <summary>Returns the box around the glyphs, in em. Bitmap glyphs have no path that would tell it.</summary>
    Rect BoxAround(ushort[] ids, SKPoint[] positions, float size)
    {
        const float precision = 1000;
        using var font = EmojiGlyph.NewFont(_typeface, size * precision);
        var bounds = new SKRect[ids.Length];
        font.GetGlyphWidths(ids, default, bounds);
        Vector2 min = new(float.PositiveInfinity), max = new(float.NegativeInfinity);
        for (int i = 0; i < ids.Length; i++)
        {
            var (x, y) = (positions[i].X, positions[i].Y);
            min = Vector2.Min(min, new(x + bounds[i].Left / precision, y + bounds[i].Top / precision));
            max = Vector2.Max(max, new(x + bounds[i].Right / precision, y + bounds[i].Bottom / precision));
        }
        return Rect.FromMinMax(min, max);
    }
}

/// <summary>An emoji: one picture, whatever number of code points and glyphs it has.</summary>
sealed class EmojiGlyph(SKTypeface? typeface, float scale, ushort[] ids, SKPoint[] positions, float advance, Rect shape) : Glyph(advance)
{
    /// <summary>The width of an emoji in em.</summary>
    public const float Width = 1.25f;

    const float Faint = 0.25f;

    /// <summary>Stands for an emoji that no font has: a quiet rounded shape in the text's colour.</summary>
    public static EmojiGlyph Missing { get; } = new(null, 1, [], [], Width, new(0.1f, -0.85f, Width - 0.2f, 1.0f));

    public bool HasColor => typeface is not null;

    public override Rect Shape => shape;

    public static SKFont NewFont(SKTypeface typeface, float size) =>
        new(typeface, size) { LinearMetrics = true, Subpixel = true, Hinting = SKFontHinting.None };

    /// <summary>Draws it with the pen at the canvas's origin.</summary>
    public void Draw(SKCanvas canvas, float size)
    {
        using var paint = new SKPaint { IsAntialias = true };
        if (typeface is null)
        {
            paint.ColorF = new(0, 0, 0, Faint);
            var box = new SKRect(shape.X * size, shape.Y * size, shape.XMax * size, shape.YMax * size);
            canvas.DrawRoundRect(box, 0.28f * size, 0.28f * size, paint);
            return;
        }
        using var font = NewFont(typeface, scale * size);
        using var builder = new SKTextBlobBuilder();
        builder.AddPositionedRun(ids, font, [.. positions.Select(position => new SKPoint(position.X * size, position.Y * size))]);
        using var blob = builder.Build();
        canvas.DrawText(blob, 0, 0, paint);
    }
}
