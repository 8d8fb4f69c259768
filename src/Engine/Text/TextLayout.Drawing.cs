using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public sealed partial class TextLayout
{
    /// <summary>Larger glyphs are rasterized at this size and scaled up.</summary>
    const float LargestGlyph = 500;

    /// <summary>Below this pixel size, glyphs are positioned in quarter pixels; whole pixels would space Latin letters unevenly.</summary>
    const float Fine = 40;

    /// <summary>One glyph's quad, in raster pixels from the upper left corner of the box, y up.</summary>
    struct Quad
    {
        public float Left, Bottom, Right, Top;
        public Vector2 UpperUv, LowerUv;

        /// <summary>0 means the text's own colour.</summary>
        public uint Color;

        /// <summary>The text's alpha doesn't apply to it.</summary>
        public bool KeepsAlpha;
    }

    Quad[] _quads = [];
    readonly List<(Texture Texture, int Count)> _runs = [];
    int _quadCount, _glyphVersion;
    bool _quadsValid;

    float _raster, _lastPixels;
    int _rested;

    /// <summary>Shows only this many characters without changing the layout, for typewriter effects.</summary>
    public int VisibleCharacters { get; set => ChangeQuads(ref field, value); } = int.MaxValue;

    /// <summary>Width of the outline around each glyph; 0 for none.</summary>
    public float OutlineWidth { get; set => ChangeQuads(ref field, value); }
    public Color OutlineColor { get; set => ChangeQuads(ref field, value); } = Color.Black;

    /// <summary>Offset of the drop shadow; zero for none.</summary>
    public Vector2 ShadowOffset { get; set => ChangeQuads(ref field, value); }
    public Color ShadowColor { get; set => ChangeQuads(ref field, value); } = Color.Black.WithAlpha(0.5f);

    /// <summary>Whether the text's alpha applies to the outline.</summary>
    public bool OutlineUsesAlpha { get; set => ChangeQuads(ref field, value); } = true;

    /// <summary>Whether the text's alpha applies to the shadow.</summary>
    public bool ShadowUsesAlpha { get; set => ChangeQuads(ref field, value); } = true;

    /// <summary>How far the top edge of each glyph is sheared to the right.</summary>
    public float Slant { get; set; }

    /// <summary>
    /// Adds the text to the queue. <paramref name="world"/> transforms from the units of <see cref="Area"/> to view space. Colour tags
    /// override the colour, but its alpha applies to everything, by default also to outline and shadow.
    /// </summary>
    public void Draw(DrawQueue queue, in Matrix4x4 world, Color color, Material? material = null)
    {
        uint own = color.Rgba, alpha = own >> 24;
        if (alpha == 0 || Text.Length == 0) return;
        Arranged();

        var glyphs = queue.Glyphs;
        var place = PixelSnapping.Of(FromCorner(0, 0), world, queue);
        float raster = ChooseRaster(place.Scale, queue.PixelScale, glyphs.ScaleFor(queue.PixelScale));
        if (!_quadsValid || raster != _raster || _glyphVersion != glyphs.Version)
        {
            (_raster, _glyphVersion, _quadsValid) = (raster, glyphs.Version, true);
            MakeQuads(glyphs);
        }

        var corner = raster == place.Scale ? place.Snapped : place.Corner;
        var right = new Vector3(world.M11, world.M12, world.M13) / raster;
        var up = new Vector3(world.M21, world.M22, world.M23) / raster;
        var lean = right * (Slant * raster);
        int next = 0;
        foreach (var (texture, count) in _runs)
        {
            var vertices = queue.Quads(texture, material, count);
            for (int i = 0; i < vertices.Length; i += 4)
            {
                ref var quad = ref _quads[next++];
                uint fade = quad.KeepsAlpha ? 255 : alpha;
                uint shown = quad.Color == 0 ? own : quad.Color & 0xffffff | ((quad.Color >> 24) * fade + 127) / 255 << 24;
                var bottom = corner + up * quad.Bottom;
                var top = corner + up * quad.Top + lean;
                Set(ref vertices[i], bottom + right * quad.Left, new(quad.UpperUv.X, quad.LowerUv.Y), shown);
                Set(ref vertices[i + 1], top + right * quad.Left, quad.UpperUv, shown);
                Set(ref vertices[i + 2], top + right * quad.Right, new(quad.LowerUv.X, quad.UpperUv.Y), shown);
                Set(ref vertices[i + 3], bottom + right * quad.Right, quad.LowerUv, shown);
            }
        }
    }

    static void Set(ref Vertex vertex, Vector3 position, Vector2 uv, uint color) =>
        (vertex.Position, vertex.Uv, vertex.Color) = (position, uv, color);

    /// <summary>
    /// Chooses the pixels per unit to rasterize at: the text's on-screen scale, except while that scale is being animated.
    /// </summary>
    float ChooseRaster(float pixels, float screen, float glyphs)
    {
        _rested = pixels == _lastPixels ? _rested + 1 : 0;
        _lastPixels = pixels;
        float chosen = _raster;
        if (pixels == screen || chosen == 0) chosen = glyphs;
        else if (_rested == GlyphCache.ResizeSettleFrames || pixels > chosen * 2) chosen = pixels;
        return Math.Min(chosen, LargestGlyph / (Size * _scale));
    }

    void MakeQuads(GlyphCache glyphs)
    {
        _quadCount = 0;
        _runs.Clear();
        float outline = OutlineColor.A > 0 ? OutlineWidth * _raster : 0;
        if (ShadowOffset != Vector2.Zero && ShadowColor.A > 0)
            AddQuads(glyphs, outline, ShadowOffset * _raster, ShadowColor.Rgba, ShadowUsesAlpha);
        if (outline > 0) AddQuads(glyphs, outline, Vector2.Zero, OutlineColor.Rgba, OutlineUsesAlpha);
        AddQuads(glyphs, 0, Vector2.Zero, 0, usesAlpha: true);
    }

    /// <summary>Adds a quad for every glyph; colour 0 keeps the glyphs' own colours.</summary>
    void AddQuads(GlyphCache glyphs, float outline, Vector2 offset, uint color, bool usesAlpha)
    {
        offset = new(MathF.Round(offset.X), MathF.Round(offset.Y));
        int left = VisibleCharacters;
        foreach (ref var line in _lines.AsSpan(0, _lineCount))
        {
            float baseline = MathF.Round((line.Top + line.Size * Baseline) * _raster) - offset.Y;
            foreach (ref var letter in _letters.AsSpan(line.Start..line.End))
            {
                if (!letter.Joined && --left < 0) return;
                uint shown = color != 0 ? color : letter.Color?.Rgba ?? 0;
                if (letter.Color is { A: 0 }) continue;
                float size = letter.Size * _scale * _raster;
                int steps = size < Fine && letter.Kind is BreakKind.Word or BreakKind.NarrowOpening or BreakKind.NarrowClosing ? 4 : 1;
                int x = (int)MathF.Round((line.Left + letter.X) * _raster * steps);
                int pixel = (int)MathF.Floor((float)x / steps);
                var look = new GlyphStyle(size, outline, letter.Italic, x - pixel * steps);
                if (letter.Glyph is EmojiGlyph emoji)
                {
                    // Only a shadow is offset. An emoji has no outline.
                    if (color != 0 && offset == Vector2.Zero) continue;
                    look = new GlyphStyle(size, 0, Italic: false, 0);
                    if (color == 0 && emoji.HasColor) shown = (letter.Color ?? Color.White).Rgba | 0xffffff;
                }
                var picture = glyphs.Find(letter.Glyph, look);
                if (picture.Texture is { } texture) AddQuad(picture, texture, pixel + offset.X, baseline, shown, usesAlpha);
            }
        }
    }

    void AddQuad(in GlyphImage picture, Texture texture, float x, float baseline, uint color, bool usesAlpha)
    {
        if (_quadCount == _quads.Length) Array.Resize(ref _quads, Math.Max(16, _quadCount * 2));
        ref var quad = ref _quads[_quadCount++];
        quad.Left = x + picture.Left;
        quad.Right = quad.Left + picture.Area.Width;
        quad.Top = -(baseline + picture.Top);
        quad.Bottom = quad.Top - picture.Area.Height;
        var whole = new Vector2(texture.Width, texture.Height);
        quad.UpperUv = picture.Area.Min / whole;
        quad.LowerUv = picture.Area.Max / whole;
        (quad.Color, quad.KeepsAlpha) = (color, !usesAlpha);

        if (_runs.Count > 0 && _runs[^1].Texture == texture) _runs[^1] = (texture, _runs[^1].Count + 1);
        else _runs.Add((texture, 1));
    }

    void ChangeQuads<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        _quadsValid = false;
    }
}
