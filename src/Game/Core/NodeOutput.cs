namespace Kelvarin.Game;

/// <summary>
/// Marks a number in a dialogue node as the id of a node that follows. Authors write the other node's name there; the first of them leads
/// to the node below where they write nothing.
/// </summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class NodeOutputAttribute : Attribute;
