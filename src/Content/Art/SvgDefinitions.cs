/*
 * Translates short paint and clip notations into SVG definitions and hands out references to them.
 * Paint and Clip go through Refer, which writes a definition at its first use and returns the same
 * id afterwards; Add stores a finished one under a given id. For then gathers what one piece of a
 * drawing needs, since each piece is rendered as an SVG of its own. So definitions must be
 * registered before For is called on a piece that uses them.
 */
using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;
using Kelvarin.Data;

namespace Kelvarin.Content;

/// <summary>Gradients and clips that a drawing uses, each once; the drawing refers to them.</summary>
sealed partial class SvgDefinitions(Palette palette)
{
    /// <summary>
    /// From the notation to its id. Clips have "clip" before their path, which keeps them apart
    /// from gradients.
    /// </summary>
    readonly Dictionary<string, string> _ids = [];
    readonly Dictionary<string, string> _texts = [];

    /// <summary>
    /// Finds only ids of letters, digits and underscores; one with a hyphen would not match.
    /// </summary>
    [GeneratedRegex(@"url\(#(\w+)\)")]
    private static partial Regex Reference();

    /// <summary>The definitions that a piece of a drawing references.</summary>
    public string For(string svg)
    {
        var text = new StringBuilder("<defs>");
        var known = new HashSet<string>();
        // Definitions can refer to others, so each one found is searched in turn. The set of known
        // ids keeps a definition from being written twice and ends cycles; ids without a stored
        // text are skipped.
        for (var open = new Stack<string>([svg]); open.TryPop(out string? piece);)
        {
            foreach (Match match in Reference().Matches(piece))
            {
                if (!known.Add(match.Groups[1].Value) || !_texts.TryGetValue(match.Groups[1].Value, out string? found)) continue;
                text.Append(found);
                open.Push(found);
            }
        }
        return text.Append("</defs>").ToString();
    }

    public void Add(string id, string text) => _texts[id] = text;

    /// <summary>A value for "fill" or "stroke", with its opacity: a colour, a gradient or what SVG itself knows.</summary>
    public (string Paint, float Opacity) Paint(string text, SourceLocation place)
    {
        if (text is "none" or "inherit" || text.StartsWith("url(", StringComparison.Ordinal)) return (text, 1);
        string[] words = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        if (words.Length <= 1)
        {
            // The opacity is returned separately because Hex drops the alpha.
            var color = ColorExpression.Read(text.Trim(), palette, place);
            return (Hex(color), color.A);
        }
        // The opacity is 1 because each stop carries its own. The exact text is the key, so
        // different spacing makes another definition.
        return ($"url(#{Refer(text, id => Gradient(id, words, place))})", 1);
    }

    /// <summary>Only what lies inside the path is seen.</summary>
    public string Clip(string path) => $"url(#{Refer("clip" + path, id => $"<clipPath id=\"{id}\"><path d=\"{path}\"/></clipPath>")})";

    /// <summary>
    /// "down A B", "right A B", "slant A B", "round A B", "line x1 y1 x2 y2 A B" or "round x y radius A B", in shares of the shape.
    /// </summary>
    string Gradient(string id, string[] words, SourceLocation place)
    {
        // The numbers right after the kind are its geometry: "round 0.5 0.3 0.7 A B" has three. A
        // placed stop such as "0.3:A" isn't a number, so it ends them.
        string[] places = [.. words.Skip(1).TakeWhile(word => float.TryParse(word, CultureInfo.InvariantCulture, out _))];
        string head = (words[0], places) switch
        {
            ("down", []) => Line("0", "0", "0", "1"),
            ("right", []) => Line("0", "0", "1", "0"),
            ("slant", []) => Line("0", "0", "1", "1"),
            ("line", [var x1, var y1, var x2, var y2]) => Line(x1, y1, x2, y2),
            ("round", []) => Round("0.5", "0.5", "0.5"),
            ("round", [var x, var y, var radius]) => Round(x, y, radius),
            _ => throw new ContentException(place, $"\"{string.Join(' ', words)}\" is not a gradient: begin with down, "
                + "right, slant, round, \"line x1 y1 x2 y2\" or \"round x y radius\""),
        };
        string[] stops = words[(places.Length + 1)..];
        var text = new StringBuilder($"<{head}>");
        for (int i = 0; i < stops.Length; i++)
        {
            bool isPlaced = stops[i].Split(':') is { Length: 2 };
            // Stops without a place are spread by index: three lie at 0, 0.5 and 1, even if others
            // are placed. The minimum of 1 puts a single stop at 0 instead of dividing by zero.
            float at = isPlaced ? Number(stops[i].Split(':')[0], place) : i / Math.Max(1f, stops.Length - 1);
            var color = ColorExpression.Read(isPlaced ? stops[i].Split(':')[1] : stops[i], palette, place);
            text.Append(CultureInfo.InvariantCulture,
                $"<stop offset=\"{F(at)}\" stop-color=\"{Hex(color)}\" stop-opacity=\"{F(color.A)}\"/>");
        }
        // The closing tag takes the element name from the head, up to its first space.
        return text.Append($"</{head[..head.IndexOf(' ')]}>").ToString();

        string Line(string x1, string y1, string x2, string y2) =>
            $"linearGradient id=\"{id}\" x1=\"{x1}\" y1=\"{y1}\" x2=\"{x2}\" y2=\"{y2}\"";
        string Round(string x, string y, string radius) => $"radialGradient id=\"{id}\" cx=\"{x}\" cy=\"{y}\" r=\"{radius}\"";
    }

    string Refer(string key, Func<string, string> write)
    {
        if (_ids.TryGetValue(key, out string? id)) return id;
        // The count is read before the entry is added, so ids run d0, d1 and so on.
        _ids[key] = id = $"d{_ids.Count}";
        _texts[id] = write(id);
        return id;
    }

    static string Hex(Color color) => color.WithAlpha(1).ToString()[..7];

    /// <summary>
    /// At most four decimals, with a point in any culture: a third becomes 0.3333.
    /// </summary>
    static string F(float number) => number.ToString("0.####", CultureInfo.InvariantCulture);

    public static float Number(string text, SourceLocation place) => float.TryParse(text, CultureInfo.InvariantCulture, out float number)
        ? number
        : throw new ContentException(place, $"\"{text}\" is not a number");
}
