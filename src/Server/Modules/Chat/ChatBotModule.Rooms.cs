namespace Kelvarin.Server;

// The bots in rooms. They talk only where a player could read it.
partial class ChatBotModule
{
    /// <summary>Seconds after somebody's line in which bots begin no talk of their own.</summary>
    public const int QuietTime = 45;

    const int AbsenceTime = 2 * Hour;

    readonly TypedLines _roomLines = new();

    public override void OnWorldTick()
    {
        foreach (var line in _roomLines.TakeDue(World.Now))
        {
            if (Rooms.Find(line.RoomId) is not { } room) continue;
            Rooms.Say(room, line.BotId, line.Text);
            OnSaid((0, room.Id), line.Text);
        }
    }

    /// <summary>A player has written in a room. While other players are there, the bots leave the talking to them.</summary>
    public void OnRoomLine(Player player, ChatRoom room, string text)
    {
        var intent = Hear((0, room.Id), text);
        if (!intent.IsUrgent && (IsTalking(room) || HasOnlinePlayer(room, exceptId: player.Id))) return;
        if (Pick(intent.IsGrave ? BotsIn(room) : BotsIn(room).Where(World.IsOnline)) is not { } bot) return;
        AnswerIn(_roomLines, room.Id, bot, intent, text);
    }

    /// <summary>A bot begins to type its answer to a line in a room.</summary>
    public void AnswerIn(TypedLines lines, int roomId, Bot bot, Intent intent, string text)
    {
        string answer = Answer(bot, intent, text);
        if (intent.IsUrgent) lines.AddUrgent(roomId, bot, answer, World.Now + UrgentDelay);
        else lines.Add(roomId, bot, answer, World.Now + TypingTime(answer));
    }

    public void OnJoined(ChatRoom room)
    {
        if (!IsTalking(room) && Pick(BotsIn(room).Where(World.IsOnline)) is { } bot) Type(room, bot, Draw(bot, Topic.Welcome), In(1, 3));
    }

    /// <summary>Adds what the bots said while no player was there.</summary>
    /// <param name="room">The room that a player is about to see.</param>
    /// <param name="arrivingId">A member who is logging in, and whose client doesn't follow the room yet.</param>
    public void CatchUp(ChatRoom room, long arrivingId = 0)
    {
        if (!HasPassed(AbsenceTime, room.LastLine) || HasOnlinePlayer(room, arrivingId)) return;
        int talks = room.LineCount == 0 && Bots.Find(room.Owner) is not null ? 3 : 1;
        for (int left = talks; left > 0; left--)
        {
            int time = World.Now - left * 30 * Minute + World.Random.Next(20 * Minute);
            int hour = World.Clock.GetLocalNow().AddSeconds(time - World.Now).Hour;
            foreach (var (bot, text) in DrawTalk(room.Type, BotsIn(room).Where(member => member.IsOnlineAt(hour))))
                Rooms.Append(room, new(bot.Id, text, time += 10 + TypingTime(text)));
        }
    }

    void TalkInSomeRoom(Player player)
    {
        var quiet = Rooms.JoinedBy(player).Where(room => HasPassed(QuietTime, room.LastLine) && !IsTalking(room));
        if (Pick(quiet.Where(room => BotsIn(room).Count(World.IsOnline) > 1)) is { } room)
            TalkIn(_roomLines, room.Id, room.Type, BotsIn(room).Where(World.IsOnline));
    }

    /// <summary>Two bots begin to type a talk in a room.</summary>
    public void TalkIn(TypedLines lines, int roomId, RoomType type, IEnumerable<Bot> speakers)
    {
        int due = World.Now;
        foreach (var (bot, text) in DrawTalk(type, speakers))
        {
            due += TypingTime(text);
            lines.Add(roomId, bot, text, due);
            due += World.Random.Next(2, 6);
        }
    }

    /// <summary>One bot says the first and the last line, another the second. Empty if there aren't two.</summary>
    IEnumerable<(Bot Bot, string Text)> DrawTalk(RoomType type, IEnumerable<Bot> speakers)
    {
        if (World.Random.Shuffled(speakers) is not [var first, var second, ..]) return [];
        var talk = Decks.Draw(World.Random, "talks", BotTexts.Talks, talk => talk.Type == RoomType.Invalid || talk.Type == type);
        return talk.Lines.Select((text, i) => (i % 2 == 0 ? first : second, text));
    }

    void Type(ChatRoom room, Bot bot, string text, int start) => _roomLines.Add(room.Id, bot, text, start + TypingTime(text));

    /// <summary>A bot joins a room and says hello. Returns false if the room is full or gone.</summary>
    bool Enter(int roomId, long botId)
    {
        if (Rooms.Find(roomId) is not { } room) return false;
        if (room.Members.Contains(botId)) return true;
        if (room.IsFull) return false;
        Rooms.AddMember(room, botId);
        var bot = Bots.Find(botId)!;
        Type(room, bot, Draw(bot, Topic.Arrival), In(1, 3));
        return true;
    }

    bool IsTalking(ChatRoom room) => _roomLines.Any(room.Id);

    bool HasOnlinePlayer(ChatRoom room, long exceptId) => room.Members.Exists(id => id != exceptId && World.FindOnline(id) is not null);

    static IEnumerable<Bot> BotsIn(ChatRoom room) => room.Members.Select(Bots.Find).OfType<Bot>();
}
