/*
 * Holds a colour as floats and converts it to and from packed bytes and hex text. The two integer
 * layouts run in opposite directions: Rgba and FromRgba keep red in the lowest byte, while
 * TryParse reads red from the highest, as hex text is written.
 */
using System.Globalization;

namespace Kelvarin.Data;

/// <summary>An RGBA colour with components from 0 to 1 and straight (not premultiplied) alpha.</summary>
public readonly record struct Color(float R, float G, float B, float A = 1)
{
    public static Color White => new(1, 1, 1);
    public static Color Black => new(0, 0, 0);
    public static Color Clear => new(0, 0, 0, 0);

    /// <summary>The colour packed as bytes R, G, B, A, from the lowest to the highest.</summary>
    public uint Rgba => Byte(R) | Byte(G) << 8 | Byte(B) << 16 | Byte(A) << 24;

    public static Color FromRgba(uint rgba) =>
        new((rgba & 255) / 255f, (rgba >> 8 & 255) / 255f, (rgba >> 16 & 255) / 255f, (rgba >> 24) / 255f);

    public Color WithAlpha(float alpha) => this with { A = alpha };

    /// <summary>
    /// Alpha is blended like the other parts, and t isn't clamped, so values outside 0 to 1
    /// extrapolate.
    /// </summary>
    public static Color Lerp(Color a, Color b, float t) =>
        new(a.R + (b.R - a.R) * t, a.G + (b.G - a.G) * t, a.B + (b.B - a.B) * t, a.A + (b.A - a.A) * t);

    public static Color operator *(Color a, Color b) => new(a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A);

    /// <summary>Parses "#RGB", "#RRGGBB" or "#RRGGBBAA"; the "#" is optional.</summary>
    public static bool TryParse(ReadOnlySpan<char> text, out Color color)
    {
        color = White;
        text = text.TrimStart('#');
        if (text.Length is not (3 or 6 or 8)
            || !uint.TryParse(text, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out uint bits))
            return false;
        // Doubles each digit: "F80" is 0xF80 and becomes 0xFF8800.
        if (text.Length == 3) bits = 0x110000 * (bits >> 8) | 0x1100 * (bits >> 4 & 15) | 0x11 * (bits & 15);
        // Text without alpha is opaque: 0xFF8800 becomes 0xFF8800FF, the layout that the next line
        // takes apart.
        if (text.Length != 8) bits = bits << 8 | 255;
        color = new((bits >> 24) / 255f, (bits >> 16 & 255) / 255f, (bits >> 8 & 255) / 255f, (bits & 255) / 255f);
        return true;
    }

    public static Color Parse(ReadOnlySpan<char> text) =>
        TryParse(text, out var color) ? color : throw new FormatException($"\"{text}\" is not a colour: write #RRGGBB or #RRGGBBAA");

    /// <summary>
    /// TryParse reads this form back, but only to the nearest of 256 steps, with parts clamped to 0
    /// to 1.
    /// </summary>
    public override string ToString() => $"#{Byte(R):X2}{Byte(G):X2}{Byte(B):X2}{Byte(A):X2}";

    /// <summary>
    /// Adding 0.5 makes the cast round instead of truncate: 0.5 gives 128.
    /// </summary>
    static uint Byte(float part) => (uint)(Math.Clamp(part, 0, 1) * 255 + 0.5f);
}
