using NetMsg.Gate;
using Script.AOT.JsonFormatters;

namespace Logics.Gates;

/// <summary>
/// The link to the game server. It never reconnects by itself: a lost connection returns to the login scene. Main thread only.
/// </summary>
public static class Gate
{
    enum LinkState
    {
        /// <summary>At the start, and after a log-out or a loss on the login screen.</summary>
        Offline,

        /// <summary>Connecting or connected.</summary>
        Online,

        /// <summary>The server refused the login or the role; the next <see cref="Connect"/> needs a new connection.</summary>
        Refused,

        /// <summary>The connection has ended and the player is reading why; <see cref="Close"/> follows.</summary>
        Leaving,
    }

    static readonly WorldLocal<VirtualAssetRoot> _assets = new(() => new());
    static readonly WorldLocal<Client> _client = new(() => new(OnClientEvent));
    static readonly WorldLocal<LinkState> _state = new();
    static readonly WorldLocal<double> _serverTime = new(), _lastUpdate = new();

    /// <summary>How far the wall clock was ahead of <see cref="RealTime"/> when its last jump was noticed.</summary>
    static readonly WorldLocal<double> _wallClockLead = new();
    static readonly WorldLocal<HashSet<string>> _unhandled = new(() => []);

    /// <summary>The server's clock in whole seconds; 0 before the first heartbeat.</summary>
    public static int ServerTime => (int)_serverTime.Value;

    static double RealTime => World.Current.Clock.RealTime;

    /// <summary>Called on any thread. A loss is not forwarded here: <see cref="Update"/> picks it up after the last messages.</summary>
    static void OnClientEvent(ClientEvent e)
    {
        if (e == ClientEvent.Connecting) Notifier.Dispatch(NotifierEventType.Connecting);
        else if (e == ClientEvent.ConnectSuccess) Notifier.Dispatch(NotifierEventType.ConnectSuccess);
        else if (e == ClientEvent.ConnectFailed) Notifier.Dispatch(NotifierEventType.ConnectFailed);
    }

    /// <summary>Opens a connection, also after a loss or a refused login. Does nothing while there is one.</summary>
    public static void Connect(ServerInfo server)
    {
        if (_state.Value == LinkState.Refused) Disconnect();
        _state.Value = LinkState.Online;
        AssetManager.SafeScene = LoadScene.Login;
        _client.Value.Connect(server);
    }

    /// <summary>Closes the connection without raising an event. No reply to an earlier request is delivered after this.</summary>
    static void Disconnect()
    {
        _client.Value.Close();
        _client.Value = new(OnClientEvent);
        _state.Value = LinkState.Offline;
        UIRouter.Reset();
        WaitSync.HideIfShown();
    }

    public static UnPackableAwaiter<LoginP> DoLoginAsync(int gameId, string account, int time, string token) =>
        SendAsync(new LoginQ(gameId, account, time, token));

    /// <summary>The reply goes to this module's listeners. Input is blocked until it arrives or the request times out.</summary>
    public static void DoCreate(string account, string name, Sex sex) => SendAsync(new CreateQ(account, name, sex));

    /// <summary>Logs out; the caller loads the login scene.</summary>
    public static void DoUnLogin()
    {
        Send(new UnLoginQ());
        Close();
    }

    /// <summary>Silently drops the message while there is no connection.</summary>
    public static void Send(IIdPackable msg)
    {
        if (_client.Value.Send(msg) && msg is IServerCallbackable request) UIRouter.Sent(request);
    }

    /// <summary>Sends at once; await the result for the reply. A pending await never resumes after a scene change.</summary>
    /// <param name="block">Blocks input meanwhile. The connection then counts as lost after 30 seconds without a reply.</param>
    public static UnPackableAwaiter<TReply> SendAsync<TReply>(IServerCallbackable<TReply> msg, bool block = true)
        where TReply : IIdUnPackable
    {
        Send(msg);
        var reply = UIRouter.Awaite(msg);
        if (block && BlockInput(msg)) reply.OnCompleted(WaitSync.HideIfShown);
        return new(reply);
    }

    /// <summary>
    /// Shows the wait overlay, with its time-out, until <see cref="WaitSync.HideIfShown"/>; for a request that a push answers. Returns
    /// false if there is no canvas, or if the overlay would cover the notice of a lost connection.
    /// </summary>
    public static bool BlockInput(IPackable request)
    {
        if (_state.Value == LinkState.Leaving || CanvasHelper.Instanse is null) return false;
        WaitSync.Instance.Show(request);
        return true;
    }

    /// <summary>
    /// Once a frame: dispatches each received message to the player's manager of its module, then to awaiters and listeners.
    /// </summary>
    public static void Update()
    {
        UpdateLocalServerTime();
        // Messages that arrived before the loss go first: one may be a kick, which closes this client and has its own notice.
        var client = _client.Value;
        bool wasLost = client.IsLost;
        client.Dispatch(static info => UIRouter.Dispatch(info, DispatchToModel));
        if (wasLost && client == _client.Value) OnLost();
    }

    static void UpdateLocalServerTime()
    {
        double now = RealTime;
        if (_serverTime.Value > 1) _serverTime.Value += now - _lastUpdate.Value;
        _lastUpdate.Value = now;

        // The wall clock jumps when the machine wakes, and the server's with it. The next heartbeat may be half a minute away.
        double lead = World.Current.Clock.UnixSeconds - now;
        if (Math.Abs(lead - _wallClockLead.Value) < 3) return;
        _wallClockLead.Value = lead;
        Send(new HeartQ());
    }

    static void DispatchToModel(ServerMsgInfo info, IServerCallbackable? request)
    {
        try
        {
            if (info.Route.Module == ModuleEnum.Gate) Dispatch(info.Msg);
            else if (info.Route.Module == ModuleEnum.CardBattle) LogUnhandled(info.Route.Module.ToString());
            else Player.Instance?.Dispatch(info.Route.Module, info.Msg, request);
        }
        catch (Exception e)
        {
            // Awaiters still receive this message and later ones.
            Log.Exception(e, $"The player at {info.Msg.GetType().Name}");
        }
    }

    /// <summary>Once for each kind: a battle's messages have no model, and its seat gets them all the same.</summary>
    static void LogUnhandled(string kind)
    {
        if (_unhandled.Value.Add(kind)) Log.Write(new(LogType.Warning, $"未处理的消息类型:{kind}", ""));
    }

    static void Dispatch(IUnPackable msg)
    {
        switch (msg)
        {
            case HeartP heart:
                (_serverTime.Value, _lastUpdate.Value) = (heart.TimeStamp, RealTime);
                break;
            case LoginP { Result: LoginResult.Success } or CreateP { Result: CreateResult.Succ }:
                Player.StartPlayer();
                break;
            case LoginP { Result: LoginResult.Timeout or LoginResult.InvalidToken } or CreateP:
                // Back to the login panel, from where the player connects again.
                _state.Value = LinkState.Refused;
                break;
            case LoginP:
                break;
            // The player stays until his screens are gone: they go on behind the notice.
            case KickByReloginP:
                Disconnect();
                ReturnToLogin(Text.KickByRelogin);
                break;
            case KickByGmP:
                Disconnect();
                ReturnToLogin("服务器正在维护，请稍后再登录。", async () => await ShutDownMsgBox.Instance.Display());
                break;
            default:
                LogUnhandled(msg.GetType().Name);
                break;
        }
    }

    /// <summary>
    /// The one way into a lost link, whether the socket broke or a reply timed out. Closes the connection, raises
    /// <see cref="NotifierEventType.Lost"/> and sends a player who is logged in back to the login scene.
    /// </summary>
    public static void OnLost()
    {
        if (_state.Value == LinkState.Leaving) return;
        Disconnect();
        Notifier.Dispatch(NotifierEventType.Lost);
        if (Player.Instance is not null) ReturnToLogin(Text.ConnectLost);
    }

    /// <summary>Events wait in a queue, so the connection may be gone again when its success is delivered.</summary>
    public static bool IsConnected => _client.Value.State == ClientState.Connected;

    /// <summary>True from the loss of the connection, or a kick, until the player is back at the login.</summary>
    public static bool IsLeaving => _state.Value == LinkState.Leaving;

    static GateCfg Text => Helper.getCfg<GateCfg>(_assets.Value);

    static void ReturnToLogin(string text) => ReturnToLogin(text, () => ShowUntilRead(text));

    /// <summary>
    /// Polls the message box instead of awaiting it: it may be destroyed with its scene, and a later await would replace this one.
    /// </summary>
    static async Task ShowUntilRead(string text)
    {
        for (var box = MessageBox.ShowCommon(text); box.IsDestroyed || box.Object.IsActive; await AwaiterHelper.Yield)
            if (box.IsDestroyed) box = MessageBox.ShowCommon(text);
    }

    /// <summary>Loads the login scene after the player has read the notice.</summary>
    /// <param name="text">Shown plainly when the notice fails.</param>
    static async void ReturnToLogin(string text, Func<Task> notice)
    {
        _state.Value = LinkState.Leaving;
        // The notice only stops new presses. A focused text field or a held slider would still act for a player who is gone.
        World.Current.Part<PointerEvents>().AbandonGestures();
        try
        {
            await notice();
        }
        catch (Exception e)
        {
            Log.Exception(e, "The notice of a lost connection");
            var read = new TaskCompletionSource();
            PlainMessage.Show(text, read.SetResult);
            await read.Task;
        }
        LoadScene.Load(LoadScene.Login);
        Close();
    }

    /// <summary>Ends the session: clears the player and the listeners, and saves changed player settings and names.</summary>
    public static void Close()
    {
        Disconnect();
        Player.OnClose();
        Notifier.OnClose();
        DynamicCaches.Close();
        AssetManager.Release(_assets.Value);
        AssetManager.SafeScene = LoadScene.DiaryLaunch;
    }
}
