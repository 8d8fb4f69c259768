using Kelvarin.Server;
using NetMsg.Chat;
using NetMsg.Phone;

namespace Kelvarin.Tests;

/// <summary>Friends, rooms and posts between players who send whatever they like.</summary>
public sealed class ChatTests : IDisposable
{
    readonly TestServer _server = new();
    readonly ChatPeer _ann, _bob, _eve;

    public ChatTests()
    {
        _server.Command("presence offline");
        (_ann, _bob, _eve) = (new(_server, "ann1"), new(_server, "bob1"), new(_server, "eve1"));
    }

    [Fact]
    public void Only_the_player_who_was_asked_can_answer_a_friend_request()
    {
        Assert.Equal(AddContactR.NotExists, _ann.Request(new AddContactQ(_ann.Id)).Result);
        Assert.Equal(AddContactR.NotExists, _ann.Request(new AddContactQ(3)).Result);
        int id = _ann.Request(new AddContactQ(_bob.Id)).InvitedId;
        Assert.Equal(AddContactR.Again, _ann.Request(new AddContactQ(_bob.Id)).Result);
        Assert.Equal(_ann.Id, _bob.Pushes<NoticeInviteP>().Single().Info.PlayerId);

        Assert.Equal(AddContactReqResult.Invalid, _eve.Request(new RepAddContactRepQ(id, _ann.Id, true)).Result);
        Assert.Equal(AddContactReqResult.Invalid, _ann.Request(new RepAddContactRepQ(id, _bob.Id, true)).Result);
        Assert.Equal(AddContactReqResult.Invalid, _bob.Request(new RepAddContactRepQ(id, _eve.Id, true)).Result);
        Assert.Equal(SendChatInfoResult.NotFriend, _ann.Request(new SendChatInfoQ(_bob.Id, "在吗")).Result);

        Assert.Equal(AddContactReqResult.Success, _bob.Request(new RepAddContactRepQ(id, _ann.Id, true)).Result);
        Assert.True(_ann.Pushes<NoticeRepAddP>().Single().Accept);
        Assert.Equal(AddContactR.Already, _bob.Request(new AddContactQ(_ann.Id)).Result);

        Assert.Equal(DeleteContactR.Success, _bob.Request(new DeleteContactQ(ContactType.Contacts, _ann.Id)).Result);
        Assert.Equal(_bob.Id, _ann.Pushes<NoticeBeDeleteP>().Single().PlayerId);
        Assert.DoesNotContain(_bob.Id, _ann.Request(new GetPhoneQ()).Friends);

        // Both ask, and one answer settles both requests.
        _ann.Send(new InviterInfoAckQ([id]));
        id = _ann.Request(new AddContactQ(_bob.Id)).InvitedId;
        int back = _bob.Request(new AddContactQ(_ann.Id)).InvitedId;
        Assert.Equal(AddContactReqResult.Success, _bob.Request(new RepAddContactRepQ(id, _ann.Id, true)).Result);
        Assert.Equal((back, true), _bob.Pushes<NoticeRepAddP>().Select(push => (push.InvitedId, push.Accept)).Single());
        var invites = _ann.Request(new GetInviteInfoQ(0, 20, 0)).InviteInfos;
        Assert.Equal([id], invites.Where(i => i.PlayerId == _bob.Id).Select(i => i.InvitedId));

        _bob.Request(new DeleteContactQ(ContactType.Contacts, _ann.Id));
        _bob.Request(new AddBlackListQ(_ann.Id));
        Assert.Equal(AddContactR.InBlackList, _ann.Request(new AddContactQ(_bob.Id)).Result);
        Assert.Equal(SendChatInfoResult.InBlack, _ann.Request(new SendChatInfoQ(_bob.Id, "在吗")).Result);
    }

    [Fact]
    public void Waiting_lines_reach_only_their_recipient_however_many_and_long_they_are()
    {
        const int Count = 530;
        _ann.Befriend(_bob);
        _bob.LogOut();
        for (int i = 0; i < Count; i++)
            Assert.Equal(SendChatInfoResult.Success, _ann.Request(new SendChatInfoQ(_bob.Id, $"{i:000}" + new string('龙', 5000))).Result);
        Assert.Empty(_eve.Request(new GetFriendOfflineChatInfoQ(_ann.Id)).Infos);
        _eve.Send(new GetFriendOfflineChatAckQ(_ann.Id));

        // An acknowledgement without a fetch, and a fetch without an acknowledgement, lose nothing.
        _bob.LogInAgain();
        _bob.Send(new GetFriendOfflineChatAckQ(_ann.Id));
        _bob.Request(new GetFriendOfflineChatInfoQ(_ann.Id));
        _server.Restart();
        _bob.LogInAgain();
        var lines = FetchAll();
        Assert.Equal(Enumerable.Range(0, Count).Select(i => $"{i:000}"), lines.Select(line => line.Info[..3]));
        Assert.All(lines, line => Assert.Equal(Rules.ChatLimits.Line, line.Info.Length));
        _bob.LogInAgain();
        Assert.Empty(FetchAll());
    }

    /// <summary>Bob fetches what Ann wrote in his absence, and acknowledges each page.</summary>
    List<FriendChatInfo> FetchAll()
    {
        var lines = new List<FriendChatInfo>();
        while (_bob.Request(new GetFriendOfflineChatInfoQ(_ann.Id)).Infos is [_, ..] page)
        {
            lines.AddRange(page);
            _bob.Send(new GetFriendOfflineChatAckQ(_ann.Id));
        }
        return lines;
    }

    [Fact]
    public void Lines_from_before_there_were_pages_come_first_and_nothing_remains_of_an_acknowledged_one()
    {
        _ann.Befriend(_bob);
        _bob.LogOut();
        var world = _server.Services.World;
        _server.Run(() => world.FindPlayer(_bob.Id)!.Get<PlayerInbox>().Lines =
            [.. Enumerable.Range(0, 30).Select(i => new InboxLine { SenderId = _ann.Id, Text = $"{i}", Time = world.Now })]);
        for (int i = 30; i < 50; i++) _ann.Request(new SendChatInfoQ(_bob.Id, $"{i}"));

        // Pushes are acknowledged while the older lines still wait.
        _bob.LogInAgain();
        for (int i = 0; i < 25; i++)
        {
            _ann.Request(new SendChatInfoQ(_bob.Id, "推送"));
            _bob.Send(new GetFriendOfflineChatAckQ(_ann.Id));
        }
        _bob.LogOut();
        _ann.Request(new SendChatInfoQ(_bob.Id, "50"));
        _bob.LogInAgain();
        Assert.Equal(Enumerable.Range(0, 51).Select(i => $"{i}"), FetchAll().Select(line => line.Info));
        _server.Run(() =>
        {
            Assert.DoesNotContain(_ann.Id, world.FindPlayer(_bob.Id)!.Get<PlayerInbox>().Senders.Keys);
            Assert.All(Enumerable.Range(1, 76),
                number => Assert.Empty(world.State.Get<InboxPage>(InboxPage.KeyOf(_bob.Id, _ann.Id, number)).Lines));
        });
    }

    [Fact]
    public void A_pushed_line_is_kept_until_it_is_acknowledged_however_long_the_heartbeats_go_on()
    {
        _ann.Befriend(_bob);
        _ann.Request(new SendChatInfoQ(_bob.Id, "存好了"));
        _ann.Request(new SendChatInfoQ(_bob.Id, "还没存"));
        _bob.Send(new GetFriendOfflineChatAckQ(_ann.Id));
        _server.Clock.Wait(TimeSpan.FromSeconds(30));
        Assert.Equal(2, _bob.Pushes<NoticeChatInfoP>().Count);
        _server.Tick();
        _bob.LogInAgain();
        Assert.Equal("还没存", _bob.Request(new GetFriendOfflineChatInfoQ(_ann.Id)).Infos.Single().Info);
    }

    [Fact]
    public void A_room_keeps_only_its_newest_lines_and_leaves_nothing_behind()
    {
        var (world, id) = (_server.Services.World, _ann.OwnRoom);
        var rooms = world.Module<RoomModule>();
        _server.Run(() =>
        {
            var room = rooms.Stored(id);
            while (room.LineCount < ChatRoom.KeptLines + 45) rooms.Append(room, new(_ann.Id, "嗯", world.Now));
        });
        Assert.Equal([41, 42, 43, 44, 45], _ann.Request(new GetRoomChatInfoQ(id, 26, 20)).Infos.Select(line => line.Number));
        Assert.Empty(_ann.Request(new GetRoomChatInfoQ(id, 21, 20)).Infos);

        _bob.Request(new JoinRoomQ(id));
        _server.Command("expireroom ann1 ann1的小屋 0");
        _server.Tick();
        foreach (var (member, remainingId) in new[] { (_ann, id), (_bob, 0) })
        {
            member.Send(new RepDeleteRoomQ(id));
            member.Request(new GetChatInfoQ());
            _server.Run(() => Assert.Equal(remainingId, rooms.Stored(id).Id));
        }
        _server.Run(() => Assert.All(Enumerable.Range(1, ChatRoom.KeptLines + 45),
            number => Assert.Empty(world.State.Get<RoomLinePage>(RoomLinePage.KeyOf(id, number)).Lines)));
    }

    [Theory]
    [InlineData("<size=900>大</size>", "＜size=900>大＜/size>")]
    [InlineData("你个笨蛋，系统升级了", "你个**，系统升级了")]
    [InlineData("\u202e反\n转\0𠮷", "反转𠮷")]
    [InlineData(" \u200b ", null)]
    public void Room_lines_are_sanitized(string sent, string? shown)
    {
        _ann.Send(new SendRoomMsgQ(_ann.StartRoom, sent));
        Assert.Equal(shown, _ann.Pushes<NoticeRoomMsgP>().SingleOrDefault()?.Info.Content);
    }

    [Fact]
    public void Only_members_write_and_read_in_a_room()
    {
        int room = _ann.OwnRoom, before = _ann.RoomInfo(room).MessageId;
        _eve.Send(new SendRoomMsgQ(room, "混进来"));
        _ann.Send(new SendRoomMsgQ(room, "悄悄话"));
        Assert.Equal(before + 1, _ann.Pushes<NoticeRoomMsgP>().Single().Info.Number);
        Assert.Empty(_eve.Pushes<NoticeRoomMsgP>());
        Assert.Empty(_eve.Request(new GetRoomChatInfoQ(room, 1, 20)).Infos);
        Assert.Equal(0, _eve.Request(new InviteInRoomQ(_bob.Id, room)).InvitedId);
        Assert.Equal(GetActivityRewardR.NotMember, _eve.Request(new GetActivityRewardQ(room, 1)).Result);

        Assert.Equal(JoinRoomResult.Success, _bob.Request(new JoinRoomQ(room)).Result);
        Assert.Equal(JoinRoomResult.Again, _bob.Request(new JoinRoomQ(room)).Result);
        for (int i = 0; i < 45; i++) _bob.Send(new SendRoomMsgQ(room, $"{i}"));
        Assert.Equal(45, _bob.Pushes<NoticeRoomMsgP>().Count);
        _server.Restart();
        _bob.LogInAgain();
        Assert.Equal(Enumerable.Range(15, 20), _bob.Request(new GetRoomChatInfoQ(room, 15, 20)).Infos.Select(line => line.Number));
        Assert.Empty(_bob.Request(new GetRoomChatInfoQ(room, int.MaxValue, int.MaxValue)).Infos);

        // Leaving has to wait; afterwards the history is closed again.
        _bob.Send(new ExitRoomQ(room));
        Assert.Empty(_bob.Pushes<NoticeExitRoomSuccP>());
        _server.Clock.Advance(TimeSpan.FromMinutes(11));
        _bob.Send(new ExitRoomQ(room));
        Assert.Single(_bob.Pushes<NoticeExitRoomSuccP>());
        Assert.Empty(_bob.Request(new GetRoomChatInfoQ(room, 1, 20)).Infos);
    }

    [Fact]
    public void Only_the_owner_changes_a_room_and_only_to_valid_values()
    {
        int room = _ann.OwnRoom;
        _bob.Request(new JoinRoomQ(room));
        Assert.Equal(ChgStrOptionResult.NoPower, _bob.Request(new ChangeRoomStrOptionQ(room, RoomStrOption.Name, "我的了")).Result);
        Assert.Equal(ChgRoomNumOptionR.NoPower, _bob.Request(new ChangeRoomNumOptionQ(room, RoomNumOption.Head, 3)).Result);
        Assert.Equal(BuyTimeResult.NoPower, _bob.Request(new BuyTimeQ(room)).Result);
        foreach (string name in (string[])["短", "   ", new('长', 11)])
            Assert.Equal(ChgStrOptionResult.InvalidValue, _ann.Request(new ChangeRoomStrOptionQ(room, RoomStrOption.Name, name)).Result);
        (RoomNumOption, int)[] invalid =
        [
            (RoomNumOption.Time, int.MaxValue), (RoomNumOption.Head, 0), (RoomNumOption.Head, 99), (RoomNumOption.Type, 0),
            (RoomNumOption.Type, 7), (RoomNumOption.Tags, 0b1111), (RoomNumOption.Tags, int.MinValue), ((RoomNumOption)9, 1),
        ];
        foreach (var (option, value) in invalid)
            Assert.Equal(ChgRoomNumOptionR.NoPower, _ann.Request(new ChangeRoomNumOptionQ(room, option, value)).Result);
        Assert.Empty(_bob.Pushes<NoticeChgRoomNumOpP>());

        _ann.Request(new ChangeRoomStrOptionQ(room, RoomStrOption.Name, "新名字"));
        _ann.Request(new ChangeRoomNumOptionQ(room, RoomNumOption.Type, 2));
        Assert.Equal("新名字", _bob.Pushes<NoticeChgRoomStrOpP>().Single().Value);
        Assert.Contains(_eve.Request(new SearchRoomQ(2, 10, 0)).Rooms, found => found.Name == "新名字");

        Assert.Equal(BuyTimeResult.NotInByTime, _ann.Request(new BuyTimeQ(room)).Result);
        _server.Command("expireroom ann1 新名字 3600");
        int end = _ann.RoomInfo(room).LifeTime, diamonds = _ann.Info.Diamond;
        Assert.Equal(BuyTimeResult.Success, _ann.Request(new BuyTimeQ(room)).Result);
        _ann.LogInAgain();
        Assert.Equal((end + 259_200, diamonds - 30), (_ann.RoomInfo(room).LifeTime, _ann.Info.Diamond));
    }

    [Fact]
    public void An_expired_room_is_closed_for_good_and_replaced()
    {
        int room = _ann.StartRoom;
        _bob.LogOut();
        _server.Command("expireroom ann1 新手村茶馆 0");
        Assert.Contains(_eve.Id, _ann.AwaitPushes<NoticeDeleteRoomP>().Single().Recommends);
        _ann.Send(new SendRoomMsgQ(room, "还有人吗"));
        Assert.Empty(_ann.Pushes<NoticeRoomMsgP>());
        Assert.Empty(_ann.Request(new GetRoomChatInfoQ(room, 1, 20)).Infos);
        Assert.Equal(JoinRoomResult.Invalid, _ann.Request(new JoinRoomQ(room)).Result);
        Assert.NotEqual(room, _ann.Request(new SearchRoomQ(5, 10, 0)).Rooms.Single(found => found.Name == "新手村茶馆").RoomId);

        // Whoever was away finds it in the list, until having seen that it is gone.
        _bob.LogInAgain();
        Assert.Contains(room, _bob.Request(new GetChatInfoQ()).Rooms);
        _bob.Send(new GetRoomInfoQ(room));
        Assert.Single(_bob.Pushes<NoticeDeleteRoomP>());
        _bob.Send(new RepDeleteRoomQ(room));
        _bob.Send(new RepDeleteRoomQ(_bob.OwnRoom));
        Assert.Equal([_bob.OwnRoom], _bob.Request(new GetChatInfoQ()).Rooms);
    }

    [Fact]
    public void A_new_player_can_join_two_more_rooms_unless_they_are_full()
    {
        var rooms = Enumerable.Range(1, 6).Select(type => _ann.Request(new SearchRoomQ(type, 10, 0)).Rooms[^1]).ToList();
        _server.Command($"fillroom ann1 {rooms[0].Name}");
        Assert.Equal([JoinRoomResult.Full, JoinRoomResult.Success, JoinRoomResult.Success, JoinRoomResult.Full],
            rooms.Take(4).Select(room => _ann.Request(new JoinRoomQ(room.RoomId)).Result).ToList());

        // An expired room leaves its place at once, and the next login fills it with a new one.
        _server.Command("expireroom ann1 ann1的小屋 0");
        _server.Tick();
        _ann.LogInAgain();
        Assert.Equal(5, _ann.Request(new GetChatInfoQ()).Rooms.Count);

        // So does the next, and only the last own room that has expired is still listed.
        int last = _ann.Request(new GetChatInfoQ()).Rooms.Max();
        _server.Command("expireroom ann1 ann1的小屋 0");
        _server.Tick();
        _ann.LogInAgain();
        var listed = _ann.Request(new GetChatInfoQ()).Rooms;
        Assert.Equal((5, true), (listed.Count, listed.Contains(last)));
    }

    [Fact]
    public void Rewards_posts_and_shots_are_limited_each_day()
    {
        int room = _ann.StartRoom;
        _server.Command("stamina ann1 0");
        Assert.Equal(GetActivityRewardR.NoReward, _ann.Request(new GetActivityRewardQ(room, 1)).Result);
        _ann.Send(new SendRoomMsgQ(room, "第十句"));
        Assert.Equal(GetActivityRewardR.Success, _ann.Request(new GetActivityRewardQ(room, 1)).Result);
        foreach (int level in (int[])[int.MinValue, 0, 2, 33])
            Assert.Equal(GetActivityRewardR.NoReward, _ann.Request(new GetActivityRewardQ(room, level)).Result);
        _ann.Send(new ExitRoomQ(room));
        _ann.Request(new JoinRoomQ(room));
        Assert.Equal(GetActivityRewardR.Again, _ann.Request(new GetActivityRewardQ(room, 1)).Result);

        _ann.Befriend(_bob);
        for (int i = 0; i < 5; i++) _ann.Send(new SendFriendCircleQ($"动态{i}"));
        _ann.Send(new LaunchBarrageQ(new(99, "怪泡泡")));
        _ann.Send(new LaunchBarrageQ(new(1, "好泡泡")));
        var won = Enumerable.Range(0, 5).Select(_ => _ann.Request(new HitRewardQ()).Diamond).ToList();
        Assert.Equal([true, true, true, false, false], won.Select(diamonds => diamonds > 0));
        Assert.Equal(["动态2", "动态1", "动态0"], PostsOfAnn(_bob));
        Assert.Empty(PostsOfAnn(_eve));
        var barrages = _eve.Request(new GetBarrageQ()).Barrages.ConvertAll(barrage => barrage.Barrage);
        Assert.Equal((true, false), (barrages.Contains("好泡泡"), barrages.Contains("怪泡泡")));

        int before = _ann.Info.Diamond;
        _ann.LogInAgain();
        Assert.Equal((5 + 3 * 3, before + won.Sum()), (_ann.Info.Stamina, _ann.Info.Diamond));
        _server.Command("day ann1");
        Assert.Equal(2, _ann.AwaitPushes<OnDayRefreshP>().Count);
        var today = _ann.Request(new GetChatInfoQ());
        Assert.Equal((5, 3), (today.BarrageCount, today.CircleTimes));
        Assert.Equal(GetActivityRewardR.Success, _ann.Request(new GetActivityRewardQ(room, 1)).Result);

        IEnumerable<string> PostsOfAnn(ChatPeer reader) => reader.Request(new GetFriendCircleQ(int.MaxValue, 0, 50)).Infos
            .Where(post => post.PlayerId == _ann.Id).Select(post => post.Content);
    }

    public void Dispose()
    {
        foreach (var peer in (ChatPeer[])[_ann, _bob, _eve]) peer.Dispose();
        _server.Dispose();
    }
}
