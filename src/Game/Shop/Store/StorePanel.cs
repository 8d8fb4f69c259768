namespace Kelvarin.Game;

/// <summary>
/// The offers of a store, of which the player buys one, or pays for new ones. It belongs to a page of the shop or of the duel app, which
/// refreshes it when the page is shown and when the store's messages arrive.
/// </summary>
public sealed partial class StorePanel : AssetNodeWidget
{
    [Stored] Button _refreshBtn;
    [Stored] Label _refreshCost, _refreshHint;
    [Stored] ToggleGroup _goodsContainer;
    [Stored] Button _buyBtn;

    /// <summary>The template of an offer.</summary>
    [Stored, Template] string _offerTemplate = "";

    GoodsStore _store = null!;
    Action<string> _refuse = null!;
    GoodsItem[] _goodsItems = [];

    StringCfg Texts => Helper.getCfg<StringCfg>(AssetRoot);

    /// <summary>Call it once, before anything else.</summary>
    /// <param name="refuse">Says why a purchase isn't possible.</param>
    public void Initialize(GoodsStore store, Action<string> refuse)
    {
        (_store, _refuse) = (store, refuse);
        var items = this.CreatePool<GoodsItem>(_offerTemplate);
        _goodsItems = [.. Enumerable.Range(0, store.Cfg.OfferCount).Select(_ => items.Alloc(_goodsContainer.Object))];
        foreach (var (i, item) in _goodsItems.Index()) item.Initialize($"Goods{i}", () => _store.SelectGoods(i));
        _refreshCost.Text = $"{Texts.SubSign}{store.Cfg.RedrawCost}";
        _refreshBtn.Clicked.Add(OnRefreshClick);
        _buyBtn.Clicked.Add(OnBuyClick);
    }

    public async void Refresh() => Display(await _store.GetGoodsInfosAsync().While(this.BeginRefresh()));

    void Display(List<StoreOffer> offers)
    {
        foreach (var (offer, item) in offers.Zip(_goodsItems)) item.Display(_store.Cfg.GoodsPool[offer.GoodsIndex], offer.Stock);
        _refreshHint.Text = string.Format(_store.Cfg.RefreshHintFmt, _store.RefreshTimes);
    }

    public void ClearSelection()
    {
        _goodsContainer.SwitchAllOff();
        _store.ClearSelectGoods();
    }

    async void OnRefreshClick()
    {
        if (_store.RefreshTimes <= 0) FlyTip.Refuse(Texts.StoreNoRefreshTimes);
        else if (!Player.Current.CheckDeductDiamond(_store.Cfg.RedrawCost)) FlyTip.Refuse(Texts.BTDiamondLess);
        else Display(await _store.RefreshGoodsInfosAsync().While(this));
    }

    async void OnBuyClick()
    {
        var cfg = _store.Cfg;
        if (_store.GetSelectedGoods() is not { } offer)
        {
            FlyTip.Refuse(cfg.BuyNothingHint);
            return;
        }
        var goods = cfg.GoodsPool[offer.GoodsIndex];
        switch (await _store.BuyGoods().While(this))
        {
            case PurchaseResult.Success:
                FlyTip.Show(string.Format(cfg.PurchaseHintFmt, goods.Name, goods.ToReward().Amount), "sound_coin");
                break;
            case PurchaseResult.NoMore: _refuse(cfg.NotEnoughGoods); break;
            case PurchaseResult.NoRoom: _refuse(Texts.NoRoomForStamina); break;
            default: _refuse(cfg.NotEnoughMoney); break;
        }
    }

    protected override void OnDestroy() => _store.ClearSelectGoods();
}
