/*
 * Turns the elements of a drawing into layers of plain SVG. Add expands repetitions and hands each
 * copy to AddOne, which replaces parts by their contents, calling Add again, and sends shapes to
 * Open, where attributes are checked and written as a tag. Tags go to the layer stack, while
 * gradients, clips and masks are gathered in the definitions that Finish joins to the layers.
 * Counters and both collections last for the whole drawing, so an instance serves one drawing.
 */
using System.Globalization;
using System.Security;
using System.Text;
using Kelvarin.Data;
using SkiaSharp;

namespace Kelvarin.Content;

/// <summary>Expands a drawing's parts and resolves colours and gradients, leaving plain SVG. See docs/art.md.</summary>
sealed class Drawing(ArtLibrary art, Palette palette)
{
    /// <summary>
    /// This limits parts nested in parts, not shapes: the 41st open part is reported, which ends a
    /// part that contains itself before the call stack overflows.
    /// </summary>
    const int MostLevels = 40;

    static readonly HashSet<string> Shapes = ["g", "path", "rect", "circle", "ellipse", "line", "polyline", "polygon", "stop"];

    /// <summary>Elements that are not drawn, only referenced.</summary>
    static readonly HashSet<string> Referred = ["clipPath", "mask", "linearGradient", "radialGradient"];

    /// <summary>
    /// Open refuses a name that is neither listed here nor handled by a case of its switch, so a
    /// new SVG attribute has to be entered here.
    /// </summary>
    static readonly HashSet<string> Attributes =
    [
        "id", "d", "x", "y", "width", "height", "rx", "ry", "cx", "cy", "r", "x1", "y1", "x2", "y2",
        "fx", "fy", "points", "offset", "fill", "fill-opacity", "fill-rule",
        "clip-rule", "stroke", "stroke-width", "stroke-linecap", "stroke-linejoin", "stroke-dasharray",
        "stroke-dashoffset", "stroke-opacity", "opacity", "transform",
        "stop-color", "stop-opacity", "clip-path", "mask", "gradientUnits", "gradientTransform",
        "clipPathUnits", "maskUnits", "spreadMethod",
    ];

    /// <summary>
    /// These must also hold numbers, with a percent sign allowed at the end, as in 50%.
    /// </summary>
    static readonly HashSet<string> Lengths =
    [
        "x", "y", "width", "height", "rx", "ry", "cx", "cy", "r", "x1", "y1", "x2", "y2", "offset", "stroke-width",
        "stroke-dashoffset", "stroke-opacity", "opacity", "fill-opacity", "stop-opacity",
    ];

    /// <summary>Shorthands for SVG attributes; every shape and part accepts them.</summary>
    static readonly HashSet<string> Short = ["at", "scale", "turn", "shadow", "glow", "blur", "clip"];

    readonly SvgDefinitions _definitions = new(palette);
    readonly LayerStack _layers = new();
    /// <summary>
    /// _parts only ever rises and gives each expanded part its own id; _level goes up and down with
    /// the nesting.
    /// </summary>
    int _parts, _level;

    /// <summary>The files whose parts were expanded.</summary>
    public HashSet<string> Files { get; } = [];

    public static bool IsShape(string name) => Shapes.Contains(name) || Referred.Contains(name);

    /// <summary>To be called once, at the end.</summary>
    public Layer[] Finish() => _layers.Finish(_definitions);

    public void Add(IEnumerable<Element> elements, Scope scope)
    {
        foreach (var element in elements)
            foreach (var inner in PartExpander.Repeat(element, scope)) AddOne(element, inner);
    }

    void AddOne(Element element, Scope scope)
    {
        // The result has the name of an existing part and so runs into the branch for parts below.
        if (element.Name == "draw") element = Chosen(element, scope);
        if (element.Name == TextOutlines.Name) element = TextOutlines.ToPath(element, scope);
        if (element.Name == "slot")
        {
            // An empty slot shows its own children as a fallback. Otherwise the elements come from
            // the part's user and are filled in that user's scope, since their placeholders were
            // written there.
            if (scope.Inside.Count == 0) Add(element.Children, scope);
            else Add(scope.Inside, scope.Caller ?? Scope.Empty);
        }
        else if (art.Part(element.Name) is { } part)
        {
            if (++_level > MostLevels)
                throw new ContentException(element.Location, $"<{element.Name}> contains itself: take it out of its own part");
            Files.Add(part.Location.File);
            // Attributes that the part doesn't know as parameters, such as at or opacity, apply to
            // it as a whole and need a group around it. With parameters alone no group is written.
            bool isWrapped = element.Attributes.Keys.Any(name => !part.Parameters.ContainsKey(name) && !IsSteering(name));
            if (isWrapped) Open("g", element, scope, part);
            // The value of me is p1, p2 and so on, different at each use, so a part can build ids
            // that don't clash when it is drawn twice.
            Add(part.Contents, part.Open(element, scope).With("me", $"p{++_parts}"));
            if (isWrapped) _layers.Close();
            _level--;
        }
        else if (IsShape(element.Name))
        {
            // Elements that are only referenced are written between BeginDefinition and
            // EndDefinition, which keeps them out of the visible layers. The tag must be closed
            // before the definition ends.
            if (Referred.Contains(element.Name)) _layers.BeginDefinition();
            Open(element.Name, element, scope, null);
            Add(element.Children, scope);
            _layers.Close();
            if (Referred.Contains(element.Name))
                _definitions.Add(element["id"] is null ? "" : scope.Fill(element.Attributes["id"]).Text, _layers.EndDefinition());
        }
        else
        {
            throw new ContentException(element.Location, $"there is no part or shape "
                + $"<{element.Name}>.{Spelling.Suggest(element.Name, art.PartNames.Concat(Shapes).Append(TextOutlines.Name))}");
        }
    }

    /// <summary>&lt;draw part="sign_{app}"/>: a part whose name depends on parameters.</summary>
    Element Chosen(Element element, Scope scope)
    {
        if (!element.Attributes.TryGetValue("part", out var given))
            throw new ContentException(element.Location, "<draw> needs the name of a part, as in part=\"sign_{app}\"");
        string name = scope.Fill(given).Text;
        if (art.Part(name) is null)
            throw new ContentException(element.Location, $"there is no part <{name}>.{Spelling.Suggest(name, art.PartNames)}");
        // The copy leaves the source element untouched, so it can be expanded again with other
        // values. Its remaining attributes go on to the part: sign_{app} with app set to mail
        // passes them to sign_mail.
        return element with { Name = name, Attributes = element.Attributes.Where(a => a.Key != "part").ToDictionary() };
    }

    static bool IsNumbers(string text)
    {
        // The blank piece between a comma and a space is skipped, so "10, 20" passes and "10 x"
        // doesn't.
        foreach (var word in text.AsSpan().SplitAny(' ', ','))
            if (!text.AsSpan(word).IsEmpty && !float.TryParse(text.AsSpan(word), CultureInfo.InvariantCulture, out _)) return false;
        return true;
    }

    /// <summary>Validates a path, since an invalid one would be silently left out of the picture.</summary>
    static string PathOf(string text, SourceLocation place)
    {
        using var path = SKPath.ParseSvgPathData(text);
        return path is not null
            ? text
            : throw new ContentException(place, $"\"{(text.Length <= 40 ? text : text[..40] + "…")}\" is not a valid path: "
                + "write SVG path commands, as in M0 0 H20 L10 15Z");
    }

    /// <summary>
    /// These steer the expansion, so they neither cause a group around a part nor reach the SVG.
    /// </summary>
    static bool IsSteering(string name) => name is "if" or "times" or "each";

    void Open(string name, Element element, Scope scope, PartDefinition? part)
    {
        var tag = new StringBuilder("<").Append(name);
        string move = "", transform = "";
        Effect? effect = null;
        float grown = 1;
        foreach (var (attribute, raw) in element.Attributes)
        {
            // Parameters of the part are left out of the group's tag, as part.Open hands them to
            // the contents.
            if (IsSteering(attribute) || part?.Parameters.ContainsKey(attribute) == true) continue;
            var (text, place) = scope.Fill(raw);
            // An attribute that is empty after filling is left out, so a parameter can switch it
            // off.
            if (text.Length == 0) continue;
            switch (attribute)
            {
                // This case has to stay above those for the single names, because the first match
                // wins and they would take the text unchecked.
                case "at" or "turn" or "scale" or "points" when !IsNumbers(text):
                    throw new ContentException(place, $"{attribute}=\"{text}\" must consist of numbers");
                // The move goes in front wherever it is written: turn="30" at="10 20" gives
                // translate(10 20) rotate(30). SVG applies the last one first, so the shape turns
                // about its own origin and then moves.
                case "at": move = $"translate({text}) " + move; break;
                case "turn": move += $"rotate({text}) "; break;
                case "scale":
                    move += $"scale({text}) ";
                    // Only the first number counts, without its sign: "-2 1" mirrors and gives 2.
                    // The layer stack receives it along with the effect.
                    if (float.TryParse(text.Split(' ')[0], CultureInfo.InvariantCulture, out float by)) grown = Math.Abs(by);
                    break;
                case "transform": transform = text; break;
                case "d":
                    Write("d", PathOf(text, place));
                    break;
                // An effect isn't an SVG attribute here but goes to the layer stack; of several on
                // one element the last is kept.
                case "shadow" or "glow" or "blur": effect = Effect.Read(attribute, text, palette, place); break;
                case "clip": Write("clip-path", _definitions.Clip(PathOf(text, place))); break;
                case "fill" or "stroke" or "stop-color":
                    var (paint, opacity) = _definitions.Paint(text, place);
                    Write(attribute, paint);
                    // The opacity of a colour becomes an attribute of its own: a stroke at half
                    // opacity adds stroke-opacity="0.5". For stop-color the SVG name is
                    // stop-opacity, hence the exception.
                    if (opacity < 1)
                    {
                        Write(attribute == "stop-color" ? "stop-opacity" : attribute + "-opacity",
                            opacity.ToString("0.###", CultureInfo.InvariantCulture));
                    }
                    break;
                default:
                    if (!Attributes.Contains(attribute))
                    {
                        string hint = Spelling.Suggest(attribute, Attributes.Concat(Short).Concat(part?.Parameters.Keys ?? []));
                        throw new ContentException(place, $"<{element.Name}> has no \"{attribute}\".{hint}");
                    }
                    if (Lengths.Contains(attribute) && !IsNumbers(text.TrimEnd('%')))
                        throw new ContentException(place, $"{attribute}=\"{text}\" must be a number");
                    Write(attribute, text);
                    break;
            }
        }
        // The element's own transform comes last and therefore acts first, before turn, scale and
        // at.
        if (move.Length + transform.Length > 0) Write("transform", (move + transform).Trim());
        _layers.Open(name, tag.Append('>').ToString(), effect, grown);

        // Escaping keeps quotes and angle brackets in a value from ending the attribute or the
        // tag.
        void Write(string attribute, string value) => tag.Append($" {attribute}=\"{SecurityElement.Escape(value)}\"");
    }
}
