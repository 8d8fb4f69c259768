namespace Script.AssetManagers;

/// <summary>The asset database on this machine. Each asset has a metadata row and a blob.</summary>
public static partial class AssetManager
{
    const string MetaTable = "ResourceMeta";

    /// <summary>Smaller blobs are never compressed.</summary>
    const int _noCompressLimit = 32768;

    /// <summary>A blob is stored compressed only if that shrinks it below this fraction of its size.</summary>
    const float _minCompressRatio = 0.9f;

    static readonly Lock Opening = new();

    public static string RootPath => Path.Combine(GameFolder.Root, "Assets");

    /// <summary>The folder of the files that are read without the database.</summary>
    public static string OriginalPath => Path.Combine(RootPath, "Original");
    public static string VideoPath => Path.Combine(OriginalPath, "Video");
    public static string ResourcePath => Path.Combine(RootPath, "Database");

    /// <summary>Null while the database is closed.</summary>
    public static KeyValueStore? DataBase { get => _dataBase.Value; private set => _dataBase.Value = value; }
    static readonly WorldLocal<KeyValueStore?> _dataBase = new();

    static KeyValueStore Open => DataBase ?? throw new InvalidOperationException("the resource database isn't open");

    /// <summary>Opens the database; does nothing if it is already open.</summary>
    /// <param name="isArchive">See <see cref="KeyValueStore(string, long, bool, bool, TimeSpan)"/>.</param>
    public static void InitDatabase(bool isArchive = false)
    {
        lock (Opening) DataBase ??= new KeyValueStore(ResourcePath, isArchive: isArchive);
    }

    public static void CloseDatabase()
    {
        lock (Opening)
        {
            DataBase?.Dispose();
            DataBase = null;
        }
    }

    /// <summary>Stores an asset under its key and commits before returning. Thread-safe.</summary>
    /// <param name="updateTime">The asset's version, in Unix seconds.</param>
    public static void UpdateResource(string name, byte[] content, long updateTime)
    {
        using var transaction = Open.Begin();
        UpdateResource(name, content, updateTime, transaction);
    }

    public static void UpdateResource(string name, byte[] content, StoreTransaction transaction) =>
        UpdateResource(name, content, DateTimeOffset.UtcNow.ToUnixTimeSeconds(), transaction);

    /// <summary>Stores an asset as part of a transaction, and commits that transaction.</summary>
    public static void UpdateResource(string name, byte[] content, long updateTime, StoreTransaction transaction)
    {
        var meta = new ResourceMeta { UpdateTime = updateTime, Size = content.Length };
        if (content.Length > _noCompressLimit && Lz4.Compress(content) is var packed && content.Length * _minCompressRatio > packed.Length)
        {
            meta.IsCompress = true;
            content = packed;
        }
        InsertResource(name, meta, content, transaction);
    }

    /// <summary>Writes the metadata row and the blob unchanged, atomically.</summary>
    public static void InsertResource(string name, ResourceMeta resMeta, byte[] content, StoreTransaction trans)
    {
        trans.Put(MetaTable, name, DatabaseHelper.Serialize(resMeta));
        trans.PutBlob(name, content);
        trans.Commit();
    }

    public static void RemoveResource(string name)
    {
        using var transaction = Open.Begin();
        transaction.Delete(MetaTable, name);
        transaction.DeleteBlob(name);
        transaction.Commit();
    }

    /// <summary>Returns the asset's uncompressed bytes. Throws a <see cref="KeyNotFoundException"/> if it doesn't exist.</summary>
    public static ResourceItem LoadResource(string name)
    {
        if (Open.GetWithBlob(MetaTable, name) is not var (row, blob)) throw new KeyNotFoundException($"there is no asset \"{name}\"");
        var meta = DatabaseHelper.Deserialize<ResourceMeta>(row);
        byte[] content = meta.IsCompress ? Lz4.Decompress(blob) : blob;
        return content.Length == meta.Size
            ? new ResourceItem(name, content)
            : throw new InvalidDataException($"the asset \"{name}\" is damaged");
    }

    /// <summary>Returns the asset's version, or 0 if it doesn't exist.</summary>
    public static long GetResourceUpdateTime(string name) => UpdateTime(Open.Get(MetaTable, name));

    public static long GetResourceUpdateTime(string name, StoreTransaction trans) => UpdateTime(trans.Get(MetaTable, name));

    static long UpdateTime(byte[]? row) => row is null ? 0 : DatabaseHelper.Deserialize<ResourceMeta>(row).UpdateTime;
}
