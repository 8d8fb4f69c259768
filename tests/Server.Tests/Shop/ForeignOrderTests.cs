using NetMsg.Card;
using NetMsg.CrazyShopping;

namespace Kelvarin.Tests;

/// <summary>An order holds a postal address, and its number is easy to guess.</summary>
public sealed class ForeignOrderTests : IDisposable
{
    readonly TestServer _server = new();

    public void Dispose() => _server.Dispose();

    [Fact]
    public void Only_its_owner_can_read_or_confirm_an_order()
    {
        using var owner = _server.LogInNewPlayer("owner");
        owner.Request(new AddAddressQ(new("阿青", "13800001234", "纸灯路128弄", "7号楼")));
        List<long> cards = [owner.Request(new GetMailableCardsQ()).Cards[0].CardId];
        long order = owner.Request(new MakeOrderQ(cards, 0, PostCostType.Gold)).OrderId;
        Assert.Equal(MakeOrderResult.CarNotExists, owner.Request(new MakeOrderQ(cards, 0, PostCostType.Ticket)).Result);

        using var other = _server.LogInNewPlayer("other");
        other.Send(new ConfirmOrderQ(order));
        var seen = other.Request(new GetOrderInfoQ(order)).OrderInfo;
        Assert.Equal((0, "", ""), (seen.GameOrderId, seen.OrderId, seen.Address));
        Assert.Empty(other.Request(new GetOrderRecordsQ(int.MinValue, int.MaxValue)).OrderInfos);
        Assert.Empty(other.Request(new GetAddressInfosQ()).Address);

        var kept = Assert.Single(owner.Request(new GetOrderRecordsQ(-1, int.MaxValue)).OrderInfos);
        Assert.Equal((order, 0), (kept.GameOrderId, kept.CloseTime));
    }
}
