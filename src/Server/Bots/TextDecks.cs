namespace Kelvarin.Server;

/// <summary>Draws the bots' texts without putting them back, across all speakers and players. Stored under key 0.</summary>
sealed partial class TextDecks
{
    /// <summary>By deck: the indices that have been drawn, oldest first.</summary>
    [Stored] public Dictionary<string, List<int>> Drawn = [];

    /// <summary>Once all texts that fit are used up, the older half of them is put back, so none comes twice in a row.</summary>
    public T Draw<T>(Random random, string deck, IReadOnlyList<T> texts, Func<T, bool>? fits = null)
    {
        if (!Drawn.TryGetValue(deck, out var drawn)) Drawn[deck] = drawn = [];
        var fitting = Enumerable.Range(0, texts.Count).Where(index => fits?.Invoke(texts[index]) ?? true).ToList();
        if (fitting.TrueForAll(drawn.Contains))
            drawn.RemoveAll(drawn.Intersect(fitting).Take((fitting.Count + 1) / 2).ToList().Contains);
        drawn.Add(random.Shuffled(fitting.Except(drawn))[0]);
        return texts[drawn[^1]];
    }
}
