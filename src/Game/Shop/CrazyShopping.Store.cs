using NetMsg.CrazyShopping;

namespace Kelvarin.Game;

// The goods of the day, and the gift packs.
partial class CrazyShopping
{
    public GoodsStore Store { get; } = new(() => Cfg,
        async () => await Gate.SendAsync(new GetStoreInfoQ()),
        async () => await Gate.SendAsync(new RefreshStoreQ()),
        async goods => (PurchaseResult)(await Gate.SendAsync(new BuyCommodityQ(goods))).Result);

    /// <summary>Returns the gift packs on sale; never from the cache.</summary>
    public async CoroutineTask<List<GiftPackageInfo>> GetGiftPackInfosAsync() =>
        (await Gate.SendAsync(new GetGiftPackageInfoQ())).Packages;

    /// <summary>The pack itself arrives as a post card.</summary>
    public async CoroutineTask<BuyGiftPackageP> BuyGiftPackAsync(int giftId) => await Gate.SendAsync(new BuyGiftPackageQ(giftId));

    void OnPackBought(BuyGiftPackageQ pack, BuyGiftPackageResult result)
    {
        if (result == BuyGiftPackageResult.Success) RefreshGiftPackReward((PayGiftCommodityCfg)Player.Current.Cfg<PayCfg>()[pack.GiftId]!);
    }

    /// <summary>A gift pack has arrived among the mailable cards, with its postage.</summary>
    public void NoticeNewGiftPack() => Ticket.Modify(1);

    /// <summary>Credits what is in a pack.</summary>
    public void RefreshGiftPackReward(PayGiftCommodityCfg cfg)
    {
        Player.Current.ModifyDiamond(cfg.DiamondRwdNum);
        Player.Current.ModifyGold(cfg.CoinRwdNum);
    }
}
