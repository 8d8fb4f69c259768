using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Content;

// How members find the objects and components that they point to.
partial class TreeBuilder
{
    /// <summary>
    /// How many parents up a nullable member looks for its id when the author didn't mention it. Farther away, an object of that name
    /// belongs to somebody else.
    /// </summary>
    const int OptionalReach = 1;

    /// <summary>Begins the name of another template.</summary>
    public const char TemplateMark = '@';

    protected override object ReadReference(Type type, string text)
    {
        var place = Location;
        if (AssetRegistry.IsAsset(type)) return _assets.Find(type, text, place);
        if (text.StartsWith(TemplateMark)) return Template(type, text[1..], place);
        var found = Nodes(text, all: false);
        if (found.Count == 0)
        {
            var ids = Top(_at).All().Select(n => n.Id).OfType<string>();
            throw new ContentException(place, $"nothing here has the id \"{text}\".{Spelling.Suggest(text, ids)}");
        }
        return On(found[0], type) ?? throw new ContentException(place, $"\"{text}\" (line {found[0].Location.Line}) has no {type.Name}");
    }

    /// <summary>A member that the author didn't mention takes the object or component of the same id, or all of them for a list.</summary>
    protected override void Missing(object target, StoredMember member, SourceLocation place)
    {
        var element = ElementOf(member.Type);
        var wanted = element ?? member.Type;
        int reach = MemberRules.MayBeEmpty(member) ? OptionalReach : int.MaxValue;
        if (typeof(Destroyable).IsAssignableFrom(wanted) && Nodes(member.Name, all: element is not null, reach) is { Count: > 0 } found)
        {
            object?[] things = [.. found.Select(node => On(node, wanted))];
            if (element is not null && things.All(t => t is not null)) member.Set(target, MakeList(member.Type, wanted, things));
            else if (things[0] is not null) member.Set(target, things[0]);
            else if (!onlyLooks) _problems.Add(found[0].Location, $"{member} is a {wanted.Name}, and \"{member.Name}\" has none");
            return;
        }
        if (onlyLooks || !_isWhole || member.Type.IsValueType || member.Get(target) is not null || MemberRules.MayBeEmpty(member)) return;
        _at.HasError = true;
        _problems.Add(place, typeof(Destroyable).IsAssignableFrom(wanted)
            ? $"{member} is unbound: give a {wanted.Name} the id \"{member.Name}\", or write {member.Name}=\"none\""
            : $"{member} is empty: write {member.Name}=\"…\", or \"none\"");
    }

    /// <summary>
    /// Finds objects by id, or by ids joined with "/", where ".." is the parent. Searches inside the referring object first, then around
    /// it, the highest first.
    /// </summary>
    /// <param name="reach">How many parents up the search goes.</param>
    List<Node> Nodes(string path, bool all, int reach = int.MaxValue)
    {
        if (path == ".." && _at.Parent is { } around) return [around];
        string[] ids = path.Split('/');
        for (var at = _at; at is not null && reach >= 0; at = at.Parent, reach--)
        {
            List<Node> found = [at];
            foreach (string id in ids) found = [.. found.SelectMany(n => n.All()).Where(n => n.Id == id).Distinct()];
            if (found.Count == 0) continue;
            if (all) return found;
            var highest = found.GroupBy(Level).MinBy(level => level.Key)!.ToList();
            if (highest.Count > 1 && !onlyLooks)
                _problems.Add(highest[1].Location,
                    $"\"{path}\" matches two objects (also line {highest[0].Location.Line}): give one of them another id");
            return [highest[0]];
        }
        return [];
    }

    static int Level(Node node)
    {
        int level = 0;
        for (var at = node.Parent; at is not null; at = at.Parent) level++;
        return level;
    }

    static Node Top(Node node)
    {
        while (node.Parent is { } parent) node = parent;
        return node;
    }

    /// <summary>The object itself or its component of this type; else the first one below it.</summary>
    static object? On(Node node, Type type)
    {
        if (type.IsInstanceOfType(node.Instance)) return node.Instance;
        foreach (var inner in node.All())
            foreach (var component in inner.Instance!.Components)
                if (type.IsInstanceOfType(component)) return component;
        return null;
    }

    /// <summary>Stands for another template's root object, or for a component on it.</summary>
    object Template(Type type, string name, SourceLocation place)
    {
        string key = Asset.KeyOf(TemplateAsset.Prefix, name);
        if (_assets.Find(key) is not TemplateAsset template)
            throw new ContentException(
                place,
                $"there is no template \"{name}\".{Spelling.Suggest(name, _assets.All.OfType<TemplateAsset>().Select(t => t.Name))}");
        if (!_templates.TryGetValue(key, out var standIn)) _templates[key] = standIn = new SceneObject(key, active: false);
        if (type.IsInstanceOfType(standIn)) return standIn;
        foreach (var component in standIn.Components)
            if (type.IsInstanceOfType(component)) return component;
        string? made = template.RootComponents.FirstOrDefault(c => type.IsAssignableFrom(StoredType.Find(c)?.Type));
        return made is null
            ? throw new ContentException(place, $"the template \"{name}\" has no {type.Name} at its root")
            : standIn.Add((Component)StoredType.Find(made)!.Create());
    }
}
