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
    static CrazyShopping Shop => Player.Current.CrazyShopping;

    public void Initialize(OrderRecordsPanel panel)
    {
        _panel = panel;
        _detailBtn.Clicked.Add(() => BuyManager.Current.Popup.DisplayOrderInfo(_orderInfo, _orderState, ConfirmReceipt));
    }

    protected override void OnDisable() => _orderTimerValueRef.Stop();

    public void Display(OrderInfo order)
    {
        _orderTimerValueRef.Stop();
        _orderInfo = order;
        _orderId.Text = $"{order.GameOrderId}";
        if (order.CloseTime != 0)
        {
            ShowClosed(order.CloseTime < CloseTime ? OrderState.ManualConfirm : OrderState.AutoClose);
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

    void ShowClosed(OrderState state)
    {
        _time.Text = $"{TimerManager.GetDateTime(_orderInfo.CloseTime):MMdd/HH:mm}";
        ShowState(state);
    }

    void Close(int time, OrderState state)
    {
        _orderTimerValueRef.Stop();
        _orderInfo.CloseTime = time;
        _panel.Update(_orderInfo);
        ShowClosed(state);
    }

    void CheckAutoClose()
    {
        if (Gate.ServerTime < CloseTime) return;
        Shop.RemoveOrderSummary(_orderInfo.GameOrderId);
        Close(CloseTime, OrderState.AutoClose);
    }

    void ConfirmReceipt()
    {
        if (_orderInfo.CloseTime != 0) return;
        Shop.ConfirmOrder(_orderInfo.GameOrderId);
        Close(Gate.ServerTime, OrderState.ManualConfirm);
    }
}
