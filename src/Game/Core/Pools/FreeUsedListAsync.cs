namespace Kelvarin.Game;

/// <summary>A <see cref="FreeUsedList{T}"/> whose items are created asynchronously.</summary>
public sealed class FreeUsedListAsync<T> : IRecyclable where T : Destroyable
{
    readonly Func<CoroutineTask<T>> _allocator;
    readonly FreeUsedList<T> _pool;
    readonly Queue<T> _made = [];
    int _preloading;
    bool _isDisposed;

    public FreeUsedListAsync(Component owner, Func<CoroutineTask<T>> allocator)
    {
        _allocator = allocator;
        _pool = new(owner, _made.Dequeue);
        owner.Own(this);
    }

    /// <summary>Starts creating one item in advance.</summary>
    public void Preloading()
    {
        _preloading++;
        _ = Preload();

        async CoroutineTask Preload()
        {
            _made.Enqueue(await _allocator());
            _pool.Preloading();
            _preloading--;
            if (_isDisposed) _pool.Dispose();
        }
    }

    /// <summary>
    /// Returns an item, first waiting for any preloading (forever, if that fails). The item is destroyed if the pool was disposed
    /// meanwhile.
    /// </summary>
    public async CoroutineTask<T> Alloc()
    {
        while (_preloading > 0) await AwaiterHelper.Yield;
        if (!_pool.HasFree())
        {
            _made.Enqueue(await _allocator());
            // If another item was freed meanwhile, the new one goes into the pool.
            if (_pool.HasFree()) _pool.Preloading();
        }
        var item = _pool.Alloc();
        if (_isDisposed) _pool.Dispose();
        return item;
    }

    public void Free(T value) => _pool.Free(value);
    public void Recycle() => _pool.Recycle();

    public void Dispose()
    {
        _isDisposed = true;
        _pool.Dispose();
    }
}
