namespace Script.UI.CardBattle.Servers;

/// <summary>A fingerprint of a battle's whole state, cheap enough to take after every operation.</summary>
struct StateHash()
{
    ulong _hash = 0xCBF29CE484222325;

    public readonly ulong Value => _hash;

    public void Add(long value)
    {
        _hash = (_hash ^ (ulong)value) * 0x9E3779B97F4A7C15;
        _hash ^= _hash >> 29;
    }

    public void Add(bool value) => Add(value ? 1 : 0);

    public void Add(List<int> values)
    {
        Add(values.Count);
        foreach (int value in values) Add(value);
    }
}
