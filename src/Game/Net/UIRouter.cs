namespace Logics.Auxiliary;

/// <summary>
/// Brings each message to the code that awaits it and then to the listening screens, the latest registered first. Main thread only.
/// </summary>
public static class UIRouter
{
    static readonly ReplyOrder _replies = new(TimeProvider.System);
    static readonly List<IMessageListener?> _managers = [];
    static int _walks;

    /// <summary>Books a request's place in the order of the replies. For each request sent, awaited or not.</summary>
    public static void Sent(IServerCallbackable request) => _replies.Sent(request);

    /// <summary>The reply to this request; awaited twice, it is the same one.</summary>
    public static UnPackableAwaiter Awaite(IServerCallbackable request) => _replies.Await(request);

    /// <summary>The next message of that id, whoever asked for it.</summary>
    public static UnPackableAwaiter Awaite(uint id) => _replies.Await(id);

    public static void Register(IMessageListener listener) => _managers.Add(listener);

    public static void UnRegister(IMessageListener listener)
    {
        int index = _managers.IndexOf(listener);
        if (index < 0) return;
        // A walk over the list goes on at the right place when the entry stays until its end.
        if (_walks > 0) _managers[index] = null;
        else _managers.RemoveAt(index);
    }

    public static void Dispatch(ServerMsgInfo info)
    {
        _replies.Deliver(info.Id, info.Msg);
        _walks++;
        for (int i = _managers.Count - 1; i >= 0; i--)
        {
            if (_managers[i] is not { } listener || (listener.ModuleEnum & info.Route.Module) == 0) continue;
            try
            {
                listener.Dispatch(info.Route.Module, info.Route.Message, info.Msg);
            }
            catch (Exception e)
            {
                Log.Exception(e, $"{listener.GetType().Name} at {info.Msg.GetType().Name}");
            }
        }
        if (--_walks == 0) _managers.RemoveAll(static m => m is null);
    }

    /// <summary>Before a scene goes: whoever still waits never goes on.</summary>
    public static void Clear() => _replies.DropWaiters();

    /// <summary>Before a new connection, on which no old request is answered.</summary>
    public static void Reset() => _replies.Reset();
}
