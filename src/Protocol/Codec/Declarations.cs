namespace NetWorkMsg;

// A message is declared in one line: its attribute, its name and its fields in wire order. The build generates the public fields, Pack and
// UnPack, a parameterless constructor and the route. A field's type determines its wire format: integers and enums are varints of their bit
// pattern, `X?` is an optional record, and a list is a count followed by its elements.

/// <summary>A client message that gets no reply, although it may cause pushes.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class RequestAttribute(uint id) : Attribute
{
    public uint Id { get; } = id;
}

/// <summary>A client message that is answered with a <typeparamref name="TReply"/>.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class RequestAttribute<TReply>(uint id) : Attribute where TReply : IIdUnPackable
{
    public uint Id { get; } = id;
}

/// <summary>A server message: a reply or a push.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ReplyAttribute(uint id) : Attribute
{
    public uint Id { get; } = id;
}

/// <summary>A record used inside messages; it has no id.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct)]
public sealed class RecordAttribute : Attribute;

/// <summary>A member of a record family, identified on the wire by this id. The family is named after the common base class.</summary>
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

/// <summary>Zigzag-encodes a number, so that small negative values stay short.</summary>
[AttributeUsage(AttributeTargets.Parameter)]
public sealed class ZigzagAttribute : Attribute;

/// <summary>Marks text or bytes that are sent compressed when that is shorter.</summary>
[AttributeUsage(AttributeTargets.Parameter)]
public sealed class CompressibleAttribute : Attribute;
