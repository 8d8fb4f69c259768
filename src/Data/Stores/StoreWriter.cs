using System.Collections.Concurrent;

namespace Kelvarin.Data;

/// <summary>One step of a transaction.</summary>
readonly record struct StoreChange(StoreChange.Operation Kind, string Table, StoreKey Key, byte[]? Value)
{
    public enum Operation { Put, Delete, PutBlob, DeleteBlob, DropTable, Number }
}

/// <summary>
/// The store's single writer thread. It batches all waiting commits into one database transaction, so many writers cost little more than
/// one.
/// </summary>
sealed class StoreWriter
{
    const int MostTogether = 32;

    readonly BlockingCollection<(List<StoreChange> Changes, TaskCompletionSource Done)> _waiting = [];
    readonly StoreConnection _connection;
    readonly Thread _thread;

    public StoreWriter(string file, long maxBytes, bool isArchive, bool isChecked = false)
    {
        _connection = new StoreConnection(file);
        try
        {
            if (isChecked) _connection.Check();
            Prepare(maxBytes, isArchive);
            if (isChecked) _connection.RequireWritable();
        }
        catch
        {
            _connection.Dispose();
            throw;
        }
        _thread = new Thread(Write) { IsBackground = true, Name = "store " + Path.GetFileName(Path.GetDirectoryName(file)) };
        _thread.Start();
    }

    void Prepare(long maxBytes, bool isArchive)
    {
        const int page = 16384;
        _connection.Run($"PRAGMA page_size = {page}");
        _connection.Run($"PRAGMA journal_mode = {(isArchive ? "DELETE" : "WAL")}");
        _connection.Run($"PRAGMA synchronous = {(isArchive ? "OFF" : "NORMAL")}");
        if (maxBytes < long.MaxValue) _connection.Run($"PRAGMA max_page_count = {Math.Max(1, maxBytes / page)}");
        _connection.CreateTables();
    }

    /// <summary>Blocks until the changes are written; if it throws, none of them was.</summary>
    public void Commit(List<StoreChange> changes)
    {
        var done = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        try
        {
            _waiting.Add((changes, done));
        }
        catch (InvalidOperationException)
        {
            throw new StoreException("the store is closed");
        }
        done.Task.GetAwaiter().GetResult();
    }

    void Write()
    {
        var together = new List<(List<StoreChange> Changes, TaskCompletionSource Done)>();
        foreach (var first in _waiting.GetConsumingEnumerable())
        {
            together.Add(first);
            while (together.Count < MostTogether && _waiting.TryTake(out var next)) together.Add(next);
            if (together.Count == 1 || TryApply(together.SelectMany(t => t.Changes)) is not null)
                foreach (var (changes, done) in together) Finish(done, TryApply(changes));
            else
                foreach (var (_, done) in together) Finish(done, null);
            together.Clear();
        }
    }

    static void Finish(TaskCompletionSource done, Exception? error)
    {
        if (error is null) done.SetResult();
        else done.SetException(error);
    }

    Exception? TryApply(IEnumerable<StoreChange> changes)
    {
        try
        {
            _connection.Run("BEGIN IMMEDIATE");
            foreach (var change in changes) Apply(change);
            _connection.Run("COMMIT");
            return null;
        }
        catch (Exception e)
        {
            try
            {
                _connection.Run("ROLLBACK");
            }
            catch (StoreException)
            {
                // Some errors, such as a full disk, have rolled back already.
            }
            return e;
        }
    }

    void Apply(StoreChange change)
    {
        var (does, table, key, value) = change;
        switch (does)
        {
            case StoreChange.Operation.Put:
                _connection.Run("INSERT OR REPLACE INTO rows VALUES ($1, $2, $3, $4)",
                    table, key.Value, value!, Checksum.Of(value));
                break;
            case StoreChange.Operation.Delete:
                _connection.Run("DELETE FROM rows WHERE tbl = $1 AND key = $2", table, key.Value);
                break;
            case StoreChange.Operation.PutBlob:
                _connection.Run("INSERT OR REPLACE INTO blobs VALUES ($1, $2)", key.Value, value!);
                break;
            case StoreChange.Operation.DeleteBlob:
                _connection.Run("DELETE FROM blobs WHERE name = $1", key.Value);
                break;
            case StoreChange.Operation.DropTable:
                _connection.Run("DELETE FROM rows WHERE tbl = $1", table);
                _connection.Run("DELETE FROM numbers WHERE tbl = $1", table);
                break;
            case StoreChange.Operation.Number:
                _connection.Run("INSERT INTO numbers VALUES ($1, $2) ON CONFLICT DO UPDATE SET last = max(last, excluded.last)",
                    table, key.Value);
                break;
        }
    }

    /// <summary>Writes the pending changes and closes the file.</summary>
    public void Close()
    {
        _waiting.CompleteAdding();
        _thread.Join();
        _connection.Dispose();
    }
}
