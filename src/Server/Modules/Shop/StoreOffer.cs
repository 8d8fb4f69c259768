namespace Kelvarin.Server;

/// <summary>Goods that a store offers to one player, given by their place in its pool.</summary>
[Stored, StoredName("StoreOffer", Aliases = ["DuelOffer"])]
readonly partial record struct StoreOffer(int GoodsIndex, int Stock);

static class StoreOffers
{
    /// <summary>Returns offers of different goods.</summary>
    /// <param name="first">The first row of the pool that can be offered.</param>
    public static List<StoreOffer> Draw(Random random, Goods[] pool, int slots, Func<Goods, int> stockOf, int first = 0)
    {
        int[] indices = [.. Enumerable.Range(first, pool.Length - first)];
        random.Shuffle(indices);
        return [.. indices.Take(slots).Select(i => new StoreOffer(i, stockOf(pool[i])))];
    }

    /// <summary>Returns the slot in which these goods are still in stock, or -1.</summary>
    public static int FindInStock(this List<StoreOffer> offers, int goodsIndex) =>
        offers.FindIndex(offer => offer.GoodsIndex == goodsIndex && offer.Stock > 0);

    public static void TakeOne(this List<StoreOffer> offers, int slot) =>
        offers[slot] = offers[slot] with { Stock = offers[slot].Stock - 1 };

    /// <summary>Puts goods into a slot. If another slot has them, they swap: a purchase names the goods and not the slot.</summary>
    public static void Put(this List<StoreOffer> offers, int slot, StoreOffer offer)
    {
        int other = offers.FindIndex(old => old.GoodsIndex == offer.GoodsIndex);
        if (other >= 0) offers[other] = offers[slot];
        offers[slot] = offer;
    }
}
