namespace Kelvarin.Game;

/// <summary>A bounded object pool, last in, first out. Main thread only.</summary>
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

    /// <summary>Returns false if the pool is full; the caller then drops the object.</summary>
    public bool Free(T value)
    {
        if (_count == maxSize) return false;
        _held[_count++] = value;
        return true;
    }
}
