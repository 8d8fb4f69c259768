using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// The one screen that the game knows, in logical units with y upwards, and where it lies in the window. Without a window one unit
/// is one pixel.
/// </summary>
public static class Screen
{
    public const int Width = 1080;
    public const int Height = 1920;

    public static Rect Area => new(0, 0, Width, Height);

    /// <summary>Window pixels for one logical unit.</summary>
    public static float Scale { get; private set; } = 1;

    /// <summary>The part of the window that shows the screen, in pixels from the window's lower left corner. The rest is bars.</summary>
    public static Rect Pixels { get; private set; } = Area;

    static int _windowHeight = Height;
    static float _density = 1;

    /// <summary>
    /// Fits the screen into a window of this size in pixels. <paramref name="density"/> is the pixels for one unit of the system's
    /// own window coordinates, in which the mouse moves.
    /// </summary>
    public static void Fit(int width, int height, float density = 1)
    {
        _windowHeight = height;
        _density = density;
        Scale = Math.Min((float)width / Width, (float)height / Height);
        var size = new Vector2(Width, Height) * Scale;
        // The corner lies on a whole pixel, so that what is placed on whole pixels inside stays there.
        Pixels = new Rect(MathF.Floor((width - size.X) / 2), MathF.Floor((height - size.Y) / 2), size.X, size.Y);
    }

    /// <summary>From the system's window coordinates (y downwards, as mouse events have them) to the logical screen.</summary>
    public static Vector2 FromWindow(Vector2 point) =>
        (new Vector2(point.X * _density, _windowHeight - point.Y * _density) - Pixels.Min) / Scale;

    public static Vector2 ToWindow(Vector2 point)
    {
        var pixel = point * Scale + Pixels.Min;
        return new Vector2(pixel.X, _windowHeight - pixel.Y) / _density;
    }
}
