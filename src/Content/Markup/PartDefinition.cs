/*
 * Turns a part's element into parameters with defaults, conditional settings and remaining
 * contents, and computes the values for one call of the part. Open takes each parameter from the
 * call or from its default, checks the call's values against the allowed words, then applies the
 * settings in order. The resulting Scope also carries the call's slot contents and the caller's
 * scope, which the expanders need to read those contents.
 */
using System.Text.RegularExpressions;

namespace Kelvarin.Content;

/// <summary>What parts of templates and of drawings have in common: a name and parameters.</summary>
partial class PartDefinition(Element source)
{
    Dictionary<string, HashSet<string>>? _choices;

    public string Name { get; } = source["name"] ?? throw new ContentException(source.Location, "a part needs a name");
    public SourceLocation Location => source.Location;

    /// <summary>With their defaults.</summary>
    public IReadOnlyDictionary<string, SourceValue> Parameters { get; } =
        source.Attributes.Where(a => a.Key != "name").ToDictionary(a => a.Key, a => a.Value);

    /// <summary>Values that depend on others: &lt;set if="{look} = plain" ink="Mist"/&gt;.</summary>
    Element[] Settings { get; } = [.. source.Children.Where(child => child.Name == "set")];

    public Element[] Contents { get; } = [.. source.Children.Where(child => child.Name != "set")];

    /// <summary>Returns the scope inside the part for this call.</summary>
    public Scope Open(Element call, Scope scope)
    {
        // The new Scope below holds this same dictionary, so what a setting writes is visible to
        // the settings after it.
        var values = new Dictionary<string, string>();
        var origins = new Dictionary<string, SourceLocation>();
        foreach (var (name, given) in Parameters)
        {
            // The call's own value is read in the caller's scope, a default in the values gathered
            // so far. With width="2" height="{width}", a call with width="5" also gets height 5,
            // but a default can't refer to a parameter that comes later.
            if (call.Attributes.TryGetValue(name, out var own)) (values[name], origins[name]) = scope.Fill(own);
            // A missing required parameter is reported at the call.
            else if (given.Text == "") (values[name], origins[name]) = ("", call.Location);
            else values[name] = new Scope(values, [], null).Fill(given).Text;
        }
        // Defaults have no origin and so aren't checked.
        foreach (var (name, place) in origins)
            if (Choices.TryGetValue(name, out var choices) && !choices.Contains(values[name]))
                throw new ContentException(place, $"{name}=\"{values[name]}\" is not a valid value for <{Name}>: "
                    + $"write {string.Join(", ", choices.Where(choice => choice.Length > 0))}");
        // Components are left out because PartExpander attaches them to the finished object
        // instead of placing them in a slot.
        var inside = new Scope(values, [.. call.Children.Where(child => !child.IsComponent)], scope) { Origins = origins };
        foreach (var set in Settings)
        {
            if (!inside.IsConditionMet(set)) continue;
            foreach (var (name, given) in set.Attributes)
            {
                if (name == "if") continue;
                (values[name], var place) = inside.Fill(given);
                // Fill returns another location when the text used a caller's value. Passing it on
                // makes later errors point at the call.
                if (place != given.Location) origins[name] = place;
            }
        }
        return inside;
    }

    /// <summary>
    /// The allowed values of each parameter. One that is only compared with literal words is limited to them, because a misspelling would
    /// leave dependent values unset.
    /// </summary>
    Dictionary<string, HashSet<string>> Choices => _choices ??= FindChoices();

    /// <summary>
    /// Collects words from conditions anywhere in the part. With the default "fancy", "{look} =
    /// plain | bold" allows fancy, plain and bold.
    /// </summary>
    Dictionary<string, HashSet<string>> FindChoices()
    {
        var found = new Dictionary<string, HashSet<string>>();
        var free = new HashSet<string>();
        foreach (string condition in Conditions(source))
        {
            // Other forms, such as "{look} != plain" or a comparison of two parameters, don't list
            // the possible words, so the parameters in them stay unrestricted.
            if (Comparison().Match(condition) is not { Success: true } match)
                free.UnionWith(Parameters.Keys.Where(name => IsIn(name, condition)));
            else if (Parameters.TryGetValue(match.Groups[1].Value, out var usual))
            {
                if (!found.TryGetValue(match.Groups[1].Value, out var words)) found[match.Groups[1].Value] = words = [usual.Text];
                words.UnionWith(match.Groups[2].Value.Split('|', StringSplitOptions.TrimEntries));
            }
        }
        // A parameter that no setting depends on isn't restricted either.
        return found.Where(choice =>
            !free.Contains(choice.Key) && Settings.Any(set => set["if"] is { } condition && IsIn(choice.Key, condition))).ToDictionary();
    }

    static bool IsIn(string name, string condition) => condition.Contains($"{{{name}}}", StringComparison.Ordinal);

    static IEnumerable<string> Conditions(Element at) =>
        at.Children.SelectMany(Conditions).Concat(at["if"] is { } condition ? [condition] : []);

    [GeneratedRegex(@"^\s*\{(\w+)\}\s*=([^={}]*)$")]
    private static partial Regex Comparison();
}
