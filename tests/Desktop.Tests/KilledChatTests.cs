using Kelvarin.Game;
using Kelvarin.Tests;
using Logics.Gates;
using NetMsg.Chat;
using NetMsg.Gate;
using NetMsg.Phone;
using NetMsg.Player;

namespace Kelvarin.Desktop.Tests;

/// <summary>A friend writes to the game's own client, in private and in a room, while the services are killed again and again.</summary>
public sealed class KilledChatTests : IDisposable
{
    const string Reader = "reader", Writer = "writer";

    readonly HeadlessClient _phone = new();
    readonly ServicesProcess _services = new();

    /// <summary>The lines are rising numbers; these are the ones that the server has confirmed to the writer.</summary>
    readonly List<int> _confirmed = [];
    int _sent;

    static Chat Chat => HeadlessClient.Player.Chat;

    [Fact, Trait("soak", "killed-chat")]
    public void No_confirmed_line_is_lost_doubled_or_out_of_order()
    {
        var (readerId, writerId, room) = MakeFriends();
        var dice = new Random(Soak.Seed);
        for (int i = 0; i < Soak.Count(3, 60); i++)
        {
            using var writer = LogInWriter();
            int before = _confirmed.Count;
            var writing = Task.Run(() => WriteUntilKilled(writer, readerId, room), TestContext.Current.CancellationToken);
            HeadlessClient.Until(() => _confirmed.Count > before);
            // In some logins the reader opens the conversations, so that the kill may also fall into their synchronization.
            if (dice.Next(2) == 0)
            {
                _ = Chat.RefreshFriendChatInfos(writerId, isDragEnd: true);
                _ = Chat.RefreshRoomChatInfosDrag(room);
            }
            long end = Environment.TickCount64 + dice.Next(1, 150);
            HeadlessClient.Until(() => Environment.TickCount64 > end);
            _services.Restart();
            Gate.Close();
            HeadlessClient.Until(() => writing.IsCompleted);
            // Lines of different logins are ordered by their time, which counts whole seconds.
            _services.AwaitNextSecond();
            HeadlessClient.LogIn(Reader, _services.SignIn(Reader));
        }

        HeadlessClient.Wait(() => Chat.RefreshFriendChatInfos(writerId, isDragEnd: true));
        Check(Database.GetFriendChatInfos(writerId, 0, _sent + 1).Select(line => line.Content).Reverse());
        HeadlessClient.Wait(() => Chat.RefreshRoomChatInfosOpen(room));
        for (int page = 0; page <= _sent; page++) HeadlessClient.Wait(() => Chat.RefreshRoomChatInfosDrag(room));
        var entries = Enumerable.Range(0, Chat.GetRoomChatInfosCount(room)).Select(i => Chat.GetRoomChatData(room, i));
        Check(entries.OfType<RoomChatData>().Where(line => line.SayerId == writerId).Select(line => line.Content));
    }

    void Check(IEnumerable<string> history)
    {
        var numbers = history.Select(int.Parse).ToList();
        Assert.Empty(_confirmed.Except(numbers));
        Assert.Equal(numbers.Distinct().Order(), numbers);
    }

    (long ReaderId, long WriterId, int Room) MakeFriends()
    {
        _services.Register(Reader);
        _services.Register(Writer);
        HeadlessClient.LogIn(Reader, _services.SignIn(Reader), Reader);
        using var writer = LogInWriter();
        var (readerId, writerId) = (HeadlessClient.Player.PlayerId, writer.Read<LoginInfoP>().PlayerId);
        int invite = HeadlessClient.Wait(() => HeadlessClient.Player.Phone.RequestAddContactAsync(writerId)).InvitedId;
        Assert.Equal(AddContactReqResult.Success, writer.Request(new RepAddContactRepQ(invite, readerId, true)).Result);
        return (readerId, writerId, writer.Request(new GetChatInfoQ()).Rooms[0]);
    }

    RawClient LogInWriter()
    {
        var ticket = _services.SignIn(Writer);
        var writer = new RawClient(ticket.Server!);
        if (writer.LogIn(Writer, ticket) == LoginResult.NotExists) writer.Send(new CreateQ(Writer, Writer, Sex.Female));
        return writer;
    }

    void WriteUntilKilled(RawClient writer, long readerId, int room)
    {
        try
        {
            // The pause keeps a long run below the number of lines that a room keeps.
            for (; ; Thread.Sleep(1))
            {
                writer.Send(new SendRoomMsgQ(room, $"{++_sent}"));
                if (writer.Request(new SendChatInfoQ(readerId, $"{_sent}")).Result == SendChatInfoResult.Success) _confirmed.Add(_sent);
            }
        }
        catch (IOException)
        {
            // The services are dead.
        }
    }

    public void Dispose()
    {
        _phone.Dispose();
        _services.Dispose();
    }
}
