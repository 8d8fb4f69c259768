namespace NetMsg;

/// <summary>Where a message belongs: its module, its tag there (a member of the module's enum) and how to make an empty one.</summary>
public sealed class RouteInfo(ModuleEnum module, uint message, Func<IUnPackable> factory)
{
    public ModuleEnum Module { get; } = module;
    public uint Message { get; } = message;
    public Func<IUnPackable> Factory { get; } = factory;
}

/// <summary>One received message.</summary>
public sealed class ServerMsgInfo(uint id, RouteInfo route, IUnPackable msg)
{
    public uint Id { get; } = id;
    public RouteInfo Route { get; } = route;
    public IUnPackable Msg { get; } = msg;
}

/// <summary>From a message's id to its route. The tables are made from the message declarations. Any thread.</summary>
public static partial class Router
{
    /// <summary>The route of a reply or push; none for an id that no message has.</summary>
    public static RouteInfo? GetRouteInfo(uint index) => index < (uint)_routes.Length ? _routes[index] : null;

    /// <summary>The same for requests, which the server reads; their tag is the request id.</summary>
    public static RouteInfo? GetRequestInfo(uint id) => id < (uint)_requests.Length ? _requests[id] : null;

    /// <summary>Reads the body of a reply or push; null when its id is unknown.</summary>
    public static ServerMsgInfo? Decode(ReadOnlySpan<byte> body) => Decode(body, GetRouteInfo);

    /// <summary>Reads the body of a request; null when its id is unknown.</summary>
    public static ServerMsgInfo? DecodeRequest(ReadOnlySpan<byte> body) => Decode(body, GetRequestInfo);

    static ServerMsgInfo? Decode(ReadOnlySpan<byte> body, Func<uint, RouteInfo?> find)
    {
        var stream = new UnPackStream(body);
        uint id = stream.ReadId();
        if (find(id) is not { } route) return null;
        var message = route.Factory();
        message.UnPack(ref stream);
        return new(id, route, message);
    }
}
