namespace Script.UI.CardBattle.Servers;

/// <summary>
/// A seeded generator that gives the same numbers on every machine and in every version. Each draw advances it by exactly one step,
/// whatever the range, so two copies stay in sync even when only one value is possible.
/// </summary>
public sealed class BattleRandom(long seed)
{
    ulong _state = (ulong)seed;

    /// <summary>The generator's state; equal states give equal sequences.</summary>
    internal ulong State => _state;

    /// <summary>A number from min to below max; min where the range is empty.</summary>
    public int Range(int min, int max)
    {
        ulong high = Next() >> 32;
        return max <= min ? min : min + (int)(high * ((ulong)max - (ulong)min) >> 32);
    }

    public void Shuffle<T>(List<T> list)
    {
        for (int i = list.Count - 1; i > 0; i--)
        {
            int j = Range(0, i + 1);
            (list[i], list[j]) = (list[j], list[i]);
        }
    }

    ulong Next()
    {
        ulong z = _state += 0x9E3779B97F4A7C15;
        z = (z ^ z >> 30) * 0xBF58476D1CE4E5B9;
        z = (z ^ z >> 27) * 0x94D049BB133111EB;
        return z ^ z >> 31;
    }
}
