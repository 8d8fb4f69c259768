using NetMsg.Card;

namespace Kelvarin.Server;

sealed class PlayerDuelStore : DailyOffers;

/// <summary>The duel store, which sells for duel coins.</summary>
sealed class DuelStoreModule : GoodsStoreModule<PlayerDuelStore>
{
    protected override StoreCfg Cfg => Table<DuelCfg>();

    /// <summary>The stock grows with the app's level.</summary>
    protected override int StockOf(Player player, Goods goods) => goods.StockAt(CardModule.AppLevel(player));

    static List<CommodityInfo> Offers(Player player) =>
        player.Get<PlayerDuelStore>().Offers.ConvertAll(offer => new CommodityInfo(offer.GoodsIndex, offer.Stock));

    public GetStoreInfoP GetOffers(Player player, GetStoreInfoQ _) => new(player.Get<PlayerDuelStore>().RefreshesLeft, Offers(player));

    /// <summary>An empty list is a refusal.</summary>
    public RefreshStoreP Refresh(Player player, RefreshStoreQ _) => new(TryRedraw(player) ? Offers(player) : []);

    public BuyCommodityP Buy(Player player, BuyCommodityQ request) => new((BuyCommodityResult)Sell(player, request.CfgId));

    [Command("puts a row of the duel store's goods, counted from 0, into a slot from 0 to 5")]
    public void Offer(Player player, int slot, int goodsIndex, int stock)
    {
        Put(player, slot, goodsIndex, stock);
        player.Push(GetOffers(player, new()));
    }
}
