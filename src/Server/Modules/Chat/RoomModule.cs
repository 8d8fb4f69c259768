using NetMsg.Chat;

namespace Kelvarin.Server;

/// <summary>Chat rooms: finding, joining and leaving them, and their lines.</summary>
sealed partial class RoomModule : Module
{
    const int MaxPerReply = 50, MaxRecommends = 3;

    RoomDirectory Directory => World.State.Get<RoomDirectory>(0);

    /// <summary>Null if there is no such room, or no longer.</summary>
    public ChatRoom? Find(int roomId) => Stored(roomId) is { Id: not 0, IsDeleted: false } room ? room : null;

    /// <summary>Null unless the room exists and the player is a member.</summary>
    public ChatRoom? FindJoined(Player player, int roomId) => Find(roomId) is { } room && room.Members.Contains(player.Id) ? room : null;

    public List<ChatRoom> JoinedBy(Player player) => [.. player.Get<PlayerChat>().Rooms.Keys.Select(Find).OfType<ChatRoom>()];

    /// <summary>Also returns a deleted room, and an empty one for an unknown id.</summary>
    public ChatRoom Stored(int roomId) => World.State.Get<ChatRoom>(roomId);

    /// <summary>Whether the app's level allows another room. Deleted ones that the player still lists take no place.</summary>
    public bool HasRoomFor(Player player) => JoinedBy(player).Count < World.Module<ChatModule>().LimitsOf(player).GroupsNum;

    public SearchRoomP Search(Player _, SearchRoomQ request)
    {
        int size = Math.Clamp(request.Number, 1, MaxPerReply);
        var page = Directory.Rooms.Where(entry => (int)entry.Type == request.Type).Chunk(size).ElementAtOrDefault(request.Page) ?? [];
        return new([.. page.Select(entry => Stored(entry.Id).ToSearchInfo())]);
    }

    public void PushInfo(Player player, GetRoomInfoQ request)
    {
        if (Find(request.RoomId) is { } room) player.Push(new GetRoomInfoP(room.ToMessage(player.Get<PlayerChat>())));
        else player.Push(new NoticeDeleteRoomP(request.RoomId, Recommends(player, Stored(request.RoomId))));
    }

    public void PushDynamics(Player player, GetRoomDynamicQ request)
    {
        var rooms = request.RoomIds.Distinct().Take(MaxPerReply).Select(Stored).Where(room => room.Id != 0);
        player.Push(new GetRoomDynamicP(request.Tags, [.. rooms.Select(room => room.ToDynamic((RoomDynamicTag)request.Tags.Data))]));
    }

    public JoinRoomP Join(Player player, JoinRoomQ request)
    {
        if (Find(request.RoomId) is not { } room) return new(JoinRoomResult.Invalid);
        if (room.Members.Contains(player.Id)) return new(JoinRoomResult.Again);
        if (room.IsFull || !HasRoomFor(player)) return new(JoinRoomResult.Full);
        World.Module<ChatBotModule>().CatchUp(room);
        AddMember(room, player.Id);
        World.Module<InviteModule>().OnJoined(player, room.Id);
        World.Module<ChatBotModule>().OnJoined(room);
        return new(JoinRoomResult.Success);
    }

    /// <summary>Adds a player or a bot, and tells the other members.</summary>
    public void AddMember(ChatRoom room, long memberId)
    {
        Broadcast(room, new NoticeJoinRoomP(room.Id, memberId));
        room.Members.Add(memberId);
        World.FindPlayer(memberId)?.Get<PlayerChat>().Rooms[room.Id] = World.Now;
    }

    /// <summary>The owner can't leave, and a member only some time after joining.</summary>
    public void Exit(Player player, ExitRoomQ request)
    {
        var joined = player.Get<PlayerChat>().Rooms;
        if (FindJoined(player, request.RoomId) is not { } room)
        {
            ForgetDeleted(player, new(request.RoomId));
            return;
        }
        if (room.Owner == player.Id || !Cooldown.IsOver(joined[room.Id] + Table<ChatCfg>().ExitCooDownlTime, World.Now)) return;
        joined.Remove(room.Id);
        room.Members.Remove(player.Id);
        player.Push(new NoticeExitRoomSuccP(room.Id));
        Broadcast(room, new NoticeExitP(room.Id, player.Id));
    }

    public void ForgetDeleted(Player player, RepDeleteRoomQ request)
    {
        if (Find(request.RoomId) is null && player.Get<PlayerChat>().Rooms.Remove(request.RoomId)) EraseIfUnlisted(Stored(request.RoomId));
    }

    public void Send(Player player, SendRoomMsgQ request)
    {
        string text = PlayerText.Sanitize(request.Content, ChatLimits.Line);
        if (text == "" || FindJoined(player, request.RoomId) is not { } room) return;
        Say(room, player.Id, text);
        World.Module<ChatBotModule>().OnRoomLine(player, room, text);
    }

    /// <summary>Adds a line and pushes it to all members, including its sayer.</summary>
    public void Say(ChatRoom room, long sayerId, string text)
    {
        Append(room, new(sayerId, text, World.Now));
        Broadcast(room, new NoticeRoomMsgP(room.Id, new(room.LineCount, sayerId, text, World.Now)));
    }

    /// <summary>Adds a line without a push; only while no member's client follows the room.</summary>
    public void Append(ChatRoom room, RoomLine line)
    {
        int first = room.FirstLine;
        room.LineCount++;
        if (room.FirstLine > first) World.State.Delete<RoomLinePage>(RoomLinePage.KeyOf(room.Id, first));
        room.OwnerActivity++;
        room.LastLine = new DatedText(line.Text, line.Time).Preview();
        PageOf(room, room.LineCount).Lines.Add(line);
    }

    public GetRoomChatInfoP GetLines(Player player, GetRoomChatInfoQ request)
    {
        var lines = new List<RoomChatInfo>();
        if (FindJoined(player, request.RoomId) is not { } room) return new(lines);
        long last = Math.Min(room.LineCount, Math.Max(1L, request.StartId) + Math.Min(request.Number, MaxPerReply) - 1);
        for (int number = Math.Max(room.FirstLine, request.StartId); number <= last; number++)
        {
            var line = PageOf(room, number).Lines[(number - 1) % RoomLinePage.Size];
            lines.Add(new(number, line.SayerId, line.Text, line.Time));
        }
        return new(lines);
    }

    RoomLinePage PageOf(ChatRoom room, int number) => World.State.Get<RoomLinePage>(RoomLinePage.KeyOf(room.Id, number));

    void Broadcast(ChatRoom room, IIdUnPackable message)
    {
        foreach (long memberId in room.Members) World.FindOnline(memberId)?.Push(message);
    }

    /// <summary>Other members of a deleted room who aren't the player's friends yet; none if the player wasn't a member.</summary>
    static List<long> Recommends(Player player, ChatRoom room) => room.Members.Contains(player.Id)
        ? [.. Enumerable.Reverse(room.Members).Except([player.Id, .. player.Get<PlayerPhone>().Friends]).Take(MaxRecommends)]
        : [];
}
