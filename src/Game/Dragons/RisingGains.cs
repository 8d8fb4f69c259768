namespace Kelvarin.Game;

/// <summary>
/// Lets gains rise over a dragon or an egg, one after the other. Those of one kind and unit that still wait are added up, so that quick
/// feeding doesn't pile them up.
/// </summary>
public sealed class RisingGains
{
    const float Interval = 0.5f;

    readonly Component _owner;
    readonly SceneObject _parent;
    readonly FreeUsedList<PropertyValueItem> _items;
    readonly List<(PropertyType Type, string Unit, int Amount, string Text)> _waiting = [];
    readonly TimerValueRef _next = new();

    /// <param name="parent">They rise from its centre.</param>
    public RisingGains(Component owner, SceneObject parent)
    {
        (_owner, _parent) = (owner, parent);
        var cfg = Helper.lazyCfg<DragonShareCfg>(owner.Object.GetAssetRoot());
        _items = owner.CreatePool<PropertyValueItem>(item => item.Initialize(_items!, cfg));
    }

    /// <param name="unit">What follows the number, such as a percent sign.</param>
    public void Show(PropertyType type, int amount, string unit = "")
    {
        int sum = amount + _waiting.Find(gain => (gain.Type, gain.Unit) == (type, unit)).Amount;
        Enqueue((type, unit, sum, $"{sum:+0;-0}{unit}"));
    }

    /// <summary>Shows a word, which replaces a number that still waits.</summary>
    public void Show(PropertyType type, string text) => Enqueue((type, "", 0, text));

    void Enqueue((PropertyType Type, string Unit, int Amount, string Text) gain)
    {
        int index = _waiting.FindIndex(other => (other.Type, other.Unit) == (gain.Type, gain.Unit));
        if (index >= 0) _waiting[index] = gain;
        else _waiting.Add(gain);
        if (!_next.IsInRunning) _owner.AddTimer(Interval, ShowNext, valueRef: _next);
    }

    void ShowNext()
    {
        if (_waiting.Count == 0) return;
        var (type, _, _, text) = _waiting[0];
        _waiting.RemoveAt(0);
        _items.Alloc(_parent).Display(type, text);
        _owner.AddTimer(Interval, ShowNext, valueRef: _next);
    }

    /// <summary>Removes those that wait or rise.</summary>
    public void Clear()
    {
        _next.Stop();
        _waiting.Clear();
        _items.Recycle();
    }
}
