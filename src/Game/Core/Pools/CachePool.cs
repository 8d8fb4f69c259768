namespace Kelvarin.Game;

/// <summary>Keeps a few used objects for the next who needs one; the last one returned goes out first. Main thread only.</summary>
public sealed class CachePool<T>(int maxSize) where T : class, new()
{
    readonly T?[] _held = new T?[maxSize];
    int _count;

    public T Alloc()
    {
        if (_count == 0) return new T();
        var value = _held[--_count]!;
        _held[_count] = null;
        return value;
    }

    /// <summary>False when it is full: the caller drops the object.</summary>
    public bool Free(T value)
    {
        if (_count == maxSize) return false;
        _held[_count++] = value;
        return true;
    }
}
