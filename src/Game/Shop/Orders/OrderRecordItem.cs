using NetMsg.CrazyShopping;

namespace Kelvarin.Game;

/// <summary>One order in the list. An open one closes by itself when its time is up.</summary>
public sealed partial class OrderRecordItem : AssetNodeWidget
{
    const int SecondsPerDay = 86400;

    [Stored] Label _time, _orderId, _state;
    [Stored] Button _detailBtn;

    /// <summary>By state of the order.</summary>
    [Stored] Color[] _stateColors = [];

    readonly TimerValueRef _orderTimerValueRef = new();
    OrderRecordsPanel _panel = null!;
    OrderInfo _orderInfo;
    OrderState _orderState;

    BuyCfg Cfg => Helper.getCfg<BuyCfg>(AssetRoot);
    int CloseTime => Cfg.GetCloseTime(_orderInfo.CreateTime);

    public void Initialize(OrderRecordsPanel panel)
    {
        _panel = panel;
        _detailBtn.Clicked.Add(() => BuyManager.Current.Popup.DisplayOrderInfo(_orderInfo, _orderState, panel.ShowConfirmed));
    }

    protected override void OnDisable() => _orderTimerValueRef.Stop();

    public void Display(OrderInfo order)
    {
        _orderTimerValueRef.Stop();
        _orderInfo = order;
        _orderId.Text = $"{order.GameOrderId}";
        if (order.CloseTime != 0)
        {
            _time.Text = $"{TimerManager.GetDateTime(order.CloseTime):MMdd/HH:mm}";
            ShowState(order.CloseTime < CloseTime ? OrderState.ManualConfirm : OrderState.AutoClose);
            return;
        }
        // The client's clock may be a little behind that of a new order.
        int daysLeft = Math.Min((CloseTime - Gate.ServerTime) / SecondsPerDay + 1, Cfg.OrderAutoCloseDays);
        _time.Text = string.Format(Cfg.AutoCloseFmt, daysLeft);
        ShowState(OrderState.InTransit);
        this.AddTimer(1, CheckAutoClose, cycle: true, _orderTimerValueRef);
    }

    void ShowState(OrderState state)
    {
        _orderState = state;
        (_state.Text, _state.Color) = (Cfg.OrderState[(int)state], _stateColors[(int)state]);
    }

    void CheckAutoClose()
    {
        if (Gate.ServerTime < CloseTime) return;
        Player.Current.CrazyShopping.RemoveOrderSummary(_orderInfo.GameOrderId);
        _panel.ShowClosed(_orderInfo, CloseTime);
    }
}
