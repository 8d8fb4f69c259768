namespace Kelvarin.Game;

/// <summary>A component that can be pooled.</summary>
public interface IRecyclable : IDisposable
{
    /// <summary>Deactivates it until its next use.</summary>
    void Recycle();
}

/// <summary>
/// A pool of scene objects or components: a screen's list items, a game's pieces. Free items are deactivated (an
/// <see cref="IRecyclable"/> does that itself) and kept outside the tree. All items are destroyed when the pool's owner is.
/// </summary>
public sealed class FreeUsedList<T> : IRecyclable where T : Destroyable
{
    readonly Func<T> _allocator;
    readonly Queue<T> _free = [];
    readonly List<T> _used = [];

    public FreeUsedList(Component owner, Func<T> allocator)
    {
        _allocator = allocator;
        owner.Own(this);
    }

    public IReadOnlyList<T> Used => _used;

    /// <summary>Returns a free item or a new one, without a parent; the caller places and shows it.</summary>
    public T Alloc()
    {
        var item = HasFree() ? _free.Dequeue() : Make();
        ObjectOf(item).SetParent(null);
        _used.Add(item);
        return item;
    }

    /// <summary>Returns an item that is active and the last child of <paramref name="parent"/>.</summary>
    public T Alloc(SceneObject parent)
    {
        var item = Alloc();
        ObjectOf(item).SetParent(parent);
        ObjectOf(item).IsActive = true;
        return item;
    }

    internal bool HasFree()
    {
        // A pooled item may have been destroyed from outside.
        while (_free.TryPeek(out var free) && free.IsDestroyed) _free.Dequeue();
        return _free.Count > 0;
    }

    /// <summary>Creates one item in advance.</summary>
    public void Preloading()
    {
        var item = Make();
        PutAway(item);
        _free.Enqueue(item);
    }

    public void Free(T value)
    {
        // Freeing an item twice would hand it to two users.
        if (!_used.Remove(value) && _free.Contains(value) || value.Live() is null) return;
        PutAway(value);
        _free.Enqueue(value);
    }

    /// <summary>Frees all used items, in the order they were allocated.</summary>
    public void Recycle()
    {
        foreach (var item in _used)
        {
            if (item.Live() is null) continue;
            PutAway(item);
            _free.Enqueue(item);
        }
        _used.Clear();
    }

    /// <summary>
    /// Leaves one item for each key: frees those whose key is gone, and lets <paramref name="add"/> allocate the missing ones. The others
    /// stay as they are, maybe selected.
    /// </summary>
    public void Match<TKey>(IReadOnlyCollection<TKey> keys, Func<T, TKey> keyOf, Action<TKey> add)
    {
        foreach (var item in _used.FindAll(item => !keys.Contains(keyOf(item)))) Free(item);
        foreach (var key in keys.Except(_used.Select(keyOf)).ToList()) add(key);
    }

    public void Dispose()
    {
        foreach (var item in (T[])[.. _free, .. _used])
        {
            if (item.Live() is null) continue;
            if (item is IRecyclable recyclable) recyclable.Dispose();
            else ObjectOf(item).Destroy();
        }
        _free.Clear();
        _used.Clear();
    }

    T Make()
    {
        var item = _allocator();
        ObjectOf(item).World.Scenes.MakePersistent(ObjectOf(item));
        return item;
    }

    static void PutAway(T item)
    {
        if (item is IRecyclable recyclable) recyclable.Recycle();
        else ObjectOf(item).IsActive = false;
        ObjectOf(item).World.Scenes.MakePersistent(ObjectOf(item));
    }

    static SceneObject ObjectOf(T item) => item as SceneObject ?? ((Component)(object)item).Object;
}
