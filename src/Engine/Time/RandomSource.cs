namespace Kelvarin.Engine;

/// <summary>The world's random number generator. The same seed gives the same sequence.</summary>
public sealed class RandomSource
{
    Random _random = new();

    public void Seed(int seed) => _random = new Random(seed);

    /// <summary>Returns a number from 0 to <paramref name="count"/>, exclusive; 0 if the count is 0.</summary>
    public int Next(int count) => count <= 0 ? 0 : _random.Next(count);

    /// <summary>Returns a number from <paramref name="min"/> to <paramref name="max"/>, exclusive.</summary>
    public int Range(int min, int max) => max <= min ? min : _random.Next(min, max);

    public float Range(float min, float max) => min + (max - min) * _random.NextSingle();
}
