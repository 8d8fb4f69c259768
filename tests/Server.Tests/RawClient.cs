using System.Net.Sockets;
using NetMsg;
using NetMsg.Gate;
using NetWorkMsg;
using Script.AOT.JsonFormatters;

namespace Kelvarin.Tests;

/// <summary>A client that says what it likes: one connection, without any model behind it.</summary>
public sealed class RawClient : IDisposable
{
    readonly TcpClient _client;
    readonly NetworkStream _stream;
    readonly byte[] _buffer = new byte[MessageConst.StreamBufferSize];

    public RawClient(ServerInfo server)
    {
        _client = new TcpClient(server.Host!, server.Port) { NoDelay = true, ReceiveTimeout = 10_000 };
        _stream = _client.GetStream();
    }

    public LoginResult LogIn(string account, LoginSuccess ticket) =>
        Request(new LoginQ(ticket.Server!.GameId, account, ticket.Time, ticket.Token!)).Result;

    public void Send(IIdPackable request) => _stream.Write(_buffer, 0, Frame.Write(request, _buffer));

    public void Send(byte[] bytes) => _stream.Write(bytes);

    /// <summary>Sends a request and reads on until its reply.</summary>
    public TReply Request<TReply>(IServerCallbackable<TReply> request) where TReply : class, IIdUnPackable
    {
        Send(request);
        return Read<TReply>();
    }

    public T Read<T>() where T : class
    {
        while (true)
            if (Read() is T wanted) return wanted;
    }

    /// <summary>The next message; throws when the server has hung up.</summary>
    public IUnPackable Read()
    {
        _stream.ReadExactly(_buffer, 0, 2);
        int length = UnPackAuxiliary.ReadHead(_buffer);
        _stream.ReadExactly(_buffer, 0, length);
        return Router.Decode(_buffer.AsSpan(0, length))!.Msg;
    }

    public void Dispose() => _client.Dispose();
}
