using NetMsg.Card;

namespace Kelvarin.Server;

[Stored]
readonly partial record struct DuelOffer(int GoodsIndex, int Stock);

sealed partial class PlayerDuelStore
{
    [Stored] public List<DuelOffer> Offers = [];
    [Stored] public int RefreshesLeft;
}

/// <summary>The duel store: each player's offers of the day, sold for duel coins.</summary>
sealed class DuelStoreModule : Module
{
    public override void OnFirstLogin(Player player) => OnNewDay(player);

    public override void OnNewDay(Player player)
    {
        player.Get<PlayerDuelStore>().RefreshesLeft = Table<DuelCfg>().DailyRefreshes;
        DrawOffers(player);
    }

    /// <summary>Different goods in each slot; the stock grows with the app's level.</summary>
    void DrawOffers(Player player)
    {
        var pool = Table<DuelCfg>().GoodsPool;
        int[] indices = [.. Enumerable.Range(0, pool.Length)];
        World.Random.Shuffle(indices);
        int level = CardModule.AppLevel(player);
        player.Get<PlayerDuelStore>().Offers = [.. indices.Take(DuelCfg.StoreSlots).Select(i => new DuelOffer(i, pool[i].StockAt(level)))];
    }

    static List<CommodityInfo> Offers(Player player) =>
        player.Get<PlayerDuelStore>().Offers.ConvertAll(offer => new CommodityInfo(offer.GoodsIndex, offer.Stock));

    public GetStoreInfoP GetOffers(Player player, GetStoreInfoQ _) => new(player.Get<PlayerDuelStore>().RefreshesLeft, Offers(player));

    /// <summary>An empty list is a refusal.</summary>
    public RefreshStoreP Refresh(Player player, RefreshStoreQ _)
    {
        var store = player.Get<PlayerDuelStore>();
        int cost = Table<DuelCfg>().RefreshCost;
        if (store.RefreshesLeft <= 0 || player.Role.Diamond < cost) return new([]);
        store.RefreshesLeft--;
        player.Role.Diamond -= cost;
        DrawOffers(player);
        return new(Offers(player));
    }

    public BuyCommodityP Buy(Player player, BuyCommodityQ request)
    {
        var offers = player.Get<PlayerDuelStore>().Offers;
        int slot = offers.FindIndex(offer => offer.GoodsIndex == request.CfgId && offer.Stock > 0);
        if (slot < 0) return new(BuyCommodityResult.NoMore);
        var goods = Table<DuelCfg>().GoodsPool[request.CfgId];
        var owned = player.Get<PlayerCards>();
        if (owned.Coins < goods.Price) return new(BuyCommodityResult.NoMoney);

        owned.Coins -= goods.Price;
        offers[slot] = offers[slot] with { Stock = offers[slot].Stock - 1 };
        World.Grant(player, goods.ToReward());
        return new(BuyCommodityResult.Success);
    }

    [Command("puts a row of the duel store's goods, counted from 0, into a slot from 0 to 5")]
    public void Offer(Player player, int slot, int goodsIndex, int stock)
    {
        ArgumentOutOfRangeException.ThrowIfGreaterThanOrEqual((uint)goodsIndex, (uint)Table<DuelCfg>().GoodsPool.Length);
        var offers = player.Get<PlayerDuelStore>().Offers;
        // A purchase names the goods and not the slot, so no goods may be offered twice.
        int other = offers.FindIndex(offer => offer.GoodsIndex == goodsIndex);
        if (other >= 0) offers[other] = offers[slot];
        offers[slot] = new(goodsIndex, stock);
        player.Push(GetOffers(player, new()));
    }
}
