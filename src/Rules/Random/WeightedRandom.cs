using Kelvarin.Data;

namespace Kelvarin.Rules;

public interface IWeightedRandomItem
{
    int ItemWeight { get; }
}

public abstract partial class WeightedRandomItem<T> : IWeightedRandomItem
{
    [Stored] public int Weight;
    [Stored] public T Item = default!;

    public int ItemWeight => Weight;
}

/// <summary>Picks items at random in proportion to their weights. An item of weight 0 is never picked.</summary>
public abstract partial class WeightedRandom<T> where T : IWeightedRandomItem
{
    [Stored] public List<T> _items = [];

    int _total;
    bool _isOrdered;

    public List<T> Items => _items;

    /// <summary>Sorts the items by weight at the first call; later changes to them are not seen.</summary>
    public void CheckOrder()
    {
        if (_isOrdered) return;
        _isOrdered = true;
        _items.Sort((a, b) => a.ItemWeight.CompareTo(b.ItemWeight));
        _total = _items.Sum(item => item.ItemWeight);
    }

    /// <summary>Gets a function that draws a number from 0 to below its argument.</summary>
    public T RandomOne(Func<int, int> below)
    {
        CheckOrder();
        int draw = below(_total), sum = 0;
        foreach (var item in _items)
        {
            sum += item.ItemWeight;
            if (sum > draw) return item;
        }
        return _items[^1];
    }
}
