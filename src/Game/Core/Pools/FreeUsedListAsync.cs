namespace Kelvarin.Game;

/// <summary>A <see cref="FreeUsedList{T}"/> whose items take frames to make.</summary>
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

    /// <summary>Starts to make one ahead of its use.</summary>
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

    /// <summary>Waits for what is being made ahead, and so for ever when that fails. The item is gone if the pool went meanwhile.</summary>
    public async CoroutineTask<T> Alloc()
    {
        while (_preloading > 0) await AwaiterHelper.Yield;
        if (!_pool.HasFree())
        {
            _made.Enqueue(await _allocator());
            // Another one may have come back meanwhile: then this one must wait in the pool.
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
