using NetMsg.Chat;

namespace Kelvarin.Game;

/// <summary>Marks where a member joined. Never stored.</summary>
public sealed record JoinRoom(long PlayerId) : IRoomChatData;

/// <summary>Marks where a member left. Never stored.</summary>
public sealed record ExitRoom(long PlayerId) : IRoomChatData;

// The lines of rooms. The server numbers them from 1 without gaps; the local table caches those that the player has seen.
partial class Chat
{
    const int _roomChatPageNum = 20;

    /// <summary>By room: the loaded lines and markers, newest first.</summary>
    readonly Dictionary<int, List<IRoomChatData>> _roomChatCache = [];

    /// <summary>The number of loaded lines and markers.</summary>
    public int GetRoomChatInfosCount(int roomId) => _roomChatCache.GetValueOrDefault(roomId)?.Count ?? 0;

    /// <summary>Index 0 is the oldest loaded entry; null outside the list.</summary>
    public IRoomChatData? GetRoomChatData(int roomId, int index) => FromOldest(_roomChatCache.GetValueOrDefault(roomId), index);

    /// <summary>Loads a page, unless so many lines have been loaded or pushed since the login.</summary>
    public async CoroutineTask RefreshRoomChatInfosOpen(int roomId)
    {
        if (await GetRoomInfoAsync(roomId) is not { } room || RoomEntries(roomId).Count(e => e is RoomChatData) >= _roomChatPageNum) return;
        // The table belongs to an earlier room with this id: the server's data was reset.
        if (Database.GetRoomChatInfoLastId(roomId) > room.MessageId) Database.DeleteRoomChatInfos(roomId);
        await LoadRoomPageAsync(roomId, LastUnloadedLine(room));
    }

    /// <summary>Loads the page before the oldest loaded line.</summary>
    public async CoroutineTask RefreshRoomChatInfosDrag(int roomId)
    {
        if (await GetRoomInfoAsync(roomId) is { } room) await LoadRoomPageAsync(roomId, LastUnloadedLine(room));
    }

    /// <summary>Fetches and stores the page that ends with this line.</summary>
    public async CoroutineTask SyncServerRoomChatInfosAsync(int roomId, int lastMsgNum)
    {
        int start = Math.Max(1, lastMsgNum - _roomChatPageNum + 1);
        var reply = await Gate.SendAsync(new GetRoomChatInfoQ(roomId, start, lastMsgNum - start + 1));
        // The room was deleted or left meanwhile.
        if (!_roomChatCache.ContainsKey(roomId)) return;
        var page = reply.Infos.ConvertAll(info => new RoomChatData(roomId, info));
        page.Reverse();
        Database.Write(transaction =>
        {
            foreach (var line in page) Database.SaveRoomChatInfos(transaction, line);
        });
        AppendRoomPage(roomId, page);
    }

    /// <summary>Records a pushed line.</summary>
    public void ModifyRoomChatRecord(int roomId, RoomChatInfo info)
    {
        var line = new RoomChatData(roomId, info) { IsNew = true };
        RoomEntries(roomId).Insert(0, line);
        _roomInfos.GetValueOrDefault(roomId)?.MessageId = info.Number;
        Database.SaveRoomChatInfos(line);
        OnNewLine(RecentContactType.Room, roomId, info.PlayerId, info.Time, info.Content);
    }

    public void OnJoinOrExitRoom(int roomId, long playerId, bool isJoin) =>
        RoomEntries(roomId).Insert(0, isJoin ? new JoinRoom(playerId) : new ExitRoom(playerId));

    async CoroutineTask LoadRoomPageAsync(int roomId, int last)
    {
        if (last < 1) return;
        var page = Database.GetRoomChatInfos(roomId, last, _roomChatPageNum);
        bool hasNoGap = page.Count > 0 && page[0].Number == last && page[^1].Number == last - page.Count + 1;
        if (hasNoGap) AppendRoomPage(roomId, page);
        else await SyncServerRoomChatInfosAsync(roomId, last);
    }

    /// <summary>Skips the lines that an overlapping request has already loaded.</summary>
    void AppendRoomPage(int roomId, List<RoomChatData> page)
    {
        int oldest = OldestRoomLine(roomId)?.Number ?? int.MaxValue;
        foreach (var line in page) line.IsNew = false;
        RoomEntries(roomId).AddRange(page.Where(line => line.Number < oldest));
    }

    List<IRoomChatData> RoomEntries(int roomId) =>
        _roomChatCache.TryGetValue(roomId, out var entries) ? entries : _roomChatCache[roomId] = [];

    RoomChatData? OldestRoomLine(int roomId) =>
        _roomChatCache.GetValueOrDefault(roomId)?.FindLast(entry => entry is RoomChatData) as RoomChatData;

    /// <summary>The number of the line before the oldest loaded one; 0 if there is none.</summary>
    int LastUnloadedLine(RoomInfo room) => OldestRoomLine(room.RoomId) is { } oldest ? oldest.Number - 1 : room.MessageId;

    void DeleteRoomLines(int roomId)
    {
        _roomChatCache.Remove(roomId);
        Database.DeleteRoomChatInfos(roomId);
    }
}
