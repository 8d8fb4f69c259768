using NetMsg.Gate;

namespace Kelvarin.Server;

/// <summary>The game server's core: runs requests, timers and console commands on one thread.</summary>
sealed class GameWorld : IDisposable
{
    /// <summary>Real time without any message after which a client is disconnected. Heartbeats come every 30 seconds.</summary>
    static readonly TimeSpan IdleTimeout = TimeSpan.FromSeconds(100);

    /// <summary>The services of a killed game live on for some seconds.</summary>
    static readonly TimeSpan FormerServicesTimeout = TimeSpan.FromSeconds(10);

    /// <summary>Ticks come every second. If there is more real time between two, the machine has slept.</summary>
    static readonly TimeSpan LongestTick = TimeSpan.FromSeconds(10);

    const int PlayersPerTickGroup = 50;

    readonly KeyValueStore _store;
    readonly GameThread _thread;
    readonly RequestDispatcher _requests;
    readonly Dictionary<long, Player> _online = [];
    readonly HashSet<Connection> _connections = [], _sending = [], _flushable = [];
    readonly Timer _ticks;
    int _lastTick;
    long _tickedAt;

    /// <param name="maxBytes">The maximum size of the database.</param>
    public GameWorld(ITables tables, string folder, TimeProvider clock, long maxBytes = long.MaxValue)
    {
        (Tables, Clock) = (tables, clock);
        _store = new KeyValueStore(folder, maxBytes, isBackedUp: true, lockTimeout: FormerServicesTimeout);
        State = new ServerState(_store);
        Modules = [.. typeof(Module).Assembly.GetTypes().Where(type => type.IsSubclassOf(typeof(Module)) && !type.IsAbstract)
            .OrderBy(type => type.Name, StringComparer.Ordinal).Select(type => (Module)Activator.CreateInstance(type)!)];
        foreach (var module in Modules) module.World = this;
        _requests = new RequestDispatcher(Modules);
        _thread = new GameThread(Commit);
        (_lastTick, _tickedAt) = (Now, clock.GetTimestamp());
        _ticks = new Timer(_ => _ = Tick(), null, 1000, 1000);
    }

    public ITables Tables { get; }
    public TimeProvider Clock { get; }
    public ServerState State { get; }
    public IReadOnlyList<Module> Modules { get; }
    public IReadOnlyCollection<Player> Online => _online.Values;

    /// <summary>The source of all chance in the game logic; the console's <c>seed</c> command makes it repeatable.</summary>
    public Random Random { get; set; } = new();

    /// <summary>The base URL of the web services, without a trailing slash.</summary>
    public string Address { get; set; } = "";

    public ServiceSettings Settings { get; init; } = new();

    public BotPresence BotPresence { get; set; }

    /// <summary>The server's time in Unix seconds.</summary>
    public int Now => (int)Clock.GetUtcNow().ToUnixTimeSeconds();

    /// <summary>
    /// True during a tick if the clock has jumped since the last one, in either direction: it was set, or the machine has slept.
    /// </summary>
    public bool HasClockJumped { get; private set; }

    /// <summary>The current day number, which changes at local midnight.</summary>
    public int Today => DateOnly.FromDateTime(Clock.GetLocalNow().DateTime).DayNumber;

    public T Module<T>() where T : Module => Modules.OfType<T>().First();

    /// <summary>
    /// Runs work atomically on the game thread. The task completes after the commit, or faults with the work's exception.
    /// </summary>
    public async Task<T> Run<T>(Func<T> work)
    {
        T result = default!;
        await _thread.Run(() => Work(() => result = work())).ConfigureAwait(false);
        return result;
    }

    /// <inheritdoc cref="Run{T}(Func{T})"/>
    public Task Run(Action work) => _thread.Run(() => Work(work));

    /// <summary>Returns the player with this id, online or not; null if there is none.</summary>
    public Player? FindPlayer(long id)
    {
        if (_online.TryGetValue(id, out var player)) return player;
        player = new Player(State, id, null);
        return player.Role.Name == "" ? null : player;
    }

    /// <summary>Returns the player with this id if online. Unlike <see cref="FindPlayer"/>, it never reads the disk.</summary>
    public Player? FindOnline(long id) => _online.GetValueOrDefault(id);

    public bool IsOnline(Bot bot) =>
        BotPresence == BotPresence.Clock ? bot.IsOnlineAt(Clock.GetLocalNow().Hour) : BotPresence == BotPresence.Online;

    /// <summary>Returns the public profile of a player or bot; null for an unknown id.</summary>
    public Profile? FindProfile(long id)
    {
        if (Bots.Find(id) is { } person)
        {
            var profile = person.ProfileAt(Clock.GetLocalNow(), IsOnline(person));
            return BotPresence == BotPresence.Online ? profile with { IsIdle = true } : profile;
        }
        if (Rival.FindProfile(id) is { } rival) return rival;
        if (FindPlayer(id) is not { } player) return null;
        var settings = player.Get<PlayerSettings>();
        return new(id, player.Role.Name, settings.Head, settings.Frame, player.IsOnline, player.Role.Idle,
            player.Get<PlayerCards>().Progress);
    }

    public Task<Connection> Connect() => Run(() =>
    {
        var connection = new Connection(_sending, Clock);
        _connections.Add(connection);
        return connection;
    });

    public Task Disconnect(Connection connection) => Run(() =>
    {
        connection.Close();
        _connections.Remove(connection);
        if (connection.Player is { } player) Leave(player);
    });

    /// <summary>Waits up to a second for all players to log out, because a closing game's last requests may still be in flight.</summary>
    public async Task WaitForLogouts()
    {
        for (int i = 0; i < 100 && await Run(() => _online.Count > 0); i++) await Task.Delay(10);
    }

    /// <summary>Set when the server itself ends the connections, so that nobody is blamed for leaving.</summary>
    public bool IsClosing { get; private set; }

    /// <summary>Disconnects all clients, because the server is closing.</summary>
    public Task DisconnectAll() => Run(() =>
    {
        IsClosing = true;
        foreach (var connection in _connections)
        {
            connection.Send(new KickByGmP(""));
            connection.Close();
        }
    });

    /// <summary>Binds the connection to the player and kicks the player's previous connection.</summary>
    public Player LogIn(Connection connection, long id, IIdUnPackable kick)
    {
        if (_online.TryGetValue(id, out var former))
        {
            former.Push(kick);
            former.Connection!.Close();
            Leave(former);
        }
        return _online[id] = connection.Player = new Player(State, id, connection);
    }

    void Leave(Player player)
    {
        player.Connection!.Player = null;
        if (!_online.Remove(player.Id)) return;
        foreach (var module in Modules) module.OnLogout(player);
        State.Evict(player.Id);
    }

    /// <summary>Handles a request. If it throws, its changes are rolled back and the client gets a failure reply.</summary>
    public Task HandleRequest(Connection connection, IIdPackable request) => _thread.Run(() =>
    {
        if (connection.IsClosed || connection.IgnoresRequests) return;
        connection.LastReceivedAt = Clock.GetTimestamp();
        bool wasIn = connection.Player is not null;
        try
        {
            Work(() => Reply(connection, _requests.Dispatch(connection, request)));
        }
        catch (Exception e)
        {
            Log.Exception(e, request.GetType().Name);
            // A login that fails halfway closes the connection.
            if (wasIn) Work(() => Reply(connection, FailureReply.For(request)));
            else Work(connection.Close);
        }
    });

    static void Reply(Connection connection, IIdUnPackable? reply)
    {
        if (reply is not null) connection.Send(reply, isReply: true);
        connection.States.PushChanges();
    }

    /// <summary>Grants a reward through the module that handles its kind. If none does, it is logged and dropped.</summary>
    public void Grant(Player player, CompoundReward reward)
    {
        foreach (var module in Modules)
            if (module.Grant(player, reward)) return;
        Log.Error($"no module handles rewards of type {reward.Type}");
    }

    /// <summary>Runs work as a transaction: an exception rolls back its changes and messages.</summary>
    void Work(Action work)
    {
        try
        {
            work();
            State.Accept();
            foreach (var connection in _sending) connection.Accept();
        }
        catch
        {
            State.Rollback();
            foreach (var connection in _sending) connection.Rollback();
            throw;
        }
        finally
        {
            _flushable.UnionWith(_sending);
            _sending.Clear();
        }
    }

    void Commit()
    {
        try
        {
            State.Commit(key => _online.ContainsKey(key.Number));
            foreach (var connection in _flushable) connection.Flush();
        }
        catch (Exception e)
        {
            Log.Exception(e, "The commit failed, so all players are disconnected");
            foreach (var connection in _connections) connection.Abort();
            throw;
        }
        finally
        {
            _flushable.Clear();
        }
    }

    /// <summary>Ticks the players in groups, each with its own commit, so that requests needn't wait for all of them.</summary>
    public async Task Tick()
    {
        Player[] players = [];
        bool wasSetBack = false;
        await _thread.Run(() =>
        {
            int passed = Now - _lastTick;
            _lastTick = Now;
            wasSetBack = passed < 0;
            HasClockJumped = wasSetBack || passed > LongestTick.TotalSeconds * ((Clock as ServerClock)?.Speed ?? 1);
            TickWorld();
            players = [.. _online.Values];
        }).ConfigureAwait(false);
        foreach (var group in players.Chunk(PlayersPerTickGroup))
            await _thread.Run(() => TickPlayers(group, wasSetBack)).ConfigureAwait(false);
    }

    void TickWorld()
    {
        Work(CloseSilentConnections);
        foreach (var module in Modules) RunHook(module, module.OnWorldTick);
    }

    /// <summary>On Windows, timestamps go on while the machine sleeps. Nobody could send anything then.</summary>
    void CloseSilentConnections()
    {
        long now = Clock.GetTimestamp();
        bool hasSlept = Clock.GetElapsedTime(_tickedAt, now) > LongestTick;
        _tickedAt = now;
        foreach (var connection in _connections)
        {
            if (hasSlept) connection.LastReceivedAt = now;
            else if (Clock.GetElapsedTime(connection.LastReceivedAt, now) > IdleTimeout) connection.Close();
        }
    }

    void TickPlayers(Player[] players, bool wasSetBack)
    {
        foreach (var player in players.Where(player => FindOnline(player.Id) == player))
        {
            foreach (var module in Modules)
            {
                if (wasSetBack) RunHook(module, () => module.LimitWaits(player));
                RunHook(module, () => module.OnTick(player));
            }
        }
    }

    /// <summary>A module that fails doesn't stop the others.</summary>
    void RunHook(Module module, Action hook)
    {
        try
        {
            Work(hook);
        }
        catch (Exception e)
        {
            Log.Exception(e, $"The tick of {module.GetType().Name}");
        }
    }

    /// <inheritdoc cref="KeyValueStore.StartBackups"/>
    public void StartBackups(params Action[] others) => _store.StartBackups(others);

    public void Dispose()
    {
        _ticks.Dispose();
        _thread.Dispose();
        _store.Dispose();
    }
}
