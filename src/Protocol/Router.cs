namespace NetMsg;

/// <summary>A message's route: its module, its tag in the module's enum, and a factory for an empty instance.</summary>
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

/// <summary>Maps message ids to routes, using tables generated from the message declarations. Thread-safe.</summary>
public static partial class Router
{
    /// <summary>Returns the route of a reply or push; null for an unknown id.</summary>
    public static RouteInfo? GetRouteInfo(uint index) => index < (uint)_routes.Length ? _routes[index] : null;

    /// <summary>Returns the route of a request, whose tag is its id; null for an unknown id.</summary>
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
