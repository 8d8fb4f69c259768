using System.Globalization;
using System.Security;
using System.Text;

namespace Kelvarin.Content;

/// <summary>Writes a drawing as plain SVG: parts are opened, colours and gradients get their values. See docs/art.md.</summary>
sealed class Drawing(ArtBook art, Palette palette)
{
    const int MostLevels = 40;

    static readonly HashSet<string> Shapes =
    [
        "g", "path", "rect", "circle", "ellipse", "line", "polyline", "polygon", "clipPath", "mask", "linearGradient", "radialGradient", "stop",
    ];

    static readonly HashSet<string> Attributes =
    [
        "id", "d", "x", "y", "width", "height", "rx", "ry", "cx", "cy", "r", "x1", "y1", "x2", "y2", "fx", "fy", "points", "offset", "fill", "fill-opacity", "fill-rule",
        "clip-rule", "stroke", "stroke-width", "stroke-linecap", "stroke-linejoin", "stroke-dasharray", "stroke-dashoffset", "stroke-opacity", "opacity", "transform",
        "stop-color", "stop-opacity", "clip-path", "mask", "gradientUnits", "gradientTransform", "clipPathUnits", "maskUnits", "spreadMethod",
    ];

    /// <summary>What stands for a longer SVG attribute; every shape and part takes them.</summary>
    static readonly HashSet<string> Short = ["at", "scale", "turn", "shadow", "glow", "blur", "clip"];

    readonly Definitions _definitions = new(palette);
    readonly StringBuilder _body = new();
    int _parts, _level;

    /// <summary>The files of the parts that were used.</summary>
    public HashSet<string> Files { get; } = [];

    public string Svg(float x, float y, float width, float height) => string.Create(CultureInfo.InvariantCulture,
        $"<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"{width}\" height=\"{height}\" viewBox=\"{x} {y} {width} {height}\"><defs>{_definitions}</defs>{_body}</svg>");

    public void Add(IEnumerable<Element> elements, Scope scope)
    {
        foreach (var element in elements)
            foreach (var inner in Expander.Repeat(element, scope)) AddOne(element, inner);
    }

    void AddOne(Element element, Scope scope)
    {
        if (element.Name == "slot")
        {
            if (scope.Inside.Count == 0) Add(element.Children, scope);
            else Add(scope.Inside, scope.Caller ?? Scope.Empty);
        }
        else if (art.Part(element.Name) is { } part)
        {
            if (++_level > MostLevels) throw new ContentException(element.Place, $"<{element.Name}> contains itself: take it out of its own part");
            Files.Add(part.Place.File);
            bool isWrapped = element.Attributes.Keys.Any(name => !part.Parameters.ContainsKey(name) && !IsSteering(name));
            if (isWrapped) Open("g", element, scope, part);
            Add(part.Contents, part.Open(element, scope).With("me", $"p{++_parts}"));
            if (isWrapped) _body.Append("</g>");
            _level--;
        }
        else if (Shapes.Contains(element.Name))
        {
            Open(element.Name, element, scope, null);
            Add(element.Children, scope);
            _body.Append($"</{element.Name}>");
        }
        else throw new ContentException(element.Place, $"there is no part or shape <{element.Name}>.{Nearest.Hint(element.Name, art.PartNames.Concat(Shapes))}");
    }

    static bool IsSteering(string name) => name is "if" or "times" or "each";

    void Open(string name, Element element, Scope scope, PartHead? part)
    {
        _body.Append('<').Append(name);
        string move = "", transform = "";
        foreach (var (attribute, raw) in element.Attributes)
        {
            if (IsSteering(attribute) || part?.Parameters.ContainsKey(attribute) == true) continue;
            var (text, place) = scope.Fill(raw);
            if (text.Length == 0) continue;
            switch (attribute)
            {
                case "at": move = $"translate({text}) " + move; break;
                case "turn": move += $"rotate({text}) "; break;
                case "scale": move += $"scale({text}) "; break;
                case "transform": transform = text; break;
                case "shadow" or "glow" or "blur": Write("filter", _definitions.Filter(attribute, text, place)); break;
                case "clip": Write("clip-path", _definitions.Clip(text)); break;
                case "fill" or "stroke" or "stop-color":
                    var (paint, opacity) = _definitions.Paint(text, place);
                    Write(attribute, paint);
                    if (opacity < 1) Write(attribute == "stop-color" ? "stop-opacity" : attribute + "-opacity", opacity.ToString("0.###", CultureInfo.InvariantCulture));
                    break;
                default:
                    if (!Attributes.Contains(attribute))
                        throw new ContentException(place, $"<{element.Name}> has no \"{attribute}\".{Nearest.Hint(attribute, Attributes.Concat(Short).Concat(part?.Parameters.Keys ?? []))}");
                    Write(attribute, text);
                    break;
            }
        }
        if (move.Length + transform.Length > 0) Write("transform", (move + transform).Trim());
        _body.Append('>');
    }

    void Write(string attribute, string value) => _body.Append($" {attribute}=\"{SecurityElement.Escape(value)}\"");
}
