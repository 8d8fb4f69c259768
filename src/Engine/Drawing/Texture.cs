using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum TextureFormat
{
    /// <summary>Four bytes a pixel, colour multiplied with alpha.</summary>
    Color,

    /// <summary>One byte a pixel: how much of it a glyph or a shape covers.</summary>
    Coverage,
}

/// <summary>
/// Pixels that the renderer keeps on the graphics device. It needs no window: changes wait here until a renderer takes them.
/// One that is disposed while something still shows it draws nothing.
/// </summary>
public class Texture(string name, int width, int height, TextureFormat format = TextureFormat.Color) : IDisposable
{
    public string Name { get; set; } = name;
    public int Width { get; } = width;
    public int Height { get; } = height;
    public TextureFormat Format { get; } = format;
    public bool IsGone { get; private set; }

    /// <summary>Rows from the top; stays in memory, so that atlases grow and alpha can be tested.</summary>
    public byte[] Pixels { get; init; } = new byte[width * height * (format == TextureFormat.Color ? 4 : 1)];

    /// <summary>The rows (from the top) that changed since the renderer last took them; empty when there are none.</summary>
    public (int From, int To) ChangedRows { get; private set; } = (0, height);

    /// <summary>The renderer's own record; it belongs to the thread that draws.</summary>
    public object? Device { get; set; }

    public void Changed(int fromRow, int toRow) =>
        ChangedRows = ChangedRows.From == ChangedRows.To
            ? (fromRow, toRow)
            : (Math.Min(ChangedRows.From, fromRow), Math.Max(ChangedRows.To, toRow));

    public void ChangesTaken() => ChangedRows = (0, 0);

    public void Dispose()
    {
        IsGone = true;
        GC.SuppressFinalize(this);
    }
}
