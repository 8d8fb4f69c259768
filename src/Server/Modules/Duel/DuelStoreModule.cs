using NetMsg.Card;

namespace Kelvarin.Server;

sealed partial class PlayerDuelStore
{
    [Stored] public List<StoreOffer> Offers = [];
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

    /// <summary>The stock grows with the app's level.</summary>
    void DrawOffers(Player player)
    {
        int level = CardModule.AppLevel(player);
        player.Get<PlayerDuelStore>().Offers =
            StoreOffers.Draw(World.Random, Table<DuelCfg>().GoodsPool, DuelCfg.StoreSlots, goods => goods.StockAt(level));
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
        int slot = offers.FindInStock(request.CfgId);
        if (slot < 0) return new(BuyCommodityResult.NoMore);
        var goods = Table<DuelCfg>().GoodsPool[request.CfgId];
        var owned = player.Get<PlayerCards>();
        if (owned.Coins < goods.Price) return new(BuyCommodityResult.NoMoney);

        owned.Coins -= goods.Price;
        offers.TakeOne(slot);
        World.Grant(player, goods.ToReward());
        return new(BuyCommodityResult.Success);
    }

    [Command("puts a row of the duel store's goods, counted from 0, into a slot from 0 to 5")]
    public void Offer(Player player, int slot, int goodsIndex, int stock)
    {
        ArgumentOutOfRangeException.ThrowIfGreaterThanOrEqual((uint)goodsIndex, (uint)Table<DuelCfg>().GoodsPool.Length);
        player.Get<PlayerDuelStore>().Offers.Put(slot, new(goodsIndex, stock));
        player.Push(GetOffers(player, new()));
    }
}
