using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using System.Threading.Channels;
using Script.AOT.JsonFormatters;

namespace Kelvarin.Desktop.Drive;

/// <summary>Delays the messages between a game and its server in both directions, and the end of their connection too.</summary>
/// <param name="delay">In real time, whatever the speed of the game's clock.</param>
sealed class SlowNetwork(TimeSpan delay) : IDisposable
{
    /// <summary>How long <see cref="Dispose"/> waits for a server that takes no more.</summary>
    static readonly TimeSpan _patience = TimeSpan.FromSeconds(5);

    readonly List<Task> _requests = [];

    /// <summary>Returns the game's end of a connection to this server. The rest runs on the thread pool, also between frames.</summary>
    public Task<Socket> Connect(ServerInfo info) => Task.Run(() => OpenRelay(info));

    async Task<Socket> OpenRelay(ServerInfo info)
    {
        var server = await Game.Client.OpenSocket(info);
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        var game = await Game.Client.OpenSocket(new() { Host = "127.0.0.1", Port = ((IPEndPoint)listener.LocalEndpoint).Port });
        var relay = await listener.AcceptSocketAsync();
        relay.NoDelay = true;
        var requests = Forward(relay, server);
        lock (_requests) _requests.Add(requests);
        _ = Task.WhenAll(requests, Forward(server, relay)).ContinueWith(_ =>
        {
            relay.Dispose();
            server.Dispose();
        }, TaskScheduler.Default);
        return game;
    }

    /// <summary>Waits until everything that the game sent before it closed has arrived.</summary>
    public void Dispose()
    {
        lock (_requests) Task.WaitAll([.. _requests], delay + _patience);
    }

    async Task Forward(Socket from, Socket to)
    {
        var underway = Channel.CreateUnbounded<(long SentAt, byte[] Bytes)>();
        _ = Receive(from, underway.Writer);
        try
        {
            await foreach (var (sentAt, bytes) in underway.Reader.ReadAllAsync())
            {
                var rest = delay - Stopwatch.GetElapsedTime(sentAt);
                if (rest > TimeSpan.Zero) await Task.Delay(rest);
                for (int sent = 0; sent < bytes.Length;) sent += await to.SendAsync(bytes.AsMemory(sent));
            }
            to.Shutdown(SocketShutdown.Send);
        }
        catch (SocketException)
        {
            // The receiver is gone, which the other direction tells the sender.
        }
    }

    /// <summary>Ends with an empty entry, so that the end of the connection is delayed too.</summary>
    static async Task Receive(Socket from, ChannelWriter<(long SentAt, byte[] Bytes)> underway)
    {
        byte[] buffer = new byte[1 << 16];
        int count;
        do
        {
            try
            {
                count = await from.ReceiveAsync(buffer);
            }
            catch (SocketException)
            {
                count = 0;
            }
            underway.TryWrite((Stopwatch.GetTimestamp(), buffer[..count]));
        }
        while (count > 0);
        underway.Complete();
    }
}
