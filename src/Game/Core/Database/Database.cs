namespace Kelvarin.Game;

/// <summary>
/// The players' local data. Thread-safe; each write is committed before it returns, except in the overloads that take a transaction. If a
/// write fails, the player is told and the game continues with what it has in memory.
/// </summary>
public static partial class Database
{
    const string Settings = "PlayerPersistent", Players = "PlayerCache", Rooms = "RoomCache",
        Updates = "AssetUpdateLog", Parcels = "KdiQueryRecord",
        Diary = "DiaryData", Npcs = "NpcData";

    static readonly WorldLocal<KeyValueStore?> _store = new();
    static readonly WorldLocal<bool> _hasFailed = new();

    static string Drafts => $"Draft-{PlayerId}";

    public static KeyValueStore Instance => _store.Value ?? throw new InvalidOperationException("the player database isn't open");

    /// <summary>The player whose settings and chats are accessed; 0 if nobody is logged in.</summary>
    public static long PlayerId { get => _playerId.Value; set => _playerId.Value = value; }
    static readonly WorldLocal<long> _playerId = new();

    /// <summary>
    /// Opens the database. Throws a <see cref="StoreException"/> on failure, for example when another game is using the data folder.
    /// </summary>
    public static void Initialize() =>
        _store.Value ??= new KeyValueStore(Path.Combine(GameFolder.Root, "PlayerDatabase"), isBackedUp: true);

    /// <summary>Keeps copies of everything that only this machine knows. Call this when the game has started well.</summary>
    public static void StartBackups()
    {
        string folder = GameFolder.Root;
        Instance.StartBackups(Logic.Settings.BackUp, () => ProtectedData.BackUp(folder));
    }

    public static void Close()
    {
        _store.Value?.Dispose();
        _store.Value = null;
    }

    static T? Read<T>(string table, StoreKey key) where T : class =>
        Instance.Get(table, key) is { } data ? DatabaseHelper.Deserialize<T>(data) : null;

    static List<T> Read<T>(List<StoreRow> rows) => rows.ConvertAll(row => DatabaseHelper.Deserialize<T>(row.Value));

    /// <summary>Commits the changes; returns false on failure. The player is told once, until a write succeeds again.</summary>
    public static bool Write(Action<StoreTransaction> changes)
    {
        try
        {
            using var transaction = Instance.Begin();
            changes(transaction);
            transaction.Commit();
            _hasFailed.Value = false;
            return true;
        }
        catch (StoreException e)
        {
            if (_hasFailed.Value) return false;
            _hasFailed.Value = true;
            Data.Log.Exception(e, "Saving");
            FrameDispatcher.Post(() => PlainMessage.Show(e));
            return false;
        }
    }

    static bool Write(string table, StoreKey key, object value) => Write(trans => trans.Put(table, key, DatabaseHelper.Serialize(value)));

    /// <summary>Returns null for a player who has never changed a setting on this machine.</summary>
    public static PlayerPersistent? GetPersistent()
    {
        var settings = Read<PlayerPersistent>(Settings, PlayerId);
        if (settings is not null) settings.PlayerId = PlayerId;
        return settings;
    }

    public static bool UpdatePersistent(PlayerPersistent persistent) => Write(Settings, persistent.PlayerId, persistent);

    public static Draft? GetDraft(string form) => Read<Draft>(Drafts, form);

    public static bool UpdateDrafts(IEnumerable<(string Form, Draft Draft)> drafts) => Write(trans =>
    {
        foreach (var (form, draft) in drafts)
        {
            if (draft.IsEmpty) trans.Delete(Drafts, form);
            else trans.Put(Drafts, form, DatabaseHelper.Serialize(draft));
        }
    });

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

    /// <summary>Returns the stored record, or a new, unsaved one.</summary>
    public static KdiQueryRecord FindKdiQueryRecord(string orderId) =>
        Read<KdiQueryRecord>(Parcels, orderId) ?? new() { OrderId = orderId };

    public static bool UpdateKdiQueryRecord(KdiQueryRecord record) => Write(Parcels, record.OrderId, record);

    public static DiaryData? GetDiaryData() => Read<DiaryData>(Diary, Diary);

    public static bool UpdateDiaryData(DiaryData data) => Write(Diary, Diary, data);

    public static NpcData? GetNpcData(int npcId) => Read<NpcData>(Npcs, npcId);

    public static bool UpdateNpcData(NpcData data) => Write(Npcs, data.NpcId, data);

    /// <summary>Resets the diary's progress.</summary>
    public static bool ClearGameData() => Write(trans =>
    {
        trans.Drop(Diary);
        trans.Drop(Npcs);
    });
}
