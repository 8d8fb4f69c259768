using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Packs many small pictures or glyphs into few textures, so that a screen needs few draw calls.
/// Not thread-safe.
/// </summary>
public sealed class Atlas(string name, TextureFormat format, int pageHeight = Atlas.PageWidth)
{
    public const int PageWidth = 2048;

    /// <summary>
    /// Padding in pixels that keeps neighbours from bleeding in when an entry is scaled. Pictures need more, for their mipmaps.
    /// </summary>
    readonly int _margin = format == TextureFormat.Color ? 1 << Texture.Mipmaps : 1;

    readonly List<Page> _pages = [];

    public IEnumerable<Texture> Textures => _pages.Select(page => page.Texture);

    public bool Fits(int width, int height) => Cell(width) <= PageWidth && Cell(height) <= pageHeight;

    /// <summary>Allocates an area and copies the pixels in.</summary>
    public (Texture Texture, Rect Area) Add(int width, int height, ReadOnlySpan<byte> pixels, int stride)
    {
        var (texture, area) = Reserve(width, height);
        Fill(texture, area, pixels, stride);
        return (texture, area);
    }

    /// <summary>Allocates an area to be filled later.</summary>
    public (Texture Texture, Rect Area) Reserve(int width, int height)
    {
        if (!Fits(width, height)) throw new ArgumentException($"A picture of {width} x {height} is too large for atlas {name}");
        var (page, x, y) = Place(Cell(width), Cell(height));
        return (page.Texture, new Rect(x + _margin, y + _margin, width, height));
    }

    /// <summary>Frees the area of a picture. A texture that has become empty is disposed.</summary>
    public void Remove(Texture texture, Rect area)
    {
        if (_pages.Find(p => p.Texture == texture) is not { } page) return;
        page.Free((int)area.X - _margin, (int)area.Y - _margin, Cell((int)area.Width), Cell((int)area.Height));
        if (!page.IsEmpty || _pages.Count == 1) return;
        _pages.Remove(page);
        texture.Dispose();
    }

    /// <summary>Cells are multiples of the margin, so that mipmaps never mix two pictures.</summary>
    int Cell(int size) => (size + 3 * _margin - 1) / _margin * _margin;

    (Page Page, int X, int Y) Place(int width, int height)
    {
        foreach (var page in _pages)
            if (page.TryPlace(width, height, out int x, out int y)) return (page, x, y);
        var texture = new Texture($"{name} {_pages.Count + 1}", PageWidth, pageHeight, format)
        {
            Filter = format == TextureFormat.Color ? TextureFilter.Shrinkable : TextureFilter.Smooth,
            IsAtlas = true,
            // Pinned, so that the garbage collector never moves this large array.
            Pixels = GC.AllocateArray<byte>(PageWidth * pageHeight * (format == TextureFormat.Color ? 4 : 1), pinned: true),
        };
        texture.StartEmpty();
        var added = new Page(texture);
        added.TryPlace(width, height, out int left, out int top);
        _pages.Add(added);
        return (added, left, top);
    }

    /// <summary>Copies the pixels in: rows from the top, <paramref name="stride"/> bytes from one to the next.</summary>
    public void Fill(Texture texture, Rect area, ReadOnlySpan<byte> pixels, int stride)
    {
        var (x, y, width, height) = ((int)area.X, (int)area.Y, (int)area.Width, (int)area.Height);
        if (width <= 0 || height <= 0) return;
        int pixel = texture.BytesPerPixel;
        for (int row = -_margin; row < height + _margin; row++)
        {
            int inside = Math.Clamp(row, 0, height - 1);
            var to = texture.Pixels.AsSpan(((y + row) * PageWidth + x - _margin) * pixel, (width + 2 * _margin) * pixel);
            if (format == TextureFormat.Coverage)
            {
                // Erases the previous glyph and keeps the margin transparent.
                to.Clear();
                if (row == inside) pixels.Slice(row * stride, width).CopyTo(to[_margin..]);
                continue;
            }
            // A picture repeats its edge in the margin, or tiles would show seams.
            var from = pixels.Slice(inside * stride, width * pixel);
            from.CopyTo(to[(_margin * pixel)..]);
            for (int i = 0; i < _margin; i++)
            {
                from[..pixel].CopyTo(to[(i * pixel)..]);
                from[^pixel..].CopyTo(to[((width + _margin + i) * pixel)..]);
            }
        }
        texture.Changed(new Rect(x - _margin, y - _margin, width + 2 * _margin, height + 2 * _margin));
    }

    /// <summary>The free space of a texture, as rectangles that never overlap.</summary>
    sealed class Page(Texture texture)
    {
        readonly List<Space> _free = [new(0, 0, texture.Width, texture.Height)];
        int _pictures;

        readonly record struct Space(int X, int Y, int Width, int Height)
        {
            public int Right => X + Width;
            public int Bottom => Y + Height;

            /// <summary>Merges the two if they share a whole side.</summary>
            public Space? With(Space other)
            {
                bool areBeside = Y == other.Y && Height == other.Height && (Right == other.X || X == other.Right);
                bool areStacked = X == other.X && Width == other.Width && (Bottom == other.Y || Y == other.Bottom);
                if (!areBeside && !areStacked) return null;
                var (left, top) = (Math.Min(X, other.X), Math.Min(Y, other.Y));
                return new(left, top, Math.Max(Right, other.Right) - left, Math.Max(Bottom, other.Bottom) - top);
            }
        }

        public Texture Texture => texture;

        public bool IsEmpty => _pictures == 0;

        public bool TryPlace(int width, int height, out int x, out int y)
        {
            // Best short-side fit.
            int best = -1, least = int.MaxValue;
            for (int i = 0; i < _free.Count && least > 0; i++)
            {
                int rest = Math.Min(_free[i].Width - width, _free[i].Height - height);
                if (rest >= 0 && rest < least) (best, least) = (i, rest);
            }
            (x, y) = (0, 0);
            if (best < 0) return false;
            var space = _free[best];
            (x, y) = (space.X, space.Y);
            _free.RemoveAt(best);
            _pictures++;
            var (right, below) = (space.Width - width, space.Height - height);
            // Split so that the larger remainder stays in one piece.
            if (right > 0) _free.Add(new(x + width, y, right, right > below ? space.Height : height));
            if (below > 0) _free.Add(new(x, y + height, right > below ? width : space.Width, below));
            return true;
        }

        public void Free(int x, int y, int width, int height)
        {
            _pictures--;
            if (IsEmpty) _free.Clear();
            var space = IsEmpty ? new Space(0, 0, texture.Width, texture.Height) : new(x, y, width, height);
            for (int i = 0; i < _free.Count; i++)
            {
                if (space.With(_free[i]) is not { } larger) continue;
                space = larger;
                _free.RemoveAt(i);
                // The merged rectangle may now adjoin one that was skipped.
                i = -1;
            }
            _free.Add(space);
        }
    }
}
