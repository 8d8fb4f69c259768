/*
 * Logs an account in over HTTP and then speaks the game's binary protocol over TCP. Create does
 * the whole sequence and hands out a client that is ready for requests. Send packs requests into
 * frames, Read takes one message off the stream, and Ask joins the two. Sending and reading have
 * separate buffers, which is what lets one task do each at the same time.
 */
using System.Net.Sockets;
using NetMsg;
using NetMsg.Gate;
using NetWorkMsg;
using Protocol.HTTP;
using Script.AOT.JsonFormatters;
using Script.AOT.Jsons;

namespace Kelvarin.Bench;

/// <summary>A logged-in connection without a game behind it. One task may send while another reads.</summary>
sealed class LoadClient : IDisposable
{
    /// <summary>
    /// The limit for all requests of one Send together, since they are packed one behind the other
    /// into the same buffer.
    /// </summary>
    const int MaxRequestBytes = 4096;

    readonly TcpClient _client = new() { NoDelay = true };
    readonly byte[] _sent = new byte[MaxRequestBytes], _received = new byte[MessageConst.StreamBufferSize];
    /// <summary>
    /// Set by Create once the connection stands; Read can't be used before that.
    /// </summary>
    BufferedStream _input = null!;

    /// <summary>Registers the account and creates its role.</summary>
    public static async Task<LoadClient> Create(string account, string address, HttpClient web)
    {
        string digest = URL.Digest(account + "geheim");
        await web.GetAsync(new Uri(URL.CreateAccount(address, account, digest, "", "")));
        long time = DateTimeOffset.UtcNow.ToUnixTimeSeconds();
        // The same time goes into the address and into the digest, so it is taken only once. An
        // answer other than LoginSuccess ends in a cast exception.
        var ticket = (LoginSuccess)JsonRecords.Read<ILoginState>(
            await web.GetByteArrayAsync(new Uri(URL.LoginAccount(address, account, time, URL.Digest(time + digest), 0))))!;
        var client = new LoadClient();
        await client._client.ConnectAsync(ticket.Server!.Host!, ticket.Server.Port);
        client._input = new(client._client.GetStream());
        await client.Ask<LoginP>(new LoginQ(ticket.Server.GameId, account, ticket.Time, ticket.Token!));
        await client.Ask<CreateP>(new CreateQ(account, account, Sex.Male));
        return client;
    }

    /// <summary>
    /// The returned task must finish before the next Send, which writes over the same buffer.
    /// </summary>
    public ValueTask Send(params IIdPackable[] requests)
    {
        int size = 0;
        foreach (var request in requests) size += Frame.Write(request, _sent.AsSpan(size));
        return _client.GetStream().WriteAsync(_sent.AsMemory(0, size));
    }

    /// <summary>Sends the requests and skips messages until one of this type arrives.</summary>
    public async Task<T> Ask<T>(params IIdPackable[] requests) where T : class
    {
        await Send(requests);
        // Skipped messages are lost, so Ask mustn't run while another task reads from this client.
        while (true)
            if (await Read() is T reply) return reply;
    }

    public async ValueTask<IUnPackable> Read()
    {
        // Two bytes of head give the length of the body, which then overwrites them in the buffer.
        // If the server closes the connection, ReadExactlyAsync throws.
        await _input.ReadExactlyAsync(_received.AsMemory(0, 2));
        int length = UnPackAuxiliary.ReadHead(_received);
        await _input.ReadExactlyAsync(_received.AsMemory(0, length));
        return Router.Decode(_received.AsSpan(0, length))!.Msg;
    }

    public void Dispose() => _client.Dispose();
}
