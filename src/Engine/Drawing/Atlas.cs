using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Packs many small pictures or glyphs into few textures, so that a screen needs few draw calls.
/// Only the thread that owns it adds to it.
/// </summary>
public sealed class Atlas(string name, TextureFormat format, int pageSize = 2048)
{
    /// <summary>Pixels between two pictures, so that nothing of the neighbour shows when one is drawn scaled.</summary>
    const int Gap = 2;

    readonly List<Page> _pages = [];

    public IEnumerable<Texture> Textures => _pages.Select(page => page.Texture);

    /// <summary>Finds room and copies the pixels in: rows from the top, <paramref name="stride"/> bytes from one to the next.</summary>
    public (Texture Texture, Rect Area) Add(int width, int height, ReadOnlySpan<byte> pixels, int stride)
    {
        if (width + 2 * Gap > pageSize || height + 2 * Gap > pageSize)
            throw new ArgumentException($"A picture of {width} x {height} is too large for atlas {name}");

        int x = 0, y = 0;
        var page = _pages.Find(p => p.TryPlace(width + Gap, height + Gap, out x, out y));
        if (page is null)
        {
            page = new Page(new Texture($"{name} {_pages.Count + 1}", pageSize, pageSize, format));
            page.Texture.StartEmpty();
            page.TryPlace(width + Gap, height + Gap, out x, out y);
            _pages.Add(page);
        }

        if (width <= 0 || height <= 0) return (page.Texture, new Rect(x, y, 0, 0));
        int pixel = page.Texture.BytesPerPixel;
        for (int row = -1; row <= height; row++)
        {
            var from = pixels.Slice(Math.Clamp(row, 0, height - 1) * stride, width * pixel);
            var to = page.Texture.Pixels.AsSpan(((y + row) * pageSize + x - 1) * pixel, (width + 2) * pixel);
            // A picture repeats its edge in the gap, or tiles would show seams; around a glyph the gap stays clear.
            if (format == TextureFormat.Coverage && row != Math.Clamp(row, 0, height - 1)) continue;
            from.CopyTo(to[pixel..]);
            if (format == TextureFormat.Coverage) continue;
            from[..pixel].CopyTo(to);
            from[^pixel..].CopyTo(to[^pixel..]);
        }
        page.Texture.Changed(y - 1, y + height + 1);
        return (page.Texture, new Rect(x, y, width, height));
    }

    /// <summary>Rows of pictures of like height ("shelves"), filled from the left.</summary>
    sealed class Page(Texture texture)
    {
        readonly List<(int Top, int Height, int Used)> _shelves = [];
        int _bottom = Gap;

        public Texture Texture => texture;

        public bool TryPlace(int width, int height, out int x, out int y)
        {
            int best = -1;
            for (int i = 0; i < _shelves.Count; i++)
            {
                var (_, high, used) = _shelves[i];
                // A shelf much higher than the picture would waste its room.
                if (high >= height && high <= height * 1.3f + 4 && used + width <= texture.Width && (best < 0 || high < _shelves[best].Height))
                    best = i;
            }
            if (best < 0)
            {
                if (_bottom + height > texture.Height || width + Gap > texture.Width)
                {
                    (x, y) = (0, 0);
                    return false;
                }
                best = _shelves.Count;
                _shelves.Add((_bottom, height, Gap));
                _bottom += height;
            }
            var shelf = _shelves[best];
            (x, y) = (shelf.Used, shelf.Top);
            _shelves[best] = shelf with { Used = shelf.Used + width };
            return true;
        }
    }
}
