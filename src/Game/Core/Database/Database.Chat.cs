namespace Kelvarin.Game;

public static partial class Database
{
    static string FriendTable(long friendId) => $"FriendChatData-{PlayerId}-{friendId}";
    static string RoomTable(int roomId) => $"RoomChatData-{PlayerId}-{roomId}";

    /// <summary>Returns a page of the chat with a friend, newest first, skipping the <paramref name="offset"/> newest lines.</summary>
    public static List<FriendChatData> GetFriendChatInfos(long friendId, int offset, int num) =>
        Read<FriendChatData>(Instance.Newest(FriendTable(friendId), offset, num));

    public static bool SaveFriendChatInfos(FriendChatData chatData) => Write(trans => SaveFriendChatInfos(trans, chatData));

    /// <summary>Stores the line under its chat's next sequence number.</summary>
    public static void SaveFriendChatInfos(StoreTransaction transaction, FriendChatData chatData)
    {
        string table = FriendTable(chatData.FriendId);
        chatData.Id = (int)transaction.NextNumber(table);
        transaction.Put(table, chatData.Id, DatabaseHelper.Serialize(chatData));
    }

    public static void DeleteFriendChatInfo(StoreTransaction transaction, FriendChatData chatData) =>
        transaction.Delete(FriendTable(chatData.FriendId), chatData.Id);

    public static bool DeleteFriendChatInfos(long friendId) => Write(trans => trans.Drop(FriendTable(friendId)));

    /// <summary>The number of the newest stored line; 0 for none.</summary>
    public static int GetRoomChatInfoLastId(int roomId) => (int)(Instance.LargestKey(RoomTable(roomId))?.Number ?? 0);

    /// <summary>
    /// Returns those of the <paramref name="num"/> lines up to <paramref name="maxMsgNum"/> that are stored, newest first.
    /// </summary>
    public static List<RoomChatData> GetRoomChatInfos(int roomId, int maxMsgNum, int num)
    {
        var rows = Instance.Range(RoomTable(roomId), (long)maxMsgNum - num + 1, (long)maxMsgNum + 1);
        rows.Reverse();
        return Read<RoomChatData>(rows);
    }

    public static bool SaveRoomChatInfos(RoomChatData chatData) => Write(trans => SaveRoomChatInfos(trans, chatData));

    /// <summary>Replaces a stored line with the same number.</summary>
    public static void SaveRoomChatInfos(StoreTransaction transaction, RoomChatData chatData) =>
        transaction.Put(RoomTable(chatData.RoomId), chatData.Number, DatabaseHelper.Serialize(chatData));

    public static bool DeleteRoomChatInfos(int roomId) => Write(trans => trans.Drop(RoomTable(roomId)));
}
