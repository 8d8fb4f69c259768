using System.Net;
using Kelvarin.Battles;
using Kelvarin.Rules;
using Kelvarin.Server;
using NetMsg.Player;
using Script.AOT.Jsons;

namespace Kelvarin.Tests;

/// <summary>The stand-ins for payment gateway and courier, as any program on this machine can reach them.</summary>
public sealed class GatewayTests : IDisposable
{
    static readonly HttpClient _web = new();
    readonly TestServer _server = new();

    public void Dispose() => _server.Dispose();

    static (HttpStatusCode Status, string Body) Send(HttpRequestMessage request) => TestServer.Wait(async () =>
    {
        var answer = await _web.SendAsync(request);
        return (answer.StatusCode, await answer.Content.ReadAsStringAsync());
    });

    static bool Pay(ShopServices services, Dictionary<string, string> fields, string? key = null)
    {
        string form = PaymentForm.Sign(PaymentForm.ToQueryString(fields), key ?? services.MerchantKey);
        var answer = Send(new(HttpMethod.Post, services.GatewayUrl) { Content = new StringContent(form) });
        return JsonRecords.Read<PaymentReply>(answer.Body)!.IsPaid;
    }

    static int Diamonds(TestServer server, string name)
    {
        using var line = server.LogInAgain(name);
        return line.Read<LoginInfoP>().Diamond;
    }

    [Fact]
    public void Only_a_correct_request_is_paid_and_only_once()
    {
        using var other = _server.LogInNewPlayer("other");
        string othersUrl = other.Request(new GetPayNotifyUrlQ()).Url;
        using var buyer = _server.LogInNewPlayer("buyer");
        var (id, before) = buyer.Read<LoginInfoP>() is var info ? (info.PlayerId, info.Diamond) : default;
        string url = buyer.Request(new GetPayNotifyUrlQ()).Url;
        var services = TestServer.Get<ShopServices>(url);
        var diamonds = Tables.All.Get<PayCfg>()[1]!;
        Dictionary<string, string> form = new()
        {
            ["appId"] = services.MerchantId,
            ["mhtOrderNo"] = "1234",
            ["mhtOrderAmt"] = $"{diamonds.Price}",
            ["mhtReserved"] = $"{id}-{diamonds.Id}",
            ["notifyUrl"] = url,
        };

        Assert.False(Pay(services, form, key: "guessed"));
        (string Field, string Value)[] changes =
        [
            ("appId", "someone"), ("mhtOrderAmt", "1"),
            ("mhtReserved", $"{id}-2"), ("mhtReserved", $"{id}-5"), ("mhtReserved", $"{id}-999"), ("mhtReserved", $"{id + 1000}-1"),
            ("mhtReserved", "x"), ("notifyUrl", othersUrl), ("notifyUrl", ""), ("mhtOrderNo", ""),
            ("mhtOrderNo", new string('1', 500)),
        ];
        foreach (var (field, value) in changes) Assert.False(Pay(services, new(form) { [field] = value }), $"{field}={value}");
        Assert.False(Pay(services, new(form) { ["mhtOrderName"] = new string('长', 100_000) }));

        Assert.True(Pay(services, form));
        _server.Restart();
        services = TestServer.Get<ShopServices>(url = url.Replace(new Uri(url).Authority, new Uri(_server.Services.Address).Authority));
        form["notifyUrl"] = url;
        // A repeated request learns that it is paid, and credits nothing.
        Assert.True(Pay(services, form));
        Assert.Equal(before + diamonds.Number, Diamonds(_server, "buyer"));
    }

    [Fact]
    public void Keys_are_made_once_and_given_only_to_players()
    {
        string url;
        using (var line = _server.LogInNewPlayer("player")) url = line.Request(new GetPayNotifyUrlQ()).Url;
        string key = TestServer.Get<ShopServices>(url).MerchantKey;
        Assert.Equal(HttpStatusCode.NotFound, Send(new(HttpMethod.Get, url[..^1] + (url[^1] == '0' ? '1' : '0'))).Status);
        Assert.Equal(HttpStatusCode.NotFound, Send(new(HttpMethod.Get, _server.Services.Address + "/pay")).Status);
        _server.Restart();
        using (var line = _server.LogInAgain("player")) url = line.Request(new GetPayNotifyUrlQ()).Url;
        Assert.Equal(key, TestServer.Get<ShopServices>(url).MerchantKey);
    }

    [Fact]
    public void A_draw_often_gives_a_skin_however_many_cards_there_are()
    {
        var (pool, mails) = (Tables.All.Get<BuyCfg>().PickCardCfg.CardPools[0], Tables.All.Get<MailableCardCfgs>().Mailables);
        int skins = 0;
        _server.Run(() =>
        {
            _server.Services.World.Random = new(1);
            var cards = _server.Services.World.Module<MailableCardModule>();
            skins = Enumerable.Range(0, 1000).Count(_ => mails[cards.DrawFrom(pool.Cards).Id].Type == MailableCardType.Skin);
        });
        Assert.InRange(skins, 350, 450);
    }

    [Theory]
    [InlineData("AppCode wrong", "KE1", "401")]
    [InlineData(null, "KE1", "401")]
    [InlineData("right", "", "201")]
    [InlineData("right", "KE1", "205")]
    public void The_courier_answers_strangers_and_nonsense_without_news(string? code, string number, string status)
    {
        string url;
        using (var line = _server.LogInNewPlayer("player")) url = line.Request(new GetPayNotifyUrlQ()).Url;
        var services = TestServer.Get<ShopServices>(url);
        var request = new HttpRequestMessage(HttpMethod.Get, $"{services.CourierUrl}?no={number}&type=auto");
        request.Headers.TryAddWithoutValidation("Authorization", code == "right" ? $"AppCode {services.CourierCode}" : code);
        Assert.Equal(status, JsonRecords.Read<KdiQueryReply>(Send(request).Body)!.Status);
    }
}
