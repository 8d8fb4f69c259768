namespace NetWorkMsg;

// A message is one line: its attribute, its name and its fields in wire order. The build writes the rest of the class from it:
// a public field for each, Pack and UnPack, a constructor that makes it empty, and its place among the routes.
// The type of a field settles its form on the wire: whole numbers and enums go as their bit pattern, `X?` as a record that may
// be absent, a list as its count and elements.

/// <summary>Sent by the client and answered by nothing, or by pushes.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class RequestAttribute(uint id) : Attribute
{
    public uint Id { get; } = id;
}

/// <summary>Sent by the client, which gets a <typeparamref name="TReply"/> for it.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class RequestAttribute<TReply>(uint id) : Attribute where TReply : IIdUnPackable
{
    public uint Id { get; } = id;
}

/// <summary>Sent by the server, as the reply to a request or unasked.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ReplyAttribute(uint id) : Attribute
{
    public uint Id { get; } = id;
}

/// <summary>A part of messages, without an id of its own.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct)]
public sealed class RecordAttribute : Attribute;

/// <summary>
/// A record of a family, told apart on the wire by this id. The family is named after the class that the others derive from.
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ChildAttribute(uint id) : Attribute
{
    public uint Id { get; } = id;
}

/// <summary>The first reply id of a module: a reply's tag counts from there.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class RepliesAttribute(uint first) : Attribute
{
    public uint First { get; } = first;
}

/// <summary>A number that may well be negative: small ones stay short in either direction.</summary>
[AttributeUsage(AttributeTargets.Parameter)]
public sealed class ZigzagAttribute : Attribute;

/// <summary>Text or bytes that are sent packed when that makes them shorter.</summary>
[AttributeUsage(AttributeTargets.Parameter)]
public sealed class CompressibleAttribute : Attribute;
