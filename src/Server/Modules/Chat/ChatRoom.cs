using NetMsg.Chat;

namespace Kelvarin.Server;

/// <summary>A chat room, stored under its id. After it has expired, its name and members remain for those who still list it.</summary>
sealed partial class ChatRoom
{
    public const int MemberLimit = 50;

    /// <summary>Older pages are deleted: an owner can prolong a room for ever.</summary>
    public const int KeptLines = 500 * RoomLinePage.Size;

    /// <summary>0 if there is no room with this id.</summary>
    [Stored] public int Id;
    [Stored] public RoomType Type;
    [Stored] public int Head;
    [Stored] public string Name = "";
    [Stored] public string Describe = "";

    /// <summary>A bit for each of <see cref="ChatCfg.Tags"/>.</summary>
    [Stored] public int Tags;
    [Stored] public long Owner;

    /// <summary>Players and bots, including the owner.</summary>
    [Stored] public List<long> Members = [];

    /// <summary>The server's time at which the room expires.</summary>
    [Stored] public int LifeTime;

    /// <summary>The number of the newest line, which is also the room's total activity.</summary>
    [Stored] public int LineCount;
    [Stored] public DatedText LastLine = new("", 0);

    /// <summary>The number of lines since the owner's day began.</summary>
    [Stored] public int OwnerActivity;
    [Stored] public bool IsDeleted;

    /// <summary>The number of the oldest line that is still stored.</summary>
    public int FirstLine => Math.Max(0, (LineCount - 1) / RoomLinePage.Size * RoomLinePage.Size - KeptLines) + 1;

    public bool IsFull => Members.Count >= MemberLimit;

    public RoomInfo ToMessage(PlayerChat viewer) => new(Id, Head, (int)Type, LineCount, Owner, Name, new(Tags), Describe, Members.Count,
        MemberLimit, LineCount, OwnerActivity, LifeTime, viewer.Rooms.GetValueOrDefault(Id), new(viewer.Claims.GetValueOrDefault(Id)));

    public RoomSearchInfo ToSearchInfo() => new(Id, Head, (int)Type, LifeTime, Name, new(Tags), Describe, Members.Count, MemberLimit);

    public RoomDynamic ToDynamic(RoomDynamicTag tags)
    {
        var numbers = new List<int>();
        if (tags.HasFlag(RoomDynamicTag.Head)) numbers.Add(Head);
        if (tags.HasFlag(RoomDynamicTag.LifeTime)) numbers.Add(LifeTime);
        return new(Id, numbers, tags.HasFlag(RoomDynamicTag.Name) ? [Name] : []);
    }
}

/// <summary>Consecutive lines of a room. Writing a line rewrites one page, however long the history is.</summary>
sealed partial class RoomLinePage
{
    public const int Size = 20;

    [Stored] public List<RoomLine> Lines = [];

    /// <summary>The key of the page that holds the line with this number; numbers start at 1.</summary>
    public static string KeyOf(int roomId, int number) => $"{roomId}/{(number - 1) / Size}";
}

[Stored]
readonly partial record struct RoomLine(long SayerId, string Text, int Time);

/// <summary>The rooms that exist now, oldest first.</summary>
sealed partial class RoomDirectory
{
    [Stored] public int NextId = 1;
    [Stored] public List<RoomEntry> Rooms = [];
}

/// <param name="Id">The room's id.</param>
/// <param name="Type">As in the room.</param>
/// <param name="LifeTime">As in the room.</param>
/// <param name="Seed">The name of the <see cref="RoomSeed"/> of a bot's room; empty for a player's.</param>
[Stored]
readonly partial record struct RoomEntry(int Id, RoomType Type, int LifeTime, string Seed);
