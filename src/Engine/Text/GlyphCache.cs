using Kelvarin.Data;
using SkiaSharp;

namespace Kelvarin.Engine;

/// <summary>
/// How a glyph is rasterized; sizes in pixels. Outline thickens the shape on all sides. Shift is the subpixel offset to the right, in
/// quarter pixels.
/// </summary>
readonly record struct GlyphStyle(float Size, float Outline, bool Italic, int Shift);

/// <summary>A glyph in the atlas. Left and Top are the offset from the pen to its corner, in pixels with y down.</summary>
readonly record struct GlyphImage(Texture? Texture, Rect Area, int Left, int Top);

/// <summary>The glyph atlas of a <see cref="DrawQueue"/>, rasterized for its window's size and shared by all texts.</summary>
public sealed class GlyphCache
{
    /// <summary>Skia draws grey at the true weight; white comes out bolder and black thinner.</summary>
    static readonly SKColor TrueWeight = new(0x60, 0x60, 0x60);

    /// <summary>During a resize, glyphs are scaled until the window's size has been stable for this many frames.</summary>
    internal const int ResizeSettleFrames = 5;

    /// <summary>The number of atlas pages that one draw call can use.</summary>
    const int Pages = Textures.Count;

    const float Lean = -0.21f;

    readonly Dictionary<(Glyph, GlyphStyle), GlyphImage> _pictures = [];
    Atlas _atlas = NewAtlas(TextureFormat.Coverage), _colorAtlas = NewAtlas(TextureFormat.Color);

    // Created with the first glyph, because the first use of Skia waits until the system's fonts are scanned.
    SKPaint? _paint;
    SKBitmap? _sheet;

    float _scale, _lastScale;
    int _rested, _pages, _pagesAllowed = Pages;
    bool _isNew;

    /// <summary>Returns the pixels per unit that glyphs are rasterized for; it follows the window's scale.</summary>
    internal float ScaleFor(float window) => _pictures.Count == 0 ? _scale = window : _scale;

    /// <summary>Incremented whenever the cache is cleared.</summary>
    internal int Version { get; private set; }

    internal GlyphImage Find(Glyph glyph, GlyphStyle look)
    {
        if (!_pictures.TryGetValue((glyph, look), out var picture))
            _pictures[(glyph, look)] = picture = Make(glyph, look);
        return picture;
    }

    /// <summary>Call between frames. Clears the cache when the window's scale has changed or the atlas has grown too large.</summary>
    internal void NextFrame(float scale)
    {
        _rested = scale == _lastScale ? _rested + 1 : 0;
        _lastScale = scale;
        // The first frame after clearing shows how many pages the screen really needs.
        if (_isNew) _pagesAllowed = Math.Max(Pages, _pages + 2);
        _isNew = false;
        bool resized = _scale != scale && _rested >= ResizeSettleFrames;
        if (_pictures.Count == 0 || !resized && _pages <= _pagesAllowed) return;

        Version++;
        _pictures.Clear();
        foreach (var texture in _atlas.Textures.Concat(_colorAtlas.Textures)) texture.Dispose();
        (_atlas, _colorAtlas) = (NewAtlas(TextureFormat.Coverage), NewAtlas(TextureFormat.Color));
        _pages = 0;
        _isNew = true;
    }

    static Atlas NewAtlas(TextureFormat format) =>
        format == TextureFormat.Color ? new("emoji", format, Atlas.PageWidth / 2) : new("glyphs", format);

    GlyphImage Make(Glyph glyph, GlyphStyle look) => glyph switch
    {
        FontGlyph { IsBlank: false } letter => Make(letter, look),
        EmojiGlyph emoji => Make(emoji, look.Size),
        _ => default,
    };

    GlyphImage Make(FontGlyph glyph, GlyphStyle look)
    {
        using var font = glyph.Face.NewFont(look.Size);
        if (look.Italic) font.SkewX = Lean;
        _paint ??= new() { IsAntialias = true, Color = TrueWeight, StrokeJoin = SKStrokeJoin.Round };
        _sheet ??= new(new SKImageInfo(128, 128, SKColorType.Alpha8));
        _paint.Style = look.Outline > 0 ? SKPaintStyle.StrokeAndFill : SKPaintStyle.Fill;
        _paint.StrokeWidth = look.Outline * 2;

        Span<ushort> ids = [glyph.Id];
        Span<SKRect> bounds = stackalloc SKRect[1];
        font.GetGlyphWidths(ids, default, bounds, _paint);
        if (bounds[0].IsEmpty) return default;

        // One pixel of padding keeps the edges smooth when the text is rotated or scaled.
        float shift = look.Shift / 4f;
        bounds[0].Offset(shift, 0);
        var area = SKRectI.Ceiling(bounds[0], outwards: true);
        area.Inflate(1, 1);
        if (area.Width > _sheet.Width || area.Height > _sheet.Height)
        {
            _sheet.Dispose();
            _sheet = new(new SKImageInfo(area.Width * 2, area.Height * 2, SKColorType.Alpha8));
        }
        using (var canvas = new SKCanvas(_sheet))
        using (var builder = new SKTextBlobBuilder())
        {
            builder.AddPositionedRun(ids, font, [default]);
            using var blob = builder.Build();
            canvas.Clear();
            canvas.DrawText(blob, shift - area.Left, -area.Top, _paint);
        }
        return Add(_atlas, _sheet, area);
    }

    GlyphImage Make(EmojiGlyph emoji, float size)
    {
        var shape = emoji.Shape;
        var bounds = new SKRect(shape.X * size, shape.Y * size, shape.XMax * size, shape.YMax * size);
        var area = SKRectI.Ceiling(bounds, outwards: true);
        area.Inflate(1, 1);
        var format = emoji.HasColor ? SKColorType.Rgba8888 : SKColorType.Alpha8;
        using var sheet = new SKBitmap(area.Width, area.Height, format, SKAlphaType.Premul);
        using (var canvas = new SKCanvas(sheet))
        {
            canvas.Clear();
            canvas.Translate(-area.Left, -area.Top);
            emoji.Draw(canvas, size);
        }
        return Add(emoji.HasColor ? _colorAtlas : _atlas, sheet, area);
    }

    GlyphImage Add(Atlas atlas, SKBitmap sheet, SKRectI area)
    {
        var (texture, place) = atlas.Add(area.Width, area.Height, sheet.GetPixelSpan(), sheet.RowBytes);
        _pages = _atlas.Textures.Count() + _colorAtlas.Textures.Count();
        return new(texture, place, area.Left, area.Top);
    }
}
