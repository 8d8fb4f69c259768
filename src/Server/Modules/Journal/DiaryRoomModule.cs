using NetMsg.Journal;

namespace Kelvarin.Server;

/// <summary>The rooms in which readers of the diary see each other, and the bots that walk and talk there.</summary>
sealed class DiaryRoomModule : Module
{
    /// <summary>Half the depth of the streets that can be walked on, in world units, and what bots keep from their ends.</summary>
    const float HalfDepth = 1.6f, Margin = 2;

    /// <summary>How far a bot walks at most without a rest.</summary>
    const float LongestWalk = 6;

    readonly Dictionary<int, DiaryRoom> _rooms = [];
    readonly Dictionary<long, DiaryRoom> _roomOf = [];

    readonly TypedLines _lines = new();
    int _lastId, _botsInArea = 3, _nextTalk;

    ChatBotModule ChatBots => World.Module<ChatBotModule>();

    /// <summary>The player's room, if it is the one that the request names.</summary>
    DiaryRoom? RoomOf(Player player, int roomId) => _roomOf.GetValueOrDefault(player.Id) is { } room && room.Id == roomId ? room : null;

    public void Join(Player player, RequireRoomQ _)
    {
        Leave(player);
        var room = _rooms.Values.FirstOrDefault(room => room.Players.Count() < DiaryRoom.MaxPlayers) ?? Open();
        room.Guests.Add(new(player.Id) { Player = player });
        _roomOf[player.Id] = room;
        player.Push(new RequireRoomP(room.Id));
    }

    public void Exit(Player player, NetMsg.Journal.ExitRoomQ _) => Leave(player);

    public override void OnLogout(Player player) => Leave(player);

    /// <summary>Whatever player a record names, it is the sender who moves.</summary>
    public void Move(Player player, PushSyncDataQ request)
    {
        if (RoomOf(player, request.RoomId) is not { } room) return;
        var guest = room.Guests.Find(guest => guest.Id == player.Id)!;
        switch (request.Data)
        {
            case EnterArea enter when Table<DiaryAreaCfgs>()[enter.AreaId] is not null:
                room.Enter(guest, enter.AreaId, enter.X, enter.Y);
                break;
            case PositionData position when guest.AreaId != 0:
                (guest.X, guest.Y) = (position.X, position.Y);
                room.Tell(guest, new PositionData(guest.Id, guest.X, guest.Y));
                break;
            case StopedData when guest.AreaId != 0:
                room.Tell(guest, new StopedData(guest.Id));
                break;
        }
    }

    public void Say(Player player, NetMsg.Journal.SendChatQ request)
    {
        if (RoomOf(player, request.RoomId) is not { } room) return;
        string line = PlayerText.Sanitize(request.Info, ChatLimits.Line);
        if (line == "") return;
        room.Say(player.Id, line);
        _nextTalk = Math.Max(_nextTalk, World.Now + ChatBotModule.QuietTime);
        var intent = ChatBots.Hear((player.Id, 0), line);
        if (!intent.IsUrgent && _lines.Any(room.Id)) return;
        if (World.Random.Shuffled(room.Bots).FirstOrDefault() is { } bot)
            ChatBots.AnswerIn(_lines, room.Id, Bots.Find(bot.Id)!, intent, line);
    }

    DiaryRoom Open()
    {
        var room = _rooms[++_lastId] = new(_lastId);
        Invite(room);
        return room;
    }

    /// <summary>Fills the areas with bots, as far as there are any. Those who are online come first.</summary>
    void Invite(DiaryRoom room)
    {
        foreach (var bot in room.Bots.ToList())
        {
            room.Leave(bot);
            room.Guests.Remove(bot);
        }
        var bots = new Queue<Bot>(World.Random.Shuffled(Bots.All).OrderByDescending(World.IsOnline));
        foreach (var area in Table<DiaryAreaCfgs>().Table)
        {
            for (int i = 0; i < _botsInArea && bots.TryDequeue(out var bot); i++)
            {
                var guest = new DiaryRoom.Guest(bot.Id) { NextWalk = World.Now + World.Random.Next(1, 5) };
                room.Guests.Add(guest);
                var place = PlaceIn(area, null);
                room.Enter(guest, area.Id, place.X, place.Y);
            }
        }
    }

    void Leave(Player player)
    {
        if (!_roomOf.Remove(player.Id, out var room)) return;
        var guest = room.Guests.Find(guest => guest.Id == player.Id)!;
        room.Leave(guest);
        room.Guests.Remove(guest);
        if (!room.Players.Any()) _rooms.Remove(room.Id);
    }

    public override void OnWorldTick()
    {
        if (_rooms.Count == 0) return;
        int now = World.Now;
        foreach (var room in _rooms.Values)
            foreach (var bot in room.Bots)
                if (bot.NextWalk <= now) Walk(room, bot);

        foreach (var line in _lines.TakeDue(now)) _rooms.GetValueOrDefault(line.RoomId)?.Say(line.BotId, line.Text);
        if (now >= _nextTalk) TalkSomewhere();
    }

    void Walk(DiaryRoom room, DiaryRoom.Guest bot)
    {
        (bot.X, bot.Y) = PlaceIn(Table<DiaryAreaCfgs>()[bot.AreaId]!, bot);
        bot.NextWalk = World.Now + World.Random.Next(3, 10);
        room.Tell(bot, new StopedData(bot.Id), new PositionData(bot.Id, bot.X, bot.Y));
    }

    /// <summary>A point in the area, near the guest if there is one.</summary>
    (int X, int Y) PlaceIn(DiaryAreaCfg area, DiaryRoom.Guest? guest)
    {
        float reach = area.ScanRange.X / 2f - Margin, center = area.ScanCentre.X;
        float from = center - reach, to = center + reach;
        if (guest is not null)
        {
            float x = guest.X / SyncData.Precision;
            (from, to) = (Math.Max(from, x - LongestWalk), Math.Min(to, x + LongestWalk));
        }
        float Between(float low, float high) => low + World.Random.NextSingle() * (high - low);
        return ((int)(Between(from, to) * SyncData.Precision), (int)(Between(-HalfDepth, HalfDepth) * SyncData.Precision));
    }

    void TalkSomewhere()
    {
        _nextTalk = World.Now + World.Random.Next(40, 90);
        if (World.Random.Shuffled(_rooms.Values).FirstOrDefault(room => !_lines.Any(room.Id)) is { } room)
            ChatBots.TalkIn(_lines, room.Id, RoomType.Invalid, room.Bots.Select(guest => Bots.Find(guest.Id)!));
    }

    [Command("sets how many bots walk in each area of the diary")]
    public void DiaryBots(int count)
    {
        _botsInArea = Math.Clamp(count, 0, Bots.All.Count);
        foreach (var room in _rooms.Values) Invite(room);
    }
}
