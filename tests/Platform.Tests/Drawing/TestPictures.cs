using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Platform;

namespace Kelvarin.Tests;

/// <summary>Pictures and pixels written as letters.</summary>
static class TestPictures
{
    public const uint White = uint.MaxValue;
    public static readonly Color Red = new(1, 0, 0), Green = new(0, 1, 0), Blue = new(0, 0, 1), Black = Color.Black;

    /// <summary>A colour for each letter of a picture written as rows of text; a dot is nothing.</summary>
    public static Texture Picture(params string[] rows)
    {
        var texture = new Texture("test", rows[0].Length, rows.Length) { Filter = TextureFilter.Sharp };
        for (int i = 0; i < rows.Length * rows[0].Length; i++)
        {
            uint color = rows[i / rows[0].Length][i % rows[0].Length] switch
            {
                'r' => Red.Rgba,
                'g' => Green.Rgba,
                'b' => Blue.Rgba,
                'w' => White,
                _ => 0,
            };
            BitConverter.TryWriteBytes(texture.Pixels.AsSpan(i * 4), color);
        }
        return texture;
    }

    public static Sprite Whole(Texture texture, Vector4 border = default, float pixelsPerUnit = 1) =>
        new("test", texture, new Rect(0, 0, texture.Width, texture.Height)) { Border = border, PixelsPerUnit = pixelsPerUnit };

    /// <summary>The colours at these places of the logical screen (y upwards), as letters.</summary>
    public static string At(Screenshot picture, params Vector2[] points) => string.Concat(points.Select(point =>
    {
        var at = Screen.ToWindow(point);
        return Letter(picture[(int)at.X, (int)at.Y]);
    }));

    public static char Letter(Color color) => (color.R > 0.5f, color.G > 0.5f, color.B > 0.5f) switch
    {
        (true, false, false) => 'r',
        (false, true, false) => 'g',
        (false, false, true) => 'b',
        (true, true, true) => 'w',
        (false, false, false) => '.',
        _ => '?',
    };
}
