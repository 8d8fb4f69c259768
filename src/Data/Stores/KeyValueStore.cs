using System.Collections.Concurrent;
using System.Diagnostics;
using Microsoft.Data.Sqlite;

namespace Kelvarin.Data;

/// <summary>
/// Tables of rows with ordered keys, and named blobs, in one file. Thread-safe; a completed commit survives a killed process.
/// </summary>
public sealed class KeyValueStore : IDisposable
{
    const string FileName = "store.db", LockName = "store.lock";

    /// <summary>A large scene is read by many threads at once.</summary>
    const int MaxIdleReaders = 8, PagesOfReader = 20;

    readonly FileStream _lock;
    readonly StoreWriter _writer;
    readonly ConcurrentBag<StoreConnection> _readers = [];
    readonly Dictionary<string, long> _numbers = [];
    readonly string _file;
    readonly bool _isArchive;
    readonly BackedUpFile? _backedUp;
    readonly Lock _backingUp = new();
    Timer? _backups;
    volatile bool _isClosed;

    /// <summary>
    /// Opens or creates the store in a folder. Throws a <see cref="StoreException"/> if another running game has it open, or if its file is
    /// corrupt and not backed up.
    /// </summary>
    /// <param name="maxBytes">Limits the file's size.</param>
    /// <param name="isArchive">
    /// For a store that is built to be shipped: between commits its single file is complete and may be copied, but a power failure can
    /// corrupt it.
    /// </param>
    /// <param name="isBackedUp">For a player's data: checks the whole file, and repairs it as a <see cref="BackedUpFile"/>.</param>
    /// <param name="lockTimeout">How long to wait until another process has closed the store.</param>
    public KeyValueStore(string folder, long maxBytes = long.MaxValue, bool isArchive = false, bool isBackedUp = false,
        TimeSpan lockTimeout = default)
    {
        (Folder, _isArchive) = (folder, isArchive);
        _file = Path.Combine(folder, FileName);
        _lock = Lock(folder, lockTimeout);
        try
        {
            _backedUp = isBackedUp ? new BackedUpFile(_file) : null;
            _writer = _backedUp is null ? new StoreWriter(_file, maxBytes, isArchive)
                : _backedUp.Open(() => new StoreWriter(_file, maxBytes, isArchive, isChecked: true));
        }
        catch
        {
            _lock.Dispose();
            throw;
        }
    }

    public string Folder { get; }

    static FileStream Lock(string folder, TimeSpan timeout)
    {
        long start = Stopwatch.GetTimestamp();
        while (true)
        {
            try
            {
                DataFolder.Create(folder);
                return new FileStream(Path.Combine(folder, LockName), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            }
            catch (IOException e) when (StoreException.ErrorOf(e) == StoreError.InUse && Stopwatch.GetElapsedTime(start) < timeout)
            {
                Thread.Sleep(50);
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                var error = StoreException.ErrorOf(e);
                string reason = error == StoreError.InUse ? $"another running game uses the data in {folder}"
                    : $"can't store data in {folder}: {e.Message}";
                throw new StoreException(reason, e, error);
            }
        }
    }

    /// <summary>Copies the store now and then once a day, on another thread. Call this when the game has started well.</summary>
    /// <param name="others">Copy the files that belong to the same player.</param>
    public void StartBackups(params Action[] others) =>
        _backups ??= new Timer(_ => BackUp(others), null, TimeSpan.Zero, TimeSpan.FromDays(1));

    void BackUp(Action[] others)
    {
        // Closing the store waits for this.
        lock (_backingUp)
        {
            if (_isClosed) return;
            _backedUp?.BackUp(StoreConnection.Check, copy =>
            {
                using var connection = new StoreConnection(_file);
                connection.Run("VACUUM INTO $1", copy);
            });
            foreach (var other in others) other();
        }
    }

    /// <summary>Starts a transaction, whose changes are written atomically at its commit.</summary>
    public StoreTransaction Begin() => new(this);

    public byte[]? Get(string table, StoreKey key) =>
        Read("SELECT value FROM rows WHERE tbl = $1 AND key = $2", Value, table, key.Value).FirstOrDefault();

    public byte[]? GetBlob(string name) => Read("SELECT value FROM blobs WHERE name = $1", Value, name).FirstOrDefault();

    /// <summary>Returns a row and the blob of the same name, both from the same commit.</summary>
    public (byte[] Row, byte[] Blob)? GetWithBlob(string table, string name) =>
        Read("SELECT rows.value, blobs.value FROM rows JOIN blobs ON blobs.name = rows.key WHERE tbl = $1 AND key = $2",
            r => ((byte[], byte[])?)(r.GetFieldValue<byte[]>(0), r.GetFieldValue<byte[]>(1)), table, name).FirstOrDefault();

    /// <summary>Returns null for an empty table.</summary>
    public StoreKey? LargestKey(string table) =>
        Read("SELECT key FROM rows WHERE tbl = $1 ORDER BY key DESC LIMIT 1", r => (StoreKey?)Key(r), table).FirstOrDefault();

    /// <summary>Names of the tables that have rows.</summary>
    public List<string> Tables() => Read("SELECT DISTINCT tbl FROM rows ORDER BY tbl", row => row.GetString(0));

    public List<StoreKey> Keys(string table) => Read("SELECT key FROM rows WHERE tbl = $1 ORDER BY key", Key, table);

    /// <summary>Returns the rows from <paramref name="from"/> (inclusive) to <paramref name="to"/> (exclusive), in key order.</summary>
    public List<StoreRow> Range(string table, StoreKey from, StoreKey to) =>
        Read("SELECT key, value FROM rows WHERE tbl = $1 AND key >= $2 AND key < $3 ORDER BY key", Row, table, from.Value, to.Value);

    /// <summary>Returns a page of rows in descending key order.</summary>
    public List<StoreRow> Newest(string table, int skip, int count) =>
        Read("SELECT key, value FROM rows WHERE tbl = $1 ORDER BY key DESC LIMIT $2 OFFSET $3",
            Row, table, Math.Max(0, count), Math.Max(0, skip));

    static byte[] Value(SqliteDataReader row) => row.GetFieldValue<byte[]>(0);
    static StoreKey Key(SqliteDataReader row) =>
        row.GetFieldType(0) == typeof(long) ? new StoreKey(row.GetInt64(0)) : new StoreKey(row.GetString(0));
    static StoreRow Row(SqliteDataReader row) => new(Key(row), row.GetFieldValue<byte[]>(1));

    List<T> Read<T>(string sql, Func<SqliteDataReader, T> row, params ReadOnlySpan<object> values)
    {
        if (_isClosed) throw new StoreException("the store is closed");
        if (!_readers.TryTake(out var connection)) connection = OpenReader();
        try
        {
            return connection.Read(sql, row, values);
        }
        finally
        {
            if (_readers.Count < MaxIdleReaders) _readers.Add(connection);
            else connection.Dispose();
            if (_isClosed) CloseReaders();
        }
    }

    /// <summary>The system caches the file, so pages that a reader keeps are only copies: 2 MB for each by default.</summary>
    StoreConnection OpenReader()
    {
        var reader = new StoreConnection(_file);
        reader.Run($"PRAGMA cache_size = {PagesOfReader}");
        return reader;
    }

    internal void Commit(List<StoreChange> changes)
    {
        _writer.Commit(changes);
        foreach (var change in changes)
        {
            if (change.Kind != StoreChange.Operation.DropTable) continue;
            lock (_numbers) _numbers.Remove(change.Table);
        }
    }

    /// <summary>Returns a table's next sequence number; they start at 1 and are never reused.</summary>
    internal long NextNumber(string table)
    {
        lock (_numbers)
        {
            if (!_numbers.TryGetValue(table, out long last))
                last = Read("SELECT last FROM numbers WHERE tbl = $1", row => row.GetInt64(0), table).FirstOrDefault();
            return _numbers[table] = last + 1;
        }
    }

    /// <summary>Returns unused sequence numbers, unless later ones have been taken.</summary>
    internal void ReturnNumbers(string table, long first, long last)
    {
        lock (_numbers)
            if (_numbers.TryGetValue(table, out long now) && now == last) _numbers[table] = first - 1;
    }

    public void Dispose()
    {
        if (_isClosed) return;
        _backups?.Dispose();
        lock (_backingUp) _isClosed = true;
        CloseReaders();
        _writer.Close();
        _lock.Dispose();
        if (_isArchive) File.Delete(Path.Combine(Folder, LockName));
    }

    void CloseReaders()
    {
        while (_readers.TryTake(out var reader)) reader.Dispose();
    }
}
