using Kelvarin.Data;
using SkiaSharp;

namespace Kelvarin.Platform;

/// <summary>What the window showed in one frame, bars included: rows from the top, four bytes a pixel.</summary>
public sealed class Screenshot(int width, int height, byte[] pixels)
{
    public int Width => width;
    public int Height => height;
    public byte[] Pixels => pixels;

    /// <summary>The colour of a pixel, counted from the upper left corner.</summary>
    public Color this[int x, int y] => Color.FromRgba(BitConverter.ToUInt32(pixels, (y * width + x) * 4));

    public void Save(string file)
    {
        var info = new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Opaque);
        using var image = SKImage.FromPixelCopy(info, pixels);
        using var png = image.Encode(SKEncodedImageFormat.Png, 100);
        if (Path.GetDirectoryName(Path.GetFullPath(file)) is { } folder) Directory.CreateDirectory(folder);
        using var stream = File.Create(file);
        png.SaveTo(stream);
    }
}
