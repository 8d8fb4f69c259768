namespace Logics.Auxiliary;

/// <summary>Routes each message to its awaiters and then to the listening screens, last registered first. Main thread only.</summary>
public static class UIRouter
{
    static readonly ReplyOrder _replies = new(TimeProvider.System);
    static readonly List<IMessageListener?> _managers = [];
    static int _walks;

    /// <summary>Records a request in the reply order. Call it for every sent request, awaited or not.</summary>
    public static void Sent(IServerCallbackable request) => _replies.Sent(request);

    /// <summary>Awaits this request's reply; a second call gives the same reply.</summary>
    public static UnPackableAwaiter Awaite(IServerCallbackable request) => _replies.Await(request);

    /// <summary>Awaits the next message with this id, regardless of the request.</summary>
    public static UnPackableAwaiter Awaite(uint id) => _replies.Await(id);

    public static void Register(IMessageListener listener) => _managers.Add(listener);

    public static void UnRegister(IMessageListener listener)
    {
        int index = _managers.IndexOf(listener);
        if (index < 0) return;
        // During iteration the entry is only cleared, so that indices stay valid.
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

    /// <summary>Call before a scene unloads: pending awaiters never resume.</summary>
    public static void Clear() => _replies.DropWaiters();

    /// <summary>Before a new connection, on which no old request is answered.</summary>
    public static void Reset() => _replies.Reset();
}
