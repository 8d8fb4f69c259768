using System.Reflection;
using Kelvarin.Data;
using Kelvarin.Game;

namespace Kelvarin.Content;

/// <summary>Finds dialogue families and their node classes in the game, and in loaded assemblies that build on it.</summary>
static class DialogueFamilies
{
    static readonly Type[] Classes = [.. Assemblies().SelectMany(assembly => assembly.GetTypes()).Where(type => !type.IsAbstract)];
    static readonly Type[] Nodes = Array.FindAll(Classes, type => type.IsAssignableTo(typeof(IDialogueNode)));

    static readonly Dictionary<string, DialogueFamily> ByElement = Classes
        .Where(type => type.IsSubclassOf(typeof(DialogueFamily)))
        .Select(type => (DialogueFamily)Activator.CreateInstance(type)!)
        .ToDictionary(family => family.Element);

    /// <summary>The names of all tables that graphs are checked against.</summary>
    public static IReadOnlySet<string> Tables { get; } =
        ByElement.Values.SelectMany(family => family.Tables).Select(table => table.Name).ToHashSet();

    public static DialogueFamily Of(Element root)
    {
        if (ByElement.TryGetValue(root.Name, out var family)) return family;
        string known = string.Join(", ", ByElement.Keys.Order(StringComparer.Ordinal).Select(name => $"<{name}>"));
        throw new ContentException(root.Location, $"there is no dialogue family <{root.Name}>: begin with one of {known}");
    }

    /// <summary>Resolves an element by the class's own name within the family, so two families can both have a <c>Say</c>.</summary>
    public static StoredType NodeType(DialogueFamily family, Element element)
    {
        if (Array.Find(Nodes, type => type.Name == element.Name && family.Allows(type)) is { } found) return StoredType.Of(found);
        string hint = Spelling.Suggest(element.Name, Nodes.Where(family.Allows).Select(type => type.Name));
        throw new ContentException(element.Location, $"a <{family.Element}> has no node {element.Name}.{hint}");
    }

    static IEnumerable<Assembly> Assemblies()
    {
        var game = typeof(DialogueFamily).Assembly;
        string? name = game.GetName().Name;
        return AppDomain.CurrentDomain.GetAssemblies()
            .Where(other => other != typeof(DialogueFamilies).Assembly && other.GetReferencedAssemblies().Any(used => used.Name == name))
            .Append(game);
    }
}
