using System.Globalization;
using System.Text.RegularExpressions;
using Kelvarin.Data;

namespace Kelvarin.Content;

/// <summary>
/// Colours of drawings: a name of the palette or #RRGGBB, then how much darker or lighter, then its opacity: "Lamp-20/50%".
/// </summary>
static partial class ColorExpression
{
    /// <summary>Shadows tend to violet and highlights to lamplight, so that all drawings share the same evening lighting.</summary>
    static readonly Color Shadow = new(0.42f, 0.36f, 0.6f), Light = Color.Parse("#FFF4DC");

    [GeneratedRegex(@"^(#?\w+)([+-][0-9]*\.?[0-9]+)*(?:/([0-9]*\.?[0-9]+)%)?$")]
    private static partial Regex Form();

    public static Color Read(string text, Palette palette, SourceLocation place)
    {
        var parts = Form().Match(text);
        if (!parts.Success)
            throw new ContentException(place, $"\"{text}\" is not a colour: write Name, Name-20 (darker), Name+20 (lighter) or Name/50%");
        var color = palette.Read(parts.Groups[1].Value, place);
        foreach (Capture change in parts.Groups[2].Captures)
        {
            float by = Number(change.Value) / 100;
            color = Color.Lerp(color, by < 0 ? color * Shadow : Light, Math.Abs(by)).WithAlpha(color.A);
        }
        return parts.Groups[3].Success ? color.WithAlpha(color.A * Number(parts.Groups[3].Value) / 100) : color;
    }

    static float Number(string text) => float.Parse(text, CultureInfo.InvariantCulture);
}
