namespace Kelvarin.Game;

/// <summary>A thread-safe <see cref="CachePool{T}"/>, first in, first out.</summary>
public sealed class ConcurrentCachePool<T>(int maxSize) where T : class, new()
{
    readonly Lock _lock = new();
    readonly Queue<T> _held = new(maxSize);

    public T Alloc()
    {
        lock (_lock)
            if (_held.TryDequeue(out var value)) return value;
        return new T();
    }

    /// <inheritdoc cref="CachePool{T}.Free"/>
    public bool Free(T value)
    {
        lock (_lock)
        {
            if (_held.Count == maxSize) return false;
            _held.Enqueue(value);
            return true;
        }
    }
}
