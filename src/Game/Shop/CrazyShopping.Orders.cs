using NetMsg.CrazyShopping;

namespace Kelvarin.Game;

// Orders of post cards, and the addresses that they go to.
partial class CrazyShopping
{
    readonly Dictionary<long, OrderInfo> _orderInfos = [];
    List<OrderSummary>? _orderSummaries;
    List<AddressInfo>? _addressInfos;

    /// <summary>Returns the open orders.</summary>
    public async CoroutineTask<List<OrderSummary>> GetOrderSummariesAsync()
    {
        // A new order has no tracking number yet, so the list is loaded again.
        if (_orderSummaries?.TrueForAll(order => order.OrderId != "") != true)
            _orderSummaries = (await Gate.SendAsync(new GetCrazyShoppingQ())).Orders;
        return _orderSummaries;
    }

    /// <summary>Drops an order that has closed.</summary>
    public void RemoveOrderSummary(long gameOrderId) => _orderSummaries?.RemoveAll(order => order.GameOrderId == gameOrderId);

    /// <summary>Confirms that the cards have arrived, which closes the order.</summary>
    public void ConfirmOrder(long gameOrderId)
    {
        Gate.Send(new ConfirmOrderQ(gameOrderId));
        RemoveOrderSummary(gameOrderId);
    }

    public async CoroutineTask<OrderInfo> GetOrderInfoAsync(long orderId)
    {
        if (_orderInfos.TryGetValue(orderId, out var known)) return known;
        return _orderInfos[orderId] = (await Gate.SendAsync(new GetOrderInfoQ(orderId))).OrderInfo;
    }

    /// <summary>Returns orders of any state, newest first; never from the cache.</summary>
    public async CoroutineTask<GetOrderRecordsP> GetOrderRecordsAsync(int start, int pullNum) =>
        await Gate.SendAsync(new GetOrderRecordsQ(start, pullNum));

    /// <summary>Orders cards to the address at that index.</summary>
    public async CoroutineTask<MakeOrderP> GenOrderAsync(List<long> cards, int addrIndex, PostCostType payType) =>
        await Gate.SendAsync(new MakeOrderQ(cards, addrIndex, payType));

    void OnOrderMade(MakeOrderQ order, MakeOrderP reply)
    {
        if (reply.Result != MakeOrderResult.Success) return;
        Player.Current.Card.RemoveMailableCards(order.Cards);
        _orderSummaries?.Add(new(reply.OrderId, ""));
        if (order.Cost == PostCostType.Gold) PostMoney.Modify(-Cfg.PostMoneyCost);
        else Ticket.Modify(-Cfg.PostTicketCost);
    }

    /// <summary>Returns the model's own list. Its indices are the server's.</summary>
    public async CoroutineTask<List<AddressInfo>> GetAddrInfosAsync()
    {
        if (_addressInfos is not null) return _addressInfos;
        var reply = await Gate.SendAsync(new GetAddressInfosQ());
        return _addressInfos ??= reply.Address;
    }

    public async CoroutineTask<AddAddressResult> AddAddressAsync(AddressInfo addrInfo)
    {
        if (_addressInfos?.Count >= Cfg.AddressNumLimit) return AddAddressResult.Full;
        return (await Gate.SendAsync(new AddAddressQ(addrInfo))).Result;
    }

    void OnAddressAdded(AddAddressQ added, AddAddressResult result)
    {
        if (result == AddAddressResult.Success) _addressInfos?.Add(added.Address);
    }

    /// <summary>Load the addresses first.</summary>
    public void DelAddress(int index)
    {
        _addressInfos!.RemoveAt(index);
        Gate.Send(new DelAddressQ(index));
    }

    /// <inheritdoc cref="DelAddress"/>
    public void ModifyAddress(int index, AddressInfo addrInfo)
    {
        var old = _addressInfos![index];
        bool isSame = (old.Name, old.Phone, old.Address, old.Door) == (addrInfo.Name, addrInfo.Phone, addrInfo.Address, addrInfo.Door);
        if (isSame) return;
        _addressInfos[index] = addrInfo;
        Gate.Send(new ModifyAddressQ(index, addrInfo));
    }
}
