namespace NetWorkMsg;

public interface IPackable
{
    /// <summary>
    /// Appends the message or record. <paramref name="packChildId"/> matters only to a family's base class, which omits its child id when
    /// it is false.
    /// </summary>
    void Pack(ref PackStream stream, bool packChildId);
}

/// <summary>A message that the client can send.</summary>
public interface IIdPackable : IPackable
{
    /// <summary>The request id, with which the body starts.</summary>
    uint PackableId { get; }
}

/// <summary>A request that gets a reply.</summary>
public interface IServerCallbackable : IIdPackable
{
    uint UnPackableId { get; }
}

/// <summary>Names the reply's class, so that whoever awaits the request needs no cast.</summary>
public interface IServerCallbackable<TReply> : IServerCallbackable where TReply : IIdUnPackable;

public interface IUnPackable
{
    /// <summary>Reads the fields; the message's id has already been read.</summary>
    void UnPack(ref UnPackStream stream);
}

/// <summary>A message that the server can send: a reply or a push.</summary>
public interface IIdUnPackable : IUnPackable, IPackable
{
    uint UnPackableId { get; }
}
