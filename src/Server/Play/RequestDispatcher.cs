/*
 * Turns each module's public two-parameter methods into a table from request type to delegate,
 * once, while GameWorld is constructed. The constructor filters the methods, Add checks each one
 * and picks one of four generic binders by first parameter and reply, and Dispatch then only looks
 * up and calls. The table doesn't change after construction. GameWorld calls Dispatch inside a
 * transaction on the game thread, so an exception from a handler passes through here and rolls the
 * request back.
 */
using System.Reflection;

namespace Kelvarin.Server;

/// <summary>Routes requests to handlers. It finds them among the modules' public methods, so a new request needs no registration.</summary>
sealed class RequestDispatcher
{
    delegate IIdUnPackable? Handler(Connection connection, IIdPackable request);

    readonly Dictionary<Type, Handler> _handlers = [];

    public RequestDispatcher(IEnumerable<Module> modules)
    {
        // DeclaredOnly leaves out inherited methods, so a handler has to be declared in the
        // concrete module class itself.
        foreach (var module in modules)
            foreach (var method in module.GetType().GetMethods(BindingFlags.Public | BindingFlags.Instance | BindingFlags.DeclaredOnly))
                if (method.GetParameters() is [var who, var what] && what.ParameterType.IsAssignableTo(typeof(IIdPackable)))
                    Add(module, method, who.ParameterType, what.ParameterType);
    }

    void Add(Module module, MethodInfo method, Type who, Type request)
    {
        var wanted = ReplyTypeOf(request);
        // The types must be identical: for a request that implements IServerCallbackable<R>, a
        // handler declared to return IIdUnPackable is rejected, and construction fails.
        if (method.ReturnType != (wanted ?? typeof(void)))
            throw new InvalidOperationException(
                $"{module.GetType().Name}.{method.Name} must return {wanted?.Name ?? "nothing"}: {request.Name} expects it");
        // Any first parameter other than Player counts as a connection; CreateDelegate throws
        // later if it doesn't fit.
        string bind = (who == typeof(Player), wanted) switch
        {
            (true, null) => nameof(PlayerPush),
            (true, _) => nameof(PlayerReply),
            (false, null) => nameof(ConnectionPush),
            (false, _) => nameof(ConnectionReply),
        };
        // Closing the binder over the request type gives a typed delegate, so reflection is used
        // only here and not per request.
        var binder = typeof(RequestDispatcher).GetMethod(bind, BindingFlags.Static | BindingFlags.NonPublic)!.MakeGenericMethod(request);
        if (!_handlers.TryAdd(request, (Handler)binder.Invoke(null, [module, method])!))
            throw new InvalidOperationException($"{module.GetType().Name}.{method.Name}: another module already handles {request.Name}");
    }

    /// <summary>Returns the reply class that a request expects, or null.</summary>
    public static Type? ReplyTypeOf(Type request) =>
        request.GetInterfaces().FirstOrDefault(i =>
            i.IsGenericType && i.GetGenericTypeDefinition() == typeof(IServerCallbackable<>))?.GenericTypeArguments[0];

    // Before the login, only handlers that take the connection are called.

    static Handler PlayerReply<T>(Module module, MethodInfo method) where T : IIdPackable
    {
        var call = method.CreateDelegate<Func<Player, T, IIdUnPackable>>(module);
        // Without a player the request is dropped silently, since GameWorld sends nothing for
        // null.
        return (connection, request) => connection.Player is { } player ? call(player, (T)request) : null;
    }

    static Handler PlayerPush<T>(Module module, MethodInfo method) where T : IIdPackable
    {
        var call = method.CreateDelegate<Action<Player, T>>(module);
        return (connection, request) =>
        {
            if (connection.Player is { } player) call(player, (T)request);
            return null;
        };
    }

    static Handler ConnectionReply<T>(Module module, MethodInfo method) where T : IIdPackable
    {
        var call = method.CreateDelegate<Func<Connection, T, IIdUnPackable>>(module);
        return (connection, request) => call(connection, (T)request);
    }

    static Handler ConnectionPush<T>(Module module, MethodInfo method) where T : IIdPackable
    {
        var call = method.CreateDelegate<Action<Connection, T>>(module);
        return (connection, request) =>
        {
            call(connection, (T)request);
            return null;
        };
    }

    /// <summary>Calls the request's handler and returns the reply, or null if there is none to send.</summary>
    public IIdUnPackable? Dispatch(Connection connection, IIdPackable request)
    {
        // The lookup uses the exact runtime type, so a handler for a base class doesn't receive
        // derived requests.
        if (_handlers.TryGetValue(request.GetType(), out var handler)) return handler(connection, request);
        // Unhandled requests before the login get neither a log entry nor a reply.
        if (connection.Player is null) return null;
        Log.Error($"no module handles {request.GetType().Name}");
        return FailureReply.For(request);
    }
}
