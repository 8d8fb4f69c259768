using NetMsg.Card;
using NetMsg.Gate;

namespace Kelvarin.Server;

/// <summary>
/// Everything that happens between the players, on one thread: requests, the passing of time, and commands from the console.
/// </summary>
sealed class GameWorld : IDisposable
{
    /// <summary>Real time without a sign of life (there is a heartbeat every 30 seconds) after which a client counts as gone.</summary>
    static readonly TimeSpan IdleTimeout = TimeSpan.FromSeconds(100);

    readonly KeyValueStore _store;
    readonly GameThread _thread;
    readonly RequestDispatcher _requests;
    readonly Dictionary<long, Player> _online = [];
    readonly HashSet<Connection> _connections = [], _speaking = [], _heard = [];
    readonly Timer _ticks;

    /// <param name="mostBytes">The room that the disk has for it.</param>
    public GameWorld(ITables tables, string folder, TimeProvider clock, long mostBytes = long.MaxValue)
    {
        (Tables, Clock) = (tables, clock);
        _store = new KeyValueStore(folder, mostBytes);
        State = new ServerState(_store);
        Modules = [.. typeof(Module).Assembly.GetTypes().Where(type => type.IsSubclassOf(typeof(Module)) && !type.IsAbstract)
            .OrderBy(type => type.Name, StringComparer.Ordinal).Select(type => (Module)Activator.CreateInstance(type)!)];
        foreach (var module in Modules) module.World = this;
        _requests = new RequestDispatcher(Modules);
        _thread = new GameThread(Commit);
        _ticks = new Timer(_ => _thread.Run(Tick), null, 1000, 1000);
    }

    public ITables Tables { get; }
    public TimeProvider Clock { get; }
    public ServerState State { get; }
    public IReadOnlyList<Module> Modules { get; }
    public IReadOnlyCollection<Player> Online => _online.Values;

    /// <summary>Where a payment is confirmed.</summary>
    public string PayUrl { get; set; } = "";

    /// <summary>The server's clock in whole seconds.</summary>
    public int Now => (int)Clock.GetUtcNow().ToUnixTimeSeconds();

    /// <summary>The number of the day, which changes at this machine's midnight.</summary>
    public int Today => DateOnly.FromDateTime(Clock.GetLocalNow().DateTime).DayNumber;

    public T Module<T>() where T : Module => Modules.OfType<T>().First();

    /// <summary>Does something on the game's thread, wholly or not at all. Ends when it is on the disk, or with what went wrong.</summary>
    public async Task<T> Run<T>(Func<T> work)
    {
        T result = default!;
        await _thread.Run(() => Work(() => result = work())).ConfigureAwait(false);
        return result;
    }

    /// <inheritdoc cref="Run{T}(Func{T})"/>
    public Task Run(Action work) => _thread.Run(() => Work(work));

    /// <summary>Anybody with a role, also while away; null for an id that nobody has.</summary>
    public Player? FindPlayer(long id)
    {
        if (_online.TryGetValue(id, out var player)) return player;
        player = new Player(State, id, null);
        return player.Role.Name == "" ? null : player;
    }

    /// <summary>How somebody looks to others, invented people included; null when there is nobody with this id.</summary>
    public Profile? FindProfile(long id)
    {
        if (Bots.Find(id) is { } person) return person.ProfileAt(Clock.GetLocalNow());
        if (FindPlayer(id) is not { } player) return null;
        var wardrobe = player.Get<PlayerSettings>();
        return new(id, player.Role.Name, wardrobe.Head, wardrobe.Frame, player.IsOnline, player.Role.Idle, TutorialProgress.Base);
    }

    public Task<Connection> Connect() => Run(() =>
    {
        var connection = new Connection(_speaking) { LastReceivedAt = Clock.GetTimestamp() };
        _connections.Add(connection);
        return connection;
    });

    public Task Disconnect(Connection connection) => Run(() =>
    {
        connection.Close();
        _connections.Remove(connection);
        if (connection.Player is { } player) Leave(player);
    });

    /// <summary>
    /// Ends when nobody is online, or after a second: the last requests of a game that is closing may still be on their way.
    /// </summary>
    public async Task WaitForLogouts()
    {
        for (int i = 0; i < 100 && await Run(() => _online.Count > 0); i++) await Task.Delay(10);
    }

    /// <summary>Sends everybody away.</summary>
    public Task DisconnectAll() => Run(() =>
    {
        foreach (var connection in _connections)
        {
            connection.Send(new KickByGmP(""));
            connection.Close();
        }
    });

    /// <summary>From now on this connection speaks for the player; whoever did so before is sent away.</summary>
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

    /// <summary>Answers a request. One that fails is refused and changes nothing.</summary>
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
            Console.Error.WriteLine($"{request.GetType().Name} failed: {e}");
            // Half a login is none.
            if (wasIn) Work(() => Reply(connection, FailureReply.For(request)));
            else Work(connection.Close);
        }
    });

    static void Reply(Connection connection, IIdUnPackable? reply)
    {
        if (reply is not null) connection.Send(reply, isReply: true);
    }

    /// <summary>Gives a reward, whatever its kind. What no module keeps is lost, and told in the log.</summary>
    public void Grant(Player player, CompoundReward reward)
    {
        foreach (var module in Modules)
            if (module.Grant(player, reward)) return;
        Console.Error.WriteLine($"no module keeps rewards of the kind {reward.Type}");
    }

    /// <summary>All or nothing.</summary>
    void Work(Action work)
    {
        try
        {
            work();
            State.Accept();
            foreach (var connection in _speaking) connection.Accept();
        }
        catch
        {
            State.Rollback();
            foreach (var connection in _speaking) connection.Rollback();
            throw;
        }
        finally
        {
            _heard.UnionWith(_speaking);
            _speaking.Clear();
        }
    }

    void Commit()
    {
        try
        {
            State.Commit(key => _online.ContainsKey(key.Number));
            foreach (var connection in _heard) connection.Flush();
        }
        catch (StoreException e)
        {
            Console.Error.WriteLine($"the last changes can't be written, and everybody has to log in again: {e.Message}");
            foreach (var connection in _connections) connection.Abort();
            throw;
        }
        finally
        {
            _heard.Clear();
        }
    }

    void Tick()
    {
        Work(() =>
        {
            foreach (var connection in _connections)
                if (Clock.GetElapsedTime(connection.LastReceivedAt) > IdleTimeout) connection.Close();
        });
        foreach (var player in _online.Values.ToArray())
            foreach (var module in Modules)
            {
                try
                {
                    Work(() => module.OnTick(player));
                }
                catch (Exception e)
                {
                    Console.Error.WriteLine($"{module.GetType().Name} failed for player {player.Id}: {e}");
                }
            }
    }

    public void Dispose()
    {
        _ticks.Dispose();
        _thread.Dispose();
        _store.Dispose();
    }
}
