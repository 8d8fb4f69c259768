/*
 * Turns the XML of an animation clip into an AnimationClip: move elements become keyed tracks,
 * sway elements become swaying tracks and call elements become events. Read drives everything and
 * takes the sways last, since their period depends on the clip's length, which may itself come
 * from the latest key or call. Both kinds of track start in BoneTracks or MemberTracks, depending
 * on whether a bone is named, and their values are packed into a Vector4 whatever their type.
 * Sprite keys hold an index into Sprites, which keeps growing over the calls of Read on one
 * reader, so clips and list belong together.
 */
using System.Globalization;
using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>Reads the clips of one animator file.</summary>
sealed class ClipReader(Workspace workspace)
{
    /// <summary>
    /// MemberTracks compares its list of allowed types with this very array to choose the wording
    /// of an error, so pass this instance and not a copy. Static fields are initialised from top to
    /// bottom, hence it stands above KeyTypes, which includes it.
    /// </summary>
    static readonly Type[] SwayTypes = [typeof(float), typeof(Vector2), typeof(Vector3), typeof(Vector4), typeof(Quaternion)];
    static readonly Type[] KeyTypes = [.. SwayTypes, typeof(int), typeof(bool), typeof(Color), typeof(Sprite)];
    /// <summary>
    /// MemberTracks takes an attribute missing from these lists for the name of a member, so a new
    /// setting has to be added here as well as read.
    /// </summary>
    static readonly string[] MoveSettings = ["path", "optional"], SwaySettings = [.. MoveSettings, "beats", "late", "lag"];
    /// <summary>
    /// BoneTracks yields its tracks in this order, and its switch treats a name without a case as
    /// grow, so a new channel needs its own case there.
    /// </summary>
    static readonly string[] BoneChannels = ["turn", "shift", "grow"];

    readonly ValueReader _values = new(workspace.Palette);

    /// <summary>The sprites that the keys read so far refer to by index.</summary>
    public List<Sprite> Sprites { get; } = [];

    /// <summary>The error message for a misplaced element.</summary>
    public static string Misplaced(Element element, string rule) => element.Name == PartOpener.Group
        ? $"this part has no parameter \"{element.Attributes.Keys.FirstOrDefault()}\""
        : $"{rule}, not <{element.Name}>";

    public AnimationClip Read(Element source)
    {
        source.AllowOnly("name", "loops", "length", "mood");
        // Misplaced children are only noted, so that the rest of the clip is still checked; the
        // filters by name below pass over them.
        foreach (var child in source.Children.Where(child => child.Name is not ("move" or "sway" or "call")))
            workspace.Problems.Add(child.Location, Misplaced(child, "a clip holds move, sway and call"));

        // The list is filled at once because KeyedTracks is lazy: its errors and its additions to
        // Sprites come here, and the keys are ready for the search for the latest time.
        var tracks = source.Children.Where(child => child.Name == "move").SelectMany(KeyedTracks).ToList();
        if (source.Attributes.TryGetValue("mood", out var mood)) tracks.Add(MoodTrack(mood));
        // The sort is stable, so calls at the same time stay in the order of the file.
        var events = source.Children.Where(child => child.Name == "call").Select(Call).OrderBy(call => call.Time).ToArray();
        // This query runs only when Max asks for it below, while tracks doesn't hold the sways
        // yet.
        var times = tracks.SelectMany(track => track.Keys).Select(key => key.Time).Concat(events.Select(call => call.Time));
        // Without a length the clip ends at its last key or call: keys at 0 and 0.3 and a call at
        // 0.5 give 0.5. A clip with neither gets 0, which SwayTracks refuses.
        float length = _values.Attribute(source, "length", times.DefaultIfEmpty(0).Max());
        tracks.AddRange(source.Children.Where(child => child.Name == "sway").SelectMany(sway => SwayTracks(sway, length)));
        return new()
        {
            Name = source["name"] ?? throw new ContentException(source.Location, "a clip needs a name"),
            Loops = _values.Attribute(source, "loops", false),
            Length = length,
            Tracks = [.. tracks],
            Events = events,
        };
    }

    ClipEvent Call(Element source)
    {
        source.AllowOnly("at", "method", "text", "number", "optional");
        return new(
            _values.Attribute(source, "at", 0f),
            source["method"] ?? throw new ContentException(source.Location, "say which method is called: method=\"…\""),
            source["text"] ?? "",
            _values.Attribute(source, "number", 0f),
            _values.Attribute(source, "optional", false));
    }

    /// <summary>A model's face: "happy", or keys such as "0:calm 2:asleep".</summary>
    ClipTrack MoodTrack(SourceValue moods) => new()
    {
        Component = ClipTrack.Material,
        Member = ModelConventions.MoodProperty,
        IsStepped = true,
        Keys = Keys(moods with { Text = moods.Text.Contains(':') ? moods.Text : "0:" + moods.Text }, Ease.Linear,
            name => new(ModelConventions.MoodIndex(name, moods.Location), 0, 0, 0)),
    };

    IEnumerable<ClipTrack> KeyedTracks(Element move)
    {
        // The bone attribute decides how the rest is read: with it the values are poses and share
        // one set of keys, without it each member attribute carries its own keys, as in
        // Image.Color.A="0:0 0.3:1".
        if (move["bone"] is null)
        {
            foreach (var (track, type, given) in MemberTracks(move, MoveSettings, KeyTypes))
            {
                track.Keys = Keys(given, Ease.Linear, text => Value(text, type, given.Location));
                yield return track;
            }
            yield break;
        }
        // The keys of a bone say how much of the pose applies; without keys all of it does.
        var amounts = move.Attributes.GetValueOrDefault("keys", new("0:1", move.Location));
        foreach (var (track, pose) in BoneTracks(move, [.. MoveSettings, "keys"]))
        {
            // A key of 0.3:0.5 stores half of the pose at 0.3, so 0:0 0.3:1 0.6:0 goes into the
            // pose and back out. Turn and shift on one element follow the same amounts.
            track.Keys = Keys(amounts, Ease.InOutSine, text => pose * Number(text, amounts.Location));
            yield return track;
        }
    }

    IEnumerable<ClipTrack> SwayTracks(Element sway, float length)
    {
        // A clip of length 2 with 4 beats has a period of 0.5. Zero beats give infinity, or NaN
        // when the length is 0 too, and negative beats a negative period; the check below turns
        // these away.
        float period = length / _values.Attribute(sway, "beats", 1f);
        if (!float.IsFinite(period) || period <= 0)
            throw new ContentException(sway.Location, "a sway needs a clip with a length, and more than 0 beats");
        // Both are given in periods, so they keep their place in the rhythm when the length
        // changes: late="0.25" with a period of 0.5 delays by 0.125.
        float delay = _values.Attribute(sway, "late", 0f) * period, lag = _values.Attribute(sway, "lag", 0f) * period;
        // Both branches end in pairs of track and amplitude; a bone's amplitude is its pose, a
        // member's is parsed according to its type.
        var tracks = sway["bone"] is not null ? BoneTracks(sway, SwaySettings)
            : MemberTracks(sway, SwaySettings, SwayTypes).Select(found =>
                (found.Track, Value(found.Given.Text, found.Type, found.Given.Location)));
        foreach (var (track, amplitude) in tracks)
        {
            (track.Sway, track.IsAdditive) = (new(amplitude, period, delay, lag), true);
            yield return track;
        }
    }

    ClipTrack NewTrack(Element source, string component, string member) => new()
    {
        Path = source["path"] ?? "",
        IsOptional = _values.Attribute(source, "optional", false),
        Component = component,
        Member = member,
    };

    /// <summary>A track for each of turn, shift and grow, with its value converted from the units of model sources.</summary>
    IEnumerable<(ClipTrack Track, Vector4 Pose)> BoneTracks(Element source, string[] settings)
    {
        // Member attributes are refused here, so one element moves either a bone or members of
        // components.
        source.AllowOnly(["bone", .. BoneChannels, .. settings]);
        // Without this check the loop would yield nothing and the element would vanish without a
        // message.
        if (!BoneChannels.Any(source.Attributes.ContainsKey))
            throw new ContentException(source.Location, "say what the bone does: turn, shift or grow");
        foreach (string channel in BoneChannels.Where(source.Attributes.ContainsKey))
        {
            var (member, pose) = channel switch
            {
                "turn" => (nameof(Bone.Turn), ModelConventions.ToEngineAxes(source.Angles(channel))),
                "shift" => (nameof(Bone.Shift), ModelConventions.ToEngine(source.Vector(channel))),
                _ => (nameof(Bone.Grow), source.Vector(channel)),
            };
            // The bone can't be null below, since both callers come here only after finding the
            // attribute.
            var track = NewTrack(source, nameof(Bone), member);
            (track.Bone, track.IsAdditive) = (source["bone"]!, true);
            yield return (track, new(pose, 0));
        }
    }

    /// <summary>A track for each attribute that names a member, such as Image.Color.A.</summary>
    IEnumerable<(ClipTrack Track, Type Type, SourceValue Given)> MemberTracks(Element source, string[] settings, Type[] allowed)
    {
        foreach (var (name, given) in source.Attributes.Where(attribute => !settings.Contains(attribute.Key)))
        {
            // The first dot divides component from member: Image.Color.A gives Image and Color.A.
            // Without a dot the index is -1, so the slice for the member takes the whole name;
            // only ClipTrack.Active may be written so, and it is a switch.
            int dot = name.IndexOf('.');
            if (dot < 0 && name != ClipTrack.Active)
                throw new ContentException(given.Location, $"\"{name}\": write the component and its member, as in Image.Color.A");
            var track = NewTrack(source, dot < 0 ? "" : name[..dot], name[(dot + 1)..]);
            var type = dot < 0 ? typeof(bool) : MemberType(track, given);
            if (!allowed.Contains(type))
            {
                string kinds = allowed == SwayTypes ? "number, vector or rotation" : "number, vector, colour, switch or picture";
                throw new ContentException(given.Location, $"a clip can't {source.Name} {name}: take a {kinds}");
            }
            yield return (track, type, given);
        }
    }

    static Type MemberType(ClipTrack track, SourceValue given)
    {
        string[] names = track.Member.Split('.');
        // At most one part may follow the member: Color and Color.A pass, Color.A.B doesn't.
        if (names is not ([_] or [_, "X" or "Y" or "Z" or "W" or "R" or "G" or "B" or "A"]))
            throw new ContentException(given.Location, $"{names[0]} has no part \"{names[^1]}\": write X, Y, Z, W or R, G, B, A");
        // Material properties aren't looked up among the stored components; their type is read off
        // the text of the keys.
        var type = track.Component == ClipTrack.Material
            ? PropertyType(given.Text)
            : StoredMemberType(track.Component, names[0], given.Location);
        // A part such as Color.A is a single number. When the whole member has a type that can't
        // be keyed, that type is returned instead, so that MemberTracks refuses the part as well.
        return names.Length > 1 && KeyTypes.Contains(type) ? typeof(float) : type;
    }

    /// <summary>A material property is a colour when its first value doesn't begin like a number.</summary>
    static Type PropertyType(string keys) =>
        keys[(keys.IndexOf(':') + 1)..] is [var first, ..] && (first == '#' || char.IsLetter(first)) ? typeof(Color) : typeof(Vector4);

    static Type StoredMemberType(string component, string member, SourceLocation place)
    {
        if (StoredType.Find(component) is not { } type)
            throw new ContentException(place, $"there is no component {component}.{Spelling.Suggest(component, StoredType.Names)}");
        var members = type.Members.ToArray().Select(known => known.Name);
        return type.Member(member)?.Type
            ?? throw new ContentException(place, $"{type} has no member \"{member}\".{Spelling.Suggest(member, members)}");
    }

    ClipKey[] Keys(SourceValue given, Ease usualEase, Func<string, Vector4> readValue)
    {
        // Spaces separate the keys, so a value can't contain one: vectors use commas and colours a
        // slash.
        string[] keys = given.Text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        if (keys.Length == 0) throw new ContentException(given.Location, "there are no keys: write them as in \"0:0 0.3:1\"");
        // Keys may be written in any order; those with equal times keep the written one.
        return [.. keys.Select(Key).OrderBy(key => key.Time)];

        ClipKey Key(string text)
        {
            string[] parts = text.Split(':');
            if (parts.Length is < 2 or > 3 || !float.TryParse(parts[0], CultureInfo.InvariantCulture, out float time))
                throw new ContentException(
                    given.Location, $"\"{text}\": a key is written as time:value or time:value:ease, as in 0.3:1:OutQuad");
            return new(time, readValue(parts[1]),
                parts.Length == 3 ? (Ease)_values.Read(typeof(Ease), parts[2], given.Location)! : usualEase);
        }
    }

    Vector4 Value(string text, Type type, SourceLocation place)
    {
        // The slash stands in for a space, at which Keys would have split the colour.
        if (type == typeof(Color)) return _values.Read(type, text.Replace('/', ' '), place) is Color c ? new(c.R, c.G, c.B, c.A) : default;
        if (type == typeof(bool)) return new((bool)_values.Read(type, text, place)! ? 1 : 0, 0, 0, 0);
        if (type == typeof(Sprite))
        {
            // The key stores the sprite's position in Sprites: the first sprite gets 0, and one
            // met before gets its earlier index again. Entries must therefore not be removed or
            // reordered.
            var sprite = (Sprite)workspace.Assets.Find(type, text, place);
            if (!Sprites.Contains(sprite)) Sprites.Add(sprite);
            return new(Sprites.IndexOf(sprite), 0, 0, 0);
        }
        // The text 1,2 becomes 1, 2, 0, 0: the zeros appended in the last case fill up whatever is
        // missing.
        float[] numbers = [.. text.Split([',', ' '], StringSplitOptions.RemoveEmptyEntries).Select(number => Number(number, place))];
        // As in templates, a single number turns about z and fills all components of a vector.
        return numbers switch
        {
            [var angle] when type == typeof(Quaternion) => new(0, 0, angle, 0),
            [var all] when type == typeof(Vector2) => new(all, all, 0, 0),
            [var all] when type == typeof(Vector3) => new(all, all, all, 0),
            _ => new([.. numbers, 0, 0, 0, 0]),
        };
    }

    float Number(string text, SourceLocation place) => (float)_values.Read(typeof(float), text, place)!;
}
