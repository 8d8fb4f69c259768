using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>A list whose first element has a number other than 0, usually 1.</summary>
public abstract partial class OffsetList<T>
{
    [Stored] public T[] _data = [];
    [Stored] public int Offset = 1;

    public T this[int index] => _data[index - Offset];

    public int Count => _data.Length;
}
