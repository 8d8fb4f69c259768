using System.Globalization;
using NetMsg.App;
using NetMsg.CrazyShopping;
using Script.AOT.Jsons;

namespace Kelvarin.Server;

/// <summary>Mails the player's cards as post cards: addresses, orders and their parcels.</summary>
sealed class OrderModule : Module
{
    const int MaxOrdersPerRequest = 50;

    BuyCfg Cfg => Table<BuyCfg>();

    /// <summary>Gives a gift pack, so that there is something to mail from the first day.</summary>
    public override void OnFirstLogin(Player player) =>
        World.Module<MailableCardModule>().Add(player, Table<MailableCardCfgs>().IdOfGiftPack(Cfg.GiftPackIds[0]));

    /// <summary>The first order brings the prison-break app.</summary>
    public override bool HasEarned(Player player, AppType app) => app == AppType.PrisonBreak && player.Get<PlayerOrders>().Orders.Count > 0;

    public GetAddressInfosP GetAddresses(Player player, GetAddressInfosQ _) =>
        new(player.Get<PlayerOrders>().Addresses.ConvertAll(address => address.ToMessage()));

    /// <summary>The game never sends an invalid address, and the reply has only one refusal.</summary>
    public AddAddressP AddAddress(Player player, AddAddressQ request)
    {
        var addresses = player.Get<PlayerOrders>().Addresses;
        if (addresses.Count >= Cfg.AddressNumLimit || AddressRules.Clean(request.Address) is not { } address)
            return new(AddAddressResult.Full);
        addresses.Add(StoredAddress.Of(address));
        return new(AddAddressResult.Success);
    }

    public void ModifyAddress(Player player, ModifyAddressQ request)
    {
        var addresses = player.Get<PlayerOrders>().Addresses;
        if ((uint)request.Index < (uint)addresses.Count && AddressRules.Clean(request.Address) is { } address)
            addresses[request.Index] = StoredAddress.Of(address);
    }

    public void DeleteAddress(Player player, DelAddressQ request)
    {
        var addresses = player.Get<PlayerOrders>().Addresses;
        if ((uint)request.Index < (uint)addresses.Count) addresses.RemoveAt(request.Index);
    }

    public MakeOrderP MakeOrder(Player player, MakeOrderQ request)
    {
        var owned = player.Get<PlayerMailableCards>().Cards;
        var orders = player.Get<PlayerOrders>();
        bool hasCards = request.Cards.Count > 0 && request.Cards.Count <= Cfg.PostCardNumLimit
            && request.Cards.Distinct().Count() == request.Cards.Count && request.Cards.TrueForAll(owned.ContainsKey);
        if (!hasCards) return new(0, MakeOrderResult.CarNotExists);
        if ((uint)request.Address >= (uint)orders.Addresses.Count) return new(0, MakeOrderResult.AddressError);
        if (!TryPay(player.Get<PlayerShopping>(), request.Cost)) return new(0, MakeOrderResult.NoMoney);

        long number = NextOrderNumber();
        var order = World.State.Get<Order>(number);
        var (name, phone, address, door) = orders.Addresses[request.Address];
        order.Address = JsonRecords.Write(new PostalAddress { Name = name, Phone = phone, Address = address, Door = door });
        order.Cards = request.Cards.ConvertAll(id => new PostedCard(id, owned[id]));
        order.CreatedAt = World.Now;
        order.TrackingNumber = SendParcel();
        foreach (long id in request.Cards) owned.Remove(id);
        orders.Orders.Add(number);
        return new(number, MakeOrderResult.Success);
    }

    bool TryPay(PlayerShopping shop, PostCostType cost)
    {
        if (cost == PostCostType.Ticket)
        {
            if (shop.Tickets < Cfg.PostTicketCost) return false;
            shop.Tickets -= Cfg.PostTicketCost;
            return true;
        }
        if (cost != PostCostType.Gold || shop.Money < Cfg.PostMoneyCost) return false;
        shop.Money -= Cfg.PostMoneyCost;
        return true;
    }

    /// <summary>The date and a running number.</summary>
    long NextOrderNumber()
    {
        int count = ++World.State.Get<OrderCount>(0).Value;
        return long.Parse($"{World.Clock.GetLocalNow():yyyyMMdd}{count:D5}", CultureInfo.InvariantCulture);
    }

    string SendParcel()
    {
        string number = $"KE{World.Random.NextInt64(1_000_000_000_000):D12}";
        var parcel = World.State.Get<Parcel>(number);
        if (parcel.SentAt != 0) return SendParcel();
        parcel.SentAt = World.Now;
        return number;
    }

    /// <summary>A parcel that was sent while the clock was ahead sets out now, and its order closes in time.</summary>
    public override void LimitWaits(Player player)
    {
        foreach (var (_, order) in OrdersOf(player).TakeWhile(row => WrongClock.WasAhead(row.Order.CreatedAt, World.Now)))
        {
            order.CreatedAt = World.Now;
            World.State.Get<Parcel>(order.TrackingNumber).SentAt = World.Now;
        }
    }

    /// <summary>When the order was closed, by the player or by itself; 0 while it is open.</summary>
    int ClosedAt(Order order)
    {
        if (order.ConfirmedAt != 0) return order.ConfirmedAt;
        int closeTime = Cfg.GetCloseTime(order.CreatedAt);
        return World.Now >= closeTime ? closeTime : 0;
    }

    /// <summary>The player's orders, newest first.</summary>
    IEnumerable<(long Number, Order Order)> OrdersOf(Player player) =>
        player.Get<PlayerOrders>().Orders.AsEnumerable().Reverse().Select(number => (number, World.State.Get<Order>(number)));

    OrderInfo ToMessage(long number, Order order) =>
        new(number, order.TrackingNumber, order.Cards.ConvertAll(card => new MailableCard(card.CardId, card.CfgId)), order.Address,
            order.CreatedAt, ClosedAt(order));

    /// <summary>An order closes by itself after some days, so only the newest ones can be open.</summary>
    public GetCrazyShoppingP GetOpenOrders(Player player, GetCrazyShoppingQ _) =>
        new([.. OrdersOf(player).TakeWhile(row => World.Now < Cfg.GetCloseTime(row.Order.CreatedAt))
            .Where(row => ClosedAt(row.Order) == 0)
            .Select(row => new OrderSummary(row.Number, row.Order.TrackingNumber))]);

    /// <summary>Another player's order, or none, is answered with the number 0.</summary>
    public GetOrderInfoP GetOrder(Player player, GetOrderInfoQ request) => player.Get<PlayerOrders>().Orders.Contains(request.OrderId)
        ? new(ToMessage(request.OrderId, World.State.Get<Order>(request.OrderId)))
        : new(new OrderInfo(0, "", [], "", 0, 0));

    public GetOrderRecordsP GetRecords(Player player, GetOrderRecordsQ request) =>
        new([.. OrdersOf(player).Skip(request.Start).Take(Math.Min(request.Number, MaxOrdersPerRequest))
            .Select(row => ToMessage(row.Number, row.Order))]);

    public void Confirm(Player player, ConfirmOrderQ request)
    {
        if (!player.Get<PlayerOrders>().Orders.Contains(request.OrderId)) return;
        var order = World.State.Get<Order>(request.OrderId);
        if (ClosedAt(order) == 0) order.ConfirmedAt = World.Now;
    }

    [Command("makes a player's orders and their parcels older by some hours")]
    public void AgeOrders(Player player, int hours)
    {
        foreach (var (_, order) in OrdersOf(player))
        {
            order.CreatedAt -= hours * 3600;
            World.State.Get<Parcel>(order.TrackingNumber).SentAt -= hours * 3600;
        }
    }
}
