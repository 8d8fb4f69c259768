using NetMsg.CrazyShopping;
using Script.AOT.Jsons;

namespace Kelvarin.Game;

/// <summary>Explains the mailing, shows an order with its parcel, and confirms its receipt. The back key can't close it.</summary>
public sealed partial class BuyMainPopup : Widget, IKeyLayer
{
    [Stored] Label _popupTitle;
    [Stored] RadioGroup _group;

    [Stored] MutexShowItem _explain;
    [Stored] Label _explainText;
    [Stored] Button _explainCloseBtn;

    [Stored] MutexShowItem _confirmRecieve;
    [Stored] PostCardRow _confirmContainer;
    [Stored] Label _recieveAddr, _postId, _tip;

    /// <summary>Cancel and confirm.</summary>
    [Stored, Child<Button>(0), Child<Button>(1)] Transform _recieveBtnsParent;

    [Stored] MutexShowItem _orderInfoItem;
    [Stored] PostCardRow _infoContainer;
    [Stored] Label _orderAddr, _gameOrderId, _orderId, _orderState;
    [Stored] Button _confirmBtn, _confirmRecieveBtn;

    OrderInfo _order;
    Action<OrderInfo>? _onConfirmRecive;

    static BuyManager Manager => BuyManager.Current;

    protected override void OnCreate()
    {
        _explainCloseBtn.Clicked.Add(Hide);
        _recieveBtnsParent.GetChildComponent<Button>(0)!.Clicked.Add(Hide);
        _recieveBtnsParent.GetChildComponent<Button>(1)!.Clicked.Add(OnConfirmRecive);
        _confirmBtn.Clicked.Add(Hide);
        _confirmRecieveBtn.Clicked.Add(() => DisplayConfirmRecieve(_order, _onConfirmRecive));
    }

    void Display(MutexShowItem page, string title)
    {
        Show();
        _group.NotifySelected(page);
        _popupTitle.Text = title;
    }

    public void DisplayExplain()
    {
        Display(_explain, Manager.BuyCfg.PostExplainTitle);
        _explainText.Text = Manager.BuyCfg.PostExplainContent;
    }

    /// <param name="onConfirmRecive">Receives the order once the player has confirmed and so closed it.</param>
    public void DisplayConfirmRecieve(OrderInfo order, Action<OrderInfo>? onConfirmRecive)
    {
        (_order, _onConfirmRecive) = (order, onConfirmRecive);
        Display(_confirmRecieve, Manager.BuyCfg.ConfirmRecieveTitle);
        _tip.Text = Manager.BuyCfg.ConfirmRecieveTip;
        ShowOrderCards(order.Cards, _confirmContainer);
        _recieveAddr.Text = AddressOf(order);
        _postId.Text = $"{order.GameOrderId}";
    }

    /// <inheritdoc cref="DisplayConfirmRecieve"/>
    public async void DisplayOrderInfo(OrderInfo order, OrderState state, Action<OrderInfo> onConfirmRecive)
    {
        (_order, _onConfirmRecive) = (order, onConfirmRecive);
        Display(_orderInfoItem, Manager.BuyCfg.OrderInfoTitle);
        ShowOrderCards(order.Cards, _infoContainer);
        _orderAddr.Text = AddressOf(order);
        _gameOrderId.Text = $"{order.GameOrderId}";
        _orderId.Text = order.OrderId;
        _confirmRecieveBtn.Object.IsActive = state == OrderState.InTransit;

        _orderState.Text = order.OrderId == "" ? Manager.StrCfg.NoExpressData : "";
        if (order.OrderId == "") return;
        var record = await KdiHelper.Query(order.OrderId).While(this.BeginRefresh());
        _orderState.Text = record.Latest?.Content ?? Manager.StrCfg.NoExpressData;
    }

    static string AddressOf(OrderInfo order) => order.Address == "" ? "" : JsonRecords.Read<PostalAddress>(order.Address)?.Address ?? "";

    static void ShowOrderCards(List<MailableCard> cards, PostCardRow row) =>
        row.Display(cards.ConvertAll(card => new NetMsg.Card.MailableCard(card.CardId, card.CfgId)));

    void OnConfirmRecive()
    {
        Hide();
        Player.Current.CrazyShopping.ConfirmOrder(_order.GameOrderId);
        _onConfirmRecive?.Invoke(_order);
    }
}
