using System.Net;
using System.Net.Sockets;
using System.Text;
using Kelvarin.Battles;
using Kelvarin.Engine;
using Kelvarin.Game;
using Kelvarin.Rules;
using Logics.Gates;
using NetMsg.App;
using NetMsg.CrazyShopping;
using Script.AOT.JsonFormatters;
using Script.AOT.Jsons;
using static Kelvarin.Tests.HeadlessClient;

namespace Kelvarin.Tests;

/// <summary>The client's shop against the real server: whatever it books, the next login must show the same.</summary>
public sealed class ShopModelTests : IDisposable
{
    const string Name = "shopper";
    static readonly BuyCfg Cfg = Tables.All.Get<BuyCfg>();
    static readonly AddressInfo Home = new("阿青", "13800001234", "纸灯路128弄", "7号楼302");

    readonly TestServer _server = new();
    readonly HeadlessClient _phone = new();

    public ShopModelTests()
    {
        _server.Register(Name, "geheim");
        LogIn(Name, (LoginSuccess)_server.SignIn(Name, "geheim"), Name);
        _server.Command($"duelcoins {Name} 5000");
        _server.Command($"postmoney {Name} 1000");
        foreach (int mailable in (int[])[5, 72]) _server.Command($"give {Name} MailableCard 1 {mailable}");
        LogInAgain();
        // Everything is loaded first, so that the tests see what the model books and not what the server sends.
        Everything();
    }

    public void Dispose()
    {
        _phone.Dispose();
        _server.Dispose();
    }

    static Game.Player Me => Game.Player.Current;
    static CrazyShopping Shop => Me.CrazyShopping;

    void LogInAgain()
    {
        Wait(Shop.GetGiftPackInfosAsync);
        LogOut(_server);
        LogIn(Name, (LoginSuccess)_server.SignIn(Name, "geheim"));
    }

    static string[] Everything() =>
    [
        $"gold {Me.Gold}, diamonds {Me.Diamond}, stamina {Me.Stamina}, coins {Wait(Me.Card.GetDuelCoin)}, "
            + $"material {Wait(Me.Equip.GetEquip).Materials}",
        $"money {Wait(Shop.PostMoney.Get)}, tickets {Wait(Shop.Ticket.Get)}",
        $"adverts {Wait(Shop.AdTimes.Get)}, {Wait(Shop.AdBatteryTimes.Get)}",
        string.Join(' ', Wait(Shop.Store.GetGoodsInfosAsync)) + $", {Shop.Store.RefreshTimes}",
        string.Join(' ', Wait(Shop.GetAddrInfosAsync).Select(home => $"{home.Name} {home.Phone} {home.Address} {home.Door}")),
        string.Join(' ', Wait(Shop.GetOrderSummariesAsync).Select(order => $"{order.GameOrderId}:{order.OrderId}")),
        string.Join(' ', Wait(Me.Card.GetMailableCards).Select(card => $"{card.CardId}:{card.CfgId}").Order()),
        string.Join(' ', Wait(Me.Food.GetFoodInfoAsync).Select(food => $"{food.Key}×{food.Value.Count}").Order()),
        string.Join(' ', Wait(Me.Card.GetSkins).Order()),
        string.Join(' ', Wait(Me.GetPayFlags).Cast<bool>().Index().Where(flag => flag.Item).Select(flag => flag.Index)),
    ];

    void AssertSameAfterLogin()
    {
        // One round trip delivers the pushes that are still on their way.
        Wait(Shop.GetGiftPackInfosAsync);
        string[] seen = Everything();
        LogInAgain();
        Assert.Equal(seen, Everything());
    }

    [Fact]
    public void Every_kind_of_goods_can_be_bought_until_it_is_sold_out()
    {
        _server.Command($"give {Name} Gold 50000 0");
        LogInAgain();
        Everything();
        Shop.Store.SelectGoods(0);
        for (int index = 1; index < Cfg.GoodsPool.Length; index++)
        {
            PutUpForSale(index, 1);
            Assert.Equal(PurchaseResult.Success, Wait(Shop.Store.BuyGoods));
            Assert.Equal(PurchaseResult.NoMore, Wait(Shop.Store.BuyGoods));
        }
        AssertSameAfterLogin();
    }

    void PutUpForSale(int index, int stock)
    {
        _server.Command($"goods {Name} 0 {index} {stock}");
        Until(() => Shop.Store.GetSelectedGoods() == new StoreOffer(index, stock));
    }

    [Fact]
    public void Stamina_that_would_be_lost_is_neither_sold_nor_given_for_an_advert()
    {
        int index = Array.FindIndex(Cfg.GoodsPool, goods => goods is { Type: GoodsType.Power, LevelOrAmount: 20 });
        int most = Me.GetMaxStamina() - 20;
        Shop.Store.SelectGoods(0);
        PutUpForSale(index, 2);
        SetStamina(most);
        Assert.Equal(PurchaseResult.Success, Wait(Shop.Store.BuyGoods));
        SetStamina(most + 1);
        Assert.Equal(PurchaseResult.NoRoom, Wait(Shop.Store.BuyGoods));
        // The battery fills up while the client still sees room.
        SetStamina(most);
        _server.Command($"stamina {Name} {most + 1}");
        Assert.Equal(PurchaseResult.NoRoom, Wait(Shop.Store.BuyGoods));

        // A client that asks anyway pays nothing, and keeps its adverts.
        SetStamina(Me.GetMaxStamina());
        Gate.Send(new BuyCommodityQ(index));
        Gate.Send(new WatchAdStaminaQ());
        LogInAgain();
        Assert.Equal((500 - Cfg.GoodsPool[index].Price, Cfg.AdBatteryTimes), (Me.Diamond, Wait(Shop.AdBatteryTimes.Get)));
        Assert.Contains(new StoreOffer(index, 1), Wait(Shop.Store.GetGoodsInfosAsync));

        void SetStamina(int value)
        {
            _server.Command($"stamina {Name} {value}");
            Until(() => Me.Stamina == value);
        }
    }

    [Fact]
    public void What_the_server_refuses_costs_nothing()
    {
        // The client believes in an offer that isn't there.
        var offers = Wait(Shop.Store.GetGoodsInfosAsync);
        int missing = Enumerable.Range(1, Cfg.GoodsPool.Length - 1).Except(offers.Select(offer => offer.GoodsIndex)).First();
        offers[0] = new(missing, 1);
        Shop.Store.SelectGoods(0);
        Assert.Equal(PurchaseResult.NoMore, Wait(Shop.Store.BuyGoods));
        Shop.Store.ClearSelectGoods();
        Assert.Equal(PurchaseResult.NoMore, Wait(Shop.Store.BuyGoods));
        for (int i = 0; i <= Cfg.DailyRefreshes; i++)
        {
            Assert.True(Me.CheckDeductDiamond(Cfg.StoreRefreshCost));
            Wait(Shop.Store.RefreshGoodsInfosAsync);
        }
        var cards = Wait(Me.Card.GetMailableCards).ConvertAll(card => card.CardId);
        Assert.Equal(MakeOrderResult.AddressError, Wait(() => Shop.GenOrderAsync(cards, 0, PostCostType.Gold)).Result);
        Assert.Equal(MakeOrderResult.CarNotExists, Wait(() => Shop.GenOrderAsync([77], 0, PostCostType.Gold)).Result);
        Assert.Equal(MakeOrderResult.CarNotExists, Wait(() => Shop.GenOrderAsync([cards[0], cards[0]], 0, PostCostType.Gold)).Result);
        foreach (int pack in Cfg.GiftPackIds)
            while (Wait(() => Shop.BuyGiftPackAsync(pack)).Result == BuyGiftPackageResult.Success) { }
        AssertSameAfterLogin();
    }

    [Fact]
    public void Addresses_are_changed_and_deleted_by_the_same_index_on_both_sides()
    {
        for (int i = 0; i < Cfg.AddressNumLimit; i++)
            Assert.Equal(AddAddressResult.Success, Wait(() => Shop.AddAddressAsync(new("阿青", "1", $"纸灯路{i}号", "2"))));
        Assert.Equal(AddAddressResult.Full, Wait(() => Shop.AddAddressAsync(Home)));
        Shop.DelAddress(1);
        Shop.ModifyAddress(1, Home);
        string[] expected = ["纸灯路0号", Home.Address, "纸灯路3号"];
        Assert.Equal(expected, Wait(Shop.GetAddrInfosAsync).Select(address => address.Address));
        AssertSameAfterLogin();
    }

    [Fact]
    public void Cards_are_mailed_to_an_address_and_followed_to_the_door()
    {
        Assert.Equal(AddAddressResult.Success, Wait(() => Shop.AddAddressAsync(Home)));
        Shop.ModifyAddress(0, new("阿青", "1", "纸灯路1号", "2"));
        var cards = Wait(Me.Card.GetMailableCards).ConvertAll(card => card.CardId);
        var paidWithMoney = Wait(() => Shop.GenOrderAsync(cards[..2], 0, PostCostType.Gold));
        var paidWithTicket = Wait(() => Shop.GenOrderAsync(cards[2..3], 0, PostCostType.Ticket));
        Assert.Equal(1000 - Cfg.PostMoneyCost, Wait(Shop.PostMoney.Get));
        Assert.Equal(0, Wait(Shop.Ticket.Get));

        var orders = Wait(Shop.GetOrderSummariesAsync);
        Assert.Equal([paidWithTicket.OrderId, paidWithMoney.OrderId], orders.Select(order => order.GameOrderId));
        var records = Wait(() => Shop.GetOrderRecordsAsync(0, 10)).OrderInfos;
        Assert.Equal([1, 2], records.Select(order => order.Cards.Count));
        Assert.Equal("纸灯路1号", JsonRecords.Read<PostalAddress>(records[0].Address)!.Address);
        Assert.Equal("纸灯镇邮局已收件，正在打包", Track(records[0].OrderId).Latest!.Content);

        _server.Command($"ageorders {Name} 27");
        var delivered = Track(records[1].OrderId);
        Assert.Equal((DeliverStatusType.Signed, 6), (delivered.DeliverStatus, delivered.Items.Count));
        Shop.ConfirmOrder(records[0].GameOrderId);
        AssertSameAfterLogin();

        _server.Command($"ageorders {Name} {24 * Cfg.OrderAutoCloseDays}");
        records = Wait(() => Shop.GetOrderRecordsAsync(0, 10)).OrderInfos;
        Assert.Equal(Cfg.GetCloseTime(records[1].CreateTime), records[1].CloseTime);
        Assert.True(records[0].CloseTime > records[0].CreateTime);
        LogInAgain();
        Assert.Empty(Wait(Shop.GetOrderSummariesAsync));

        static KdiQueryRecord Track(string number) => WaitForTask(() => KdiHelper.Query(number));
    }

    [Theory]
    [InlineData("http://127.0.0.1:9/gone")]
    [InlineData("/nothing/here")]
    [InlineData("/update/dynamic/get_version")]
    public void A_courier_that_is_down_or_answers_nonsense_brings_no_news(string address)
    {
        var settings = _server.Services.World.Settings;
        string courier = settings.CourierUrl;
        settings.CourierUrl = address;
        Wait(() => Shop.AddAddressAsync(Home));
        Wait(() => Shop.GenOrderAsync([Wait(Me.Card.GetMailableCards)[0].CardId], 0, PostCostType.Gold));
        string number = Wait(Shop.GetOrderSummariesAsync)[0].OrderId;
        Assert.Null(WaitForTask(() => KdiHelper.Query(number)).Latest);

        settings.CourierUrl = courier;
        LogInAgain();
        Assert.NotNull(WaitForTask(() => KdiHelper.Query(number)).Latest);
    }

    [Theory]
    [InlineData("""{"status":"0"}""")]
    [InlineData("""{"status":"0","result":{"deliverystatus":"99999999999","list":[]}}""")]
    [InlineData("""{"status":"0","result":{"deliverystatus":"9","list":[]}}""")]
    [InlineData("""{"status":"0","result":{"deliverystatus":"1","list":[{"time":"soon"}]}}""")]
    public void Malformed_news_are_dropped_and_asked_for_again(string answer)
    {
        using var courier = new TcpListener(IPAddress.Loopback, 0);
        courier.Start();
        _server.Services.World.Settings.CourierUrl = $"http://{courier.LocalEndpoint}";
        LogInAgain();
        foreach (string body in (string[])[answer, """{"status":"0","result":{"deliverystatus":"3","list":[null]}}"""])
        {
            _ = Answer(courier, body);
            var record = WaitForTask(() => KdiHelper.Query("KE1"));
            Assert.Equal(body == answer ? DeliverStatusType.Warehousing : DeliverStatusType.Signed, record.DeliverStatus);
        }

        static async Task Answer(TcpListener courier, string body)
        {
            using var client = await courier.AcceptTcpClientAsync().ConfigureAwait(false);
            using var reader = new StreamReader(client.GetStream());
            while (await reader.ReadLineAsync().ConfigureAwait(false) is { Length: > 0 }) { }
            byte[] reply = Encoding.UTF8.GetBytes($"HTTP/1.1 200 -\r\nContent-Length: {body.Length}\r\nConnection: close\r\n\r\n{body}");
            await client.Client.SendAsync(reply).ConfigureAwait(false);
        }
    }

    static T WaitForTask<T>(Func<Task<T>> start)
    {
        var task = start();
        Until(() =>
        {
            // Web requests resume in the world's frames.
            World.Current.NextFrame();
            return task.IsCompleted;
        });
        return task.Result;
    }

    [Fact]
    public void The_first_order_earns_the_prison_break_app()
    {
        const int app = (int)AppType.PrisonBreak;
        Assert.NotEqual(InstallResult.Success, Wait(() => Me.AppSets.InstallAsync(app, null)).Result);
        Wait(() => Shop.AddAddressAsync(Home));
        Wait(() => Shop.GenOrderAsync([Wait(Me.Card.GetMailableCards)[0].CardId], 0, PostCostType.Gold));
        Assert.Equal(InstallResult.Success, Wait(() => Me.AppSets.InstallAsync(app, null)).Result);
        AssertSameAfterLogin();
        Assert.NotNull(Me.AppSets.GetAppByCfgId(app));
    }

    /// <summary>The client asks for the app after the order, so the game can end in between.</summary>
    [Fact]
    public void An_earned_app_that_was_never_asked_for_is_there_at_the_next_login()
    {
        Wait(() => Shop.AddAddressAsync(Home));
        Wait(() => Shop.GenOrderAsync([Wait(Me.Card.GetMailableCards)[0].CardId], 0, PostCostType.Gold));
        LogInAgain();
        Assert.NotNull(Me.AppSets.GetAppByCfgId((int)AppType.PrisonBreak));
    }

    [Fact]
    public void Signing_in_and_adverts_pay_as_often_as_the_table_says()
    {
        Shop.SignQuick();
        for (int i = 0; i < Cfg.AdSignTimesPerCoolDown; i++)
        {
            Assert.True(Wait(Shop.CheckAdTimes));
            Assert.True(Wait(Shop.WatchAd));
        }
        Assert.False(Wait(Shop.WatchAd));
        Assert.False(Wait(Shop.CheckAdTimes));
        for (int i = 0; i < Cfg.AdBatteryTimes; i++) Shop.GetAdBatteryReward();
        Assert.Equal(1000 + Cfg.QuickSignRwdNum + Cfg.AdSignTimesPerCoolDown * Cfg.AdSignRwdNum, Wait(Shop.PostMoney.Get));
        AssertSameAfterLogin();
        // A client that signs in again anyway gets nothing.
        Gate.Send(new SignQ());
        Gate.Send(new AdSignQ());
        Gate.Send(new WatchAdQ());
        Gate.Send(new WatchAdStaminaQ());
        AssertSameAfterLogin();

        _server.Command($"day {Name}");
        Until(() => Wait(Shop.AdBatteryTimes.Get) == Cfg.AdBatteryTimes);
        AssertSameAfterLogin();
    }

    [Fact]
    public void A_payment_is_credited_once_on_both_sides()
    {
        var pay = Tables.All.Get<PayCfg>();
        int diamonds = Me.Diamond, tickets = Wait(Shop.Ticket.Get);
        var services = WaitForTask(Shop.GetServicesAsync);
        foreach (int id in (int[])[1, 4, 7])
        {
            string form = PayManager.RequestBuild(pay[id]!, Wait(Me.GetPayUrl), PayChannelType.WeChat, services, pay);
            Assert.Equal(PaymentResult.Paid, WaitForTask(() => Shop.PayAsync(form, pay[id]!)));
            Assert.Equal(PaymentResult.Refused, WaitForTask(() => Shop.PayAsync(form, pay[id]!)));
            Me.ModifyPayFlags(id);
        }
        Assert.Equal(PaymentResult.Refused, WaitForTask(() => Shop.PayAsync("mhtSignature=nonsense", pay[1]!)));
        Wait(Shop.GetGiftPackInfosAsync);
        Assert.Equal(diamonds + pay[1]!.Number, Me.Diamond);
        Assert.Equal(tickets + Cfg.PickCardCfg.CardPools[0].RewardNum, Wait(Shop.Ticket.Get));
        var cards = Wait(Me.Card.GetMailableCards);
        Assert.Contains(cards, card => card.CfgId == Cfg.PickCardCfg.CardPools[0].CertainCard.Id);
        AssertSameAfterLogin();
    }
}
