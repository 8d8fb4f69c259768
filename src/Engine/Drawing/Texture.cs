using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum TextureFormat
{
    /// <summary>Four bytes a pixel, colour multiplied with alpha.</summary>
    Color,

    /// <summary>One byte a pixel: how much of it a glyph or a shape covers.</summary>
    Coverage,
}

public enum TextureFilter
{
    /// <summary>Hard pixels.</summary>
    Sharp,

    Smooth,

    /// <summary>Also looks right when it is drawn much smaller than it is: down to an eighth. For coloured pictures.</summary>
    Shrinkable,
}

/// <summary>What lies beyond a texture's edge.</summary>
public enum TextureWrap { Repeat, Edge, Mirror }

/// <summary>
/// Pixels that the renderer keeps on the graphics device. It needs no window: changes wait here until a renderer takes them.
/// One that is disposed while something still shows it draws nothing.
/// </summary>
public class Texture(string name, int width, int height, TextureFormat format = TextureFormat.Color) : IStoredReference, IDisposable
{
    public string Name { get; set; } = name;
    public int Width { get; } = width > 0
        ? width
        : throw new ArgumentOutOfRangeException(nameof(width), $"{name} would be {width} pixels wide");
    public int Height { get; } = height > 0
        ? height
        : throw new ArgumentOutOfRangeException(nameof(height), $"{name} would be {height} pixels high");
    public TextureFormat Format { get; } = format;

    /// <summary>A shrinkable texture has so many copies, each half as large as the one before.</summary>
    public const int SmallerCopies = 2;

    public TextureFilter Filter { get; set; } = TextureFilter.Smooth;
    public TextureWrap WrapX { get; set; } = TextureWrap.Edge;
    public TextureWrap WrapY { get; set; } = TextureWrap.Edge;
    public bool IsDestroyed { get; private set; }

    /// <summary>Holds many pictures.</summary>
    internal bool IsAtlas { get; init; }

    /// <summary>
    /// Whether other textures may be drawn in the same call. Each further one makes every pixel of the call dearer, which large pictures
    /// of their own would pay for.
    /// </summary>
    internal bool SharesCalls => IsAtlas || Width * Height <= 512 * 512;

    public int BytesPerPixel => Format == TextureFormat.Color ? 4 : 1;

    Lazy<byte[]>? _pixels;

    /// <summary>
    /// Rows from the top. They stay in memory, so that atlases grow and alpha can be tested, unless they have a <see cref="Source"/>.
    /// Tell <see cref="Changed"/> of changes.
    /// </summary>
    public byte[] Pixels
    {
        get => (_pixels ??= new(Source ?? (() => new byte[Width * Height * BytesPerPixel]))).Value;
        init => _pixels = value.Length == Width * Height * BytesPerPixel
            ? new(value)
            : throw new ArgumentException($"{Name} of {Width} x {Height} can't have {value.Length} bytes");
    }

    /// <summary>
    /// Reads the pixels from where they came from, on any thread. They leave memory when the renderer has taken them, and come back when
    /// somebody asks for them.
    /// </summary>
    internal Func<byte[]>? Source { get; set; }

    /// <summary>Asking for the pixels takes no time.</summary>
    internal bool IsRead => _pixels is { IsValueCreated: true };

    /// <summary>
    /// Another thread begins to read the pixels. Who asks for them meanwhile waits, or reads them himself if nobody has begun.
    /// </summary>
    internal void ReadAhead()
    {
        _pixels = new(Source!);
        ThreadPool.UnsafeQueueUserWorkItem(static pixels => _ = pixels.Value, _pixels, preferLocal: false);
    }

    /// <summary>The rows (from the top) that changed since the renderer last took them; empty when there are none.</summary>
    public (int From, int To) ChangedRows { get; private set; } = (0, height);

    /// <summary>All rows that hold something.</summary>
    public (int From, int To) UsedRows { get; private set; } = (0, height);

    /// <summary>The renderer's own record; it belongs to the thread that draws.</summary>
    public object? Device { get; set; }

    public void Changed(int fromRow, int toRow)
    {
        // From now on they are nowhere else.
        _ = Pixels;
        Source = null;
        ChangedRows = Union(ChangedRows, fromRow, toRow);
        UsedRows = Union(UsedRows, fromRow, toRow);
    }

    /// <summary>A part of it as a texture of its own, in place of this one.</summary>
    internal Texture Cut(int x, int y, int width, int height)
    {
        if (x < 0 || y < 0 || width <= 0 || height <= 0 || (long)x + width > Width || (long)y + height > Height)
            throw new StoredException($"{Name} of {Width} x {Height} has no part {x},{y} of {width} x {height}");
        var part = new Texture(Name, width, height, Format) { Filter = Filter, WrapX = WrapX, WrapY = WrapY };
        for (int row = 0; row < height; row++)
            Pixels.AsSpan(((y + row) * Width + x) * BytesPerPixel, width * BytesPerPixel)
                .CopyTo(part.Pixels.AsSpan(row * width * BytesPerPixel));
        Dispose();
        return part;
    }

    /// <summary>The renderer has read all the pixels that it needs.</summary>
    public void ChangesTaken()
    {
        ChangedRows = (0, 0);
        if (Source is not null) _pixels = null;
    }

    public void Dispose()
    {
        IsDestroyed = true;
        Source = null;
        _pixels = null;
        GC.SuppressFinalize(this);
    }

    /// <summary>Nothing is in it yet, so nothing has to be sent to the device.</summary>
    internal void StartEmpty() => ChangedRows = UsedRows = (0, 0);

    static (int, int) Union((int From, int To) rows, int from, int to) =>
        rows.From == rows.To ? (from, to) : (Math.Min(rows.From, from), Math.Max(rows.To, to));
}

/// <summary>A texture that a camera draws into. Its pixels are only on the graphics device.</summary>
public sealed class RenderTexture(string name, int width, int height, int depth = 24) : Texture(name, width, height)
{
    /// <summary>Bits that tell near from far; 0 when only flat things are drawn into it.</summary>
    public int Depth { get; } = depth;
}
