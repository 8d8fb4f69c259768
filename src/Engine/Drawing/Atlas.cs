using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Packs many small pictures or glyphs into few textures, so that a screen needs few draw calls.
/// Only the thread that owns it adds to it.
/// </summary>
public sealed class Atlas(string name, TextureFormat format, int pageSize = 2048)
{
    /// <summary>
    /// Pixels around each one that keep its neighbours out when it is drawn scaled. Pictures are also drawn much smaller than they are.
    /// </summary>
    readonly int _margin = format == TextureFormat.Color ? 1 << Texture.SmallerCopies : 1;

    readonly List<Page> _pages = [];

    public IEnumerable<Texture> Textures => _pages.Select(page => page.Texture);

    public bool HasRoomFor(int width, int height) => Math.Max(width, height) + 2 * _margin <= pageSize;

    /// <summary>Finds room and copies the pixels in: rows from the top, <paramref name="stride"/> bytes from one to the next.</summary>
    public (Texture Texture, Rect Area) Add(int width, int height, ReadOnlySpan<byte> pixels, int stride)
    {
        if (!HasRoomFor(width, height)) throw new ArgumentException($"A picture of {width} x {height} is too large for atlas {name}");
        var (wide, high) = (Cell(width), Cell(height));
        var (page, x, y) = Place(wide, high);
        Copy(page.Texture, x + _margin, y + _margin, width, height, pixels, stride);
        return (page.Texture, new Rect(x + _margin, y + _margin, width, height));
    }

    /// <summary>Gives the room of a picture back that nothing shows any more. A texture that has become empty is disposed.</summary>
    public void Remove(Texture texture, Rect area)
    {
        if (_pages.Find(p => p.Texture == texture) is not { } page) return;
        page.Free((int)area.X - _margin, (int)area.Y - _margin, Cell((int)area.Width));
        if (!page.IsEmpty || _pages.Count == 1) return;
        _pages.Remove(page);
        texture.Dispose();
    }

    /// <summary>Places are multiples of the margin, so that smaller copies mix no two pictures.</summary>
    int Cell(int size) => (size + 3 * _margin - 1) / _margin * _margin;

    (Page Page, int X, int Y) Place(int width, int height)
    {
        foreach (var page in _pages)
            if (page.TryPlace(width, height, out int x, out int y)) return (page, x, y);
        var texture = new Texture($"{name} {_pages.Count + 1}", pageSize, pageSize, format)
        {
            Filter = format == TextureFormat.Color ? TextureFilter.Shrinkable : TextureFilter.Smooth,
            IsAtlas = true,
        };
        texture.StartEmpty();
        var added = new Page(texture);
        added.TryPlace(width, height, out int left, out int top);
        _pages.Add(added);
        return (added, left, top);
    }

    void Copy(Texture texture, int x, int y, int width, int height, ReadOnlySpan<byte> pixels, int stride)
    {
        if (width <= 0 || height <= 0) return;
        int pixel = texture.BytesPerPixel;
        for (int row = -_margin; row < height + _margin; row++)
        {
            int inside = Math.Clamp(row, 0, height - 1);
            var to = texture.Pixels.AsSpan(((y + row) * pageSize + x - _margin) * pixel, (width + 2 * _margin) * pixel);
            if (format == TextureFormat.Coverage)
            {
                // What was there before is gone, and the margin stays clear.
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
        texture.Changed(y - _margin, y + height + _margin);
    }

    /// <summary>Rows of pictures of like height ("shelves") with the free places in each.</summary>
    sealed class Page(Texture texture)
    {
        readonly List<Shelf> _shelves = [];

        sealed record Shelf(int Top, int Height)
        {
            /// <summary>From left to right, never touching each other.</summary>
            public readonly List<(int From, int To)> Free = [];
        }

        public Texture Texture => texture;

        public bool IsEmpty => _shelves.Count == 0;

        public bool TryPlace(int width, int height, out int x, out int y)
        {
            (x, y) = (0, 0);
            Shelf? best = null;
            int place = 0;
            foreach (var shelf in _shelves)
            {
                // A shelf much higher than the picture would waste its room.
                if (shelf.Height < height || shelf.Height > height * 1.3f + 4 || best is not null && shelf.Height >= best.Height) continue;
                int free = shelf.Free.FindIndex(part => part.To - part.From >= width);
                if (free >= 0) (best, place) = (shelf, free);
            }
            if (best is null)
            {
                int bottom = _shelves.Count == 0 ? 0 : _shelves[^1].Top + _shelves[^1].Height;
                if (bottom + height > texture.Height || width > texture.Width) return false;
                best = new Shelf(bottom, height);
                best.Free.Add((0, texture.Width));
                _shelves.Add(best);
            }
            var (from, to) = best.Free[place];
            (x, y) = (from, best.Top);
            if (to - from == width) best.Free.RemoveAt(place);
            else best.Free[place] = (from + width, to);
            return true;
        }

        public void Free(int x, int y, int width)
        {
            if (_shelves.Find(s => s.Top == y) is not { } shelf) return;
            var free = shelf.Free;
            int next = free.FindIndex(part => part.From > x);
            if (next < 0) next = free.Count;
            free.Insert(next, (x, x + width));
            if (next + 1 < free.Count && free[next + 1].From == x + width) Join(free, next);
            if (next > 0 && free[next - 1].To == x) Join(free, next - 1);
            while (_shelves.Count > 0 && _shelves[^1].Free is [(0, var end)] && end == texture.Width) _shelves.RemoveAt(_shelves.Count - 1);
        }

        static void Join(List<(int From, int To)> free, int first)
        {
            free[first] = (free[first].From, free[first + 1].To);
            free.RemoveAt(first + 1);
        }
    }
}
