using System.Globalization;

namespace Kelvarin.Content;

/// <summary>
/// Distances inside four edges: one number for all; two for the sides, then above and below; or left, top, right, bottom.
/// </summary>
readonly record struct Insets(float Left, float Top, float Right, float Bottom)
{
    public static Insets Read(string text, SourceLocation place)
    {
        float[] numbers = [.. text.Split((char[])[' ', ','], StringSplitOptions.RemoveEmptyEntries)
            .Select(word => float.TryParse(word, CultureInfo.InvariantCulture, out float number) ? number : float.NaN)];
        return numbers.Any(float.IsNaN) ? throw Wrong() : numbers switch
        {
            [var all] => new(all, all, all, all),
            [var sides, var ends] => new(sides, ends, sides, ends),
            [var left, var top, var right, var bottom] => new(left, top, right, bottom),
            _ => throw Wrong(),
        };

        ContentException Wrong() =>
            new(place, $"\"{text}\": write one distance for all edges, horizontal and vertical, or left, top, right and bottom");
    }
}
