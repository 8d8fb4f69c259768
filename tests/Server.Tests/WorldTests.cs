using System.Text.Json;
using Kelvarin.Battles;
using Kelvarin.Data;
using Kelvarin.Rules;
using Kelvarin.Server;
using NetMsg.Mail;
using NetMsg.Music;
using NetMsg.Player;
using NetMsg.Setting;
using NetMsg.Wallpaper;
using Protocol.HTTP;
using Script.AOT.JsonFormatters;
using Script.AOT.Jsons;

namespace Kelvarin.Tests;

/// <summary>What happens without anybody asking for it.</summary>
public sealed class WorldTests : IDisposable
{
    readonly TestServer _server = new();

    [Fact]
    public void A_pinball_game_without_a_start_pays_for_its_revival_and_gets_its_reward()
    {
        using var line = _server.LogInNewPlayer("reader");
        var before = line.Read<LoginInfoP>();
        line.Send(new ReStartQ());
        line.Send(new GetRewardQ(true, 300, []));
        line.Request(new GetPayFlagsQ());

        var ticket = (LoginSuccess)_server.SignIn("reader", "geheim");
        using var again = new RawClient(ticket.Server!);
        again.LogIn("reader", ticket);
        var after = again.Read<LoginInfoP>();
        int revival = Tables.All.Get<PinballManagerCfg>().RevivePrice;
        Assert.Equal((before.Gold + 300, before.Stamina - revival), (after.Gold, after.Stamina));
    }

    [Fact]
    public void Repeated_pinball_rewards_are_paid_only_for_a_start_or_after_time_has_passed()
    {
        using var line = _server.LogInNewPlayer("greedy");
        int before = line.Read<LoginInfoP>().Gold;
        int most = PinballReward.LimitGold(int.MaxValue);
        ClaimRepeatedly();
        line.Send(new StartQ());
        ClaimRepeatedly();
        _server.Clock.Advance(TimeSpan.FromMinutes(30));
        ClaimRepeatedly();

        var ticket = (LoginSuccess)_server.SignIn("greedy", "geheim");
        using var again = new RawClient(ticket.Server!);
        again.LogIn("greedy", ticket);
        // The allowance covers three of the largest rewards each time; the start pays for one more.
        Assert.Equal(before + (3 + 1 + 3) * most, again.Read<LoginInfoP>().Gold);

        void ClaimRepeatedly()
        {
            for (int i = 0; i < 5; i++) line.Send(new GetRewardQ(false, most, []));
            line.Request(new GetPayFlagsQ());
        }
    }

    /// <summary>The table has one of each of four foods, and its shop sells more for the gold of the same round.</summary>
    [Fact]
    public void A_pinball_round_brings_no_more_food_than_its_time_allows()
    {
        using var line = _server.LogInNewPlayer("hungry");
        int most = PinballReward.LimitFood(int.MaxValue), before = Count();
        List<PinballFoodReward> foods = [.. Enumerable.Range(1, 12).Select(id => new PinballFoodReward(id, most))];
        for (int i = 0; i < 20; i++) line.Send(new GetRewardQ(true, 0, foods));
        Assert.InRange(Count() - before, 1, 3 * most);

        int Count() => line.Request(new NetMsg.Food.GetFoodInfoQ()).Foods.Sum(food => food.Count);
    }

    [Fact]
    public void Stamina_comes_back_while_one_is_here_and_away()
    {
        using var line = _server.LogInNewPlayer("sleeper");
        Assert.Equal(100, line.Read<LoginInfoP>().Stamina);
        for (int i = 0; i < 4; i++) line.Send(new StartQ());
        line.Request(new GetPayFlagsQ());
        _server.Clock.Advance(TimeSpan.FromMinutes(11));
        Assert.Equal(62, line.Read<RecoveryStaminaP>().Stamina);
        line.Dispose();
        _server.Clock.Advance(TimeSpan.FromMinutes(30));
        var ticket = (LoginSuccess)_server.SignIn("sleeper", "geheim");
        using var again = new RawClient(ticket.Server!);
        again.LogIn("sleeper", ticket);
        Assert.Equal(68, again.Read<LoginInfoP>().Stamina);
        _server.Clock.Advance(TimeSpan.FromHours(2));
        Assert.Equal(2, again.Read<ApplyWallpaperEffectP>().Times);
    }

    /// <summary>A client knows nothing before it has heard who it is.</summary>
    [Fact]
    public void A_new_day_greets_after_the_login()
    {
        _server.LogInNewPlayer("early").Dispose();
        _server.Clock.Advance(TimeSpan.FromDays(1));
        var ticket = (LoginSuccess)_server.SignIn("early", "geheim");
        using var line = new RawClient(ticket.Server!);
        line.LogIn("early", ticket);
        Assert.IsType<LoginInfoP>(line.Read());
        line.Read<NoticeHasUnReadMailQ>();
        Assert.Equal(4, line.Request(new GetMailQ(0, 15)).Mails.Count);
    }

    [Fact]
    public void What_the_disk_has_no_room_for_is_not_confirmed()
    {
        string folder = Directory.CreateTempSubdirectory("kelvarin-full-").FullName;
        using (var world = new GameWorld(Tables.All, folder, TimeProvider.System, maxBytes: 1 << 20))
        {
            int confirmed = 0;
            Assert.Throws<StoreException>(() =>
            {
                for (; confirmed < 100; confirmed++) TestServer.Wait(() => world.Run(() => DigestOf(confirmed) = new('x', 50_000)));
            });
            Assert.Equal((50_000, 0), TestServer.Wait(() => world.Run(() => (DigestOf(confirmed - 1).Length, DigestOf(confirmed).Length))));

            ref string DigestOf(int account) => ref world.State.Get<Account>($"account{account}").Digest;
        }
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void The_console_provokes_what_takes_long()
    {
        using var line = _server.LogInNewPlayer("tester");
        line.Read<NoticeHasUnReadMailQ>();
        Assert.Equal("ok", _server.Command("write tester 公告 今晚有流星雨"));
        line.Read<NoticeHasUnReadMailQ>();
        Assert.Equal("今晚有流星雨", line.Request(new GetMailQ(0, 1)).Mails[0].Content);
        Assert.Equal("ok", _server.Command("achievement FriendNumbers 5"));
        Assert.Equal(4, line.Read<NewHeadFrameP>().Frame);
        Assert.Equal("ok", _server.Command("day"));
        line.Read<DayRefreshP>();
        Assert.StartsWith("error: nobody", _server.Command("day somebody"));
        Assert.StartsWith("error: there is no command", _server.Command("dance"));
        Assert.StartsWith("error: ", _server.Command("stamina 99999999999"));
        _server.Command("maintenance \"今晚换灯芯\"");
        Assert.Equal("今晚换灯芯", Assert.IsType<LoginClosed>(_server.SignIn("tester", "geheim")).Reason);
        Assert.IsType<CreateClosed>(_server.Register("newcomer", "geheim"));
        _server.Command("maintenance \"\"");
        Assert.Contains("KIND", _server.Command("help"));
        Assert.Equal("ok", _server.Command("kick tester"));
        line.Read<NetMsg.Gate.KickByGmP>();
    }

    [Fact]
    public void The_weather_follows_place_and_time()
    {
        string At(string latitude, string longitude)
        {
            var reply = TestServer.Post<WeatherQueryReply>(_server.Services.Address + "/weather/brief",
                new() { ["lat"] = latitude, ["lon"] = longitude, ["token"] = "x" });
            return reply.Data is null
                ? reply.Msg!
                : $"{reply.Data.City!.CityName} {reply.Data.Condition!.Condition} {reply.Data.Condition.Temp}";
        }

        string shanghai = At("31.2", "121.5");
        Assert.StartsWith("黄浦区", shanghai);
        Assert.NotEqual(shanghai, At("45.8", "126.5"));
        var seen = new HashSet<string>();
        // A year, at all hours.
        for (int i = 0; i < 100; i++, _server.Clock.Advance(TimeSpan.FromHours(89)))
        {
            string[] weather = At("31.2", "121.5").Split(' ');
            seen.Add(weather[1]);
            int degrees = int.Parse(weather[2]);
            Assert.False(weather[1].Contains('雪') ? degrees > 5 : weather[1].Contains('雷') && degrees < 15, string.Join(' ', weather));
        }
        Assert.True(seen.Count > 3);
        Assert.Equal("invalid position", At("NaN", "1e999"));
    }

    [Fact]
    public void Updates_bring_what_has_changed_since_the_installed_version()
    {
        Assert.Equal(0, Version());
        Publish(100, "一");
        Publish(200, "二");
        _server.Restart();
        string url = _server.Services.Address;
        Assert.Equal(200, Version());
        var news = TestServer.Get<UpdateInfo>(URL.UpdateInfo(url, 200, 0));
        Assert.Equal(("二", 200), (news.Title, Assert.Single(news.Items!).Version));
        Assert.Empty(TestServer.Get<UpdateInfo>(URL.UpdateInfo(url, 200, 200)).Items!);
        Assert.Equal("一", TestServer.Get<UpdateLog>(URL.UpdateLog(url, 1)).Title);
        using var web = new HttpClient();
        Assert.Equal([1, 2, 3], TestServer.Wait(() => web.GetByteArrayAsync(new Uri(URL.Download(url, 200, "spr.a")))));
        Assert.Equal(System.Net.HttpStatusCode.NotFound,
            TestServer.Wait(() => web.GetAsync(new Uri(URL.Download(url, 200, "../Services/store.db")))).StatusCode);

        void Publish(long version, string title)
        {
            string folder = Path.Combine(_server.Updates, $"{version}");
            Directory.CreateDirectory(folder);
            File.WriteAllBytes(PublishedUpdate.FileOf(folder, "spr.a"), [1, 2, 3]);
            var update = new UpdateInfo { Title = title, Items = [new() { Name = "spr.a", Version = version, Size = 3 }] };
            File.WriteAllText(Path.Combine(folder, PublishedUpdate.List), JsonSerializer.Serialize(update));
        }

        long Version() => ((ServerVersion)TestServer.Get<IServerState>(URL.VersionCheck(_server.Services.Address))).Version;
    }

    public void Dispose() => _server.Dispose();
}
