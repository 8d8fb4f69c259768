/*
 * Sells the goods of the day through the inherited store logic, and adds gift packs with a daily
 * limit of their own. PacksBought holds the day's purchases, and OnNewDay clears it. PacksLeft
 * derives the remaining stock from it, both for the list that the client sees and for the check in
 * BuyPack, so the two agree.
 */
using NetMsg.CrazyShopping;

namespace Kelvarin.Server;

sealed partial class PlayerStore : DailyOffers
{
    /// <summary>How many of each gift pack were bought today, by its row of <see cref="PayCfg"/>.</summary>
    [Stored] public Dictionary<int, int> PacksBought = [];
}

/// <summary>The shop's goods of the day and its gift packs.</summary>
sealed class StoreModule : GoodsStoreModule<PlayerStore>
{
    protected override BuyCfg Cfg => Table<BuyCfg>();

    protected override int StockOf(Player player, Goods goods) => goods.Stock;

    public override void OnNewDay(Player player)
    {
        base.OnNewDay(player);
        player.Get<PlayerStore>().PacksBought.Clear();
    }

    static List<CommodityInfo> Offers(Player player) =>
        player.Get<PlayerStore>().Offers.ConvertAll(offer => new CommodityInfo(offer.GoodsIndex, offer.Stock));

    public GetStoreInfoP GetOffers(Player player, GetStoreInfoQ _) => new(player.Get<PlayerStore>().RefreshesLeft, Offers(player));

    /// <summary>An empty list is a refusal.</summary>
    public RefreshStoreP Refresh(Player player, RefreshStoreQ _) => new(TryRedraw(player) ? Offers(player) : []);

    public BuyCommodityP Buy(Player player, BuyCommodityQ request) => new(Sell(player, request.CfgId));

    /// <summary>
    /// Call this only with an id from Cfg.GiftPackIds: a row of another type fails the cast, and a
    /// missing row gives null despite the return type.
    /// </summary>
    PayGiftCommodityCfg PackOf(int giftId) => (PayGiftCommodityCfg)Table<PayCfg>()[giftId]!;

    /// <summary>
    /// A pack without an entry counts as not bought: with a DailyStock of 3, no entry gives 3 and
    /// an entry of 2 gives 1.
    /// </summary>
    int PacksLeft(Player player, int giftId) =>
        Math.Max(0, PackOf(giftId).DailyStock - player.Get<PlayerStore>().PacksBought.GetValueOrDefault(giftId));

    public GetGiftPackageInfoP GetPacks(Player player, GetGiftPackageInfoQ _) =>
        new([.. Cfg.GiftPackIds.Select(id => new GiftPackageInfo(id, PacksLeft(player, id)))]);

    /// <summary>Gives what is in the pack, and the pack itself as a post card.</summary>
    public BuyGiftPackageP BuyPack(Player player, BuyGiftPackageQ request)
    {
        // The id comes from the request, so it must be checked first; the || then keeps PacksLeft
        // from looking up a row that isn't a gift pack. Unknown and sold-out packs get the same
        // answer.
        if (!Cfg.GiftPackIds.Contains(request.GiftId) || PacksLeft(player, request.GiftId) == 0) return new(BuyGiftPackageResult.NoMore);
        var bought = player.Get<PlayerStore>().PacksBought;
        bought[request.GiftId] = bought.GetValueOrDefault(request.GiftId) + 1;

        var pack = PackOf(request.GiftId);
        World.Grant(player, new(RewardType.Diamond, [], pack.DiamondRwdNum));
        World.Grant(player, new(RewardType.Gold, [], pack.CoinRwdNum));
        World.Grant(player, new(RewardType.MailableCard, [Table<MailableCardCfgs>().IdOfGiftPack(request.GiftId)], 1));
        return new(BuyGiftPackageResult.Success);
    }

    [Command("puts a row of the shop's goods, counted from 1, into a slot from 0 to 8")]
    public void Goods(Player player, int slot, int goodsIndex, int stock)
    {
        Put(player, slot, goodsIndex, stock);
        player.Push(GetOffers(player, new()));
    }
}
