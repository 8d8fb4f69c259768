using System.Text.Json;
using Kelvarin.Battles;
using Kelvarin.Data;
using Kelvarin.Rules;
using Kelvarin.Server;
using NetMsg.Mail;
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
    readonly Town _town = new();

    [Fact]
    public void Stamina_comes_back_while_one_is_here_and_away()
    {
        using var line = _town.Enter("sleeper");
        Assert.Equal(100, line.Read<LoginInfoP>().Stamina);
        for (int i = 0; i < 4; i++) line.Send(new NetMsg.Music.StartQ());
        line.Ask(new GetPayFlagsQ());
        _town.Clock.Advance(TimeSpan.FromMinutes(11));
        Assert.Equal(62, line.Read<RecoveryStaminaP>().Stamina);
        line.Dispose();
        _town.Clock.Advance(TimeSpan.FromMinutes(30));
        var ticket = (LoginSuccess)_town.SignIn("sleeper", "geheim");
        using var again = new Line(ticket.Server!);
        again.LogIn("sleeper", ticket);
        Assert.Equal(68, again.Read<LoginInfoP>().Stamina);
        _town.Clock.Advance(TimeSpan.FromHours(2));
        Assert.Equal(2, again.Read<ApplyWallpaperEffectP>().Times);
    }

    /// <summary>A client knows nothing before it has heard who it is.</summary>
    [Fact]
    public void A_new_day_greets_after_the_login()
    {
        _town.Enter("early").Dispose();
        _town.Clock.Advance(TimeSpan.FromDays(1));
        var ticket = (LoginSuccess)_town.SignIn("early", "geheim");
        using var line = new Line(ticket.Server!);
        line.LogIn("early", ticket);
        Assert.IsType<LoginInfoP>(line.Read());
        line.Read<NoticeHasUnReadMailQ>();
        Assert.Equal(4, line.Ask(new GetMailQ(0, 15)).Mails.Count);
    }

    [Fact]
    public void What_the_disk_has_no_room_for_is_not_confirmed()
    {
        string folder = Directory.CreateTempSubdirectory("kelvarin-full-").FullName;
        using (var world = new GameWorld(Tables.All, folder, TimeProvider.System, mostBytes: 1 << 20))
        {
            int confirmed = 0;
            Assert.Throws<StoreException>(() =>
            {
                for (; confirmed < 100; confirmed++) Town.Wait(() => world.Do(() => DigestOf(confirmed) = new('x', 50_000)));
            });
            Assert.Equal((50_000, 0), Town.Wait(() => world.Do(() => (DigestOf(confirmed - 1).Length, DigestOf(confirmed).Length))));

            ref string DigestOf(int account) => ref world.State.Get<Account>($"account{account}").Digest;
        }
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void The_console_provokes_what_takes_long()
    {
        using var line = _town.Enter("tester");
        line.Read<NoticeHasUnReadMailQ>();
        Assert.Equal("ok", _town.Command("write tester 公告 今晚有流星雨"));
        line.Read<NoticeHasUnReadMailQ>();
        Assert.Equal("今晚有流星雨", line.Ask(new GetMailQ(0, 1)).Mails[0].Content);
        Assert.Equal("ok", _town.Command("deed FriendNumbers 5"));
        Assert.Equal(4, line.Read<NewHeadFrameP>().Frame);
        Assert.Equal("ok", _town.Command("day"));
        line.Read<DayRefreshP>();
        Assert.StartsWith("error: nobody", _town.Command("day somebody"));
        Assert.StartsWith("error: there is no command", _town.Command("dance"));
        Assert.StartsWith("error: ", _town.Command("stamina 99999999999"));
        _town.Command("rest \"今晚换灯芯\"");
        Assert.Equal("今晚换灯芯", Assert.IsType<LoginClosed>(_town.SignIn("tester", "geheim")).Reason);
        Assert.IsType<CreateClosed>(_town.Register("newcomer", "geheim"));
        _town.Command("rest \"\"");
        Assert.Contains("KIND", _town.Command("help"));
        Assert.Equal("ok", _town.Command("kick tester"));
        line.Read<NetMsg.Gate.KickByGmP>();
    }

    [Fact]
    public void The_weather_follows_place_and_time()
    {
        string At(string latitude, string longitude)
        {
            var reply = Town.Post<WeatherQueryReply>(_town.Services.Address + "/weather/brief", new() { ["lat"] = latitude, ["lon"] = longitude, ["token"] = "x" });
            return reply.Data is null ? reply.Msg! : $"{reply.Data.City!.CityName} {reply.Data.Condition!.Condition} {reply.Data.Condition.Temp}";
        }

        string shanghai = At("31.2", "121.5");
        Assert.StartsWith("黄浦区", shanghai);
        Assert.NotEqual(shanghai, At("45.8", "126.5"));
        var seen = new HashSet<string>();
        for (int i = 0; i < 40; i++, _town.Clock.Advance(TimeSpan.FromHours(5))) seen.Add(At("31.2", "121.5").Split(' ')[1]);
        Assert.True(seen.Count > 3);
        Assert.Equal("invalid position", At("NaN", "1e999"));
    }

    [Fact]
    public void Updates_bring_what_has_changed_since_the_installed_version()
    {
        Assert.Equal(0, Version());
        Publish(100, "一");
        Publish(200, "二");
        _town.Restart();
        string url = _town.Services.Address;
        Assert.Equal(200, Version());
        var news = Town.Get<UpdateInfo>(URL.UpdateInfo(url, 200, 0));
        Assert.Equal(("二", 200), (news.Title, Assert.Single(news.Items!).Version));
        Assert.Empty(Town.Get<UpdateInfo>(URL.UpdateInfo(url, 200, 200)).Items!);
        Assert.Equal("一", Town.Get<UpdateLog>(URL.UpdateLog(url, 1)).Title);
        using var web = new HttpClient();
        Assert.Equal([1, 2, 3], Town.Wait(() => web.GetByteArrayAsync(new Uri(URL.Download(url, 200, "spr.a")))));
        Assert.Equal(System.Net.HttpStatusCode.NotFound, Town.Wait(() => web.GetAsync(new Uri(URL.Download(url, 200, "../Services/store.db")))).StatusCode);

        void Publish(long version, string title)
        {
            string folder = Path.Combine(_town.Updates, $"{version}");
            Directory.CreateDirectory(folder);
            File.WriteAllBytes(PublishedUpdate.FileOf(folder, "spr.a"), [1, 2, 3]);
            var update = new UpdateInfo { Title = title, Items = [new() { Name = "spr.a", Version = version, Size = 3 }] };
            File.WriteAllText(Path.Combine(folder, PublishedUpdate.List), JsonSerializer.Serialize(update));
        }

        long Version() => ((ServerVersion)Town.Get<IServerState>(URL.VersionCheck(_town.Services.Address))).Version;
    }

    public void Dispose() => _town.Dispose();
}
