using NetMsg.Card;
using NetMsg.Chat;
using NetMsg.Player;

namespace Kelvarin.Game;

/// <summary>
/// Names, heads and states of other players and of rooms. A lookup returns at once, if need be a placeholder; the server's answer raises
/// <see cref="PlayerInfoUpdateEvent"/> or <see cref="RoomInfoUpdateEvent"/>. Entries are stored, so the next start shows them at once.
/// </summary>
public static class DynamicCaches
{
    const PlayerDynamicTag Shown = PlayerDynamicTag.Head | PlayerDynamicTag.HeadFrame | PlayerDynamicTag.Name;

    static readonly WorldLocal<VirtualAssetRoot> _assets = new(() => new());
    static readonly WorldLocal<Dictionary<long, PlayerCache>> _playerCaches = new(() => []);
    static readonly WorldLocal<Dictionary<long, RoomCache>> _roomCaches = new(() => []);
    static readonly WorldLocal<HashSet<long>> _inSyncPlayerIds = new(() => []);

    public static PlayerCache GetPlayerCache(long playerId)
    {
        // An entry without a name came from an update of other fields, such as the online state.
        if (_playerCaches.Value.TryGetValue(playerId, out var known) && known.Name != "") return known;
        if (playerId < Player.MiniPlayerId) return _playerCaches.Value[playerId] = OfCharacter(playerId);
        if (_inSyncPlayerIds.Value.Add(playerId)) Gate.Send(new GetPlayerDynamicQ(new((int)Shown), playerId));
        if ((known ?? Database.GetPlayerCache(playerId)) is { } stored) return _playerCaches.Value[playerId] = stored;
        return new PlayerCache { Head = 1, Frame = 1 };
    }

    static PlayerCache OfCharacter(long id) => Helper.getCfg<NpcCfgs>(_assets.Value)[(int)id] is { } npc
        ? new() { PlayerId = id, Name = npc.Name, Head = npc.Head }
        : new() { PlayerId = id };

    /// <summary>Waits for the server where the player isn't known yet; null when there is none of that id.</summary>
    public static async CoroutineTask<PlayerCache?> GetPlayerCacheSync(long playerId)
    {
        if (_playerCaches.Value.GetValueOrDefault(playerId) is not { Name: not "" })
            await Gate.SendAsync(new GetPlayerDynamicQ(new((int)Shown), playerId));
        return _playerCaches.Value.GetValueOrDefault(playerId);
    }

    public static void TriggerPlayerCacheRefresh(List<long> playerIds, int tags) => Gate.Send(new GetPlayersDynamicQ(new(tags), playerIds));

    public static void UpdatePlayerOnline(long playerId, bool isOnline) => Change(playerId, player => player.Online = isOnline);

    /// <summary>Updates a cached player. One who isn't cached is left alone: the first lookup gets the new value from the server.</summary>
    internal static void Change(long playerId, Action<PlayerCache> change)
    {
        if (!_playerCaches.Value.TryGetValue(playerId, out var player)) return;
        change(player);
        player.IsDirty = true;
    }

    public static void UpdatePlayerCache(GetPlayerDynamicP msg)
    {
        var tags = (PlayerDynamicTag)msg.Tags.Data;
        foreach (var news in msg.Dynamics)
        {
            if (!_playerCaches.Value.ContainsKey(news.PlayerId))
                _playerCaches.Value[news.PlayerId] = Database.GetPlayerCache(news.PlayerId) ?? new() { PlayerId = news.PlayerId };
            int next = 0;
            Change(news.PlayerId, player =>
            {
                if (tags.HasFlag(PlayerDynamicTag.Head)) player.Head = news.Numerics[next++];
                if (tags.HasFlag(PlayerDynamicTag.HeadFrame)) player.Frame = news.Numerics[next++];
                if (tags.HasFlag(PlayerDynamicTag.Online)) player.Online = news.Numerics[next++] != 0;
                if (tags.HasFlag(PlayerDynamicTag.Idle)) player.Idle = news.Numerics[next++] != 0;
                if (tags.HasFlag(PlayerDynamicTag.CardProcess)) player.CardTutorial = (TutorialProgress)news.Numerics[next++];
                if (tags.HasFlag(PlayerDynamicTag.Name)) player.Name = news.Strings[0];
            });
            _inSyncPlayerIds.Value.Remove(news.PlayerId);
            Notifier.Dispatch(new PlayerInfoUpdateEvent(news.PlayerId));
        }
    }

    public static RoomCache GetRoomCache(int roomId)
    {
        const RoomDynamicTag All = RoomDynamicTag.Head | RoomDynamicTag.LifeTime | RoomDynamicTag.Name;
        if (_roomCaches.Value.TryGetValue(roomId, out var known)) return known;
        Gate.Send(new GetRoomDynamicQ(new((int)All), [roomId]));
        if (Database.GetRoomCache(roomId) is { } stored) return _roomCaches.Value[roomId] = stored;
        return new RoomCache { RoomId = roomId, Head = 1, Frame = 1 };
    }

    /// <summary>Updates a cached room and notifies the screens. One that isn't cached is left alone.</summary>
    internal static void ChangeRoom(int roomId, Action<RoomCache> change)
    {
        if (!_roomCaches.Value.TryGetValue(roomId, out var room)) return;
        change(room);
        room.IsDirty = true;
        Notifier.Dispatch(new RoomInfoUpdateEvent(roomId));
    }

    public static void UpdateRoomCache(GetRoomDynamicP msg)
    {
        var tags = (RoomDynamicTag)msg.Tags.Data;
        foreach (var news in msg.Dynamics)
        {
            _roomCaches.Value.TryAdd(news.RoomId, new() { RoomId = news.RoomId });
            int next = 0;
            ChangeRoom(news.RoomId, room =>
            {
                if (tags.HasFlag(RoomDynamicTag.Head)) room.Head = news.Numerics[next++];
                if (tags.HasFlag(RoomDynamicTag.LifeTime)) room.LifeTime = news.Numerics[next++];
                if (tags.HasFlag(RoomDynamicTag.Name)) room.Name = news.Strings[0];
            });
        }
    }

    /// <summary>Stores what is new. Every few minutes, and when the link closes.</summary>
    public static void Persistent()
    {
        // What was asked for on a link that is gone is never answered.
        _inSyncPlayerIds.Value.Clear();
        var changed = _playerCaches.Value.Values.Where(player => player.IsDirty).ToList();
        var changedRooms = _roomCaches.Value.Values.Where(room => room.IsDirty).ToList();
        if (changed.Count + changedRooms.Count == 0) return;
        bool isStored = Database.Write(trans =>
        {
            foreach (var player in changed) Database.UpdatePlayerCache(trans, player);
            foreach (var room in changedRooms) Database.UpdateRoomCache(trans, room);
        });
        foreach (var player in changed) player.IsDirty = !isStored;
        foreach (var room in changedRooms) room.IsDirty = !isStored;
    }

    /// <summary>Saves the cache and empties it, so that the next login asks the server again.</summary>
    public static void Close()
    {
        Persistent();
        _playerCaches.Value.Clear();
        _roomCaches.Value.Clear();
    }
}
