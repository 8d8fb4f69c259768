using System.Runtime.InteropServices;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum TextureFormat
{
    /// <summary>Four bytes a pixel, with premultiplied alpha.</summary>
    Color,

    /// <summary>One byte a pixel: how much of it a glyph or a shape covers.</summary>
    Coverage,
}

public enum TextureFilter
{
    /// <summary>Nearest-pixel sampling.</summary>
    Sharp,

    Smooth,

    /// <summary>Has two mipmaps, so it looks right down to an eighth of its size. For colour textures.</summary>
    Shrinkable,

    /// <summary>Has all mipmaps: for textures on meshes, which may be seen from far away.</summary>
    Mipmapped,
}

/// <summary>What lies beyond a texture's edge.</summary>
public enum TextureWrap { Repeat, Edge, Mirror }

/// <summary>
/// Pixels that the renderer keeps on the graphics device. It needs no window: changes wait here until a renderer uploads them.
/// A disposed texture draws nothing.
/// </summary>
public class Texture(string name, int width, int height, TextureFormat format = TextureFormat.Color) : IStoredReference, IDisposable
{
    public string Name { get; set; } = name;
    public int Width { get; } = width > 0 ? width : throw new ArgumentOutOfRangeException(nameof(width), $"{name} has no width");
    public int Height { get; } = height > 0 ? height : throw new ArgumentOutOfRangeException(nameof(height), $"{name} has no height");
    public TextureFormat Format { get; } = format;

    /// <summary>The number of mipmaps of a shrinkable texture.</summary>
    public const int Mipmaps = 2;

    public TextureFilter Filter { get; set; } = TextureFilter.Smooth;
    public TextureWrap WrapX { get; set; } = TextureWrap.Edge;
    public TextureWrap WrapY { get; set; } = TextureWrap.Edge;
    public bool IsDestroyed { get; private set; }

    /// <summary>It is a page of an <see cref="Atlas"/>.</summary>
    internal bool IsAtlas { get; init; }

    /// <summary>
    /// Whether other textures may be drawn in the same call. Each extra texture makes every pixel of the call slower, which
    /// doesn't pay for large pictures.
    /// </summary>
    internal bool SharesCalls => IsAtlas || Width * Height <= 256 * 512;

    public int BytesPerPixel => Format == TextureFormat.Color ? 4 : 1;

    Lazy<byte[]>? _pixels;

    /// <summary>
    /// Rows from the top. They stay in memory for atlases and alpha tests, unless they have a <see cref="Source"/>.
    /// Call <see cref="Changed(Rect)"/> after writing to them.
    /// </summary>
    public byte[] Pixels
    {
        get => (_pixels ??= new(Source ?? (() => new byte[Width * Height * BytesPerPixel]))).Value;
        init => _pixels = value.Length == Width * Height * BytesPerPixel
            ? new(value)
            : throw new ArgumentException($"{Name} of {Width} x {Height} can't have {value.Length} bytes");
    }

    /// <summary>
    /// Decodes the pixels, on any thread. They are dropped once the renderer has uploaded them, and decoded again on demand.
    /// </summary>
    internal Func<byte[]>? Source { get; set; }

    /// <summary>The pixels are decoded already.</summary>
    internal bool IsRead => _pixels is { IsValueCreated: true };

    /// <summary>Starts decoding on the thread pool. A caller that needs the pixels sooner waits, or decodes them itself.</summary>
    internal void ReadAhead()
    {
        _pixels = new(Source!);
        ThreadPool.UnsafeQueueUserWorkItem(static pixels => _ = pixels.Value, _pixels, preferLocal: false);
    }

    /// <summary>More areas than this would take longer to upload one by one than together.</summary>
    const int MaxChanges = 200;

    readonly List<Rect> _changes = [new(0, 0, width, height)];

    /// <summary>All rows that hold something.</summary>
    (int From, int To) _usedRows = (0, height);

    /// <summary>The areas (y from the top) that changed since the renderer last uploaded them. They may overlap.</summary>
    public ReadOnlySpan<Rect> Changes => CollectionsMarshal.AsSpan(_changes);

    /// <summary>The renderer's record of this texture; only the drawing thread uses it.</summary>
    public object? Device { get; set; }

    /// <summary>Increases with each call of <see cref="Changed(Rect)"/>.</summary>
    public int Version { get; private set; }

    /// <summary>Whole rows, from the top.</summary>
    public void Changed(int fromRow, int toRow) => Changed(new Rect(0, fromRow, Width, toRow - fromRow));

    public void Changed(Rect area)
    {
        Version++;
        // The source no longer matches them.
        _ = Pixels;
        Source = null;
        _usedRows = Union(_usedRows, area);
        // A film changes the same area again and again, also while nothing is drawn.
        if (_changes.Count > 0 && _changes[^1] == area) return;
        if (_changes.Count == MaxChanges)
        {
            var rows = _changes.Aggregate((From: 0, To: 0), Union);
            _changes.Clear();
            _changes.Add(RowsOf(rows));
        }
        _changes.Add(area);
    }

    /// <summary>Marks all that it holds as changed, for a device that doesn't have it yet.</summary>
    public void RepeatChanges()
    {
        _changes.Clear();
        if (_usedRows.From < _usedRows.To) _changes.Add(RowsOf(_usedRows));
    }

    /// <summary>Copies a part into a new texture and disposes this one.</summary>
    internal Texture Cut(int x, int y, int width, int height)
    {
        if (x < 0 || y < 0 || width <= 0 || height <= 0 || (long)x + width > Width || (long)y + height > Height)
            throw new StoredException($"{Name} of {Width} x {Height} has no part {x},{y} of {width} x {height}");
        var part = new Texture(Name, width, height, Format) { Filter = Filter, WrapX = WrapX, WrapY = WrapY };
        for (int row = 0; row < height; row++)
        {
            var line = Pixels.AsSpan(((y + row) * Width + x) * BytesPerPixel, width * BytesPerPixel);
            line.CopyTo(part.Pixels.AsSpan(row * line.Length));
        }
        Dispose();
        return part;
    }

    /// <summary>Called by the renderer after an upload.</summary>
    public void ChangesTaken()
    {
        _changes.Clear();
        if (Source is not null) _pixels = null;
    }

    public void Dispose()
    {
        IsDestroyed = true;
        Source = null;
        _pixels = null;
        GC.SuppressFinalize(this);
    }

    /// <summary>Marks it as blank, so that nothing is uploaded yet.</summary>
    internal void StartEmpty()
    {
        _usedRows = (0, 0);
        _changes.Clear();
    }

    Rect RowsOf((int From, int To) rows) => new(0, rows.From, Width, rows.To - rows.From);

    static (int From, int To) Union((int From, int To) rows, Rect area)
    {
        var (from, to) = ((int)area.Y, (int)area.YMax);
        return rows.From == rows.To ? (from, to) : (Math.Min(rows.From, from), Math.Max(rows.To, to));
    }
}
