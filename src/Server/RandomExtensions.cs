namespace Kelvarin.Server;

static class RandomExtensions
{
    /// <summary>A copy of the items in random order.</summary>
    public static T[] Shuffled<T>(this Random random, IEnumerable<T> items)
    {
        T[] copy = [.. items];
        random.Shuffle(copy);
        return copy;
    }
}
