/*
 * Holds the colours that the gallery pages share, and a helper that derives lighter and darker
 * shades from them while keeping their alpha.
 */
using Kelvarin.Data;

namespace Kelvarin.Desktop.Gallery;

/// <summary>The game's colours.</summary>
static class Look
{
    public static readonly Color Night = Color.Parse("#12172E"), Dusk = Color.Parse("#232B54"), Slate = Color.Parse("#3A4580"),
        Mist = Color.Parse("#EEF1FF"), Haze = Color.Parse("#A3ADD8"), Ink = Color.Parse("#1B2140"), Lamp = Color.Parse("#FFB454"),
        Jade = Color.Parse("#3DD6A5"), Ember = Color.Parse("#FF6B5B"), Sky = Color.Parse("#5CB8FF");

    public static readonly Color[] Elements =
    [
        Color.Parse("#FF7A45"),
        Color.Parse("#6AD0FF"),
        Color.Parse("#B98CFF"),
        Color.Parse("#86D65A"),
    ];

    /// <summary>
    /// Runs parallel to Elements, as pages use one index for both. Callers write the count as a
    /// plain 4, so a fifth entry means changing them too.
    /// </summary>
    public static readonly string[] ElementNames = ["火", "冰", "雷", "毒"];

    /// <summary>Lighter with positive shares, darker with negative ones.</summary>
    public static Color Shade(this Color color, float share) =>
        Color.Lerp(color, (share > 0 ? Color.White : Color.Black).WithAlpha(color.A), Math.Abs(share));
}
