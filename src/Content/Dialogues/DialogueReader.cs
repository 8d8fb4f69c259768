/*
 * Turns source nodes into node objects, with ObjectReader filling the members and three overrides
 * adding the rules of dialogues. ReadMember turns node names into ids, ReadOwn splits a reply into
 * words and target, and Missing leads an unwritten output to the next node in the file. Read sets
 * the index first, because Missing and Output use it to tell which node is being read. OpenEnds
 * gathers ids over all calls, so it is complete only after the last node.
 */
using Kelvarin.Data;
using Kelvarin.Game;

namespace Kelvarin.Content;

/// <summary>Creates the node objects of one graph, and resolves node names in their members at any depth.</summary>
sealed class DialogueReader(Workspace workspace, DialogueSource source, IReadOnlyDictionary<string, Voice> voices) : ObjectReader(workspace)
{
    /// <summary>The name for "no node".</summary>
    public const string End = "end";

    const string TargetMark = " > ";

    readonly Problems _problems = workspace.Problems;
    int _index;

    /// <summary>The nodes with an output that says "end" or runs off the end of the file.</summary>
    public HashSet<int> OpenEnds { get; } = [];

    NodeSource Current => source.Nodes[_index];

    /// <summary>
    /// The index must be the position of the node in source.Nodes. The object is returned even if
    /// filling it failed part way, so the results stay in step with the sources.
    /// </summary>
    public IDialogueNode Read(NodeSource from, int index)
    {
        _index = index;
        var node = (IDialogueNode)from.Type.Create();
        _problems.Try(() =>
        {
            // Defaults are set before the members are filled, so that written values replace them.
            source.Family.SetDefaults(node, from.Text);
            RejectLostText(from.Element.Children);
            FillMembers(node, from.Type, AttributesWithText(from), from.Element.Children, from.Location);
        });
        return node;
    }

    Dictionary<string, SourceValue> AttributesWithText(NodeSource from)
    {
        var attributes = from.Element.Attributes.ToDictionary();
        if (from.Text == "") return attributes;
        var member = First<NodeTextAttribute>(from.Type) ?? throw new ContentException(from.Location, $"{from.Element.Name} takes no text");
        if (from.Voice is { } voice && !voices.ContainsKey(voice))
            throw new ContentException(
                from.Location, $"there is no voice \"{voice}\" in {Voice.File}.{Spelling.Suggest(voice, voices.Keys)}");
        // A spoken line stores the name of its clip instead of its words. TryAdd fails if an
        // attribute has already given this member.
        if (!attributes.TryAdd(member.Name, new(from.Voice is null ? from.Text : from.ClipName, from.Location)))
            throw new ContentException(from.Location, $"{member.Name} is given twice, as an attribute and as text: remove one");
        return attributes;
    }

    static void RejectLostText(IEnumerable<Element> blocks)
    {
        foreach (var block in blocks)
        {
            // Text alone is fine, as in a reply, but text beside an attribute or a child block is
            // refused.
            if (block.Text != "" && block.Attributes.Count + block.Children.Count > 0)
                throw new ContentException(block.Location, $"<{block.Name}> has both members and text: write only one of them");
            RejectLostText(block.Children);
        }
    }

    /// <summary>
    /// Only an output to "end" is noted in OpenEnds; a mere reference to it is not.
    /// </summary>
    protected override object? ReadMember(StoredMember member, SourceValue given) =>
        Has<NodeOutputAttribute>(member) ? Output(Resolve(given))
        : Has<NodeReferenceAttribute>(member) ? Resolve(given)
        : base.ReadMember(member, given);

    /// <summary>A reply is written as "text" when it leads to the next line, or as "text > name".</summary>
    protected override object? ReadOwn(Type type, string text)
    {
        if (!StoredType.TryOf(type, out var stored) || First<NodeTextAttribute>(stored) is not { } words) return base.ReadOwn(type, text);
        // "Yes > shop" gives the words "Yes" and the target "shop". The split is made at the first
        // mark only, so "a > b > c" looks for a node named "b > c".
        string[] parts = text.Split(TargetMark, 2, StringSplitOptions.TrimEntries);
        var members = new Dictionary<string, SourceValue> { [words.Name] = new(parts[0], Location) };
        if (parts is [_, var target] && First<NodeOutputAttribute>(stored) is { } output) members[output.Name] = new(target, Location);
        object reply = stored.Create();
        FillMembers(reply, stored, members, [], Location);
        return reply;
    }

    protected override void Missing(object target, StoredMember member, SourceLocation place)
    {
        // Only the first output member of a type gets a default, and not if the current node has
        // the attribute or block that Unless names.
        if (member.Name != First<NodeOutputAttribute>(member.Owner)?.Name) return;
        string? unless = MemberRules.GetAttribute<NodeOutputAttribute>(member)!.Unless;
        if (unless is not null && (Current.Element[unless] is not null || Current.Element.Children.Any(block => block.Name == unless)))
            return;
        // After the last node there is no next one, so the output becomes 0 and the node counts as
        // an open end.
        member.Set(target, Output(source.Nodes.ElementAtOrDefault(_index + 1)?.Id ?? 0));
    }

    int Output(int id)
    {
        if (id == 0) OpenEnds.Add(Current.Id);
        return id;
    }

    int Resolve(SourceValue name)
    {
        // These two words are tested before the names, so a node can't be reached by a name that
        // equals one of them.
        if (name.Text is End or "0") return 0;
        if (source.Nodes.Find(node => node.Name == name.Text) is { } named) return named.Id;
        string hint = Spelling.Suggest(name.Text, source.Nodes.Select(node => node.Name).OfType<string>());
        throw new ContentException(name.Location, $"no node here has the id \"{name.Text}\".{hint}");
    }

    static bool Has<T>(StoredMember member) where T : Attribute => MemberRules.GetAttribute<T>(member) is not null;

    static StoredMember? First<T>(StoredType type) where T : Attribute => Array.Find(type.Members.ToArray(), Has<T>);
}
