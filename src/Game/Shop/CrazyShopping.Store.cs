using NetMsg.CrazyShopping;

namespace Kelvarin.Game;

// The goods of the day, and the gift packs.
partial class CrazyShopping
{
    List<CommodityInfo>? _goodsInfos;
    int _selectedGoodsIndex = -1;

    /// <summary>How often the offers can still be redrawn today.</summary>
    public int RefreshTimes { get; set; }

    public async CoroutineTask<List<CommodityInfo>> GetGoodsInfosAsync()
    {
        if (_goodsInfos is null) await Gate.SendAsync(new GetStoreInfoQ());
        return _goodsInfos!;
    }

    /// <summary>Asks for new offers. The caller has deducted the diamonds; a refusal returns them and keeps the old offers.</summary>
    public async CoroutineTask<List<CommodityInfo>> RefreshGoodsInfosAsync()
    {
        await Gate.SendAsync(new RefreshStoreQ());
        return await GetGoodsInfosAsync();
    }

    void OnStoreRefreshed(List<CommodityInfo> offers)
    {
        if (offers.Count > 0) (_goodsInfos, RefreshTimes) = (offers, RefreshTimes - 1);
        else Player.Current.ModifyDiamond(Cfg.StoreRefreshCost);
    }

    public void SelectGoods(int index) => _selectedGoodsIndex = index;

    public void ClearSelectGoods() => _selectedGoodsIndex = -1;

    /// <summary>Returns an offer with the id 0 if nothing is selected.</summary>
    public CommodityInfo GetSelectedGoods() => _goodsInfos?.ElementAtOrDefault(_selectedGoodsIndex) ?? default;

    /// <summary>Buys one of the selected offer. Food and equipment arrive as pushes of their own modules.</summary>
    public async CoroutineTask<BuyCommodityResult> BuyGoods(Goods cfg)
    {
        var selected = GetSelectedGoods();
        if (selected.CfgId == 0 || selected.Number == 0) return BuyCommodityResult.NoMore;
        if (cfg.MoneyType == MoneyType.DuelCoin) await Player.Current.Card.GetDuelCoin();
        if (!CheckDeduct(cfg)) return BuyCommodityResult.NoMoney;
        return (await Gate.SendAsync(new BuyCommodityQ(selected.CfgId))).Result;
    }

    static bool CheckDeduct(Goods goods) => goods.MoneyType switch
    {
        MoneyType.Gold => Player.Current.CheckDeductGold(goods.Price),
        MoneyType.Diamond => Player.Current.CheckDeductDiamond(goods.Price),
        _ => Player.Current.Card.CheckDeductDuelCoin(goods.Price),
    };

    void OnPurchase(BuyCommodityQ purchase, BuyCommodityResult result)
    {
        var goods = Cfg.GoodsPool[purchase.CfgId];
        if (result != BuyCommodityResult.Success)
        {
            Refund(goods);
            return;
        }
        int slot = _goodsInfos?.FindIndex(offer => offer.CfgId == purchase.CfgId) ?? -1;
        if (slot >= 0) _goodsInfos![slot] = new(purchase.CfgId, _goodsInfos[slot].Number - 1);
        Player.Current.AddReward(goods.ToReward());
    }

    static void Refund(Goods goods)
    {
        switch (goods.MoneyType)
        {
            case MoneyType.Gold: Player.Current.ModifyGold(goods.Price); break;
            case MoneyType.Diamond: Player.Current.ModifyDiamond(goods.Price); break;
            default: Player.Current.Card.ModifyDuelCoin(goods.Price); break;
        }
    }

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
