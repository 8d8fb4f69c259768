using NetMsg.CrazyShopping;

namespace Kelvarin.Game;

/// <summary>All orders, newest first. More are loaded when the list's end comes near.</summary>
public sealed partial class OrderRecordsPanel : Frame
{
    const int RecordsPullNum = 10;

    [Stored] ListView _loopList;
    [Stored] SceneObject _noRecordsHint;
    [Stored] Label _dragHint;

    readonly List<OrderInfo> _orderInfos = [];
    bool _stillHasRecords;

    protected override void OnCreate()
    {
        _loopList.Begin<OrderRecordItem>(0, (row, index) => row.Display(_orderInfos[index]), row => row.Initialize(this));
        _loopList.EndNear.Add(LoadMore);
    }

    public override void Show()
    {
        base.Show();
        var manager = BuyManager.Current;
        manager.SetTitle(manager.StrCfg.BuyTitleRecords);
        _dragHint.Text = manager.BuyCfg.RecordsDragHint;
        Load(fromStart: true);
    }

    void LoadMore()
    {
        if (_stillHasRecords && Player.Instance is not null) Load(fromStart: false);
    }

    async void Load(bool fromStart)
    {
        _stillHasRecords = false;
        int start = fromStart ? 0 : _orderInfos.Count;
        var shop = Player.Current.CrazyShopping;
        var reply = await shop.GetOrderRecordsAsync(start, RecordsPullNum).While(this.BeginRefresh());
        // Some may have closed by themselves since the open orders were loaded.
        foreach (var order in reply.OrderInfos.Where(order => order.CloseTime != 0)) shop.RemoveOrderSummary(order.GameOrderId);
        _stillHasRecords = reply.OrderInfos.Count == RecordsPullNum;
        if (fromStart) _orderInfos.Clear();
        _orderInfos.AddRange(reply.OrderInfos);
        _loopList.SetCount(_orderInfos.Count, resetPosition: fromStart);
        _loopList.Refresh();
        _noRecordsHint.IsActive = _orderInfos.Count == 0;
        _dragHint.Object.IsActive = _stillHasRecords;
    }

    /// <summary>Shows that the player has just confirmed an order.</summary>
    public void ShowConfirmed(OrderInfo order) => ShowClosed(order, Gate.ServerTime);

    /// <summary>Shows an order as closed, also when its row comes into view again.</summary>
    public void ShowClosed(OrderInfo order, int closeTime)
    {
        int index = _orderInfos.FindIndex(known => known.GameOrderId == order.GameOrderId && known.CloseTime == 0);
        if (index < 0) return;
        _orderInfos[index] = _orderInfos[index] with { CloseTime = closeTime };
        _loopList.Refresh();
    }
}
