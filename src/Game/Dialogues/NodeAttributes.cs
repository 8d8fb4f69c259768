namespace Kelvarin.Game;

/// <summary>
/// Marks the id of a node that can follow, in a node or in a record nested in one. Authors write the other node's name. The first output
/// of a class leads to the next line of the source when they write nothing.
/// </summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class NodeOutputAttribute : Attribute
{
    /// <summary>Another member of the node. Where the source sets that one, this output stays 0 instead of leading on.</summary>
    public string? Unless { get; set; }
}

/// <summary>Marks the id of a node that is only referred to. Its name is resolved, but it is no path through the graph.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class NodeReferenceAttribute : Attribute;

/// <summary>Marks the member that takes the text between an element's tags, or the text of a nested reply.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class NodeTextAttribute : Attribute;
