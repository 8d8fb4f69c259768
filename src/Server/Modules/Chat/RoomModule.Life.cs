using NetMsg.Chat;

namespace Kelvarin.Server;

/// <summary>A room that bots keep open: when it expires, a new one like it takes its place.</summary>
/// <param name="Name">Unique among the seeds.</param>
/// <param name="Type">Its tab in the finder.</param>
/// <param name="Head">A row of <see cref="GroupHeadCfgs"/>.</param>
/// <param name="Owner">The row of a bot, from 1.</param>
/// <param name="Tags">Names from <see cref="ChatCfg.Tags"/>.</param>
/// <param name="Describe">Shown in the finder.</param>
sealed record RoomSeed(string Name, RoomType Type, int Head, int Owner, string[] Tags, string Describe);

// How rooms come and go. No request creates one: bots keep the public rooms open, and each player is given one to own.
partial class RoomModule
{
    const int Hour = 3600, Day = 24 * Hour, OwnRoomLife = 7 * Day, LongestLife = 10 * Day;

    /// <summary>The first is the room that new players start in.</summary>
    public static IReadOnlyList<RoomSeed> Seeds { get; } = EmbeddedTable.Read<RoomSeed>("Rooms");

    /// <summary>Deletes the expired rooms and opens the public ones that are missing.</summary>
    public override void OnWorldTick()
    {
        var entries = Directory.Rooms;
        int now = World.Now;
        foreach (var entry in entries.FindAll(entry => entry.LifeTime <= now)) Delete(Stored(entry.Id));
        int latest = now + LongestLife;
        foreach (var entry in entries.FindAll(entry => WrongClock.WasAhead(entry.LifeTime, latest))) SetLifeTime(Stored(entry.Id), latest);
        foreach (var seed in Seeds.ExceptBy(entries.Select(entry => entry.Seed), seed => seed.Name).ToList()) Open(seed);
    }

    public override void OnFirstLogin(Player player)
    {
        OnWorldTick();
        var starters = Directory.Rooms.Where(entry => entry.Seed == Seeds[0].Name && entry.LifeTime > World.Now + 2 * Day);
        var room = starters.Select(entry => Stored(entry.Id)).FirstOrDefault(room => !room.IsFull) ?? Open(Seeds[0]);
        World.Module<ChatBotModule>().CatchUp(room);
        AddMember(room, player.Id);
        // The player didn't choose this room, and may leave it at once.
        player.Get<PlayerChat>().Rooms[room.Id] -= Table<ChatCfg>().ExitCooDownlTime;
    }

    public override void LimitWaits(Player player)
    {
        var joined = player.Get<PlayerChat>().Rooms;
        foreach (int id in joined.Keys) joined[id] = Math.Min(joined[id], World.Now);
    }

    /// <summary>A player whose room has expired gets a new one, if the app's level has a place for it.</summary>
    public override void OnBeforeLogin(Player player)
    {
        var rooms = JoinedBy(player);
        if (!rooms.Exists(room => room.Owner == player.Id) && HasRoomFor(player))
        {
            ForgetFormerOwn(player);
            rooms.Add(OpenOwn(player));
        }
        foreach (var room in rooms) World.Module<ChatBotModule>().CatchUp(room, player.Id);
    }

    /// <summary>
    /// Leaves only the last of the player's own rooms that have expired. Otherwise somebody who plays once a week would find one more in
    /// the list each time, all with the same name.
    /// </summary>
    void ForgetFormerOwn(Player player)
    {
        var expired = player.Get<PlayerChat>().Rooms.Keys.Where(id => Stored(id) is { IsDeleted: true } room && room.Owner == player.Id);
        foreach (int id in expired.Order().SkipLast(1).ToList()) ForgetDeleted(player, new(id));
    }

    /// <summary>The public rooms that have a place left.</summary>
    public IEnumerable<ChatRoom> OpenToAll() =>
        Directory.Rooms.Where(entry => entry.Seed != "").Select(entry => Stored(entry.Id)).Where(room => !room.IsFull);

    ChatRoom Open(RoomSeed seed)
    {
        int life = 4 * Day + World.Random.Next(6 * Day);
        var room = Create(seed.Type, life, seed.Name);
        (room.Name, room.Head, room.Describe, room.Owner) = (seed.Name, seed.Head, seed.Describe, Bots.All[seed.Owner - 1].Id);
        room.Tags = seed.Tags.Sum(tag => 1 << Array.IndexOf(Table<ChatCfg>().Tags, tag));
        room.Members = [.. Bots.Crowd(World.Random, World.Random.Next(6, 18), []).Select(bot => bot.Id).Prepend(room.Owner).Distinct()];
        return room;
    }

    ChatRoom OpenOwn(Player player)
    {
        const string Suffix = "的小屋";
        var room = Create(RoomType.Game, OwnRoomLife, seed: "");
        room.Name = PlayerText.Truncate(player.Role.Name, Table<ChatCfg>().RoomNameLimt.Max - Suffix.Length) + Suffix;
        (room.Head, room.Describe, room.Tags, room.Owner) = (2, "灯亮着，进来坐坐。", 1, player.Id);
        room.Members = [player.Id, .. Bots.Crowd(World.Random, 3, player.Get<PlayerPhone>().Friends).Select(bot => bot.Id)];
        player.Get<PlayerChat>().Rooms[room.Id] = World.Now;
        return room;
    }

    ChatRoom Create(RoomType type, int life, string seed)
    {
        int id = Directory.NextId++;
        var room = Stored(id);
        (room.Id, room.Type, room.LifeTime) = (id, type, World.Now + life);
        Directory.Rooms.Add(new(id, type, room.LifeTime, seed));
        return room;
    }

    void Delete(ChatRoom room)
    {
        room.IsDeleted = true;
        Directory.Rooms.RemoveAll(entry => entry.Id == room.Id);
        for (int number = room.FirstLine; number <= room.LineCount; number += RoomLinePage.Size)
            World.State.Delete<RoomLinePage>(RoomLinePage.KeyOf(room.Id, number));
        foreach (var member in room.Members.Select(World.FindOnline).OfType<Player>())
            member.Push(new NoticeDeleteRoomP(room.Id, Recommends(member, room)));
        EraseIfUnlisted(room);
    }

    /// <summary>A deleted room is kept only for the players who haven't seen yet that it is gone.</summary>
    void EraseIfUnlisted(ChatRoom room)
    {
        if (!room.Members.Exists(id => World.FindPlayer(id)?.Get<PlayerChat>().Rooms.ContainsKey(room.Id) ?? false))
            World.State.Delete<ChatRoom>(room.Id);
    }

    void SetLifeTime(ChatRoom room, int lifeTime)
    {
        room.LifeTime = lifeTime;
        UpdateEntry(room);
        Broadcast(room, new NoticeChgRoomNumOpP(room.Id, RoomNumOption.Time, lifeTime));
    }

    void UpdateEntry(ChatRoom room)
    {
        var entries = Directory.Rooms;
        int index = entries.FindIndex(entry => entry.Id == room.Id);
        entries[index] = entries[index] with { Type = room.Type, LifeTime = room.LifeTime };
    }

    /// <summary>For console commands: the room with this name, preferably one of the player's.</summary>
    public ChatRoom Named(Player player, string name) =>
        JoinedBy(player).Concat(Directory.Rooms.Select(entry => Stored(entry.Id))).FirstOrDefault(room => room.Name == name)
        ?? throw new FormatException($"no room is called \"{name}\"");

    [Command("makes a room expire in some seconds")]
    public void ExpireRoom(Player player, string room, int seconds) => SetLifeTime(Named(player, room), World.Now + seconds);

    [Command("fills a room's free places with bots, and with members who never come online")]
    public void FillRoom(Player player, string room)
    {
        var filled = Named(player, room);
        var ids = Bots.All.Select(bot => bot.Id).Concat(Enumerable.Range(1, ChatRoom.MemberLimit).Select(i => Bots.All[^1].Id + i));
        foreach (long id in ids.Except(filled.Members).Take(ChatRoom.MemberLimit - filled.Members.Count).ToList()) AddMember(filled, id);
    }
}
