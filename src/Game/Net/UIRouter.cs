namespace Logics.Auxiliary;

/// <summary>
/// Routes each message to its model, to its awaiters and then to the listening screens, last registered first. Main thread only.
/// </summary>
public static class UIRouter
{
    static readonly WorldLocal<ReplyOrder> _replies = new(() => new());
    static readonly WorldLocal<List<IMessageListener?>> _managers = new(() => []);
    static readonly WorldLocal<int> _walks = new();

    /// <summary>Records a request in the reply order. Call it for every sent request, awaited or not.</summary>
    public static void Sent(IServerCallbackable request) => _replies.Value.Sent(request);

    /// <summary>Awaits this request's reply; a second call gives the same reply.</summary>
    public static UnPackableAwaiter Awaite(IServerCallbackable request) => _replies.Value.Await(request);

    /// <summary>Awaits the next message with this id, regardless of the request.</summary>
    public static UnPackableAwaiter Awaite(uint id) => _replies.Value.Await(id);

    /// <summary>The requests whose reply of this id is still to come, oldest first.</summary>
    public static IEnumerable<IServerCallbackable> Unanswered(uint id) => _replies.Value.Unanswered(id);

    public static void Register(IMessageListener listener) => _managers.Value.Add(listener);

    public static void UnRegister(IMessageListener listener)
    {
        int index = _managers.Value.IndexOf(listener);
        if (index < 0) return;
        // During iteration the entry is only cleared, so that indices stay valid.
        if (_walks.Value > 0) _managers.Value[index] = null;
        else _managers.Value.RemoveAt(index);
    }

    /// <param name="toModel">Gets the message first, with the request that it answers; null for a push. Must not throw.</param>
    public static void Dispatch(ServerMsgInfo info, Action<ServerMsgInfo, IServerCallbackable?>? toModel = null)
    {
        var delivery = _replies.Value.Take(info.Id);
        toModel?.Invoke(info, delivery.Request);
        delivery.Resume(info.Msg);
        _walks.Value++;
        for (int i = _managers.Value.Count - 1; i >= 0; i--)
        {
            if (_managers.Value[i] is not { } listener || (listener.ModuleEnum & info.Route.Module) == 0) continue;
            try
            {
                listener.Dispatch(info.Route.Module, info.Route.Message, info.Msg);
            }
            catch (Exception e)
            {
                Log.Exception(e, $"{listener.GetType().Name} at {info.Msg.GetType().Name}");
            }
        }
        if (--_walks.Value == 0) _managers.Value.RemoveAll(static m => m is null);
    }

    /// <summary>Call before a scene unloads: pending awaiters never resume.</summary>
    public static void Clear() => _replies.Value.DropWaiters();

    /// <summary>Before a new connection, on which no old request is answered.</summary>
    public static void Reset() => _replies.Value.Reset();
}
