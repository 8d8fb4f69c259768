using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Packs many small pictures or glyphs into few textures, so that a screen needs few draw calls.
/// Only the thread that owns it adds to it.
/// </summary>
public sealed class Atlas(string name, TextureFormat format, int pageSize = 2048)
{
    /// <summary>Free pixels around each picture keep its neighbours out when it is drawn scaled.</summary>
    const int Gap = 1;

    readonly List<Page> _pages = [];

    public IEnumerable<Texture> Textures => _pages.Select(page => page.Texture);

    /// <summary>Finds room and copies the pixels in: rows from the top, <paramref name="stride"/> bytes from one to the next.</summary>
    public (Texture Texture, Rect Area) Add(int width, int height, ReadOnlySpan<byte> pixels, int stride)
    {
        if (width + Gap > pageSize || height + Gap > pageSize)
            throw new ArgumentException($"A picture of {width} x {height} is too large for atlas {name}");

        int x = 0, y = 0;
        var page = _pages.Find(p => p.TryPlace(width + Gap, height + Gap, out x, out y));
        if (page is null)
        {
            page = new Page(new Texture($"{name} {_pages.Count + 1}", pageSize, pageSize, format));
            page.TryPlace(width + Gap, height + Gap, out x, out y);
            _pages.Add(page);
        }

        int pixel = format == TextureFormat.Color ? 4 : 1;
        for (int row = 0; row < height; row++)
            pixels.Slice(row * stride, width * pixel).CopyTo(page.Texture.Pixels.AsSpan(((y + row) * pageSize + x) * pixel));
        page.Texture.Changed(y, y + height);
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
