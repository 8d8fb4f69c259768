namespace Kelvarin.Game;

/// <summary>The results that the server knows, and the refusal of what the player can't take in whole.</summary>
public enum PurchaseResult { Success, NoMore, NoMoney, NoRoom }

/// <summary>
/// The client's half of a store: the offers of the day, of which the player can select one. The model that owns it supplies the requests of
/// its module, and passes on the replies.
/// </summary>
/// <param name="request">Requests the offers.</param>
/// <param name="redraw">Requests new ones.</param>
/// <param name="buy">Buys one of these goods.</param>
public sealed class GoodsStore(
    Func<StoreCfg> cfg, Func<CoroutineTask> request, Func<CoroutineTask> redraw, Func<int, CoroutineTask<PurchaseResult>> buy)
{
    List<StoreOffer>? _offers;
    int _selectedIndex = -1;

    public StoreCfg Cfg => cfg();

    /// <summary>How often the offers can still be redrawn today.</summary>
    public int RefreshTimes { get; private set; }

    /// <summary>The model's own list; it is requested on first use.</summary>
    public async CoroutineTask<List<StoreOffer>> GetGoodsInfosAsync()
    {
        if (_offers is null) await request();
        return _offers!;
    }

    /// <summary>Asks for new offers. The caller has deducted the diamonds; a refusal returns them and keeps the old offers.</summary>
    public async CoroutineTask<List<StoreOffer>> RefreshGoodsInfosAsync()
    {
        await redraw();
        return await GetGoodsInfosAsync();
    }

    public void SelectGoods(int index) => _selectedIndex = index;

    public void ClearSelectGoods() => _selectedIndex = -1;

    /// <summary>Null if nothing is selected.</summary>
    public StoreOffer? GetSelectedGoods() =>
        _offers is { } offers && (uint)_selectedIndex < (uint)offers.Count ? offers[_selectedIndex] : null;

    /// <summary>Buys one of the selected offer. Food and equipment arrive as pushes of their own modules.</summary>
    public async CoroutineTask<PurchaseResult> BuyGoods()
    {
        if (GetSelectedGoods() is not { Stock: > 0 } selected) return PurchaseResult.NoMore;
        var goods = Cfg.GoodsPool[selected.GoodsIndex];
        if (!Player.Current.HasRoomFor(goods.ToReward())) return PurchaseResult.NoRoom;
        if (goods.MoneyType == MoneyType.DuelCoin) await Player.Current.Card.GetDuelCoin();
        if (!CheckDeduct(goods)) return PurchaseResult.NoMoney;
        var result = await buy(selected.GoodsIndex);
        // The server has no other word for a battery that had just filled up; its new stamina arrived before the reply.
        bool hadNoRoom = result == PurchaseResult.NoMore && _offers!.HasInStock(selected.GoodsIndex)
            && !Player.Current.HasRoomFor(goods.ToReward());
        return hadNoRoom ? PurchaseResult.NoRoom : result;
    }

    static bool CheckDeduct(Goods goods) => goods.MoneyType switch
    {
        MoneyType.Gold => Player.Current.CheckDeductGold(goods.Price),
        MoneyType.Diamond => Player.Current.CheckDeductDiamond(goods.Price),
        _ => Player.Current.Card.CheckDeductDuelCoin(goods.Price),
    };

    static void Refund(Goods goods)
    {
        switch (goods.MoneyType)
        {
            case MoneyType.Gold: Player.Current.ModifyGold(goods.Price); break;
            case MoneyType.Diamond: Player.Current.ModifyDiamond(goods.Price); break;
            default: Player.Current.Card.ModifyDuelCoin(goods.Price); break;
        }
    }

    public void OnOffers(int refreshTimes, IEnumerable<StoreOffer> offers) => (RefreshTimes, _offers) = (refreshTimes, [.. offers]);

    /// <param name="offers">Empty if the server has refused.</param>
    public void OnNewOffers(IEnumerable<StoreOffer> offers)
    {
        if (offers.Any()) OnOffers(RefreshTimes - 1, offers);
        else Player.Current.ModifyDiamond(Cfg.RedrawCost);
    }

    public void OnPurchase(int goodsIndex, PurchaseResult result)
    {
        var goods = Cfg.GoodsPool[goodsIndex];
        if (result != PurchaseResult.Success)
        {
            Refund(goods);
            return;
        }
        _offers?.TakeOne(goodsIndex);
        Player.Current.AddReward(goods.ToReward());
    }
}
