namespace NetWorkMsg;

public interface IPackable
{
    /// <summary>
    /// Appends the message or record. <paramref name="packChildId"/> matters to the base class of a family alone, which leaves
    /// its child id out when it is false.
    /// </summary>
    void Pack(ref PackStream stream, bool packChildId);
}

/// <summary>What the client may send.</summary>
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
    /// <summary>Reads the fields; a message's id was read before, to know its class.</summary>
    void UnPack(ref UnPackStream stream);
}

/// <summary>What the server may send: a reply or a push.</summary>
public interface IIdUnPackable : IUnPackable, IPackable
{
    uint UnPackableId { get; }
}
