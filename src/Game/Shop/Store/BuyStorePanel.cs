using NetMsg.CrazyShopping;

namespace Kelvarin.Game;

/// <summary>The goods of the day, which can be redrawn for diamonds.</summary>
public sealed partial class BuyStorePanel : Frame, IMessageListener
{
    [Stored] Button _refreshBtn;
    [Stored] Label _refreshCost, _refreshHint;
    [Stored] ToggleGroup _goodsContainer;
    [Stored] Button _buyBtn;

    readonly BuyGoodsItem[] _goodsItems = new BuyGoodsItem[BuyCfg.StoreSlots];

    public ModuleEnum ModuleEnum => ModuleEnum.CrazyShopping;

    static BuyManager Manager => BuyManager.Current;
    static CrazyShopping Shop => Player.Current.CrazyShopping;

    protected override void OnWake()
    {
        for (int i = 0; i < _goodsItems.Length; i++)
        {
            _goodsItems[i] = this.Instantiate<BuyGoodsItem>(_goodsContainer.Object);
            _goodsItems[i].Initialize(i);
        }
        _refreshCost.Text = $"{Manager.StrCfg.SubSign}{Manager.BuyCfg.StoreRefreshCost}";
        _refreshBtn.Clicked.Add(OnRefreshClick);
        _buyBtn.Clicked.Add(OnBuyClick);
    }

    public override void Show()
    {
        base.Show();
        Manager.SetTitle(Manager.StrCfg.BuyTitleStore);
        Refresh();
    }

    public override void Hide()
    {
        Player.Instance?.CrazyShopping.ClearSelectGoods();
        _goodsContainer.SwitchAllOff();
        base.Hide();
    }

    /// <summary>The goods change at midnight, while the store may be open.</summary>
    public void Dispatch(ModuleEnum module, uint tag, IUnPackable message)
    {
        if (message is GetStoreInfoP && IsVisible) Refresh();
    }

    async void Refresh()
    {
        DisplayGoods(await Shop.GetGoodsInfosAsync().While(this.BeginRefresh()));
        RefreshLeftTimes();
    }

    public void DisplayGoods(List<CommodityInfo> list)
    {
        foreach (var (offer, item) in list.Zip(_goodsItems))
        {
            item.Object.IsActive = true;
            item.Display(Manager.BuyCfg.GoodsPool[offer.CfgId]);
            item.ShowSellOut(offer.Number == 0);
        }
    }

    public void RefreshLeftTimes() => _refreshHint.Text = string.Format(Manager.BuyCfg.RefreshHintFmt, Shop.RefreshTimes);

    public async void OnRefreshClick()
    {
        if (Shop.RefreshTimes <= 0)
        {
            FlyTip.Refuse(Manager.StrCfg.StoreNoRefreshTimes);
            return;
        }
        if (!Player.Current.CheckDeductDiamond(Manager.BuyCfg.StoreRefreshCost))
        {
            FlyTip.Refuse(Manager.StrCfg.BTDiamondLess);
            return;
        }
        DisplayGoods(await Shop.RefreshGoodsInfosAsync().While(this));
        RefreshLeftTimes();
    }

    public async void OnBuyClick()
    {
        var cfg = Manager.BuyCfg;
        var offer = Shop.GetSelectedGoods();
        if (offer.CfgId == 0)
        {
            FlyTip.Refuse(cfg.BuyNothingHint);
            return;
        }
        var goods = cfg.GoodsPool[offer.CfgId];
        var result = await Shop.BuyGoods(goods).While(this);
        switch (result)
        {
            case BuyCommodityResult.Success:
                Refresh();
                FlyTip.Show(string.Format(cfg.PurchaseHintFmt, goods.Name, goods.ToReward().Amount), "sound_coin");
                break;
            case BuyCommodityResult.NoMore: _ = SimpleMsgBox.Instance.DisplayCaution(cfg.NotEnoughGoods, isAutoHide: false); break;
            default: _ = SimpleMsgBox.Instance.DisplayCaution(cfg.NotEnoughMoney, isAutoHide: false); break;
        }
    }
}
