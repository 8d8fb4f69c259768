namespace Kelvarin.Content;

/// <summary>What parts of templates and of drawings have in common: a name and parameters.</summary>
class PartHead(Element source)
{
    public string Name { get; } = source["name"] ?? throw new ContentException(source.Place, "a part needs a name");
    public Place Place => source.Place;

    /// <summary>With their defaults.</summary>
    public IReadOnlyDictionary<string, Given> Parameters { get; } = source.Attributes.Where(a => a.Key != "name").ToDictionary(a => a.Key, a => a.Value);

    /// <summary>Values that depend on others: &lt;set if="{look} = plain" ink="Mist"/&gt;.</summary>
    Element[] Settings { get; } = [.. source.Children.Where(child => child.Name == "set")];

    public Element[] Contents { get; } = [.. source.Children.Where(child => child.Name != "set")];

    /// <summary>What the names mean inside the part when it stands at this place.</summary>
    public Scope Open(Element call, Scope scope)
    {
        var values = new Dictionary<string, string>();
        var origins = new Dictionary<string, Place>();
        foreach (var (name, given) in Parameters)
        {
            if (call.Attributes.TryGetValue(name, out var own)) (values[name], origins[name]) = scope.Fill(own);
            else values[name] = new Scope(values, [], null).Fill(given).Text;
        }
        var inside = new Scope(values, [.. call.Children.Where(child => !child.IsComponent)], scope) { Origins = origins };
        foreach (var set in Settings)
        {
            if (!inside.Holds(set)) continue;
            foreach (var (name, given) in set.Attributes)
            {
                if (name == "if") continue;
                (values[name], var place) = inside.Fill(given);
                if (place != given.Place) origins[name] = place;
            }
        }
        return inside;
    }
}
