namespace NetMsg;

/// <summary>Where a message belongs: its module, its tag there (a member of the module's enum) and how to make an empty one.</summary>
public sealed class RouteInfo(ModuleEnum module, uint message, Func<IUnPackable> factory)
{
    public ModuleEnum Module { get; } = module;
    public uint Message { get; } = message;
    public Func<IUnPackable> Factory { get; } = factory;
}

/// <summary>From a message's id to its route. The tables are made from the message declarations.</summary>
public static partial class Router
{
    /// <summary>The route of a reply or push; none for an id that no message has. Any thread.</summary>
    public static RouteInfo? GetRouteInfo(uint index) => index < (uint)_routes.Length ? _routes[index] : null;

    /// <summary>The same for requests, which the server reads; their tag is the request id.</summary>
    public static RouteInfo? GetRequestInfo(uint id) => id < (uint)Requests.Routes.Length ? Requests.Routes[id] : null;
}
