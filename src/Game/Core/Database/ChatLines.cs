using NetMsg.Chat;

namespace Kelvarin.Game;

/// <summary>An entry in a room's chat: a line, or a notice that somebody joined or left.</summary>
public interface IRoomChatData;

/// <summary>One line of the chat with a friend.</summary>
public partial class FriendChatData
{
    [Stored] public int Id;
    [Stored] public long PlayerId;
    [Stored] public long FriendId;
    /// <summary>The server's time in seconds.</summary>
    [Stored] public int Time;
    [Stored] public long SayerId;
    [Stored] public string Content = "";
    [Stored] public bool IsNew;

    public FriendChatData() { }

    /// <summary>Creates a line received from the friend.</summary>
    public FriendChatData(long friendId, FriendChatInfo info)
    {
        PlayerId = Database.PlayerId;
        FriendId = SayerId = friendId;
        Time = info.Time;
        Content = info.Info;
    }
}

/// <summary>One line of a room.</summary>
public partial class RoomChatData : IRoomChatData
{
    [Stored] public long PlayerId;
    [Stored] public int RoomId;
    [Stored] public int Number;
    [Stored] public long SayerId;
    [Stored] public int Time;
    [Stored] public string Content = "";
    [Stored] public bool IsNew;

    public RoomChatData() { }

    public RoomChatData(int roomId, RoomChatInfo info)
    {
        PlayerId = Database.PlayerId;
        RoomId = roomId;
        Number = info.Number;
        SayerId = info.PlayerId;
        Time = info.Time;
        Content = info.Content;
    }
}
