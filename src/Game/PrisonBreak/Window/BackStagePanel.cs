using NetMsg.PrisonBreak;

namespace Kelvarin.Game;

/// <summary>The store behind the stage, where stamina is exchanged for goods.</summary>
public partial class BackStagePanel : Frame, IMessageListener
{
    [Stored] Transform _commdityParent;
    [Stored] Button _refreshBtn;
    [Stored] Label _refreshTimes;

    FreeUsedList<CommodityItem> _freeUsedList = null!;

    /// <summary>Only one exchange runs at a time, so that a double tap can't spend stamina that is gone.</summary>
    internal bool IsExchanging { get; set; }

    public ModuleEnum ModuleEnum => ModuleEnum.PrisonBreak;

    PrisonCommodityCfgs Commodities => Helper.getCfg<PrisonCommodityCfgs>(AssetRoot);

    protected override void OnCreate()
    {
        _freeUsedList = this.CreatePool<CommodityItem>();
        _refreshBtn.Clicked.Add(OnRefreshClick);
    }

    public override void Show()
    {
        base.Show();
        _freeUsedList.Recycle();
        foreach (var commodity in Commodities.Table) _freeUsedList.Alloc(_commdityParent.Object).Initialize(this, commodity);
        RefreshStore();
    }

    public override void Hide()
    {
        base.Hide();
        _freeUsedList.Recycle();
    }

    /// <summary>A new day brings a new offer, also while the store is open.</summary>
    public void Dispatch(ModuleEnum module, uint tag, IUnPackable message)
    {
        if (message is GetStoreInfoP && IsVisible) RefreshStore();
    }

    /// <summary>Shows the offer and the refreshes that are left.</summary>
    public async void RefreshStore()
    {
        var store = await Player.Current.PrisonBreak.GetStoreInfoAsync().While(this.BeginRefresh());
        _refreshTimes.Text = $"{store.RefreshTimes}";
        _refreshBtn.Interactable = store.RefreshTimes > 0;
        foreach (var item in _freeUsedList.Used) item.RefreshNum(store);
    }

    async void OnRefreshClick()
    {
        var store = await Player.Current.PrisonBreak.GetStoreInfoAsync();
        if (store.RefreshTimes <= 0) return;
        await Player.Current.PrisonBreak.RefreshStoreAsync();
        if (!IsDestroyed) RefreshStore();
    }
}
