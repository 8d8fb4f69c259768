using NetMsg.Chat;
using NetMsg.Gate;
using NetMsg.Phone;
using NetMsg.Player;
using NetWorkMsg;
using Script.AOT.JsonFormatters;

namespace Kelvarin.Tests;

/// <summary>A new player on a raw connection, for the chat's tests.</summary>
public sealed class ChatPeer : IDisposable
{
    readonly TestServer _server;
    readonly string _account;
    readonly List<IUnPackable> _pushes = [];
    RawClient _line;

    public ChatPeer(TestServer server, string account)
    {
        (_server, _account) = (server, account);
        _line = server.LogInNewPlayer(account);
        Info = _line.Read<LoginInfoP>();
        var rooms = Request(new GetChatInfoQ()).Rooms;
        (StartRoom, OwnRoom) = (rooms[0], rooms[1]);
        Pushes<IUnPackable>();
    }

    /// <summary>From the latest login.</summary>
    public LoginInfoP Info { get; private set; }
    public long Id => Info.PlayerId;
    public int StartRoom { get; }
    public int OwnRoom { get; }

    public void Send(IIdPackable request) => _line.Send(request);

    /// <summary>Other messages that arrive meanwhile are kept for <see cref="Pushes{T}"/>.</summary>
    public TReply Request<TReply>(IServerCallbackable<TReply> request) where TReply : class, IIdUnPackable
    {
        _line.Send(request);
        while (true)
        {
            var message = _line.Read();
            if (message is TReply reply) return reply;
            _pushes.Add(message);
        }
    }

    /// <summary>Takes the pushes of this type that the server has sent so far, after it has handled all of this peer's requests.</summary>
    public List<T> Pushes<T>()
    {
        Request(new HeartQ());
        List<T> wanted = [.. _pushes.OfType<T>()];
        _pushes.RemoveAll(push => push is T);
        return wanted;
    }

    /// <summary>Waits for pushes that the server's next ticks bring.</summary>
    public List<T> AwaitPushes<T>()
    {
        for (long end = Environment.TickCount64 + 20_000; ; Thread.Sleep(50))
        {
            if (Pushes<T>() is [_, ..] pushes) return pushes;
            Assert.True(Environment.TickCount64 < end, $"no {typeof(T).Name} came");
        }
    }

    public RoomInfo RoomInfo(int roomId)
    {
        Send(new GetRoomInfoQ(roomId));
        return Pushes<GetRoomInfoP>().Single().Info!;
    }

    public void Befriend(ChatPeer other)
    {
        int id = Request(new AddContactQ(other.Id)).InvitedId;
        Assert.Equal(AddContactReqResult.Success, other.Request(new RepAddContactRepQ(id, Id, true)).Result);
    }

    public void LogInAgain()
    {
        _line.Dispose();
        var ticket = (LoginSuccess)_server.SignIn(_account, "geheim");
        _line = new(ticket.Server!);
        Assert.Equal(LoginResult.Success, _line.LogIn(_account, ticket));
        Info = _line.Read<LoginInfoP>();
        _pushes.Clear();
    }

    /// <summary>Returns once the server knows that the player has left.</summary>
    public void LogOut()
    {
        Send(new UnLoginQ());
        Assert.ThrowsAny<IOException>(_line.Read<LoginP>);
    }

    public void Dispose() => _line.Dispose();
}
