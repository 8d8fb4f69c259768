using NetMsg.App;
using NetMsg.CrazyShopping;

namespace Kelvarin.Game;

/// <summary>
/// The shop's window: the open orders, one after the other, and the way to its pages. The pages lie beside the main page and reach each
/// other through the window.
/// </summary>
[WindowOf(AppType.Buy)]
public sealed partial class BuyManager : AppWindow, IMessageListener
{
    const float TickerInterval = 2, RiseTime = 1.7f, Rise = 46;

    static readonly WorldLocal<BuyManager?> _instance = new();

    [Stored] Label _titleText;
    [Stored] Button _backBtn;

    /// <summary>Everything that a page covers.</summary>
    [Stored] SceneObject _mainPage;
    [Stored] Label _postingCount;
    [Stored] SceneObject _nonPostingTip;

    /// <summary>The order number; it rises when another order follows. The courier's news and its number belong to it.</summary>
    [Stored] Label _postingInfo;
    [Stored] Label _lastTransInfo, _lastOrderId;

    /// <summary>Confirms the shown order, and lists all orders.</summary>
    [Stored, Child<Button>(0), Child<Button>(1)] Transform _upBtnParent;
    [Stored] Button _explainBtn, _postBtn;

    /// <summary>Store, recharge, gift packs and card pick.</summary>
    [Stored, Child<Button>(0), Child<Button>(1), Child<Button>(2), Child<Button>(3)] Transform _spendParent;
    [Stored] Button _adBatteryBtn;
    [Stored] Label _adBatteryTimes;

    /// <summary>Holds the pages, below the title.</summary>
    [Stored] SceneObject _pages;

    readonly TimerValueRef _ticker = new();
    readonly Dictionary<string, KdiQueryRecord> _records = [];
    List<OrderSummary> _orders = [];
    OrderSummary _shownOrder;
    Vector2 _lastOrderInitPos;

    /// <summary>Null while the window doesn't exist.</summary>
    public static BuyManager? Instance => _instance.Value.Live();

    /// <summary>The window, for the pages inside it.</summary>
    public static BuyManager Current => Instance ?? throw new InvalidOperationException("the shop isn't open");

    // Each page is created when it is first opened, so that the window itself opens at once.
    public PostCardPanel PostCardPanel => field ??= this.Instantiate<PostCardPanel>(_pages);
    public ConfirmOrderPanel ConfirmOrderPanel => field ??= this.Instantiate<ConfirmOrderPanel>(_pages);
    public EditAddressPanel EditAddressPanel => field ??= this.Instantiate<EditAddressPanel>(_pages);
    public OrderRecordsPanel OrderRecordsPanel => field ??= this.Instantiate<OrderRecordsPanel>(_pages);
    public BuyStorePanel BuyStorePanel => field ??= this.Instantiate<BuyStorePanel>(_pages);
    public RechargePanel RechargePanel => field ??= this.Instantiate<RechargePanel>(_pages);
    public GiftPackPanel GiftPackPanel => field ??= this.Instantiate<GiftPackPanel>(_pages);
    public PickCardPanel PickCardPanel => field ??= this.Instantiate<PickCardPanel>(_pages);

    // These lie over everything else.
    public BuyMainPopup Popup => field ??= this.Instantiate<BuyMainPopup>(Object);
    public BuyMessagePanel MessagePanel => field ??= this.Instantiate<BuyMessagePanel>(Object);
    public BuyMessageBox MessageBox => field ??= this.Instantiate<BuyMessageBox>(Object);
    public BuyGiftPackAnimPanel BuyAnimPanel => field ??= this.Instantiate<BuyGiftPackAnimPanel>(Object);
    public PickCardAnimPanel PickCardAnim => field ??= this.Instantiate<PickCardAnimPanel>(Object);
    public PreviewPanel PreviewPanel => field ??= this.Instantiate<PreviewPanel>(Object);

    public BuyCfg BuyCfg => Helper.getCfg<BuyCfg>(this);
    public StringCfg StrCfg => Helper.getCfg<StringCfg>(this);

    protected override Button BackButton => _backBtn;

    public ModuleEnum ModuleEnum => ModuleEnum.CrazyShopping;

    static CrazyShopping Shop => Player.Current.CrazyShopping;

    public void SetTitle(string title) => _titleText.Text = title;

    public override void Initialize()
    {
        _instance.Value = this;
        _lastOrderInitPos = _postingInfo.Object.Rect!.AnchoredPosition;
        _upBtnParent.GetChildComponent<Button>(0)!.Clicked.Add(ConfirmShownOrder);
        _upBtnParent.GetChildComponent<Button>(1)!.Clicked.Add(() => OrderRecordsPanel.Show());
        _explainBtn.Clicked.Add(() => Popup.DisplayExplain());
        _postBtn.Clicked.Add(() => PostCardPanel.Show());
        Func<Frame>[] pages = [() => BuyStorePanel, () => RechargePanel, () => GiftPackPanel, () => PickCardPanel];
        foreach (var (i, page) in pages.Index()) _spendParent.GetChildComponent<Button>(i)!.Clicked.Add(() => page().Show());
        _adBatteryBtn.Clicked.Add(WatchAdForStamina);
    }

    public override void OnRefresh(App app) => Refresh();

    /// <summary>Hides only what a page covers: the pages lie inside this window.</summary>
    public override void OnPause()
    {
        _mainPage.IsActive = false;
        StopTicker();
    }

    public override void OnResume() => Refresh();

    protected override void OnDisable()
    {
        base.OnDisable();
        StopTicker();
    }

    void StopTicker()
    {
        // Also drops a refresh that is still waiting for the courier.
        this.BeginRefresh();
        _ticker.Stop();
    }

    /// <summary>New goods arrive with the new day, which also brings new adverts.</summary>
    public void Dispatch(ModuleEnum module, uint tag, IUnPackable message)
    {
        if (message is GetStoreInfoP && _mainPage.IsActiveInTree) RefreshAdBatteryTimes();
    }

    void Refresh()
    {
        SetTitle(StrCfg.BuyMain);
        _mainPage.IsActive = true;
        RefreshOrders();
        RefreshAdBatteryTimes();
    }

    async void RefreshOrders()
    {
        _ticker.Stop();
        var refresh = this.BeginRefresh();
        _orders = await Shop.GetOrderSummariesAsync().While(refresh);
        _postingCount.Text = string.Format(BuyCfg.PostCountFmt, _orders.Count);
        bool hasOrders = _orders.Count > 0;
        _nonPostingTip.IsActive = !hasOrders;
        _upBtnParent.Object.IsActive = hasOrders;
        _postingInfo.Object.IsActive = hasOrders;
        if (!hasOrders) return;

        ShowOrder(0);
        foreach (var order in _orders.Where(order => order.OrderId != "").ToArray())
            _records[order.OrderId] = await KdiHelper.Query(order.OrderId).While(refresh);
        ShowOrder(0);
    }

    void ShowOrder(int index)
    {
        var (cfg, order) = (BuyCfg, _orders[index]);
        _shownOrder = order;
        _postingInfo.Text = string.Format(cfg.PostIdFmt, order.GameOrderId);
        _lastOrderId.Text = string.Format(cfg.OrderIdFmt, order.OrderId);
        string news = _records.GetValueOrDefault(order.OrderId)?.Latest?.Content ?? StrCfg.NoExpressData;
        _lastTransInfo.Text = string.Format(cfg.PostInfoFmt, news);

        var line = _postingInfo.Object.Rect!;
        line.KillTweens();
        line.AnchoredPosition = _lastOrderInitPos;
        _ticker.Stop();
        if (_orders.Count < 2) return;
        line.MoveYTo(_lastOrderInitPos.Y + Rise, RiseTime).Ease(Ease.OutQuint);
        this.AddTimer(TickerInterval, () => ShowOrder((index + 1) % _orders.Count), valueRef: _ticker);
    }

    async void ConfirmShownOrder()
    {
        var order = await Shop.GetOrderInfoAsync(_shownOrder.GameOrderId).While(this);
        Popup.DisplayConfirmRecieve(order, _ => RefreshOrders());
    }

    async void RefreshAdBatteryTimes()
    {
        int left = await Shop.AdBatteryTimes.Get().While(this);
        _adBatteryTimes.Text = string.Format(StrCfg.AdBatteryTimesFmt, left);
    }

    async void WatchAdForStamina()
    {
        if (await Shop.AdBatteryTimes.Get().While(this) <= 0)
        {
            FlyTip.Refuse(StrCfg.AdBatteryNoTimes);
            return;
        }
        if (!Player.Current.HasRoomFor(BuyCfg.AdBatteryReward))
        {
            FlyTip.Refuse(StrCfg.NoRoomForStamina);
            return;
        }
        if (!await AdvertPopup.PlayAsync().While(this)) return;
        Shop.GetAdBatteryReward();
        SimpleMsgBox.Instance.DisplayRwd(MsgBoxRwdType.BatteryRwd, BuyCfg.AdBatteryRwdNum);
        RefreshAdBatteryTimes();
    }
}
