using System.Collections.Concurrent;
using System.Net.Sockets;
using NetMsg.Gate;
using Script.AOT.JsonFormatters;

namespace Kelvarin.Game;

public enum ClientState { WaitConnect, Connecting, Connected, Disposed }

/// <summary>Connection events. They are raised on any thread, and handlers must not block on another thread.</summary>
public enum ClientEvent { Connecting, ConnectSuccess, ConnectFailed, Lost }

/// <summary>
/// One connection to the game server. A failed attempt can be retried with the same client; after a loss or <see cref="Close"/> a new
/// client is needed. A loss is raised once and changes nothing else: the owner closes the client.
/// </summary>
public sealed class Client(Action<ClientEvent> raise)
{
    const float _heartTime = 30;
    static readonly HeartQ _heart = new();

    /// <summary>After a close the server has this long to read the last requests.</summary>
    static readonly TimeSpan _farewell = TimeSpan.FromSeconds(5);

    /// <summary>Opens the socket to a server. Scripts replace it to simulate a slow network.</summary>
    public static Func<ServerInfo, Task<Socket>> Open { get => _open.Value; set => _open.Value = value; }
    static readonly WorldLocal<Func<ServerInfo, Task<Socket>>> _open = new(() => OpenSocket);

    readonly Lock _lock = new();
    readonly ConcurrentQueue<ServerMsgInfo> _serverMsg = new();
    readonly TimerValueRef _heartTimer = new();
    volatile ClientState _state;
    Socket? _socket;
    Sender? _sender;
    volatile bool _isLost;

    public ClientState State => _state;

    /// <summary>The connection has broken. Messages that arrived before are still dispatched.</summary>
    public bool IsLost => _isLost;

    /// <summary>Does nothing unless the client is waiting to connect.</summary>
    public void Connect(ServerInfo info)
    {
        if (Move(ClientState.WaitConnect, ClientState.Connecting, ClientEvent.Connecting)) _ = ConnectAsync(info);
    }

    /// <summary>Changes the state and raises its event. Returns false, without an event, if the client was closed meanwhile.</summary>
    bool Move(ClientState from, ClientState to, ClientEvent told)
    {
        lock (_lock)
        {
            if (_state != from) return false;
            _state = to;
            raise(told);
            return true;
        }
    }

    /// <summary>Connects at once; the default of <see cref="Open"/>.</summary>
    public static async Task<Socket> OpenSocket(ServerInfo info)
    {
        // Each attempt has a socket of its own: one that failed cannot connect any more.
        var socket = new Socket(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);
        try
        {
            socket.NoDelay = true;
            socket.SetSocketOption(SocketOptionLevel.Socket, SocketOptionName.KeepAlive, true);
            await socket.ConnectAsync(info.Host!, info.Port).ConfigureAwait(false);
            return socket;
        }
        catch
        {
            socket.Dispose();
            throw;
        }
    }

    async Task ConnectAsync(ServerInfo info)
    {
        Socket socket;
        try
        {
            socket = await Open(info).ConfigureAwait(false);
        }
        catch (Exception e)
        {
            if (Move(ClientState.Connecting, ClientState.WaitConnect, ClientEvent.ConnectFailed)) Log.Warning($"连接异常:{e}");
            return;
        }
        lock (_lock)
        {
            if (_state != ClientState.Connecting)
            {
                socket.Dispose();
                return;
            }
            (_socket, _sender) = (socket, new(socket, e => Lose($"end send error {e}")));
            // The first heartbeat goes ahead of everything else: without its reply the game has no clock.
            _sender.Send(_heart);
            _heartTimer.Set(TimerManager.AddTimer(_heartTime, () => Send(_heart), cycle: true, mainThread: false));
            Move(ClientState.Connecting, ClientState.Connected, ClientEvent.ConnectSuccess);
        }
        await ReceiveAsync(socket).ConfigureAwait(false);
    }

    async Task ReceiveAsync(Socket socket)
    {
        var receiver = new Receiver(_serverMsg.Enqueue);
        try
        {
            while (await socket.ReceiveAsync(receiver.Room).ConfigureAwait(false) is > 0 and var count)
                if (_state != ClientState.Disposed) receiver.Take(count);
            Lose(null);
        }
        catch (Exception e)
        {
            Lose($"end recv error {e}");
        }
    }

    void Lose(string? error)
    {
        lock (_lock)
        {
            if (_state == ClientState.Disposed || _isLost) return;
            _isLost = true;
            _heartTimer.Stop();
            raise(ClientEvent.Lost);
        }
        if (error is not null) Log.Warning(error);
    }

    /// <summary>
    /// Serializes and sends a request; later changes to the object have no effect. Thread-safe. Returns false when the request was dropped:
    /// there is no connection, or it cannot be packed.
    /// </summary>
    public bool Send(IIdPackable msg) => _state == ClientState.Connected && _sender!.Send(msg);

    /// <summary>Dispatches received messages in order, including those that arrive during the call. Main thread, once a frame.</summary>
    public void Dispatch(Action<ServerMsgInfo> handler)
    {
        // A handler may close this client.
        while (_state == ClientState.Connected && _serverMsg.TryDequeue(out var info)) handler(info);
    }

    /// <summary>Queued requests are still sent; no further events are raised.</summary>
    public void Close()
    {
        lock (_lock)
        {
            _state = ClientState.Disposed;
            _heartTimer.Stop();
            if (_socket is not { } socket) return;
            _socket = null;
            _sender!.Finish();
            // Disposing now would reset the connection, and with it what the server has received but not read yet. The game itself may be
            // over by then, so the wait doesn't keep it in memory.
            using (ExecutionContext.SuppressFlow()) Task.Delay(_farewell).ContinueWith(_ => socket.Dispose(), TaskScheduler.Default);
        }
    }
}
