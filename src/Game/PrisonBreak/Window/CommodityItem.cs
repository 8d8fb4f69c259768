namespace Kelvarin.Game;

/// <summary>A row of the store: what one exchange costs and gives.</summary>
public partial class CommodityItem : Widget, IRecyclable
{
    [Stored] Label _batteryCost, _typeNum;
    [Stored] Button _exchangeBtn;

    PrisonCommodityCfg _commodityCfg = null!;
    BackStagePanel _panel = null!;

    static PrisonBreak Model => Player.Current.PrisonBreak;
    static PrisonMessageBox? MessageBox => PrisonBreakManager.Instance?.MessageBox;

    protected override void OnCreate() => _exchangeBtn.Clicked.Add(OnExchangeBtnClick);

    public void Initialize(BackStagePanel panel, PrisonCommodityCfg commodityCfg)
    {
        (_panel, _commodityCfg) = (panel, commodityCfg);
        Object.Name = $"{commodityCfg.Type}";
        _batteryCost.Text = $"{commodityCfg.Cost}";
    }

    public void RefreshNum(PrisonBreak.StoreInfo storeInfo)
    {
        int num = storeInfo.Commodities.GetValueOrDefault(_commodityCfg.Id);
        _typeNum.Text = $"{_commodityCfg.Name}{Helper.getCfg<StringCfg>(AssetRoot).MulSign}{num}";
        _exchangeBtn.Interactable = num > 0;
    }

    async void OnExchangeBtnClick()
    {
        if (_panel.IsExchanging) return;
        var (panel, commodity) = (_panel, _commodityCfg);
        panel.IsExchanging = true;
        int num = (await Model.GetStoreInfoAsync()).Commodities.GetValueOrDefault(commodity.Id);
        bool hasRoom = commodity.Type != CommodityType.Egg || await Player.Current.Hatch.HasRoomForAsync(num);
        panel.IsExchanging = false;
        if (num == 0) return;
        if (Player.Current.Stamina < commodity.Cost) MessageBox?.DisplayNoPower();
        else if (!hasRoom) MessageBox?.DisplayEggNimiety();
        else
        {
            Model.BuyCommodity(commodity, num);
            MessageBox?.DisplayExchange(commodity.Name, num);
        }
    }

    public void Recycle()
    {
        Object.IsActive = false;
        _typeNum.Text = "";
    }

    public void Dispose() => Object.Destroy();
}
