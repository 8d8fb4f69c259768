/*
 * Compiles a dialogue's XML into a serialized DialogueTree. DialogueAsset checks the root and that
 * it has children, and DialogueSource then works in two passes: Ids numbers every node, and
 * Compile creates the nodes and fills their members through ObjectReader. Meanwhile Named turns
 * the ids written in outputs into numbers, and Missing links an output left out to the node that
 * follows. The first pass must be complete before the second, because an output may name a node
 * further down.
 */
using System.Globalization;
using System.Reflection;
using Kelvarin.Data;
using Kelvarin.Game;

namespace Kelvarin.Content;

/// <summary>
/// A dialogue graph, from one file below "content/dialogues". Players keep the id of their node, so ids come from names and not from
/// places: a line more elsewhere moves nobody.
/// </summary>
sealed class DialogueAsset(Workspace workspace, string file) : Asset("bin", Path.GetFileNameWithoutExtension(file), new(file, 0))
{
    public override IEnumerable<string> Files => [Location.File, Palette.File];
    public override string CacheKey => base.CacheKey + workspace.NamesKey;

    public override byte[] Compile()
    {
        var source = Element.Read(file, workspace.Content.ReadText(file));
        if (source.Name != "dialogue") throw new ContentException(source.Location, "a file in this folder begins with <dialogue>");
        if (source.Children.Count == 0) throw new ContentException(source.Location, "this dialogue is empty: put its nodes inside");
        return new DialogueSource(workspace, source).Compile();
    }
}

sealed class DialogueSource(Workspace workspace, Element source) : ObjectReader(workspace)
{
    readonly Problems _problems = workspace.Problems;
    readonly Dictionary<string, int> _ids = [];
    int[] _numbers = [];
    /// <summary>
    /// The id of the node after the one being built, or 0 after the last. It must be set before
    /// FillMembers, during which Missing reads it.
    /// </summary>
    int _next;

    public byte[] Compile()
    {
        // Spreading into an array runs the iterator to its end, which also fills _ids for Named.
        int[] ids = _numbers = [.. Ids()];
        var nodes = new Dictionary<int, IDialogueNode>();
        for (int i = 0; i < ids.Length; i++)
        {
            _next = i + 1 < ids.Length ? ids[i + 1] : 0;
            var element = source.Children[i];
            _problems.Try(() =>
            {
                if (StoredType.Find(element.Name) is not { CanCreate: true } type || !typeof(IDialogueNode).IsAssignableFrom(type.Type))
                {
                    var names = StoredType.Names.Where(name => typeof(IDialogueNode).IsAssignableFrom(StoredType.Find(name)?.Type));
                    throw new ContentException(
                        element.Location, $"there is no dialogue node {element.Name}.{Spelling.Suggest(element.Name, names)}");
                }
                object node = type.Create();
                FillMembers(
                    node,
                    type,
                    element.Attributes.Where(a => a.Key != "id").ToDictionary(a => a.Key, a => Named(type, a.Key, a.Value)),
                    element.Children,
                    element.Location);
                // Numbers can meet without equal names: a node with id="5" and an unnamed one
                // after it take 5 and 6, so a later id="6" is refused here.
                if (!nodes.TryAdd(ids[i], (IDialogueNode)node))
                    throw new ContentException(element.Location, $"two nodes have the id \"{element["id"]}\": rename one of them");
            });
        }
        // The first node in the file is the start. It exists, as an empty dialogue was refused
        // before.
        return DatabaseHelper.Serialize(new DialogueTree(ids[0], nodes));
    }

    /// <summary>A node without a name counts from the last one that has one.</summary>
    IEnumerable<int> Ids()
    {
        string named = "";
        int after = 0;
        foreach (var node in source.Children)
        {
            if (node["id"] is { } id) (named, after) = (id, 0);
            // A positive number is used as it is: "40" and two unnamed nodes after it give 40, 41
            // and 42. Any other name is hashed, the followers as "shop+1" and "shop+2". An unnamed
            // node put in between therefore shifts those behind it, up to the next id.
            int number = int.TryParse(named, out int given) && given > 0
                ? given + after
                : NumberOf(after == 0 ? named : $"{named}+{after}");
            if (after == 0 && named != "") _ids[named] = number;
            after++;
            yield return number;
        }
    }

    /// <summary>The same in every build.</summary>
    static int NumberOf(string name)
    {
        // This is FNV-1a over the characters. string.GetHashCode won't do, since it differs from
        // one process to the next and saved ids would lose their nodes.
        uint hash = 2166136261;
        foreach (char letter in name) hash = (hash ^ letter) * 16777619;
        // Clearing the top bit keeps the id from being negative, and setting bit 20 makes it at
        // least 1048576. So it is never 0, which means the end.
        return (int)(hash & int.MaxValue) | 1 << 20;
    }

    SourceValue Named(StoredType type, string member, SourceValue given)
    {
        // Only outputs are translated. A number passes unchanged if it is 0 or belongs to a node
        // of this file; other text must be "end", empty or a known id.
        if (!IsOutput(type, member) || int.TryParse(given.Text, out int number) && (number == 0 || _numbers.Contains(number))) return given;
        if (given.Text is "end" or "") return given with { Text = "0" };
        return _ids.TryGetValue(given.Text, out int id) ? given with { Text = id.ToString(CultureInfo.InvariantCulture) }
            : throw new ContentException(
                given.Location, $"no node here has the id \"{given.Text}\".{Spelling.Suggest(given.Text, _ids.Keys)}");
    }

    protected override void Missing(object target, StoredMember member, SourceLocation place)
    {
        // Only the type's first output leads on to the next node; further ones, as in a choice,
        // aren't filled in here.
        if (target is IDialogueNode && IsOutput(member.Owner, member.Name)
            && member.Owner.Members.ToArray().First(m => IsOutput(member.Owner, m.Name)) == member)
            member.Set(target, _next);
    }

    static bool IsOutput(StoredType type, string member) =>
        MemberRules.Find(type.Type, member)?.GetCustomAttribute<NodeOutputAttribute>() is not null;
}
