using Kelvarin.Game;
using Kelvarin.Server;
using Logics.Gates;
using NetMsg.App;
using NetMsg.Chat;
using NetMsg.Gate;
using NetMsg.Phone;
using Script.AOT.JsonFormatters;

namespace Kelvarin.Tests;

/// <summary>The client's chat model and its local history, against the real server.</summary>
public sealed class ChatModelTests : IDisposable
{
    readonly TestServer _server = new();
    readonly HeadlessClient _phone = new();
    readonly ChatPeer _bob;
    readonly long _id;

    public ChatModelTests()
    {
        _server.Command("presence offline");
        _bob = new(_server, "bob1");
        _server.Register("ann1", "geheim");
        HeadlessClient.LogIn("ann1", (LoginSuccess)_server.SignIn("ann1", "geheim"), "ann1");
        _server.Command("befriend ann1 bob1");
        _id = HeadlessClient.Player.PlayerId;
    }

    static Chat Chat => HeadlessClient.Player.Chat;

    [Fact]
    public void Friend_lines_stay_in_order_and_are_neither_lost_nor_doubled()
    {
        HeadlessClient.Wait(() => Chat.SendChatInfoAsync(_bob.Id, "0"));
        BobWrites("1");
        HeadlessClient.Until(() => Chat.GetFriendChatInfosCount(_bob.Id) == 2);

        // "2" dies with the connection, and "3" is written in the player's absence.
        BobWrites("2");
        Gate.Close();
        _server.Restart();
        _bob.LogInAgain();
        BobWrites("3");

        // A login in which a new line arrives, but the conversation isn't opened.
        LogIn();
        BobWrites("4");
        HeadlessClient.Until(() => Chat.GetFriendChatInfosCount(_bob.Id) == 1);
        for (int login = 0; login < 2; login++)
        {
            LogIn();
            BobWrites($"{5 + login}");
            HeadlessClient.Until(() => Chat.GetFriendChatInfosCount(_bob.Id) == 1);
            HeadlessClient.Wait(() => Chat.RefreshFriendChatInfos(_bob.Id, isDragEnd: true));
            Assert.Equal(Enumerable.Range(0, 6 + login).Select(number => $"{number}"),
                Enumerable.Range(0, Chat.GetFriendChatInfosCount(_bob.Id)).Select(i => Chat.GetFriendChatInfoByIndex(_bob.Id, i)!.Content));
        }
    }

    [Fact]
    public void More_than_a_page_of_repeated_and_new_lines_is_merged_in_order()
    {
        // The player stored the first 120 lines, but the acknowledgements never reached the server.
        Gate.Close();
        for (int i = 0; i < 230; i++) _bob.Request(new SendChatInfoQ(_id, $"{i / 3}"));
        List<DatedText> waiting = [];
        _server.Run(() => waiting = [.. Enumerable.Range(1, 230).Select(number =>
            _server.Services.World.State.Get<InboxPage>(InboxPage.KeyOf(_id, _bob.Id, number)).Lines[number])]);
        LogIn();
        foreach (var line in waiting.Take(120)) Database.SaveFriendChatInfos(new(_bob.Id, new(line.Text, line.Time)));
        BobWrites("最新");
        HeadlessClient.Until(() => Chat.GetFriendChatInfosCount(_bob.Id) == 1);
        for (int login = 0; login < 2; login++, LogIn())
        {
            HeadlessClient.Wait(() => Chat.RefreshFriendChatInfos(_bob.Id, isDragEnd: true));
            Assert.Equal([.. waiting.Select(line => line.Text), "最新"],
                Database.GetFriendChatInfos(_bob.Id, 0, 1000).Select(line => line.Content).Reverse());
        }
    }

    [Fact]
    public void A_rooms_history_is_paged_without_gaps_from_the_table_and_the_server()
    {
        int room = _bob.StartRoom;
        BobFills(5);
        HeadlessClient.Until(() => Chat.GetRoomChatInfosCount(room) == 5);
        Gate.Close();
        BobFills(50);
        LogIn();

        // Two screens ask at once.
        _ = Chat.RefreshRoomChatInfosOpen(room);
        HeadlessClient.Wait(() => Chat.RefreshRoomChatInfosOpen(room));
        Assert.Equal(20, Chat.GetRoomChatInfosCount(room));
        ReadToStart();

        // A list that begins with a marker, and a table that is ahead of the server.
        LogIn();
        _server.Command("roomjoin ann1 林小满 新手村茶馆");
        _bob.Send(new ExitRoomQ(room));
        HeadlessClient.Until(() => Chat.GetRoomChatInfosCount(room) == 1);
        ReadToStart();
        LogIn();
        Database.SaveRoomChatInfos(new(room, new(999, _bob.Id, "前世", 0)));
        HeadlessClient.Wait(() => Chat.RefreshRoomChatInfosOpen(room));
        ReadToStart();

        void BobFills(int count)
        {
            for (int i = 0; i < count; i++) _bob.Send(new SendRoomMsgQ(room, "嗯"));
            _bob.Request(new HeartQ());
        }

        void ReadToStart()
        {
            for (int i = 0; i < 6; i++) HeadlessClient.Wait(() => Chat.RefreshRoomChatInfosDrag(room));
            var entries = Enumerable.Range(0, Chat.GetRoomChatInfosCount(room)).Select(i => Chat.GetRoomChatData(room, i));
            int last = HeadlessClient.Wait(() => Chat.GetRoomInfoAsync(room))!.MessageId;
            Assert.Equal(Enumerable.Range(1, last), entries.OfType<RoomChatData>().Select(line => line.Number));
        }
    }

    [Fact]
    public void A_conversation_stays_unread_over_logins_until_it_was_opened()
    {
        var (friend, room) = ((ChatType.Friend, _bob.Id), (ChatType.Room, _bob.StartRoom));
        HashSet<long> both = [_bob.Id, _bob.StartRoom];
        Assert.DoesNotContain(_bob.StartRoom, Unread());

        // Pushed, but not opened.
        BobWritesToBoth();
        HeadlessClient.Until(() => both.IsSubsetOf(Unread()));
        LogIn();
        Assert.Subset(Unread(), both);
        Chat.MarkRead(friend);
        Chat.MarkRead(room);
        LogIn();
        Assert.DoesNotContain(Unread(), both.Contains);

        // The player's own line is the newest; then some come while the player is away.
        HeadlessClient.Wait(() => Chat.SendChatInfoAsync(_bob.Id, "嗯"));
        LogIn();
        Assert.DoesNotContain(_bob.Id, Unread());
        Gate.Close();
        BobWritesToBoth();
        LogIn();
        Assert.Subset(Unread(), both);

        // The red dot is only about what the player hasn't seen, even in the list.
        Chat.MarkAllSeen();
        BobWrites("到家了");
        HeadlessClient.Until(HasDot);
        Chat.MarkRead(friend);
        Assert.False(HasDot());
        Assert.Contains(_bob.StartRoom, Unread());

        static bool HasDot() => Notifier.CheckNotice(AppType.Chat, ChatNotice.FriendLine);

        void BobWritesToBoth()
        {
            BobWrites("在吗");
            _bob.Send(new SendRoomMsgQ(_bob.StartRoom, "有人吗"));
            _bob.Request(new HeartQ());
        }
    }

    [Fact]
    public void An_evening_with_a_clock_that_is_ahead_hides_no_later_lines()
    {
        var error = TimeSpan.FromDays(365);
        _server.Clock.Advance(error);
        LogIn();
        HeadlessClient.Wait(() => Chat.SendChatInfoAsync(_bob.Id, "嗯"));
        _server.Clock.Advance(-error);
        LogIn();
        Assert.DoesNotContain(_bob.Id, Unread());
        Gate.Close();
        BobWrites("在吗");
        LogIn();
        Assert.Contains(_bob.Id, Unread());
        HeadlessClient.Wait(() => Chat.RefreshFriendChatInfos(_bob.Id, isDragEnd: true));
        Assert.Equal(["嗯", "在吗"], Enumerable.Range(0, 2).Select(i => Chat.GetFriendChatInfoByIndex(_bob.Id, i)!.Content));
    }

    /// <summary>A clock without a battery starts there.</summary>
    [Fact]
    public void An_evening_with_a_clock_that_is_years_behind_marks_nothing_as_read()
    {
        HeadlessClient.Wait(() => Chat.SendChatInfoAsync(_bob.Id, "嗯"));
        BobWrites("在吗");
        HeadlessClient.Until(() => Unread().Contains(_bob.Id));
        var error = TimeSpan.FromDays(9000);
        _server.Clock.Advance(-error);
        LogIn();
        Assert.Contains(_bob.Id, Unread());
        _server.Clock.Advance(error);
        LogIn();
        Assert.Contains(_bob.Id, Unread());
    }

    [Fact]
    public void Who_deletes_the_player_leaves_the_recent_contacts_though_no_list_of_friends_was_opened()
    {
        BobWrites("在吗");
        HeadlessClient.Until(() => Unread().Contains(_bob.Id));
        _bob.Request(new DeleteContactQ(ContactType.Contacts, _id));
        HeadlessClient.Until(() => !Unread().Contains(_bob.Id));
    }

    [Fact]
    public void A_line_without_an_answer_returns_before_what_was_typed_since()
    {
        var (friend, room) = (Chat.DraftOf((ChatType.Friend, _bob.Id)), Chat.DraftOf((ChatType.Room, _bob.StartRoom)));
        HeadlessClient.Wait(() => Chat.SendChatInfoAsync(_bob.Id, "到了"));
        // In a slow frame, tasks start in the next one.
        Thread.Sleep(40);
        _ = Chat.SendChatInfoAsync(_bob.Id, "一");
        _ = Chat.SendChatInfoAsync(_bob.Id, "#emoji_003");
        _ = Chat.SendChatInfoAsync(_bob.Id, "二");
        Chat.SendRoomMsgReq(_bob.StartRoom, "三");
        HeadlessClient.Player.Drafts[friend] = "还在写";
        LogIn();
        Assert.Equal(("一 二 还在写", "三"), (HeadlessClient.Player.Drafts[friend], HeadlessClient.Player.Drafts[room]));

        // It is saved before the player leaves.
        HeadlessClient.Player.Drafts[friend] = "写完了";
        HeadlessClient.Until(() => Database.GetDraft(friend)?.Text == "写完了");
        Chat.DeleteFriendChatRecord(_bob.Id);
        LogIn();
        Assert.Equal("", HeadlessClient.Player.Drafts[friend]);
    }

    [Fact]
    public void A_talk_that_moves_to_the_same_node_of_another_graph_is_there_after_a_new_login()
    {
        const int caller = 6;
        var talk = HeadlessClient.Wait(() => Chat.GetNpcChatInfos(caller))!;
        talk.NodeId = 3;
        talk.Tree = "call_2";
        talk.NodeId = 3;
        LogIn();
        talk = HeadlessClient.Wait(() => Chat.GetNpcChatInfos(caller))!;
        Assert.Equal(("call_2", 3), (talk.Tree, talk.NodeId));
    }

    static HashSet<long> Unread() =>
        [.. HeadlessClient.Wait(Chat.GetRecentChatInfosAsync).Where(Chat.IsUnread).Select(contact => contact.Id)];

    void BobWrites(string text)
    {
        _server.Clock.Advance(TimeSpan.FromSeconds(5));
        Assert.Equal(SendChatInfoResult.Success, _bob.Request(new SendChatInfoQ(_id, text)).Result);
    }

    void LogIn()
    {
        Gate.Close();
        HeadlessClient.LogIn("ann1", (LoginSuccess)_server.SignIn("ann1", "geheim"));
    }

    public void Dispose()
    {
        _bob.Dispose();
        _phone.Dispose();
        _server.Dispose();
    }
}
