using System.Runtime.CompilerServices;
using NetMsg.Chat;

namespace Kelvarin.Game;

// Rooms: membership, records and options.
partial class Chat
{
    /// <summary>A room that is known to be deleted maps to null.</summary>
    readonly Dictionary<int, RoomInfo?> _roomInfos = [];
    readonly Dictionary<int, List<long>> _recommendInfos = [];
    readonly List<GetRoomAwaiter> _getRoomAwaiters = [];
    List<int>? _rooms;

    /// <summary>Waits for a room's record, which the server sends as a push.</summary>
    sealed class GetRoomAwaiter(int roomId) : INotifyCompletion
    {
        Action? _continuation;
        RoomInfo? _result;

        public int RoomId => roomId;
        public bool IsCompleted { get; private set; }
        public GetRoomAwaiter GetAwaiter() => this;
        public void OnCompleted(Action continuation) => _continuation += continuation;
        public RoomInfo? GetResult() => _result;

        public void Invoke(RoomInfo? result)
        {
            (IsCompleted, _result) = (true, result);
            _continuation?.Invoke();
        }
    }

    /// <summary>The ids of the player's rooms, including deleted ones that the player hasn't acknowledged.</summary>
    public async CoroutineTask<List<int>> GetRoomsAsync()
    {
        if (_rooms is null) await Gate.SendAsync(new GetChatInfoQ());
        return _rooms!;
    }

    /// <summary>False once the player has left the room or acknowledged that it was deleted; true while the rooms haven't loaded.</summary>
    public bool IsInRoom(int roomId) => _rooms?.Contains(roomId) != false;

    /// <summary>The player's rooms without the deleted ones, which take no place.</summary>
    public async CoroutineTask<int> CountLivingRoomsAsync()
    {
        int count = 0;
        foreach (int id in (await GetRoomsAsync()).ToList())
            if (await GetRoomInfoAsync(id) is not null) count++;
        return count;
    }

    /// <summary>The room's live record; null if the room was deleted.</summary>
    public async CoroutineTask<RoomInfo?> GetRoomInfoAsync(int roomId)
    {
        if (_roomInfos.TryGetValue(roomId, out var known)) return known;
        var awaiter = _getRoomAwaiters.Find(waiting => waiting.RoomId == roomId);
        if (awaiter is null)
        {
            _getRoomAwaiters.Add(awaiter = new(roomId));
            Gate.Send(new GetRoomInfoQ(roomId));
        }
        return await awaiter;
    }

    /// <param name="page">From 0.</param>
    public async CoroutineTask<SearchRoomP> SearchRoomAsync(int type, int number, int page) =>
        await Gate.SendAsync(new SearchRoomQ(type, number, page));

    public async CoroutineTask<JoinRoomResult> JoinRoomAsync(int roomId)
    {
        RemoveInvites(invite => invite.RoomId == roomId);
        var reply = await Gate.SendAsync(new JoinRoomQ(roomId));
        if (reply.Result != JoinRoomResult.Success) return reply.Result;
        if (_rooms?.Contains(roomId) == false) _rooms.Add(roomId);
        // A record from before has the wrong member count and no joining time.
        _roomInfos.Remove(roomId);
        if (await GetRoomInfoAsync(roomId) is { } room) AddRecentContact(room);
        return JoinRoomResult.Success;
    }

    /// <summary>The line is recorded when the server pushes it back.</summary>
    public void SendRoomMsgReq(int roomId, string content)
    {
        KeepUnanswered((ChatType.Room, roomId), content);
        Gate.Send(new SendRoomMsgQ(roomId, content));
    }

    public void ExitRoomReq(int roomId)
    {
        Gate.Send(new ExitRoomQ(roomId));
        ForgetRoom(roomId);
    }

    /// <summary>The player has seen that the room was deleted.</summary>
    public void RepDeleteRoom(int roomId)
    {
        Gate.Send(new RepDeleteRoomQ(roomId));
        ForgetRoom(roomId);
    }

    public void ChangeRoomStrOptionReq(int roomId, RoomStrOption option, string value)
    {
        Gate.Send(new ChangeRoomStrOptionQ(roomId, option, value));
        if (option == RoomStrOption.Name) DynamicCaches.ChangeRoom(roomId, room => room.Name = value);
    }

    public void ChangeRoomNumOptionReq(int roomId, RoomNumOption option, int value)
    {
        Gate.Send(new ChangeRoomNumOptionQ(roomId, option, value));
        if (option == RoomNumOption.Head) DynamicCaches.ChangeRoom(roomId, room => room.Head = value);
    }

    /// <param name="roomId">A room that the player owns.</param>
    /// <param name="cost">Diamonds.</param>
    /// <param name="addTime">Unused: the server pushes the new end.</param>
    public async CoroutineTask<BuyTimeResult> BuyTimeAsync(int roomId, int cost, int addTime)
    {
        if (Player.Current.Diamond < cost) return BuyTimeResult.MoneyLess;
        var reply = await Gate.SendAsync(new BuyTimeQ(roomId));
        if (reply.Result == BuyTimeResult.Success) Player.Current.ModifyDiamond(-cost);
        return reply.Result;
    }

    /// <summary>On success the caller books the stamina and marks the level in the record.</summary>
    public async CoroutineTask<GetActivityRewardP> GetActivityRewardAsync(int roomId, int level) =>
        await Gate.SendAsync(new GetActivityRewardQ(roomId, level));

    /// <summary>Former members of a deleted room, to offer as friends; null unless the room was deleted.</summary>
    public List<long>? GetRecommendInfo(int roomId) => _recommendInfos.GetValueOrDefault(roomId);

    public void RemoveRecommendInfo(int roomId) => _recommendInfos.Remove(roomId);

    void ForgetRoom(int roomId)
    {
        _rooms?.Remove(roomId);
        _roomInfos.Remove(roomId);
        DeleteRoomLines(roomId);
        Drafts.Delete(DraftOf((ChatType.Room, roomId)));
        RemoveRecentContact(RecentContactType.Room, roomId);
    }

    void DispatchRoomMessage(IUnPackable msg)
    {
        switch (msg)
        {
            case NoticeRoomMsgP push:
                _roomInfos.GetValueOrDefault(push.RoomId)?.TotalActivity += 1;
                _roomInfos.GetValueOrDefault(push.RoomId)?.OwnerActivity += 1;
                ModifyRoomChatRecord(push.RoomId, push.Info);
                if (push.Info.PlayerId == Player.Current.PlayerId) Drafts.Change(DraftOf((ChatType.Room, push.RoomId))).OnAccepted();
                break;
            case NoticeJoinRoomP push:
                _roomInfos.GetValueOrDefault(push.RoomId)?.MemberNum += 1;
                OnJoinOrExitRoom(push.RoomId, push.PlayerId, isJoin: true);
                break;
            case NoticeExitP push:
                _roomInfos.GetValueOrDefault(push.RoomId)?.MemberNum -= 1;
                OnJoinOrExitRoom(push.RoomId, push.PlayerId, isJoin: false);
                break;
            case NoticeChgRoomStrOpP push:
                ApplyOption(push);
                break;
            case NoticeChgRoomNumOpP push:
                ApplyOption(push);
                break;
            case NoticeExitRoomSuccP push:
                ForgetRoom(push.RoomId);
                break;
            case NoticeDeleteRoomP push:
                OnRoomDeleted(push.RoomId, push.Recommends);
                break;
            case GetRoomInfoP { Info: { } info }:
                SetRoomInfo(info.RoomId, info);
                break;
            case GetRoomInfoP when _getRoomAwaiters is [var oldest, ..]:
                OnRoomDeleted(oldest.RoomId, []);
                break;
            case GetRoomDynamicP dynamics:
                DynamicCaches.UpdateRoomCache(dynamics);
                break;
            case OnDayRefreshP push when _roomInfos.GetValueOrDefault(push.RoomId) is { } room:
                (room.OwnerActivity, room.RewardRecord) = (0, default);
                break;
        }
    }

    void ApplyOption(NoticeChgRoomStrOpP push)
    {
        var room = _roomInfos.GetValueOrDefault(push.RoomId);
        switch (push.Option)
        {
            case RoomStrOption.Name:
                room?.Name = push.Value;
                DynamicCaches.ChangeRoom(push.RoomId, cache => cache.Name = push.Value);
                break;
            case RoomStrOption.Describe:
                room?.Describe = push.Value;
                break;
        }
    }

    void ApplyOption(NoticeChgRoomNumOpP push)
    {
        var room = _roomInfos.GetValueOrDefault(push.RoomId);
        switch (push.Option)
        {
            case RoomNumOption.Head:
                room?.Head = push.Value;
                DynamicCaches.ChangeRoom(push.RoomId, cache => cache.Head = push.Value);
                break;
            case RoomNumOption.Type:
                room?.Type = push.Value;
                break;
            case RoomNumOption.Time:
                room?.LifeTime = push.Value;
                DynamicCaches.ChangeRoom(push.RoomId, cache => cache.LifeTime = push.Value);
                break;
            case RoomNumOption.Tags:
                room?.Tags = new(push.Value);
                break;
        }
    }

    void OnRoomDeleted(int roomId, List<long> recommends)
    {
        RemoveInvites(invite => invite.RoomId == roomId);
        DeleteRoomLines(roomId);
        _recommendInfos[roomId] = recommends;
        SetRoomInfo(roomId, null);
    }

    void SetRoomInfo(int roomId, RoomInfo? info)
    {
        _roomInfos[roomId] = info;
        if (_getRoomAwaiters.Find(waiting => waiting.RoomId == roomId) is not { } awaiter) return;
        _getRoomAwaiters.Remove(awaiter);
        awaiter.Invoke(info);
    }
}
