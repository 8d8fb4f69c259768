namespace Kelvarin.Data;

/// <summary>
/// Changes collected by one thread and written atomically at the commit; without a commit they are discarded. An open transaction holds no
/// lock.
/// </summary>
public sealed class StoreTransaction(KeyValueStore store) : IDisposable
{
    readonly Dictionary<string, (long First, long Last)> _numbers = [];
    List<StoreChange> _changes = [];

    /// <summary>Inserts or replaces a row. Don't modify the bytes before the commit.</summary>
    public void Put(string table, StoreKey key, byte[] value) => _changes.Add(new(StoreChange.Operation.Put, table, key, value));

    public void Delete(string table, StoreKey key) => _changes.Add(new(StoreChange.Operation.Delete, table, key, null));

    public void PutBlob(string name, byte[] value) => _changes.Add(new(StoreChange.Operation.PutBlob, "", name, value));

    public void DeleteBlob(string name) => _changes.Add(new(StoreChange.Operation.DeleteBlob, "", name, null));

    /// <summary>Removes a table's rows and resets its sequence to 1.</summary>
    public void Drop(string table) => _changes.Add(new(StoreChange.Operation.DropTable, table, default, null));

    /// <summary>Returns the row, including this transaction's uncommitted changes.</summary>
    public byte[]? Get(string table, StoreKey key)
    {
        int at = _changes.FindLastIndex(c =>
            c.Table == table && (c.Kind == StoreChange.Operation.DropTable
                || c.Kind is StoreChange.Operation.Put or StoreChange.Operation.Delete && c.Key == key));
        return at >= 0 ? _changes[at].Value : store.Get(table, key);
    }

    /// <summary>Returns the table's next sequence number, starting at 1.</summary>
    public long NextNumber(string table)
    {
        long number = store.NextNumber(table);
        _numbers[table] = (_numbers.TryGetValue(table, out var taken) ? taken.First : number, number);
        return number;
    }

    /// <summary>Blocks until everything is written. The transaction can be reused afterwards.</summary>
    public void Commit()
    {
        if (_changes.Count == 0 && _numbers.Count == 0) return;
        var changes = _changes;
        _changes = [];
        foreach (var (table, (_, last)) in _numbers) changes.Add(new(StoreChange.Operation.Number, table, last, null));
        try
        {
            store.Commit(changes);
        }
        catch
        {
            Dispose();
            throw;
        }
        _numbers.Clear();
    }

    public void Dispose()
    {
        foreach (var (table, (first, last)) in _numbers) store.ReturnNumbers(table, first, last);
        _numbers.Clear();
        _changes.Clear();
    }
}
