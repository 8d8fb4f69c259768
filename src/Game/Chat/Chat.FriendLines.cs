using NetMsg.Chat;

namespace Kelvarin.Game;

// Conversations with friends. The history is stored on this machine; the server only keeps what hasn't been delivered.
partial class Chat
{
    /// <summary>By friend: the newest lines of the local table, newest first.</summary>
    readonly Dictionary<long, List<FriendChatData>> _friendChatCache = [];
    readonly HashSet<long> _fridChatSyncRecord = [];

    /// <summary>The lines that the server has delivered since the login, which it doesn't repeat before the next.</summary>
    readonly HashSet<FriendChatData> _deliveredLines = [];

    /// <summary>Acknowledgements count deliveries, so none may follow one that was left out.</summary>
    bool _hasUnstoredLines;

    static int FriendChatPageNum => Cfg.FriendChatRecordMax;

    /// <summary>The number of loaded lines.</summary>
    public int GetFriendChatInfosCount(long friendId) => _friendChatCache.GetValueOrDefault(friendId)?.Count ?? 0;

    /// <summary>Index 0 is the oldest loaded line; null outside the list.</summary>
    public FriendChatData? GetFriendChatInfoByIndex(long friendId, int index) =>
        FromOldest(_friendChatCache.GetValueOrDefault(friendId), index);

    /// <summary>Loads the next page of older lines: after a drag always, otherwise only if less than a page is loaded.</summary>
    public async CoroutineTask RefreshFriendChatInfos(long friendId, bool isDragEnd)
    {
        await SyncOfflineFriendChatInfosAsync(friendId);
        if (isDragEnd || FriendLines(friendId).Count < FriendChatPageNum) LoadOlderLines(friendId);
    }

    /// <summary>Fetches what the friend wrote while the player was away; once per friend and login.</summary>
    public async CoroutineTask SyncOfflineFriendChatInfosAsync(long friendId)
    {
        if (!_fridChatSyncRecord.Add(friendId)) return;
        bool hasMore = true;
        while (hasMore) hasMore = (await Gate.SendAsync(new GetFriendOfflineChatInfoQ(friendId))).Infos.Count == ChatLimits.OfflinePage;
    }

    /// <summary>The line is recorded if the server accepts it; otherwise it returns to the conversation's draft.</summary>
    public CoroutineTask<SendChatInfoP> SendChatInfoAsync(long friendId, string info)
    {
        // Not in the task, which may start a frame later or, after a scene switch, never.
        KeepUnanswered((ChatType.Friend, friendId), info);
        var reply = Gate.SendAsync(new SendChatInfoQ(friendId, info), block: false);
        return Answer();

        async CoroutineTask<SendChatInfoP> Answer() => await reply;
    }

    /// <summary>Records a line that was just sent or received. Returns false if it couldn't be written to the disk.</summary>
    public bool ModifyFriendChatRecord(long friendId, long sayerId, string msg, int time)
    {
        var line = new FriendChatData(friendId, new(msg, time)) { SayerId = sayerId, IsNew = true };
        bool isStored = Database.SaveFriendChatInfos(line);
        _deliveredLines.Add(line);
        FriendLines(friendId).Insert(0, line);
        OnNewLine(RecentContactType.Player, friendId, sayerId, time, msg);
        return isStored;
    }

    /// <summary>Deletes the whole conversation, on disk too.</summary>
    public void DeleteFriendChatRecord(long friendId)
    {
        RemoveRecentContact(RecentContactType.Player, friendId);
        Drafts.Delete(DraftOf((ChatType.Friend, friendId)));
        _friendChatCache.Remove(friendId);
        Database.DeleteFriendChatInfos(friendId);
    }

    /// <summary>Replies are applied here and not after an await, because a scene switch drops awaiters.</summary>
    void DispatchFriendMessage(IUnPackable msg, IServerCallbackable? request)
    {
        switch (msg)
        {
            case NoticeChatInfoP push:
                Acknowledge(push.FriendId, ModifyFriendChatRecord(push.FriendId, push.FriendId, push.Info.Info, push.Info.Time));
                break;
            case SendChatInfoP { Result: SendChatInfoResult.Success } when request is SendChatInfoQ sent:
                ModifyFriendChatRecord(sent.PlayerId, Player.Current.PlayerId, sent.Info, Gate.ServerTime);
                Drafts.Change(DraftOf((ChatType.Friend, sent.PlayerId))).OnAccepted();
                break;
            case SendChatInfoP when request is SendChatInfoQ sent:
                Drafts.Change(DraftOf((ChatType.Friend, sent.PlayerId))).OnRefused();
                break;
            case GetFriendOfflineChatInfoP { Infos: { Count: > 0 } lines } when request is GetFriendOfflineChatInfoQ sync:
                Acknowledge(sync.FriendId, MergeOfflineLines(sync.FriendId, lines));
                break;
        }
    }

    /// <summary>Lets the server forget its oldest delivery from this friend.</summary>
    void Acknowledge(long friendId, bool isStored)
    {
        _hasUnstoredLines |= !isStored;
        if (!_hasUnstoredLines) Gate.Send(new GetFriendOfflineChatAckQ(friendId));
    }

    List<FriendChatData> FriendLines(long friendId) =>
        _friendChatCache.TryGetValue(friendId, out var lines) ? lines : _friendChatCache[friendId] = [];

    /// <summary>Returns false if there are no older ones.</summary>
    bool LoadOlderLines(long friendId)
    {
        var lines = FriendLines(friendId);
        var page = Database.GetFriendChatInfos(friendId, lines.Count, FriendChatPageNum);
        // The stored flag dates from the login in which the line arrived.
        foreach (var line in page) line.IsNew = false;
        lines.AddRange(page);
        return page.Count > 0;
    }

    /// <summary>Sorts the server's lines, oldest first, into the history. Returns false if they couldn't be stored.</summary>
    bool MergeOfflineLines(long friendId, List<FriendChatInfo> infos)
    {
        var lines = FriendLines(friendId);
        int start = infos.Min(info => info.Time);
        while (lines.Count == 0 || lines[^1].Time >= start)
            if (!LoadOlderLines(friendId)) break;

        // The table is read in the order of its keys, so lines that were written later are stored again behind the new ones.
        var later = lines[..(lines.FindLastIndex(line => line.Time >= start) + 1)];
        var merged = Enumerable.Reverse(later).ToList();
        foreach (var info in infos)
        {
            // The server repeats a line whose acknowledgement it didn't get.
            var line = merged.Find(known =>
                (known.SayerId, known.Time, known.Content) == (friendId, info.Time, info.Info) && !_deliveredLines.Contains(known));
            if (line is null) merged.Insert(merged.FindLastIndex(known => IsOlder(known.Time, info.Time)) + 1, line = new(friendId, info));
            _deliveredLines.Add(line);
        }
        lines.RemoveRange(0, later.Count);
        lines.InsertRange(0, Enumerable.Reverse(merged));
        return Database.Write(transaction =>
        {
            foreach (var line in later) Database.DeleteFriendChatInfo(transaction, line);
            foreach (var line in merged) Database.SaveFriendChatInfos(transaction, line);
        });
    }

    /// <summary>Whether a stored line goes before one that arrives. One from the future was written while the clock was ahead.</summary>
    static bool IsOlder(int stored, int arriving)
    {
        // After a jump of the clock, this machine's estimate lags until the next heartbeat.
        int latest = Gate.ServerTime + 60;
        return stored <= arriving || (stored > latest && arriving <= latest);
    }
}
