using NetMsg.Gate;
using Script.AOT.JsonFormatters;

namespace Logics.Gates;

/// <summary>
/// The link to the game server. It never connects again by itself: whoever loses it goes back to the login scene. Main thread only.
/// </summary>
public static class Gate
{
    static readonly VirtualAssetRoot _assets = new();
    static Client _client = NewClient();
    static double _serverTime, _lastUpdate;
    static bool _isLeaving, _isRefused;
    static volatile bool _isLost;

    /// <summary>The server's clock in whole seconds; 0 before it was heard first.</summary>
    public static int ServerTime => (int)_serverTime;

    static double RealTime => World.Current.Clock.RealTime;

    static Client NewClient()
    {
        _isLost = _isRefused = false;
        UIRouter.Reset();
        return new Client(Tell);
    }

    /// <summary>Comes from any thread.</summary>
    static void Tell(ClientEvent e)
    {
        if (e == ClientEvent.Lost) _isLost = true;
        Notifier.Dispatch(e switch
        {
            ClientEvent.Connecting => NotifierEventType.Connecting,
            ClientEvent.ConnectSuccess => NotifierEventType.ConnectSuccess,
            ClientEvent.ConnectFailed => NotifierEventType.ConnectFailed,
            _ => NotifierEventType.Lost,
        });
    }

    /// <summary>Makes a new connection, also after a loss or a refused login. Does nothing while there is one.</summary>
    public static void Connect(ServerInfo server)
    {
        if (_isLost || _isRefused) Renew();
        AssetManager.SafeScene = LoadScene.Login;
        _client.Connect(server);
    }

    /// <summary>The old connection ends without anybody hearing of it; everything else stays as it is.</summary>
    static void Renew()
    {
        _client.Close();
        _client = NewClient();
    }

    public static UnPackableAwaiter<LoginP> DoLoginAsync(int gameId, string account, int time, string token) =>
        SendAsync(new LoginQ(gameId, account, time, token));

    /// <summary>
    /// The answer goes to whoever listens to this module. The screen is locked until then, or until the server counts as lost.
    /// </summary>
    public static void DoCreate(string account, string name, Sex sex) => SendAsync(new CreateQ(account, name, sex));

    /// <summary>Logs out; the caller loads the login scene.</summary>
    public static void DoUnLogin()
    {
        Send(new UnLoginQ());
        Close();
    }

    /// <summary>Dropped without a word while there is no connection.</summary>
    public static void Send(IIdPackable msg)
    {
        if (_client.Send(msg) && msg is IServerCallbackable request) UIRouter.Sent(request);
    }

    /// <summary>Sends at once; awaiting gives the reply. Whoever still waits when the scene changes never goes on.</summary>
    /// <param name="block">Locks the screen meanwhile. A server that says nothing for 30 seconds then counts as lost.</param>
    public static UnPackableAwaiter<TReply> SendAsync<TReply>(IServerCallbackable<TReply> msg, bool block = true)
        where TReply : IIdUnPackable
    {
        Send(msg);
        var reply = UIRouter.Awaite(msg);
        if (block && CanvasHelper.Instanse is not null)
        {
            WaitSync.Instance.Show(msg);
            reply.OnCompleted(WaitSync.HideIfShown);
        }
        return new(reply);
    }

    /// <summary>Once a frame: what has come goes to the player's manager of its module, then to whoever awaits it or listens.</summary>
    public static void Update()
    {
        UpdateLocalServerTime();
        bool wasLost = _isLost;
        _client.Dispatch(Dispatch);
        // A scene switch drops the event that tells the player. What came before the loss goes first: it may be a kick with a reason of its
        // own.
        if (wasLost && !_isLeaving && Player.Instance is not null) OnLost();
    }

    static void UpdateLocalServerTime()
    {
        double now = RealTime;
        if (_serverTime > 1) _serverTime += now - _lastUpdate;
        _lastUpdate = now;
    }

    static void Dispatch(ServerMsgInfo info)
    {
        try
        {
            if (info.Route.Module == ModuleEnum.Gate) Dispatch(info.Msg);
            else if (info.Route.Module == ModuleEnum.CardBattle) Log.Warning($"未处理的消息类型:{info.Route.Module}");
            else Player.Instance?.Dispatch(info.Route.Module, info.Msg);
        }
        catch (Exception e)
        {
            // Whoever awaits this message, or a later one, still gets it.
            Log.Exception(e, $"The player at {info.Msg.GetType().Name}");
        }
        UIRouter.Dispatch(info);
    }

    static void Dispatch(IUnPackable msg)
    {
        switch (msg)
        {
            case HeartP heart:
                (_serverTime, _lastUpdate) = (heart.TimeStamp, RealTime);
                break;
            case LoginP { Result: LoginResult.Success } or CreateP { Result: CreateResult.Succ }:
                Player.StartPlayer();
                break;
            case LoginP { Result: LoginResult.Timeout or LoginResult.InvalidToken } or CreateP:
                // Back to the login panel, from where the player connects again.
                _isRefused = true;
                break;
            case LoginP:
                break;
            case KickByReloginP:
                Close();
                ReturnToLogin(Text.KickByRelogin);
                break;
            case KickByGmP:
                Close();
                ReturnToLogin("服务器正在维护，请稍后再登录。", async () => await ShutDownMsgBox.Instance.Display());
                break;
            default:
                Log.Warning($"未处理的消息类型:{msg.GetType().Name}");
                break;
        }
    }

    /// <summary>The connection is lost while somebody plays.</summary>
    public static void OnLost() => ReturnToLogin(Text.ConnectLost);

    static GateCfg Text => Helper.getCfg<GateCfg>(_assets);

    static void ReturnToLogin(string text) => ReturnToLogin(text, () => ShowUntilRead(text));

    /// <summary>
    /// The box is watched and not awaited: it may go with its scene, and a later await of somebody else would replace this one.
    /// </summary>
    static async Task ShowUntilRead(string text)
    {
        for (var box = MessageBox.ShowCommon(text); box.IsDestroyed || box.Object.IsActive; await AwaiterHelper.Yield)
            if (box.IsDestroyed) box = MessageBox.ShowCommon(text);
    }

    /// <summary>Several reasons may come at once; the way back is taken once, after the player has read why.</summary>
    /// <param name="text">Shown plainly when the notice fails.</param>
    static async void ReturnToLogin(string text, Func<Task> notice)
    {
        if (_isLeaving) return;
        _isLeaving = true;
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

    /// <summary>
    /// Nobody is logged in any more, and nobody listens to anything. What was changed of the players' settings and names is stored.
    /// </summary>
    public static void Close()
    {
        _isLeaving = false;
        Renew();
        Player.OnClose();
        Notifier.OnClose();
        DynamicCaches.Persistent();
        AssetManager.Release(_assets);
        AssetManager.SafeScene = LoadScene.DiaryLaunch;
    }
}
