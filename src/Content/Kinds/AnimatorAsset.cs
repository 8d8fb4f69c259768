/*
 * Reads an animator's XML into an AnimatorController and stores it. AnimatorAsset makes one
 * AnimatorSource, whose Read parses the clips first, then parameters, states and transitions, and
 * last checks the names that transitions use. The lists _sprites and _transitions fill up during
 * parsing and are needed at its end, so a source serves a single Read. Mistakes that leave nothing
 * to build throw a ContentException, while others go to workspace.Problems and reading goes on.
 */
using System.Globalization;
using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>An animator with its clips, from one file of "content/animators".</summary>
sealed class AnimatorAsset(Workspace workspace, string file) : Asset(Prefix, Path.GetFileNameWithoutExtension(file), new(file, 0))
{
    public const string Prefix = "aor";

    /// <summary>
    /// Placeholder and Compile share this one controller, so the file is parsed and its problems
    /// are reported once. In this mode Lazy keeps an exception too: after a failed read, each later
    /// access throws it again.
    /// </summary>
    readonly Lazy<AnimatorController> _controller = new(() => new AnimatorSource(workspace, file).Read(), LazyThreadSafetyMode.ExecutionAndPublication);

    /// <summary>
    /// The palette counts as a source because the values in clips are read through it.
    /// </summary>
    public override IEnumerable<string> Files => [Location.File, Palette.File];
    public override string CacheKey => base.CacheKey + workspace.NamesKey;

    public override IStoredReference Placeholder => _controller.Value;

    /// <summary>
    /// The callback turns an object that the controller refers to into a link made from its asset
    /// key.
    /// </summary>
    public override byte[] Compile() => StoredObjects.Write(_controller.Value, target => new StoredLink(workspace.Assets.KeyOf(target)!));
}

/// <summary>Reads an animator. See docs/content.md for how it is written.</summary>
sealed class AnimatorSource(Workspace workspace, string file)
{
    /// <summary>
    /// The member types that a track can drive. Value must be able to pack each of them into a
    /// Vector4; a type added here without its own branch there is read as numbers separated by
    /// commas.
    /// </summary>
    static readonly Type[] Movable = [typeof(float), typeof(int), typeof(bool), typeof(Vector2), typeof(Vector3), typeof(Vector4), typeof(Quaternion), typeof(Color), typeof(Sprite)];

    readonly ValueReader _values = new(workspace.Palette);
    /// <summary>
    /// A sprite key stores an index into this list, so entries may only be appended, never sorted
    /// or removed, before Read copies it into the controller.
    /// </summary>
    readonly List<Sprite> _sprites = [];
    /// <summary>
    /// Transition fills this and Check goes through it later, because a transition may lead to a
    /// state that is written further down. The place is kept for the message.
    /// </summary>
    readonly List<(AnimatorTransition Transition, SourceLocation Place)> _transitions = [];

    public AnimatorController Read()
    {
        var source = Element.Read(file, workspace.Content.ReadText(file));
        if (source.Name != "animator") throw new ContentException(source.Location, "a file in this folder begins with <animator>");
        source.AllowOnly("name", "triggers", "bools", "ints", "floats");
        if (source.Children.Count == 0) throw new ContentException(source.Location, "this animator moves nothing: put a <clip> inside");
        // The element name is part of the group key, so a clip and a state may both be called
        // "open", but two clips may not. A duplicate is only reported; a state that names it gets
        // the first clip.
        foreach (var same in source.Children.Where(child => child["name"] is not null).GroupBy(child => (child.Name, child["name"])))
            if (same.Count() > 1) workspace.Problems.Add(same.Last().Location, $"there are two of <{same.Key.Name} name=\"{same.Key.Item2}\">: rename one");
        // The array matters: states must share these very clips, and a query left unevaluated
        // would parse them anew at each use.
        var clips = source.Children.Where(child => child.Name == "clip").Select(Clip).ToArray();
        var controller = new AnimatorController
        {
            Name = Path.GetFileNameWithoutExtension(file),
            Parameters =
            [
                .. Parameters(source, "triggers", ParameterType.Trigger), .. Parameters(source, "bools", ParameterType.Bool),
                .. Parameters(source, "ints", ParameterType.Int), .. Parameters(source, "floats", ParameterType.Float),
            ],
            States = [.. source.Children.Where(child => child.Name == "state").Select(state => State(state, clips))],
            FromAny = [.. source.Children.Where(child => child.Name == "any").Select(Transition)],
        };
        foreach (var child in source.Children)
            if (child.Name is not ("clip" or "state" or "any")) workspace.Problems.Add(child.Location, $"an animator holds clip, state and any, not <{child.Name}>");
        // One that only plays needs no states.
        if (controller.States.Length == 0) controller.States = [.. clips.Select(clip => new AnimatorState { Name = clip.Name, Clip = clip })];
        controller.Sprites = [.. _sprites];
        // This has to follow the states made from clips. With only a clip "idle" and an "any"
        // leading to "idle", the target exists only once that default state is there.
        Check(controller);
        return controller;
    }

    /// <summary>
    /// An absent attribute gives no parameters, and doubled spaces give no empty names: "open
    /// close" makes two.
    /// </summary>
    static IEnumerable<AnimatorParameter> Parameters(Element source, string attribute, ParameterType type) =>
        (source[attribute] ?? "").Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(name => new AnimatorParameter(name, type));

    AnimationClip Clip(Element source)
    {
        source.AllowOnly("name", "loops", "length");
        // Events are sorted by time. The sort is stable, so calls at the same time keep the order
        // of the file.
        var clip = new AnimationClip
        {
            Name = source["name"] ?? throw new ContentException(source.Location, "a clip needs a name"),
            Loops = source.Attributes.TryGetValue("loops", out var loops) && (bool)_values.Read(typeof(bool), loops.Text, loops.Location)!,
            Tracks = [.. source.Children.Where(child => child.Name == "move").SelectMany(Tracks)],
            Events = [.. source.Children.Where(child => child.Name == "call").Select(Call).OrderBy(call => call.Time)],
        };
        foreach (var child in source.Children)
            if (child.Name is not ("move" or "call")) workspace.Problems.Add(child.Location, $"a clip holds move and call, not <{child.Name}>");
        // A written length wins, even if it is shorter than the tracks. Otherwise the latest key
        // or call decides: keys up to 0.3 and a call at 0.5 give 0.5, and a clip with neither
        // gives 0.
        clip.Length = source.Attributes.ContainsKey("length") ? Number(source, "length", 0)
            : clip.Tracks.SelectMany(track => track.Keys).Select(key => key.Time).Concat(clip.Events.Select(call => call.Time)).DefaultIfEmpty(0).Max();
        return clip;
    }

    ClipEvent Call(Element source)
    {
        source.AllowOnly("at", "method", "text", "number");
        return new(Number(source, "at", 0),
            source["method"] ?? throw new ContentException(source.Location, "say which method is called: method=\"…\""), source["text"] ?? "", Number(source, "number", 0));
    }

    /// <summary>Each attribute is a member and its way: Image.Color.A="0:0 0.3:1:OutQuad".</summary>
    IEnumerable<ClipTrack> Tracks(Element move)
    {
        foreach (var (name, given) in move.Attributes)
        {
            // The path isn't a track of its own; it applies to all tracks of this element.
            if (name == "path") continue;
            int dot = name.IndexOf('.');
            if (dot < 0 && name != ClipTrack.Active) throw new ContentException(given.Location, $"\"{name}\": write the component and its member, as in Image.Color.A");
            // The first dot separates the component, so "Image.Color.A" gives "Image" and
            // "Color.A". Without a dot the index is -1, and the slice from 0 takes the whole name
            // as the member.
            var track = new ClipTrack { Path = move["path"] ?? "", Component = dot < 0 ? "" : name[..dot], Member = name[(dot + 1)..] };
            var type = dot < 0 ? typeof(bool) : MemberType(track, given.Location);
            // Spaces separate keys, so a value can't contain one. Keys may be written in any
            // order, as they are sorted by time here.
            track.Keys = [.. given.Text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(key => Key(key, type, given.Location)).OrderBy(key => key.Time)];
            yield return track.Keys.Length > 0 ? track : throw new ContentException(given.Location, $"{name} has no keys: write them as in \"0:0 0.3:1\"");
        }
    }

    /// <summary>
    /// Finds the type that key values are read as. A Color member alone gives Color, but with ".A"
    /// behind it float, since only that part moves. The member itself must be Movable in both
    /// cases.
    /// </summary>
    static Type MemberType(ClipTrack track, SourceLocation place)
    {
        string[] names = track.Member.Split('.');
        if (StoredType.Find(track.Component) is not { } component) throw new ContentException(place, $"there is no component {track.Component}.{Spelling.Suggest(track.Component, StoredType.Names)}");
        if (component.Member(names[0]) is not { } member)
            throw new ContentException(place, $"{component} has no member \"{names[0]}\".{Spelling.Suggest(names[0], component.Members.ToArray().Select(m => m.Name))}");
        if (!Movable.Contains(member.Type)) throw new ContentException(place, $"a clip can't move {component}.{names[0]}: take a number, vector, colour, switch or picture");
        // One part at most, and a single capital letter: "Color.A" passes, "Color.a" and
        // "Color.A.X" don't.
        if (names is not ([_] or [_, "X" or "Y" or "Z" or "W" or "R" or "G" or "B" or "A"]))
            throw new ContentException(place, $"{names[0]} has no part \"{string.Join('.', names[1..])}\": write X, Y, Z, W or R, G, B, A");
        return names.Length > 1 ? typeof(float) : member.Type;
    }

    ClipKey Key(string text, Type type, SourceLocation place)
    {
        // "0.3:1:OutQuad" gives the time 0.3, the value 1 and the ease OutQuad; with two parts the
        // ease is Linear. The time is parsed with the invariant culture, so the decimal point
        // means the same on every machine.
        string[] parts = text.Split(':');
        if (parts.Length is < 2 or > 3 || !float.TryParse(parts[0], CultureInfo.InvariantCulture, out float time))
            throw new ContentException(place, $"\"{text}\": a key is written as time:value or time:value:ease, as in 0.3:1:OutQuad");
        return new(time, Value(parts[1], type, place), parts.Length == 3 ? (Ease)_values.Read(typeof(Ease), parts[2], place)! : Ease.Linear);
    }

    /// <summary>
    /// Packs a value of any movable type into four floats, so that all tracks share one kind of
    /// key. Switches and sprites use only X.
    /// </summary>
    Vector4 Value(string text, Type type, SourceLocation place)
    {
        // A colour with several numbers is written with slashes, because a space would end the
        // key: "1/0/0" is handed on as "1 0 0".
        if (type == typeof(Color)) return _values.Read(type, text.Replace('/', ' '), place) is Color c ? new(c.R, c.G, c.B, c.A) : default;
        if (type == typeof(bool)) return new((bool)_values.Read(type, text, place)! ? 1 : 0, 0, 0, 0);
        if (type == typeof(Sprite))
        {
            var sprite = (Sprite)workspace.Assets.Find(type, text, place);
            // Each sprite is listed once. Keys showing A, B and A again store 0, 1 and 0.
            if (!_sprites.Contains(sprite)) _sprites.Add(sprite);
            return new(_sprites.IndexOf(sprite), 0, 0, 0);
        }
        float[] numbers = [.. text.Split(',').Select(number => (float)_values.Read(typeof(float), number, place)!)];
        // One number scales evenly.
        if (numbers.Length == 1 && type == typeof(Vector3)) return new(numbers[0], numbers[0], numbers[0], 0);
        // Numbers left out become 0: "1,2" gives (1, 2, 0, 0). Split returns at least one part
        // even for empty text, so the first number exists.
        return new(numbers[0], numbers.ElementAtOrDefault(1), numbers.ElementAtOrDefault(2), numbers.ElementAtOrDefault(3));
    }

    /// <summary>
    /// Builds a state from its element and the clips already parsed. The name falls back to that of
    /// the clip, so only a state without a clip must have one. Every child is read as a transition,
    /// whatever its element is called.
    /// </summary>
    AnimatorState State(Element source, AnimationClip[] clips)
    {
        source.AllowOnly("name", "clip", "speed");
        string? clip = source["clip"];
        return new()
        {
            Name = source["name"] ?? clip ?? throw new ContentException(source.Location, "a state needs a name"),
            Clip = clip is null ? null : Array.Find(clips, c => c.Name == clip)
                ?? throw new ContentException(source.Location, $"there is no clip \"{clip}\".{Spelling.Suggest(clip, clips.Select(c => c.Name))}"),
            Speed = Number(source, "speed", 1),
            Transitions = [.. source.Children.Select(Transition)],
        };
    }

    /// <summary>
    /// Besides returning the transition, this records it for Check, so each one must be made here.
    /// Conditions are split at spaces and therefore contain none: "Result=2 open" is two
    /// conditions, while "Result = 2" would be three.
    /// </summary>
    AnimatorTransition Transition(Element source)
    {
        source.AllowOnly("to", "when", "after", "fade");
        var transition = new AnimatorTransition
        {
            To = source["to"] ?? throw new ContentException(source.Location, "say where this leads: to=\"…\""),
            Conditions = [.. (source["when"] ?? "").Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(condition => Condition(condition, source.Location))],
            ExitTime = Number(source, "after", AnimatorTransition.AtOnce),
            Duration = Number(source, "fade", 0),
        };
        _transitions.Add((transition, source.Location));
        return transition;
    }

    /// <summary>"open", "!open", "Result=2", "Result>1" or "Result&lt;3".</summary>
    AnimatorCondition Condition(string text, SourceLocation place)
    {
        // The text has at least one character, since the split drops empty parts. "!open" becomes
        // a condition on "open" with the value 0.
        if (text[0] == '!') return new(text[1..], 0);
        int at = text.IndexOfAny(['=', '>', '<']);
        if (at < 0) return new(text);
        float value = (float)_values.Read(typeof(float), text[(at + 1)..], place)!;
        // "Result>1" is cut at the sign into "Result" and 1. Only the three signs searched for can
        // be found, so the last case is always '<'.
        return new(text[..at], value, text[at] switch { '=' => Comparison.Equal, '>' => Comparison.Greater, _ => Comparison.Less });
    }

    /// <summary>
    /// The usual value stands in only for an absent attribute; one that is present but unreadable
    /// isn't replaced by it.
    /// </summary>
    float Number(Element source, string attribute, float usual) =>
        source.Attributes.TryGetValue(attribute, out var given) ? (float)_values.Read(typeof(float), given.Text, given.Location)! : usual;

    /// <summary>
    /// Reports instead of throwing, so that one run lists all wrong targets and parameters.
    /// </summary>
    void Check(AnimatorController controller)
    {
        var states = controller.States.Select(state => state.Name).ToArray();
        var parameters = controller.Parameters.Select(parameter => parameter.Name).ToArray();
        foreach (var (transition, place) in _transitions)
        {
            if (!states.Contains(transition.To)) workspace.Problems.Add(place, $"there is no state \"{transition.To}\".{Spelling.Suggest(transition.To, states)}");
            foreach (var condition in transition.Conditions)
                if (!parameters.Contains(condition.Parameter))
                    workspace.Problems.Add(place, $"there is no parameter \"{condition.Parameter}\": name it in triggers, bools, ints or floats");
        }
    }
}
