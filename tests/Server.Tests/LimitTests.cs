using System.Net;
using System.Text;
using Kelvarin.Rules;
using Kelvarin.Server;
using NetMsg.App;
using NetMsg.Player;
using Script.AOT.JsonFormatters;

namespace Kelvarin.Tests;

/// <summary>Clock jumps, huge amounts and malformed input.</summary>
public sealed class LimitTests : IDisposable
{
    readonly TestServer _server = new();

    public void Dispose() => _server.Dispose();

    [Fact]
    public void The_server_clock_follows_a_jump_of_the_wall_clock()
    {
        var machine = new TestClock();
        var clock = new ServerClock(speed: 1, since: default, start: default, machine);
        var before = clock.GetUtcNow();
        machine.Advance(TimeSpan.FromHours(8));
        Assert.InRange((clock.GetUtcNow() - before).TotalHours, 8, 8.1);
    }

    [Fact]
    public void Stamina_recovers_after_the_clock_was_set_back()
    {
        var cfg = new PlayerCfg { StaminaRecoveryInterval = 300, StaminaRecoveryValue = 1, StaminRecoverMax = 100, StaminaMax = 200 };
        var stamina = new Stamina(10, Since: 900_000).Recover(now: 1000, cfg);
        Assert.Equal(11, stamina.Recover(now: 1300, cfg).Value);
    }

    [Fact]
    public void Balances_stop_at_the_largest_number()
    {
        _server.LogInNewPlayer("richest").Dispose();
        foreach (string kind in (string[])["gold", "diamond", "dataexp", "stamina"])
            _server.Command($"give richest {kind} {int.MaxValue} 0");
        var ticket = (LoginSuccess)_server.SignIn("richest", "geheim");
        using var client = new RawClient(ticket.Server!);
        client.LogIn("richest", ticket);
        var info = client.Read<LoginInfoP>();
        Assert.Equal((int.MaxValue, int.MaxValue, int.MaxValue), (info.Gold, info.Diamond, info.DataExp));
        Assert.True(info.Stamina >= 100);
    }

    [Theory]
    [InlineData("\u200B\u3164\uFE0F \u2800", "")]
    [InlineData("小\u202E灯\u2066", "小灯")]
    [InlineData(" 𠮷 野 ", "𠮷 野")]
    [InlineData("a\u200Db1\uFE0F👍\uFE0F👍\u200D", "ab1👍👍")]
    [InlineData("👨‍👩‍👧❤️1️⃣🏳️‍🌈", "👨‍👩‍👧❤️1️⃣")]
    public void Names_lose_their_invisible_characters(string wanted, string given) =>
        Assert.Equal(given, PlayerModule.SanitizeName(wanted));

    [Theory]
    [InlineData("multipart/form-data", "lat=1")]
    [InlineData("multipart/form-data; boundary=x", "--x\r\nnonsense")]
    [InlineData("application/x-www-form-urlencoded", "lat=%00&lon=1")]
    public void A_malformed_weather_request_is_the_fault_of_its_sender(string contentType, string body)
    {
        using var web = new HttpClient();
        var content = new ByteArrayContent(Encoding.UTF8.GetBytes(body));
        content.Headers.TryAddWithoutValidation("Content-Type", contentType);
        var response = TestServer.Wait(() => web.PostAsync(new Uri(_server.Services.Address + "/weather/brief"), content));
        Assert.Equal(HttpStatusCode.BadRequest, response.StatusCode);
    }

    [Fact]
    public void Players_see_the_ratings_of_each_other()
    {
        using RawClient writer = _server.LogInNewPlayer("writer"), reader = _server.LogInNewPlayer("reader");
        const int store = (int)AppType.AppStore;
        int before = reader.Request(new GetCommodityInfoQ(store)).Commodity.Number;
        writer.Send(new EvaluateQ(store, 4, "好用"));
        writer.Request(new GetPayFlagsQ());
        var ratings = reader.Request(new GetCommodityInfoQ(store)).Commodity;
        Assert.Equal((before + 1, "好用"), (ratings.Number, ratings.Evaluates[0].Describe));
    }
}
