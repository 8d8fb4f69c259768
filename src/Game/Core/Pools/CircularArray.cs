namespace Kelvarin.Game;

/// <summary>A ring buffer of the newest values; index 0 is the oldest one left.</summary>
public sealed class CircularArray<T>(int len)
{
    readonly T[] _data = new T[len];
    int _begin;

    public CircularArray(int len, IReadOnlyList<T> list) : this(len)
    {
        for (int i = Math.Max(0, list.Count - len); i < list.Count; i++) Push(list[i]);
    }

    public int Count { get; private set; }

    public T this[int index] => _data[(_begin + index) % len];

    public void Push(T value)
    {
        _data[(_begin + Count) % len] = value;
        if (Count < len) Count++;
        else _begin = (_begin + 1) % len;
    }
}
