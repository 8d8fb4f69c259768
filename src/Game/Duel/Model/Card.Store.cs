using NetMsg.Card;

namespace Logics.Players;

// The duel store.
partial class Card
{
    List<CommodityInfo>? _goodsInfos;
    int _selectedGoodIndex = -1;

    /// <summary>How often the offers can still be redrawn today.</summary>
    public int RefreshTimes { get; private set; }

    public async CoroutineTask<List<CommodityInfo>> GetStoreGoodsAsync()
    {
        if (_goodsInfos is null) await Gate.SendAsync(new GetStoreInfoQ());
        return _goodsInfos!;
    }

    /// <summary>Asks for new offers. The caller has deducted the diamonds; a refusal returns them and keeps the old offers.</summary>
    public async CoroutineTask<List<CommodityInfo>> RefreshStoreGoodsAsync()
    {
        await Gate.SendAsync(new RefreshStoreQ());
        return await GetStoreGoodsAsync();
    }

    void OnStoreRefreshed(List<CommodityInfo> offers)
    {
        if (offers.Count > 0) (_goodsInfos, RefreshTimes) = (offers, RefreshTimes - 1);
        else Player.Current.ModifyDiamond(DuelCfg.RefreshCost);
    }

    public void SelectGoods(int index) => _selectedGoodIndex = index;

    public void ClearSelectedGoods() => _selectedGoodIndex = -1;

    /// <summary>Null if nothing is selected.</summary>
    public CommodityInfo? GetSelectGoods() => _goodsInfos?.ElementAtOrDefault(_selectedGoodIndex);

    /// <summary>Buys one of the selected offer, always for duel coins. Food and equipment arrive as pushes of their own modules.</summary>
    public async CoroutineTask<BuyCommodityResult> BuyGoods(Goods cfg)
    {
        if (GetSelectGoods() is not { Number: > 0 } selected) return BuyCommodityResult.NoMore;
        await SyncCardsInfo();
        if (!CheckDeductDuelCoin(cfg.Price)) return BuyCommodityResult.NoMoney;
        return (await Gate.SendAsync(new BuyCommodityQ(selected.CfgId))).Result;
    }

    void OnPurchase(BuyCommodityQ purchase, BuyCommodityResult result)
    {
        var goods = DuelCfg.GoodsPool[purchase.CfgId];
        if (result != BuyCommodityResult.Success)
        {
            ModifyDuelCoin(goods.Price);
            return;
        }
        _goodsInfos?.Find(offer => offer.CfgId == purchase.CfgId)?.Number -= 1;
        Player.Current.AddReward(goods.ToReward());
    }
}
