using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// The ways to draw a sprite into an area. The matrix takes the area's space to the view's. Without a sprite the area is plain colour;
/// a disposed sprite or texture draws nothing.
/// </summary>
public static class SpriteDrawing
{
    /// <summary>Beyond this count tiles are enlarged, so that a tiny picture on a large area can't stall the frame.</summary>
    const int MaxTiles = 128;

    /// <summary>The whole picture, stretched.</summary>
    public static void Simple(this DrawQueue queue, Sprite? sprite, Rect area, uint color, in Matrix4x4 world, Material? material = null)
    {
        if (!IsDrawable(sprite)) return;
        var uv = sprite?.Uv ?? default;
        Cells(queue, sprite, new(area.X, area.XMax, uv.X, uv.XMax), new(area.Y, area.YMax, uv.YMax, uv.Y), true, color, world, material);
    }

    /// <summary>
    /// The sprite's border keeps its size and the rest is stretched. In an area too small for both edges they shrink together.
    /// </summary>
    public static void Sliced(this DrawQueue queue, Sprite? sprite, Rect area, uint color, in Matrix4x4 world, Material? material = null,
        bool center = true, float borderScale = 1) =>
        Bordered(queue, sprite, area, false, color, world, material, center, borderScale);

    /// <summary>As sliced, but what is between the borders is repeated at its natural size, from the lower left.</summary>
    /// <param name="stretch">With a value only whole tiles are drawn: they stretch until this share of another one would fit.</param>
    public static void Tiled(this DrawQueue queue, Sprite? sprite, Rect area, uint color, in Matrix4x4 world, Material? material = null,
        bool center = true, float borderScale = 1, float? stretch = null) =>
        Bordered(queue, sprite, area, true, color, world, material, center, borderScale, stretch);

    /// <summary>The part of the whole picture that the fill gives.</summary>
    public static void Filled(this DrawQueue queue, Sprite? sprite, Rect area, in Fill fill, uint color, in Matrix4x4 world,
        Material? material = null)
    {
        float amount = Math.Min(fill.Amount, 1);
        // Negated, so that NaN draws nothing either.
        if (!(amount > 0) || !IsDrawable(sprite)) return;
        if (amount == 1)
        {
            Simple(queue, sprite, area, color, world, material);
            return;
        }

        var uv = sprite?.Uv ?? default;
        if (fill.Method is FillMethod.Horizontal or FillMethod.Vertical)
        {
            float from = fill.Origin == 0 ? 0 : 1 - amount, to = from + amount;
            var x = new Axis(area.X, area.XMax, uv.X, uv.XMax);
            var y = new Axis(area.Y, area.YMax, uv.YMax, uv.Y);
            if (fill.Method == FillMethod.Horizontal) x = x.Part(from, to);
            else y = y.Part(from, to);
            Cells(queue, sprite, x, y, true, color, world, material);
            return;
        }

        Span<Vector2> outline = stackalloc Vector2[8];
        int count = fill.Outline(outline);
        // A fan of quads around the centre; the last one may be half a quad.
        int quads = (count - 1) / 2;
        var vertices = queue.Quads(sprite?.Texture, material, quads);
        for (int i = 0; i < vertices.Length; i++)
        {
            var point = outline[i % 4 == 0 ? 0 : Math.Min(i / 4 * 2 + i % 4, count - 1)];
            ref var vertex = ref vertices[i];
            vertex.Position = Place(area.Min + point * area.Size, world);
            vertex.Uv = new Vector2(uv.X + point.X * uv.Width, uv.YMax - point.Y * uv.Height);
            vertex.Color = color;
        }
    }

    /// <summary>The largest area with the picture's aspect ratio inside this one, aligned by the pivot.</summary>
    public static Rect KeepAspect(this Sprite sprite, Rect area, Vector2 pivot)
    {
        var size = sprite.NaturalSize;
        if (size.X <= 0 || size.Y <= 0) return area;
        var fitted = size * Math.Min(area.Width / size.X, area.Height / size.Y);
        var corner = area.Min + (area.Size - fitted) * pivot;
        return new Rect(corner.X, corner.Y, fitted.X, fitted.Y);
    }

    static bool IsDrawable(Sprite? sprite) => sprite is null || !sprite.IsDestroyed && !sprite.Texture.IsDestroyed;

    static void Bordered(DrawQueue queue, Sprite? sprite, Rect area, bool tiled, uint color, in Matrix4x4 world, Material? material,
        bool center, float borderScale, float? stretch = null)
    {
        if (sprite is null)
        {
            Simple(queue, null, area, color, world, material);
            return;
        }
        if (!IsDrawable(sprite)) return;
        var (uv, size, border) = (sprite.Uv, sprite.Size, sprite.Border);
        var x = new Axis(area.X, area.XMax, uv.X, uv.XMax, border.X, border.Z, size.X, sprite.Area.Width, borderScale, tiled, stretch);
        var y = new Axis(area.Y, area.YMax, uv.YMax, uv.Y, border.Y, border.W, size.Y, sprite.Area.Height, borderScale, tiled, stretch);
        Cells(queue, sprite, x, y, center, color, world, material);
    }

    static void Cells(DrawQueue queue, Sprite? sprite, in Axis x, in Axis y, bool center, uint color, in Matrix4x4 world,
        Material? material)
    {
        int hole = center ? 0 : x.Middle * y.Middle;
        int count = x.Count * y.Count - hole;
        if (count <= 0) return;
        var vertices = queue.Quads(sprite?.Texture, material, count);
        int next = 0;
        for (int row = 0; row < y.Count; row++)
        {
            var (bottom, top, vBottom, vTop) = y.Piece(row);
            for (int column = 0; column < x.Count; column++)
            {
                if (!center && x.IsMiddle(column) && y.IsMiddle(row)) continue;
                var (left, right, uLeft, uRight) = x.Piece(column);
                Set(ref vertices[next], Place(new(left, bottom), world), new(uLeft, vBottom), color);
                Set(ref vertices[next + 1], Place(new(left, top), world), new(uLeft, vTop), color);
                Set(ref vertices[next + 2], Place(new(right, top), world), new(uRight, vTop), color);
                Set(ref vertices[next + 3], Place(new(right, bottom), world), new(uRight, vBottom), color);
                next += 4;
            }
        }
    }

    static void Set(ref Vertex vertex, Vector3 position, Vector2 uv, uint color) =>
        (vertex.Position, vertex.Uv, vertex.Color) = (position, uv, color);

    static Vector3 Place(Vector2 point, in Matrix4x4 world) =>
        new(point.X * world.M11 + point.Y * world.M21 + world.M41,
            point.X * world.M12 + point.Y * world.M22 + world.M42,
            point.X * world.M13 + point.Y * world.M23 + world.M43);

    /// <summary>One direction of a picture: a piece for the lower border, the middle ones, and one for the upper border.</summary>
    readonly struct Axis
    {
        readonly float _from, _to, _low, _high, _tile, _uvFrom, _uvTo, _uvLow, _uvHigh, _uvMiddleFrom, _uvMiddleTo;
        readonly int _first;

        public int Middle { get; }
        public int Count { get; }

        public Axis(float from, float to, float uvFrom, float uvTo)
        {
            (_from, _to, _low, _high) = (from, to, from, to);
            (_uvFrom, _uvTo, _uvLow, _uvHigh, _uvMiddleFrom, _uvMiddleTo) = (uvFrom, uvTo, uvFrom, uvTo, uvFrom, uvTo);
            _tile = to - from;
            Middle = Count = from < to ? 1 : 0;
        }

        public Axis(float from, float to, float uvFrom, float uvTo, float low, float high, float size, float pixels,
            float borderScale, bool tiled, float? stretch)
        {
            float length = Math.Max(to - from, 0), borders = (low + high) * borderScale;
            float scale = borders > length ? borderScale * length / borders : borderScale;
            (_from, _to, _uvFrom, _uvTo) = (from, to, uvFrom, uvTo);
            (_low, _high) = (from + low * scale, to - high * scale);
            _uvLow = uvFrom + (uvTo - uvFrom) * low / size;
            _uvHigh = uvTo - (uvTo - uvFrom) * high / size;
            float middle = borders < length ? _high - _low : 0;
            float natural = (size - low - high) * borderScale;
            _tile = tiled ? Math.Max(natural, middle / MaxTiles) : middle;
            if (stretch is { } share && _tile > 0)
                _tile = middle / Math.Max(1, MathF.Floor(middle / _tile + 1 - Math.Clamp(share, 0.001f, 1)));
            // The half pixel at each end blends with the border, which would show when stretched.
            bool isStretched = !tiled && middle > natural && pixels > 0;
            float mixed = isStretched ? Math.Min(0.5f / pixels, (size - low - high) / size / 2) * (uvTo - uvFrom) : 0;
            (_uvMiddleFrom, _uvMiddleTo) = (_uvLow + mixed, _uvHigh - mixed);
            Middle = middle > 0 && _tile > 0 ? (int)MathF.Ceiling(middle / _tile - 0.001f) : 0;
            _first = low > 0 && length > 0 ? 1 : 0;
            Count = Middle + _first + (high > 0 && length > 0 ? 1 : 0);
        }

        public bool IsMiddle(int piece) => piece >= _first && piece < _first + Middle;

        public Axis Part(float from, float to) =>
            new(float.Lerp(_from, _to, from), float.Lerp(_from, _to, to), float.Lerp(_uvFrom, _uvTo, from), float.Lerp(_uvFrom, _uvTo, to));

        public (float From, float To, float UvFrom, float UvTo) Piece(int piece)
        {
            if (piece < _first) return (_from, _low, _uvFrom, _uvLow);
            if (piece >= _first + Middle) return (_high, _to, _uvHigh, _uvTo);
            float start = _low + (piece - _first) * _tile, end = Math.Min(start + _tile, _high);
            return (start, end, _uvMiddleFrom, _uvMiddleFrom + (_uvMiddleTo - _uvMiddleFrom) * (end - start) / _tile);
        }
    }
}
