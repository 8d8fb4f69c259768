namespace Kelvarin.Game;

/// <summary>
/// What the game keeps on this machine for its players. Every call may come from any thread and has written when it returns. What can't be
/// written is told to the player, and the game goes on with what it has in memory. The forms with a transaction leave the commit to their
/// caller.
/// </summary>
public static partial class Database
{
    const string Settings = "PlayerPersistent", Players = "PlayerCache", Rooms = "RoomCache",
        Updates = "AssetUpdateLog", Parcels = "KdiQueryRecord",
        Diary = "DiaryData", Npcs = "NpcData";

    static KeyValueStore? _store;
    static volatile bool _hasFailed;

    public static KeyValueStore Instance => _store ?? throw new InvalidOperationException("the player database isn't open");

    /// <summary>Whose settings and chats are meant: the player who is logged in, else 0.</summary>
    public static long PlayerId { get; set; }

    /// <summary>Throws a <see cref="StoreException"/> that says why, for instance when the game already runs with this data.</summary>
    public static void Initialize() => _store ??= DatabaseHelper.Create(Path.Combine(DataFolder.Root, "PlayerDatabase"));

    public static void Close()
    {
        _store?.Dispose();
        _store = null;
    }

    static T? Read<T>(string table, StoreKey key) where T : class =>
        Instance.Get(table, key) is { } data ? DatabaseHelper.Deserialize<T>(data) : null;

    static List<T> Read<T>(List<StoreRow> rows) => rows.ConvertAll(row => DatabaseHelper.Deserialize<T>(row.Value));

    /// <summary>False when nothing was written. The player is told why, once until something can be written again.</summary>
    public static bool Write(Action<StoreTransaction> changes)
    {
        try
        {
            using var transaction = Instance.Begin();
            changes(transaction);
            transaction.Commit();
            _hasFailed = false;
            return true;
        }
        catch (StoreException e)
        {
            if (_hasFailed) return false;
            _hasFailed = true;
            Engine.Log.Exception(e, "Saving");
            FrameDispatcher.Post(() => PlainMessage.Show(e));
            return false;
        }
    }

    static bool Write(string table, StoreKey key, object value) => Write(trans => trans.Put(table, key, DatabaseHelper.Serialize(value)));

    /// <summary>None for a player who never changed a setting here.</summary>
    public static PlayerPersistent? GetPersistent()
    {
        var settings = Read<PlayerPersistent>(Settings, PlayerId);
        if (settings is not null) settings.PlayerId = PlayerId;
        return settings;
    }

    public static bool UpdatePersistent(PlayerPersistent persistent) => Write(Settings, persistent.PlayerId, persistent);

    public static PlayerCache? GetPlayerCache(long playerId) => Read<PlayerCache>(Players, playerId);

    public static void UpdatePlayerCache(StoreTransaction trans, PlayerCache cache) =>
        trans.Put(Players, cache.PlayerId, DatabaseHelper.Serialize(cache));

    public static RoomCache? GetRoomCache(long roomId) => Read<RoomCache>(Rooms, roomId);

    public static void UpdateRoomCache(StoreTransaction trans, RoomCache cache) =>
        trans.Put(Rooms, cache.RoomId, DatabaseHelper.Serialize(cache));

    public static bool InsertUpdateLog(AssetUpdateLog log) => Write(Updates, log.LogId, log);

    public static AssetUpdateLog? FindUpdateLog(int id) => Read<AssetUpdateLog>(Updates, id);

    /// <summary>0 when there was no update yet.</summary>
    public static int FindMaxUpdateLogId() => (int)(Instance.LargestKey(Updates)?.Number ?? 0);

    /// <summary>The stored record, or an empty one that was never asked for and isn't stored.</summary>
    public static KdiQueryRecord FindKdiQueryRecord(string orderId) =>
        Read<KdiQueryRecord>(Parcels, orderId) ?? new() { OrderId = orderId };

    public static bool UpdateKdiQueryRecord(KdiQueryRecord record) => Write(Parcels, record.OrderId, record);

    public static DiaryData? GetDiaryData() => Read<DiaryData>(Diary, Diary);

    public static bool UpdateDiaryData(DiaryData data) => Write(Diary, Diary, data);

    public static NpcData? GetNpcData(int npcId) => Read<NpcData>(Npcs, npcId);

    public static bool UpdateNpcData(NpcData data) => Write(Npcs, data.NpcId, data);

    /// <summary>The diary begins anew.</summary>
    public static bool ClearGameData() => Write(trans =>
    {
        trans.Drop(Diary);
        trans.Drop(Npcs);
    });
}
