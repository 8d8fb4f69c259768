namespace Kelvarin.Data;

/// <summary>
/// Changes collected by one thread. They are written at the commit, all or none; without one they are forgotten. Open transactions
/// keep nobody waiting.
/// </summary>
public sealed class StoreTransaction(KeyValueStore store) : IDisposable
{
    readonly Dictionary<string, (long First, long Last)> _numbers = [];
    List<StoreChange> _changes = [];

    /// <summary>Replaces the row that has this key. The bytes must stay as they are until the commit.</summary>
    public void Put(string table, StoreKey key, byte[] value) => _changes.Add(new(StoreChange.Operation.Put, table, key, value));

    public void Delete(string table, StoreKey key) => _changes.Add(new(StoreChange.Operation.Delete, table, key, null));

    public void PutBlob(string name, byte[] value) => _changes.Add(new(StoreChange.Operation.PutBlob, "", name, value));

    public void DeleteBlob(string name) => _changes.Add(new(StoreChange.Operation.DeleteBlob, "", name, null));

    /// <summary>Removes a table's rows and starts its numbers at 1 again.</summary>
    public void Drop(string table) => _changes.Add(new(StoreChange.Operation.DropTable, table, default, null));

    /// <summary>The row as it will be after the commit.</summary>
    public byte[]? Get(string table, StoreKey key)
    {
        int at = _changes.FindLastIndex(c =>
            c.Table == table && (c.Kind == StoreChange.Operation.DropTable
                || c.Kind is StoreChange.Operation.Put or StoreChange.Operation.Delete && c.Key == key));
        return at >= 0 ? _changes[at].Value : store.Get(table, key);
    }

    /// <summary>The table's next number: 1, 2, 3, … for as long as the table exists.</summary>
    public long NextNumber(string table)
    {
        long number = store.NextNumber(table);
        _numbers[table] = (_numbers.TryGetValue(table, out var taken) ? taken.First : number, number);
        return number;
    }

    /// <summary>Returns when everything is written. The transaction can then collect further changes.</summary>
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
