using NetMsg.Card;
using Card = Logics.Players.Card;

namespace Kelvarin.Game;

/// <summary>The store tab: the day's offers for duel coins, which can be redrawn for diamonds.</summary>
public sealed partial class DuelStorePanel : Widget, IMessageListener
{
    [Stored] Button _refreshBtn;
    [Stored] Label _refreshCost, _refreshHint;

    /// <summary>What the shopkeeper says.</summary>
    [Stored] Label _flyHint;
    [Stored] ToggleGroup _goodsContainer;
    [Stored] Label _duelCoinNum;
    [Stored] Button _buyBtn;

    readonly GoodsItem[] _goodsItems = new GoodsItem[DuelCfg.StoreSlots];

    public ModuleEnum ModuleEnum => ModuleEnum.Card;

    static DuelManager Manager => DuelManager.Current;
    static Card Cards => Player.Current.Card;

    protected override void OnWake()
    {
        _flyHint.Text = Manager.DuelCfg.UpgradeHint;
        _refreshCost.Text = $"{Manager.StrCfg.SubSign}{Manager.DuelCfg.RefreshCost}";
        _refreshBtn.Clicked.Add(OnRefreshClick);
        _buyBtn.Clicked.Add(OnBuyClick);
        for (int i = 0; i < _goodsItems.Length; i++)
        {
            _goodsItems[i] = this.Instantiate<GoodsItem>(_goodsContainer.Object);
            _goodsItems[i].Initialize(i);
        }
    }

    public override void Show()
    {
        base.Show();
        Manager.SetTitleText(Manager.StrCfg.DuelStore);
        Refresh();
    }

    public override void Hide()
    {
        Player.Instance?.Card.ClearSelectedGoods();
        _goodsContainer.SwitchAllOff();
        base.Hide();
    }

    protected override void OnDestroy() => Player.Instance?.Card.ClearSelectedGoods();

    /// <summary>The offers change at midnight, while the store may be open.</summary>
    public void Dispatch(ModuleEnum module, uint tag, IUnPackable message)
    {
        if (message is GetStoreInfoP or GetCardsInfoP) Refresh();
    }

    async void Refresh()
    {
        DisplayGoods(await Cards.GetStoreGoodsAsync().While(this.BeginRefresh()));
        RefreshLeftTimes();
        RefreshDuelCoin();
    }

    /// <summary>Slots beyond the list are hidden.</summary>
    public void DisplayGoods(List<CommodityInfo> list)
    {
        foreach (var (slot, item) in _goodsItems.Index())
        {
            item.Object.IsActive = slot < list.Count;
            if (slot < list.Count) item.Display(Manager.DuelCfg.GoodsPool[list[slot].CfgId], list[slot].Number);
        }
    }

    public async void RefreshDuelCoin() => _duelCoinNum.Text = $"{await Cards.GetDuelCoin().While(this)}";

    public void RefreshLeftTimes() => _refreshHint.Text = string.Format(Manager.DuelCfg.RefreshHintFmt, Cards.RefreshTimes);

    public async void OnBuyClick()
    {
        var cfg = Manager.DuelCfg;
        if (Cards.GetSelectGoods() is not { } offer)
        {
            FlyTip.Refuse(cfg.BuyNothingHint);
            return;
        }
        var goods = cfg.GoodsPool[offer.CfgId];
        var result = await Cards.BuyGoods(goods).While(this);
        if (result == BuyCommodityResult.Success)
            FlyTip.Show(string.Format(cfg.PurchaseHintFmt, goods.Name, goods.ToReward().Amount), "sound_coin");
        else
            FlyTip.Refuse(result == BuyCommodityResult.NoMore ? cfg.NotEnoughGoods : cfg.NotEnoughMoney);
        Refresh();
    }

    public async void OnRefreshClick()
    {
        if (Cards.RefreshTimes <= 0)
        {
            FlyTip.Refuse(Manager.StrCfg.StoreNoRefreshTimes);
            return;
        }
        if (!Player.Current.CheckDeductDiamond(Manager.DuelCfg.RefreshCost))
        {
            FlyTip.Refuse(Manager.StrCfg.BTDiamondLess);
            return;
        }
        DisplayGoods(await Cards.RefreshStoreGoodsAsync().While(this));
        RefreshLeftTimes();
    }
}
