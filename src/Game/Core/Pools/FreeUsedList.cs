namespace Kelvarin.Game;

/// <summary>A component that a pool takes back and gives out again.</summary>
public interface IRecyclable : IDisposable
{
    /// <summary>Makes it inert until its next use.</summary>
    void Recycle();
}

/// <summary>
/// The pool of a screen's list items or a game's pieces: scene objects, or components that are <see cref="IRecyclable"/>. What is not in
/// use stands at the top of the tree and survives scene switches, so only <see cref="Dispose"/> removes it.
/// </summary>
public sealed class FreeUsedList<T>(Func<T> allocator) : IRecyclable where T : Destroyable
{
    readonly Queue<T> _free = [];
    readonly List<T> _used = [];

    public IReadOnlyList<T> Used => _used;

    /// <summary>One that was used before, or a new one. Its user gives it a parent and shows it.</summary>
    public T Alloc()
    {
        var item = HasFree() ? _free.Dequeue() : Make();
        ObjectOf(item).SetParent(null);
        _used.Add(item);
        return item;
    }

    internal bool HasFree()
    {
        // Whoever got one may have destroyed it since.
        while (_free.TryPeek(out var free) && free.IsDestroyed) _free.Dequeue();
        return _free.Count > 0;
    }

    /// <summary>Makes one ahead of its use.</summary>
    public void Preloading()
    {
        var item = Make();
        PutAway(item);
        _free.Enqueue(item);
    }

    public void Free(T value)
    {
        // Given back twice, it would get two users.
        if (!_used.Remove(value) && _free.Contains(value) || value.Live() is null) return;
        PutAway(value);
        _free.Enqueue(value);
    }

    /// <summary>Takes all of them back, the first one given out first.</summary>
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

    public void Dispose()
    {
        foreach (var item in (T[])[.. _free, .. _used])
        {
            if (item.Live() is null) continue;
            if (item is SceneObject thing) thing.Destroy();
            else ((IRecyclable)item).Dispose();
        }
        _free.Clear();
        _used.Clear();
    }

    T Make()
    {
        var item = allocator();
        ObjectOf(item).World.Scenes.MakePersistent(ObjectOf(item));
        return item;
    }

    static void PutAway(T item)
    {
        if (item is SceneObject thing) thing.IsActive = false;
        else ((IRecyclable)item).Recycle();
        ObjectOf(item).World.Scenes.MakePersistent(ObjectOf(item));
    }

    static SceneObject ObjectOf(T item) => item as SceneObject ?? ((Component)(object)item).Object;
}
