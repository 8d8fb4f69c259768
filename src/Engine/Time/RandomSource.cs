namespace Kelvarin.Engine;

/// <summary>The world's random source. The same seed gives the same run.</summary>
public sealed class RandomSource
{
    Random _random = new();

    public void Seed(int seed) => _random = new Random(seed);

    /// <summary>From 0 up to, but not including, <paramref name="count"/>; 0 for a count of 0.</summary>
    public int Next(int count) => count <= 0 ? 0 : _random.Next(count);

    /// <summary>From <paramref name="min"/> up to, but not including, <paramref name="max"/>.</summary>
    public int Range(int min, int max) => max <= min ? min : _random.Next(min, max);

    public float Range(float min, float max) => min + (max - min) * _random.NextSingle();
}
