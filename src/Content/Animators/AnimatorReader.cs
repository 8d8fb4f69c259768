/*
 * Builds an animator controller from a file's elements. Read expands the parts, checks the
 * children, reads the clips, then the states and transitions that refer to them by name.
 * Transitions are checked at the end, because one may lead to a state further down. What leaves
 * nothing to build throws a ContentException; other mistakes are added to the workspace's
 * problems, so that several can be told at once.
 */
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>Reads the parameters, states and transitions of an animator file. The format is described in docs/motion.md.</summary>
sealed class AnimatorReader(Workspace workspace, string file)
{
    readonly ValueReader _values = new(workspace.Palette);
    /// <summary>
    /// Filled by Transition and checked at the end of Read, with the place in the file that a
    /// message needs. It isn't emptied, so a reader serves for one call of Read.
    /// </summary>
    readonly List<(AnimatorTransition Transition, SourceLocation Place)> _transitions = [];

    public AnimatorController Read()
    {
        var source = Element.Read(file, workspace.Content.ReadText(file));
        if (source.Name != "animator") throw new ContentException(source.Location, "a file in this folder begins with <animator>");
        source.AllowOnly("name", "triggers", "bools", "ints", "floats");
        // Must come before the check of the children, which doesn't know part as a child and
        // should count what the parts contain.
        source = new PartOpener(source.Children, workspace.Problems).Expand(new(source, Scope.Empty));
        ValidateChildren(source);

        var clipReader = new ClipReader(workspace);
        // The array matters: states must share these very clip objects, and the reader's sprites
        // are taken below, when all clips have been read. A lazy sequence would read the clips
        // again on each pass.
        var clips = source.Children.Where(child => child.Name == "clip").Select(clipReader.Read).ToArray();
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
            Sprites = [.. clipReader.Sprites],
        };
        // Without states, each clip is one.
        if (controller.States.Length == 0)
            controller.States = [.. clips.Select(clip => new AnimatorState { Name = clip.Name, Clip = clip })];
        // Has to follow the step above, because without states the clips' names are the valid
        // targets.
        ValidateTransitions(controller);
        return controller;
    }

    void ValidateChildren(Element source)
    {
        if (source.Children.Count == 0) throw new ContentException(source.Location, "this animator moves nothing: put a <clip> inside");
        // The key joins element and name: a clip and a state may both be called "open", two clips
        // may not. The message points at the last one.
        var named = source.Children.Where(child => child["name"] is not null).GroupBy(child => $"<{child.Name} name=\"{child["name"]}\">");
        foreach (var same in named.Where(group => group.Count() > 1))
            workspace.Problems.Add(same.Last().Location, $"there are two of {same.Key}: rename one");
        foreach (var child in source.Children.Where(child => child.Name is not ("clip" or "state" or "any")))
            workspace.Problems.Add(child.Location, ClipReader.Misplaced(child, "an animator holds part, clip, state and any"));
    }

    /// <summary>
    /// A missing attribute gives no words, and repeated spaces give no empty ones.
    /// </summary>
    static string[] Words(string? text) => (text ?? "").Split(' ', StringSplitOptions.RemoveEmptyEntries);

    /// <summary>
    /// The text "open close" in triggers gives two trigger parameters.
    /// </summary>
    static IEnumerable<AnimatorParameter> Parameters(Element source, string attribute, ParameterType type) =>
        Words(source[attribute]).Select(name => new AnimatorParameter(name, type));

    AnimatorState State(Element source, AnimationClip[] clips)
    {
        source.AllowOnly("name", "clip", "speed");
        // The clip is optional, but a name that matches none is an error. A state without a name
        // takes that of its clip, so clip="run" alone makes a state "run".
        string? name = source["clip"];
        var clip = Array.Find(clips, clip => clip.Name == name);
        if (name is not null && clip is null)
            throw new ContentException(source.Location, $"there is no clip \"{name}\".{Spelling.Suggest(name, clips.Select(c => c.Name))}");
        return new()
        {
            Name = source["name"] ?? name ?? throw new ContentException(source.Location, "a state needs a name"),
            Clip = clip,
            Speed = _values.Attribute(source, "speed", 1f),
            Transitions = [.. source.Children.Select(Transition)],
        };
    }

    /// <summary>
    /// Serves the children of a state as well as the any elements, which belong to the controller
    /// itself. Only the target is required.
    /// </summary>
    AnimatorTransition Transition(Element source)
    {
        source.AllowOnly("to", "when", "after", "fade");
        var transition = new AnimatorTransition
        {
            To = source["to"] ?? throw new ContentException(source.Location, "say where this leads: to=\"…\""),
            Conditions = [.. Words(source["when"]).Select(condition => Condition(condition, source.Location))],
            ExitTime = _values.Attribute(source, "after", AnimatorTransition.AtOnce),
            Duration = _values.Attribute(source, "fade", 0f),
        };
        _transitions.Add((transition, source.Location));
        return transition;
    }

    /// <summary>Parses "open", "!open", "Result=2", "Result>1" or "Result&lt;3".</summary>
    AnimatorCondition Condition(string text, SourceLocation place)
    {
        // Words drops empty entries, so there is a first character. "!open" asks for the value 0
        // of "open".
        if (text[0] == '!') return new(text[1..], 0);
        int at = text.IndexOfAny(['=', '>', '<']);
        if (at < 0) return new(text);
        float value = (float)_values.Read(typeof(float), text[(at + 1)..], place)!;
        // For "Result>1" the sign is at 6: the parameter is "Result", the value 1, the comparison
        // Greater. Spaces around the sign would split it into separate conditions.
        return new(text[..at], value, text[at] switch { '=' => Comparison.Equal, '>' => Comparison.Greater, _ => Comparison.Less });
    }

    void ValidateTransitions(AnimatorController controller)
    {
        var states = controller.States.Select(state => state.Name).ToArray();
        var parameters = controller.Parameters.Select(parameter => parameter.Name).ToArray();
        foreach (var (transition, place) in _transitions)
        {
            if (!states.Contains(transition.To))
                workspace.Problems.Add(place, $"there is no state \"{transition.To}\".{Spelling.Suggest(transition.To, states)}");
            // Except also removes duplicates, so a parameter that one transition misspells twice
            // is reported once.
            foreach (string parameter in transition.Conditions.Select(condition => condition.Parameter).Except(parameters))
                workspace.Problems.Add(place, $"there is no parameter \"{parameter}\": name it in triggers, bools, ints or floats");
        }
    }
}
