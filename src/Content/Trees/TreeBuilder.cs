using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>Creates objects from a source's nodes, with all members set, in this thread's world. They must not be active yet.</summary>
sealed partial class TreeBuilder(Workspace workspace, bool onlyLooks) : ObjectReader(workspace)
{
    /// <summary>The key of a font without a name.</summary>
    const string BuiltInFont = "fnt.";

    readonly AssetRegistry _assets = workspace.Assets;
    readonly Problems _problems = workspace.Problems;
    readonly Dictionary<string, SceneObject> _templates = [];
    /// <summary>
    /// The node being filled, from which references are searched. Build must set it before Fill;
    /// after the last pass over members it stays at the last node.
    /// </summary>
    Node _at = null!;
    /// <summary>
    /// False when the tree already had errors before building. Missing then doesn't report unset
    /// members, which may merely follow from those errors.
    /// </summary>
    bool _isWhole;

    /// <summary>
    /// Builds a tree. A looks-only tree has only engine components: the game's own are left out or replaced by their engine base class, so
    /// that it can be active without the game.
    /// </summary>
    public SceneObject Build(Node root, SceneObject? parent)
    {
        _isWhole = root.IsValid;
        // Inner nodes go before the outer ones, so that an outer "icon.Sprite" arrives after the
        // Sprite written on the icon itself and overrides it.
        foreach (var node in root.All().Reverse()) HandDown(node);
        Make(root, parent);
        foreach (var node in root.All())
        {
            _at = node;
            // Instance is null for a component that Make rejected or left out, and such a
            // component is skipped.
            foreach (var component in node.Components)
                if (component.Instance is { } made) _problems.Try(() => Fill(made, component));
        }
        foreach (var node in root.All())
        {
            if (onlyLooks && node["sample"] is { } sample)
                ShowSample(node.Instance!, (string)Read(typeof(string), sample, node.Common["sample"].Location)!);
            _problems.Try(() => new Placement(node, this).Apply());
        }
        return root.Instance!;
    }

    /// <summary>The longest text that a box will ever hold, for the preview and the checks.</summary>
    static void ShowSample(SceneObject at, string sample)
    {
        if (at.GetInChildren<TextField>() is { } field) field.Text = sample;
        else if (at.GetInChildren<Label>() is { } label) label.Text = sample;
    }

    /// <summary>The archive key of an asset that the tree references.</summary>
    public string KeyOf(IStoredReference target) => _assets.KeyOf(target) ?? target switch
    {
        Font font when font == Font.Default => BuiltInFont,
        SceneObject template when _templates.ContainsValue(template) => template.Name,
        Component component when _templates.ContainsValue(component.Object) => component.Object.Name,
        _ => throw new StoredException($"{target} belongs to no asset"),
    };

    /// <summary>Members that were written on an object go to the component that has them, or to a part inside: "icon.Sprite".</summary>
    void HandDown(Node node)
    {
        foreach (var (name, given) in node.Members)
        {
            // The last dot separates the member: "icon.Sprite" gives the owner "icon" and the
            // member "Sprite". A name without a dot has the owner "" and goes to the first
            // component that has such a member.
            int dot = name.LastIndexOf('.');
            string member = name[(dot + 1)..], owner = dot < 0 ? "" : name[..dot];
            if (dot < 0 && node.Components.Find(c => TypeOf(c.Type)?.Member(member) is not null) is { } found)
                found.Members[member] = given;
            else if (node.Components.Find(c => c.Type == owner) is { } named) named.Members[member] = given;
            else if (dot > 0 && node.All().Skip(1).FirstOrDefault(n => n.Id == owner || n.Id == owner.Split('.')[0]) is { } inner)
            {
                // For "row.icon.Sprite" the owner is "row.icon". If the part found has just the id
                // "row", it receives "icon.Sprite", and the call below resolves the rest from
                // there.
                string rest = inner.Id == owner ? member : name[(inner.Id!.Length + 1)..];
                inner.Members[rest] = given;
                // The pass in Build has usually dealt with the inner node already, so the new
                // member must be passed on at once.
                HandDown(inner);
            }
            else
            {
                var members = node.Components.SelectMany(c => TypeOf(c.Type) is { } type ? Names(type) : []);
                _problems.Add(given.Location, dot < 0
                    ? $"nothing on <{node.Kind}> has a member \"{member}\".{Spelling.Suggest(member, members)}"
                    : $"<{node.Kind}> has neither a component nor a part \"{owner}\"");
            }
        }
        // HandDown can run again for this node when an outer one passes something in; what was
        // handled before must not be applied or reported twice.
        node.Members.Clear();
    }

    void Make(Node node, SceneObject? parent)
    {
        var made = node.Instance = new SceneObject(node.Name, parent,
            active: node["active"] is not { } active || (bool)Read(typeof(bool), active, node.Common["active"].Location)!);
        made.Tag = node["tag"] ?? "";
        if (made.Tag != "" && !Tags.Names.Contains(made.Tag))
            _problems.Add(node.Common["tag"].Location, $"there is no tag \"{made.Tag}\": write {string.Join(", ", Tags.Names)}");
        if (node["layer"] is { } layer)
        {
            // Layers.Named gives a negative number for an unknown name. The object then gets layer
            // 0, and the problem is reported.
            made.Layer = Math.Max(0, Layers.Named(layer));
            if (Layers.Named(layer) < 0)
                _problems.Add(node.Common["layer"].Location, $"there is no layer \"{layer}\": write {string.Join(", ", Layers.Names)}");
        }
        if (!node.IsInWorld) made.Add<RectTransform>();
        foreach (var component in node.Components)
        {
            var type = TypeOf(component.Type);
            if (type is null || !typeof(Component).IsAssignableFrom(type.Type))
            {
                var names = StoredType.Names.Where(name => typeof(Component).IsAssignableFrom(StoredType.Find(name)?.Type));
                _problems.Add(component.Location, $"there is no component {component.Type}.{Spelling.Suggest(component.Type, names)}");
                continue;
            }
            if (onlyLooks) type = Looks(type);
            // No engine class can take its place, so a looks-only tree goes without this component
            // and no problem is reported.
            if (type is null) continue;
            // Looks returns creatable classes, so this can fail only in a full build. A transform
            // is not added but taken from the object, which already has one.
            if (!type.CanCreate) _problems.Add(component.Location, $"{component.Type} is abstract: use a derived class");
            else if (type.Type.IsAssignableTo(typeof(Transform))) component.Instance = made.Transform;
            else if (Rival(made, type.Type) is { } rival)
                _problems.Add(
                    component.Location,
                    $"<{node.Kind}> already has the component {rival.GetType().Name}: put the {component.Type} into an object of its own");
            else component.Instance = made.Add((Component)type.Create());
        }
        foreach (var child in node.Children) Make(child, made);
    }

    /// <summary>Finds a conflicting component: an object has at most one graphic and one layout.</summary>
    static Component? Rival(SceneObject at, Type type) =>
        type.IsAssignableTo(typeof(Graphic)) ? at.Get<Graphic>() : type.IsAssignableTo(typeof(LayoutGroup)) ? at.Get<LayoutGroup>() : null;

    /// <summary>
    /// The name must not be empty. One that begins with "_" counts as unknown without a lookup.
    /// </summary>
    static StoredType? TypeOf(string name) => name[0] == '_' ? null : StoredType.Find(name);

    /// <summary>The nearest engine class that can be instantiated.</summary>
    static StoredType? Looks(StoredType type)
    {
        // The first engine class on the way up decides. If it can't be created or is UiComponent
        // itself, the result is null, and no higher base class is tried.
        for (var at = type.Type; at is not null && at != typeof(Component); at = at.BaseType)
            if (at.Assembly == typeof(Component).Assembly)
                return StoredType.Of(at) is { CanCreate: true } found && at != typeof(UiComponent) ? found : null;
        return null;
    }

    void Fill(Component made, ComponentNode from)
    {
        // Taken from the instance, not from the name in the source, because Looks may have put a
        // base class in its place. Members that this base class lacks are then passed over
        // silently.
        var type = StoredType.Of(made);
        FillMembers(made, type, from.Members, from.Blocks, from.Location, isWhole: !onlyLooks || type.Name == from.Type);
        // A picture with a border is made to be stretched.
        if (made is Image { Sprite.Border: var border } image && border != default && !from.Members.ContainsKey(nameof(Image.Type)))
            image.Type = ImageType.Sliced;
        string[] layers = made switch
        {
            Renderer renderer => [renderer.SortingLayer],
            SortingGroup group => [group.SortingLayer],
            SpriteMask mask => [mask.FrontSortingLayer, mask.BackSortingLayer],
            Canvas canvas => [canvas.SortingLayerName],
            _ => [],
        };
        // Except also removes duplicates, so a mask with the same unknown layer at front and back
        // is reported once.
        foreach (string layer in layers.Except(SortingLayers.Names))
            _problems.Add(from.Location, $"there is no sorting layer \"{layer}\": write {string.Join(", ", SortingLayers.Names)}");
    }
}
