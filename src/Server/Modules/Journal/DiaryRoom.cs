using NetMsg.Journal;

namespace Kelvarin.Server;

/// <summary>A room of players who read the diary at the same time. It exists only in memory.</summary>
sealed class DiaryRoom(int id)
{
    public const int MaxPlayers = 12;

    /// <summary>Somebody in the room: a player, or a bot that walks about.</summary>
    public sealed class Guest(long id)
    {
        public long Id => id;

        /// <summary>Null for a bot.</summary>
        public Player? Player { get; init; }

        /// <summary>0 before the first area.</summary>
        public int AreaId { get; set; }

        public int X { get; set; }
        public int Y { get; set; }

        /// <summary>When a bot next sets off.</summary>
        public int NextWalk { get; set; }

        public EnterArea ToEntry() => new(id, AreaId, X, Y);
    }

    public int Id => id;
    public List<Guest> Guests { get; } = [];
    public IEnumerable<Guest> Players => Guests.Where(guest => guest.Player is not null);
    public IEnumerable<Guest> Bots => Guests.Where(guest => guest.Player is null);

    /// <summary>The guest moves to an area, or is put elsewhere in the same one. Each side learns of the other.</summary>
    public void Enter(Guest guest, int areaId, int x, int y)
    {
        Leave(guest);
        (guest.AreaId, guest.X, guest.Y) = (areaId, x, y);
        Tell(guest, guest.ToEntry());
        var others = Guests.Where(other => other != guest && other.AreaId == areaId).Select(SyncData (other) => other.ToEntry()).ToList();
        if (others.Count > 0) guest.Player?.Push(new SyncDiaryRoomP(areaId, others));
    }

    /// <summary>Those left behind see the guest go.</summary>
    public void Leave(Guest guest)
    {
        if (guest.AreaId != 0) Tell(guest, new ExitData(guest.Id));
        guest.AreaId = 0;
    }

    /// <summary>Tells the other players in the guest's area what it did.</summary>
    /// <param name="actions">The newest first.</param>
    public void Tell(Guest guest, params List<SyncData> actions)
    {
        foreach (var other in Players)
            if (other != guest && other.AreaId == guest.AreaId) other.Player!.Push(new SyncDiaryRoomP(guest.AreaId, actions));
    }

    /// <summary>Everybody hears it, the speaker too.</summary>
    public void Say(long speakerId, string line)
    {
        foreach (var guest in Players) guest.Player!.Push(new NoticeChatP(speakerId, line));
    }
}
