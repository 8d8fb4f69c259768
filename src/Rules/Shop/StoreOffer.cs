using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>Goods that a store offers to one player, given by their place in its pool.</summary>
[Stored, StoredName("StoreOffer", Aliases = ["DuelOffer"])]
public readonly partial record struct StoreOffer(int GoodsIndex, int Stock);

public static class StoreOffers
{
    /// <summary>Returns a day's offers, all of different goods.</summary>
    public static List<StoreOffer> Draw(Random random, StoreCfg cfg, Func<Goods, int> stockOf)
    {
        int[] indices = [.. Enumerable.Range(cfg.FirstGoods, cfg.GoodsPool.Length - cfg.FirstGoods)];
        random.Shuffle(indices);
        return [.. indices.Take(cfg.OfferCount).Select(i => new StoreOffer(i, stockOf(cfg.GoodsPool[i])))];
    }

    public static bool HasInStock(this List<StoreOffer> offers, int goodsIndex) => offers.FindInStock(goodsIndex) >= 0;

    /// <summary>Takes one of these goods; does nothing if there is none left.</summary>
    public static void TakeOne(this List<StoreOffer> offers, int goodsIndex)
    {
        int slot = offers.FindInStock(goodsIndex);
        if (slot >= 0) offers[slot] = offers[slot] with { Stock = offers[slot].Stock - 1 };
    }

    static int FindInStock(this List<StoreOffer> offers, int goodsIndex) =>
        offers.FindIndex(offer => offer.GoodsIndex == goodsIndex && offer.Stock > 0);

    /// <summary>Puts goods into a slot. If another slot has them, they swap: a purchase names the goods and not the slot.</summary>
    public static void Put(this List<StoreOffer> offers, int slot, StoreOffer offer)
    {
        int other = offers.FindIndex(old => old.GoodsIndex == offer.GoodsIndex);
        if (other >= 0) offers[other] = offers[slot];
        offers[slot] = offer;
    }
}
