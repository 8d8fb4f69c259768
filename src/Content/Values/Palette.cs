/*
 * Looks up colours by name, ignoring case. The constructor adds the palette file's entries to
 * three built-in names, or keeps just these if there is no file, and Read resolves a name or a #
 * value with an optional opacity.
 */
using System.Globalization;
using Kelvarin.Data;

namespace Kelvarin.Content;

/// <summary>Colours by name, from "palette.txt": a name and a colour on each line.</summary>
public sealed class Palette
{
    public const string File = "palette.txt";

    readonly Dictionary<string, Color> _colors = new(StringComparer.OrdinalIgnoreCase)
    {
        ["white"] = Color.White,
        ["black"] = Color.Black,
        ["clear"] = Color.Clear,
    };

    public Palette(ContentFolder content, Problems problems)
    {
        if (!content.Has(File)) return;
        int line = 0;
        foreach (string text in content.ReadText(File).Split('\n'))
        {
            line++;
            string[] words = text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
            if (words.Length == 0 || words[0].StartsWith("//", StringComparison.Ordinal)) continue;
            // Words after the colour are ignored. A malformed line is reported and skipped, and a
            // repeated name replaces the earlier colour, even a built-in one.
            if (words.Length < 2 || !Color.TryParse(words[1], out var color))
                problems.Add(new(File, line), "a colour is written as: Name #RRGGBB");
            else _colors[words[0]] = color;
        }
    }

    /// <summary>"Lamp", "Dusk 88%", "#12172E" or "#12172E80".</summary>
    public Color Read(string text, SourceLocation place)
    {
        string[] words = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        string name = words.Length > 0 ? words[0] : "";
        if (!_colors.TryGetValue(name, out var color) && !(name.StartsWith('#') && Color.TryParse(name, out color)))
            throw new ContentException(
                place, $"there is no colour \"{text}\": write a name from {File} or #RRGGBB.{Spelling.Suggest(name, _colors.Keys)}");
        if (words.Length < 2) return color;
        // The percentage scales the colour's own alpha: "50%" on an alpha of 0.8 gives 0.4. "Dusk
        // 88 %" is refused, because the space makes it three words.
        return words is [_, [.. var number, '%']] && float.TryParse(number, CultureInfo.InvariantCulture, out float percent)
            ? color.WithAlpha(color.A * percent / 100)
            : throw new ContentException(place, $"\"{text}\": a colour can only be followed by its opacity, as in \"{name} 50%\"");
    }
}
