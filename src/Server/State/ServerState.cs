using System.Reflection;

namespace Kelvarin.Server;

/// <summary>
/// The server's persistent state: objects with stored members, by class and key. Changes are detected automatically, kept if the work item
/// succeeds and rolled back if it throws. Get objects again in each work item, and only on the game thread.
/// </summary>
sealed class ServerState(KeyValueStore store)
{
    readonly Dictionary<(Type, StoreKey), Row> _rows = [];
    readonly HashSet<Row> _used = [], _settled = [];
    readonly StoreTransaction _changes = store.Begin();

    sealed class Row(Type type, StoreKey key, object value, byte[] kept)
    {
        public Type Type { get; } = type;
        public StoreKey Key { get; } = key;
        public object Value { get; set; } = value;

        /// <summary>The serialized value after the last successful work item.</summary>
        public byte[] Accepted { get; set; } = kept;

        /// <summary>The current work item has deleted it.</summary>
        public bool IsDeleted { get; set; }
    }

    /// <summary>Returns the stored object, or a new one if there is none. A new object is stored only once it changes.</summary>
    public T Get<T>(StoreKey key) where T : class, new()
    {
        if (!_rows.TryGetValue((typeof(T), key), out var row))
        {
            byte[]? kept = store.Get(typeof(T).Name, key) ?? GetUnderFormerName(typeof(T), key);
            var value = kept is null ? new T() : Serializer.Read<T>(kept);
            _rows[(typeof(T), key)] = row = new(typeof(T), key, value, kept ?? Serializer.Write(value));
        }
        _used.Add(row);
        row.IsDeleted = false;
        return (T)row.Value;
    }

    /// <summary>Removes a stored object; the next <see cref="Get{T}"/> returns a new one.</summary>
    public void Delete<T>(StoreKey key) where T : class, new()
    {
        Get<T>(key);
        var row = _rows[(typeof(T), key)];
        (row.Value, row.IsDeleted) = (new T(), true);
    }

    /// <summary>Tables are named after their class, so the rows of a renamed class stay under an alias until they next change.</summary>
    byte[]? GetUnderFormerName(Type type, StoreKey key)
    {
        foreach (string alias in type.GetCustomAttribute<StoredNameAttribute>()?.Aliases ?? [])
        {
            if (store.Get(alias, key) is { } row) return row;
        }
        return null;
    }

    /// <summary>Adds the current work item's changes to the next commit.</summary>
    public void Accept()
    {
        foreach (var row in _used)
        {
            byte[] now = Serializer.Write(row.Value);
            if (row.IsDeleted) _changes.Delete(row.Type.Name, row.Key);
            else if (!now.AsSpan().SequenceEqual(row.Accepted)) _changes.Put(row.Type.Name, row.Key, now);
            else continue;
            row.Accepted = now;
        }
        _settled.UnionWith(_used);
        _used.Clear();
    }

    /// <summary>Reverts the current work item's changes.</summary>
    public void Rollback()
    {
        foreach (var row in _used) row.Value = Serializer.Read<object>(row.Accepted);
        _settled.UnionWith(_used);
        _used.Clear();
    }

    /// <summary>Writes all accepted changes to disk, then evicts the objects whose keys are no longer in use.</summary>
    public void Commit(Func<StoreKey, bool> isInUse)
    {
        try
        {
            _changes.Commit();
        }
        catch
        {
            // The cache no longer matches the disk.
            _rows.Clear();
            _settled.Clear();
            throw;
        }
        foreach (var row in _settled)
            if (!isInUse(row.Key)) _rows.Remove((row.Type, row.Key));
        _settled.Clear();
    }

    /// <summary>Evicts a key's objects at the next commit, unless the key is in use by then.</summary>
    public void Evict(StoreKey key) => _settled.UnionWith(_rows.Values.Where(row => row.Key == key));
}
