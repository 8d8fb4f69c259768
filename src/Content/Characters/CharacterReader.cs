using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Game;

namespace Kelvarin.Content;

/// <summary>Reads and checks the source of a character; nothing is rendered yet. See docs/characters.md.</summary>
sealed class CharacterReader
{
    readonly Workspace _workspace;
    readonly ValueReader _values;
    readonly float _density;
    readonly List<string> _parameters = [.. Enum.GetNames<CharacterParameter>()];
    readonly List<CharacterLayer> _layers = [];
    readonly List<CharacterSpring> _springs = [];
    readonly List<CharacterPoseGroup> _poses = [];

    public CharacterReader(Workspace workspace, string file)
    {
        (_workspace, _values, File) = (workspace, new(workspace.Palette), file);
        var root = Element.Read(file, workspace.Content.ReadText(file));
        if (root.Name != "character") throw new ContentException(root.Location, "a file in this folder must start with <character>");
        root.AllowOnly("canvas", "density");
        string name = Path.GetFileNameWithoutExtension(file);
        Settings = new() { Name = name, Model = $"{name}.rig" };
        Rig.Canvas = Required<Rect>(root, "canvas");
        if (!(Rig.Canvas is { Width: > 0, Height: > 0 }))
            throw new ContentException(root.Location, "canvas is left, top, width and height: the last two must be more than 0");
        _density = Optional(root, "density", 2f);

        foreach (var element in root.Children) workspace.Problems.Try(() => Read(element));
        Rig.Parameters = [.. _parameters];
        Rig.Layers = [.. _layers];
        Settings.Textures = [.. Sheets.Select(sheet => $"{sheet.Name}.png")];
        if (_springs.Count > 0) DataFiles[Settings.Physics = $"{name}.physics"] = new CharacterPhysicsData { Springs = [.. _springs] };
        if (_poses.Count > 0) DataFiles[Settings.Pose = $"{name}.pose"] = new CharacterPoseData { Groups = [.. _poses] };
    }

    public string File { get; }
    public CharacterSettings Settings { get; }

    /// <summary>The areas of its layers are empty until the <see cref="Sheets"/> are packed.</summary>
    public CharacterRigData Rig { get; } = new();

    public List<CharacterSheet> Sheets { get; } = [];

    /// <summary>Expressions, motions, physics and pose, by file name.</summary>
    public Dictionary<string, object> DataFiles { get; } = [];

    void Read(Element element)
    {
        switch (element.Name)
        {
            case "parameter": ReadParameter(element); break;
            case "layer": ReadLayer(element); break;
            case "spring": ReadSpring(element); break;
            case "pose": ReadPose(element); break;
            case "expression": ReadClip(element, Settings.Expressions); break;
            case "motion": ReadClip(element, Settings.Motions); break;
            case "idle": ReadIdle(element); break;
            case "tap": ReadTap(element); break;
            default:
                throw new ContentException(element.Location,
                    $"a character has no <{element.Name}>: write parameter, layer, spring, pose, expression, motion, idle or tap");
        }
    }

    void ReadParameter(Element element)
    {
        element.AllowOnly("name", "value");
        string name = NewName(element, _parameters);
        _parameters.Add(name);
        if (element["value"] is not null) Settings.InitialParameters[name] = Required<float>(element, "value");
    }

    void ReadLayer(Element element)
    {
        var layer = new CharacterLayer { Name = NewName(element, LayerNames) };
        string[] earlier = [.. LayerNames];
        // Added first, so that an error here isn't repeated for everything that names the layer.
        _layers.Add(layer);
        element.AllowOnly("name", "parent", "pivot", "opacity", "texture");
        if (element["parent"] is { } parent) layer.Parent = IndexOf("layer", parent, earlier, element);
        layer.Pivot = Optional(element, "pivot", Vector2.Zero);
        if (element["opacity"] is not null) Settings.InitialOpacities[layer.Name] = Required<float>(element, "opacity");
        Element[] shapes = [.. element.Children.Where(child => child.Name != "bind")];
        if (shapes.Length > 0) AddPicture(layer, element, shapes);
        layer.Bindings = [.. element.Children.Where(child => child.Name == "bind").Select(ReadBinding)];
    }

    void AddPicture(CharacterLayer layer, Element element, Element[] shapes)
    {
        string texture = element["texture"] ?? "body";
        if (texture == "" || !texture.All(c => char.IsAsciiLetterLower(c) || char.IsAsciiDigit(c) || c == '_'))
            throw new ContentException(element.Location, $"texture=\"{texture}\": use lower-case letters, digits and \"_\"");
        if (!Sheets.Exists(sheet => sheet.Name == texture)) Sheets.Add(new(texture, Rig.Canvas));
        layer.Texture = Sheets.FindIndex(sheet => sheet.Name == texture);

        var canvas = Rig.Canvas;
        var shifted = Element.Create("g", element.Location, shapes, ("at", $"{-canvas.X} {-canvas.Y}"));
        var source = Element.Create("picture", element.Location, [shifted],
            ("name", $"{layer.Name}"), ("size", $"{canvas.Width} {canvas.Height}"), ("density", $"{_density}"), ("room", $"32"));
        Sheets[layer.Texture].Add(layer, new Picture(_workspace.Art, _workspace.Palette, source, Scope.Empty, [File]));
    }

    CharacterBinding ReadBinding(Element element)
    {
        element.AllowOnly("to", "curve", "move", "scale", "turn", "opacity", "bend");
        return new()
        {
            Parameter = Parameter(element, "to"),
            Curve = Optional<Curve?>(element, "curve", null),
            Move = Optional(element, "move", Vector2.Zero),
            Scale = Optional(element, "scale", Vector2.Zero),
            Turn = Optional(element, "turn", 0f),
            Opacity = Optional(element, "opacity", 0f),
            Bend = Optional(element, "bend", 0f),
        };
    }

    void ReadSpring(Element element)
    {
        element.AllowOnly("input", "output", "frequency", "damping");
        var spring = new CharacterSpring
        {
            Input = Parameter(element, "input"),
            Output = Parameter(element, "output"),
            Frequency = Optional(element, "frequency", 1f),
            Damping = Optional(element, "damping", 0.3f),
        };
        if (spring is not { Frequency: > 0 and <= CharacterPhysics.MaxFrequency, Damping: > 0 and <= 1 })
        {
            throw new ContentException(element.Location,
                $"a spring needs a frequency up to {CharacterPhysics.MaxFrequency} and a damping up to 1, both more than 0");
        }
        _springs.Add(spring);
    }

    void ReadPose(Element element)
    {
        element.AllowOnly("layers");
        int[] layers = Layers(element, "layers");
        if (layers.Length < 2) throw new ContentException(element.Location, "a pose needs two or more layers to choose from");
        if (layers.Any(IsInPose)) throw new ContentException(element.Location, "a layer can be in one pose only");
        _poses.Add(new() { Layers = layers });
    }

    /// <summary>Attributes that start with a capital are parameters, each with a number or a curve over seconds.</summary>
    void ReadClip(Element element, Dictionary<string, string> files)
    {
        string name = NewName(element, files.Keys);
        var clip = new CharacterClip();
        DataFiles[files[name] = $"{name}.{element.Name}"] = clip;
        string[] parameters = [.. element.Attributes.Keys.Where(Element.IsCode)];
        element.AllowOnly(["name", "seconds", "show", .. parameters]);
        if (element.Children is [var child, ..]) throw new ContentException(child.Location, $"<{element.Name}> has only attributes");
        clip.Tracks = [.. parameters.Select(parameter => ReadTrack(element, parameter))];
        clip.Duration = Optional(element, "seconds", clip.Tracks.Select(track => track.Curve.End).DefaultIfEmpty().Max());
        if (!(clip.Duration > 0)) throw new ContentException(element.Location, $"\"{name}\" has no length: give it seconds=\"2\"");
        clip.Shows = Layers(element, "show");
        foreach (int layer in clip.Shows.Where(layer => !IsInPose(layer)))
            throw new ContentException(element.Location, $"\"{_layers[layer].Name}\" is always shown: list it in a <pose> above");
    }

    CharacterTrack ReadTrack(Element element, string parameter) => new()
    {
        Parameter = IndexOf("parameter", parameter, _parameters, element),
        Curve = element[parameter]!.Contains(':')
            ? Required<Curve>(element, parameter)
            : new Curve(new CurveKey(0, Required<float>(element, parameter))),
    };

    void ReadIdle(Element element)
    {
        element.AllowOnly("motion");
        Settings.IdleMotion = ClipName(element, "motion", Settings.Motions);
        Settings.IdleReactions.AddRange(element.Children.Select(ReadReaction));
    }

    void ReadTap(Element element)
    {
        element.AllowOnly("layer");
        var layer = _layers[IndexOf("layer", Required<string>(element, "layer"), LayerNames, element)];
        if (layer.Texture < 0) throw new ContentException(element.Location, $"\"{layer.Name}\" has no drawing, so it can't be tapped");
        if (element.Children.Count == 0) throw new ContentException(element.Location, "<tap> needs at least one <react>");
        Settings.HitAreas.Add(new(layer.Name, [.. element.Children.Select(ReadReaction)]));
    }

    CharacterReaction ReadReaction(Element element)
    {
        if (element.Name != "react") throw new ContentException(element.Location, $"expected <react>, found <{element.Name}>");
        element.AllowOnly("expression", "motion");
        return new(ClipName(element, "expression", Settings.Expressions), ClipName(element, "motion", Settings.Motions));
    }

    IEnumerable<string> LayerNames => _layers.Select(layer => layer.Name);

    bool IsInPose(int layer) => _poses.Exists(pose => pose.Layers.Contains(layer));

    int Parameter(Element element, string attribute) => IndexOf("parameter", Required<string>(element, attribute), _parameters, element);

    int[] Layers(Element element, string attribute) =>
        [.. (element[attribute] ?? "").Split(' ', StringSplitOptions.RemoveEmptyEntries)
            .Select(name => IndexOf("layer", name, LayerNames, element))];

    static string? ClipName(Element element, string kind, Dictionary<string, string> files)
    {
        if (element[kind] is { } name) IndexOf(kind, name, files.Keys, element);
        return element[kind];
    }

    static int IndexOf(string kind, string name, IEnumerable<string> known, Element user) =>
        known.ToList().IndexOf(name) is >= 0 and var index
            ? index
            : throw new ContentException(user.Location, $"there is no {kind} \"{name}\" above this line.{Spelling.Suggest(name, known)}");

    string NewName(Element element, IEnumerable<string> taken)
    {
        string name = Required<string>(element, "name");
        if (!taken.Contains(name, StringComparer.OrdinalIgnoreCase)) return name;
        throw new ContentException(element.Location, $"the {element.Name} \"{name}\" exists already: rename this one");
    }

    T Required<T>(Element element, string attribute) => element.Attributes.TryGetValue(attribute, out var given)
        ? (T)_values.Read(typeof(T), given.Text, given.Location)!
        : throw new ContentException(element.Location, $"<{element.Name}> needs {attribute}=\"…\"");

    T Optional<T>(Element element, string attribute, T fallback) => element[attribute] is null ? fallback : Required<T>(element, attribute);
}
