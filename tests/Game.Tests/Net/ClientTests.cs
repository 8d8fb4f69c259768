using System.Net;
using System.Net.Sockets;
using Kelvarin.Game;
using NetMsg;
using NetMsg.Chat;
using NetMsg.Gate;
using NetMsg.Player;
using NetWorkMsg;
using Script.AOT.JsonFormatters;

namespace Kelvarin.Tests;

public sealed class ClientTests : IDisposable
{
    static readonly TimeSpan _patience = TimeSpan.FromSeconds(20);

    readonly TcpListener _server = new(IPAddress.Loopback, 0);
    readonly List<ClientEvent> _events = [];
    readonly Client _client;

    public ClientTests()
    {
        _server.Start();
        _client = NewClient();
    }

    Client NewClient() => new(e => { lock (_events) _events.Add(e); });

    ServerInfo Address => new() { Host = "localhost", Port = ((IPEndPoint)_server.LocalEndpoint).Port };

    async Task<NetworkStream> ConnectAsync()
    {
        _client.Connect(Address);
        var stream = new NetworkStream(await _server.AcceptSocketAsync(), ownsSocket: true);
        await Until(() => _client.State == ClientState.Connected);
        return stream;
    }

    static async Task Until(Func<bool> reached)
    {
        for (var end = DateTime.UtcNow + _patience; !reached(); await Task.Delay(2))
            Assert.True(DateTime.UtcNow < end, "it never came to that");
    }

    Task Told(params ClientEvent[] events) => Until(() => { lock (_events) return _events.SequenceEqual(events); });

    static async Task<byte[]> ReadFrame(Stream stream)
    {
        byte[] head = new byte[2];
        await stream.ReadExactlyAsync(head);
        byte[] body = new byte[UnPackAuxiliary.ReadHead(head)];
        await stream.ReadExactlyAsync(body);
        return body;
    }

    /// <summary>The first thing sent is a heartbeat; then whole frames come, each thread's own in the order of its calls.</summary>
    [Fact]
    public async Task Requests_of_many_threads_arrive_whole_and_in_order()
    {
        const int Threads = 6, Each = 400;
        using var stream = await ConnectAsync();
        Assert.Equal([0], await ReadFrame(stream));
        var sending = Enumerable.Range(0, Threads).Select(t => Task.Run(() =>
        {
            var message = new SendRoomMsgQ();
            for (int i = 0; i < Each; i++)
            {
                // The object is used again at once: what was handed over must not change.
                (message.RoomId, message.Content) = (t, new((char)('a' + i % 26), i % 97 == 0 ? 30_000 : i % 50));
                Assert.True(_client.Send(message));
            }
        })).ToArray();
        int[] next = new int[Threads];
        for (int i = 0; i < Threads * Each; i++)
        {
            var message = (SendRoomMsgQ)Router.DecodeRequest(await ReadFrame(stream))!.Msg;
            int number = next[message.RoomId]++;
            Assert.Equal(new((char)('a' + number % 26), number % 97 == 0 ? 30_000 : number % 50), message.Content);
        }
        await Task.WhenAll(sending);
    }

    [Fact]
    public async Task A_request_that_cannot_be_packed_harms_no_other()
    {
        using var stream = await ConnectAsync();
        Assert.False(_client.Send(new ChangeNameQ(new('a', 70_000))));
        Assert.False(_client.Send(new ChangeNameQ(null!)));
        Assert.True(_client.Send(new ChangeNameQ("b")));
        await ReadFrame(stream);
        Assert.Equal([0x92, 1, 1, (byte)'b'], await ReadFrame(stream));
    }

    [Fact]
    public async Task Messages_come_in_order_and_a_closing_server_is_told_once()
    {
        using var stream = await ConnectAsync();
        byte[] bytes = [.. Frames.Of(new HeartP(7)), 0, 2, 0xFF, 0x7F, .. Frames.Of(new NoticeRoomMsgP(1, new(2, 3, "hi", 4)))];
        for (int i = 0; i < bytes.Length; i += 3)
        {
            await stream.WriteAsync(bytes.AsMemory(i, Math.Min(3, bytes.Length - i)));
            await Task.Delay(1);
        }
        var received = new List<ServerMsgInfo>();
        await Until(() =>
        {
            _client.Dispatch(received.Add);
            return received.Count == 2;
        });
        Assert.Equal(7, Assert.IsType<HeartP>(received[0].Msg).TimeStamp);
        Assert.Equal("hi", Assert.IsType<NoticeRoomMsgP>(received[1].Msg).Info.Content);

        stream.Close();
        await Told(ClientEvent.Connecting, ClientEvent.ConnectSuccess, ClientEvent.Lost);
        for (int i = 0; i < 5; i++)
        {
            _client.Send(new HeartQ());
            await Task.Delay(5);
        }
        Assert.Equal(3, _events.Count);
    }

    [Theory]
    [InlineData(new byte[] { 0, 2, 33, 200, 0 })] // a voice longer than its frame
    [InlineData(new byte[] { 0xFF, 0xFF, 0 })] // a frame longer than any buffer
    [InlineData(new byte[] { 0, 0, 0 })] // a body without an id
    public async Task Malformed_bytes_end_the_connection(byte[] bytes)
    {
        using var stream = await ConnectAsync();
        await stream.WriteAsync(bytes);
        await Told(ClientEvent.Connecting, ClientEvent.ConnectSuccess, ClientEvent.Lost);
    }

    [Fact]
    public async Task After_a_close_the_last_request_still_arrives_and_nothing_is_told()
    {
        using var stream = await ConnectAsync();
        Assert.Equal([0], await ReadFrame(stream));
        await stream.WriteAsync(Frames.Of(new HeartP(1)));
        _client.Send(new UnLoginQ());
        _client.Close();
        Assert.Equal([3], await ReadFrame(stream));
        Assert.False(_client.Send(new UnLoginQ()));
        await Task.Delay(50);
        Assert.Equal([ClientEvent.Connecting, ClientEvent.ConnectSuccess], _events);
        Assert.Equal(ClientState.Disposed, _client.State);
    }

    [Fact]
    public async Task A_failed_attempt_can_be_repeated()
    {
        var address = Address;
        _server.Stop();
        Assert.False(_client.Send(new UnLoginQ()));
        _client.Connect(address);
        await Told(ClientEvent.Connecting, ClientEvent.ConnectFailed);
        _server.Start();
        address.Port = Address.Port;
        _client.Connect(address);
        _client.Connect(address);
        await Told(ClientEvent.Connecting, ClientEvent.ConnectFailed, ClientEvent.Connecting, ClientEvent.ConnectSuccess);
    }

    public void Dispose()
    {
        _client.Close();
        _server.Dispose();
    }
}
