using Kelvarin.Battles;
using Kelvarin.Rules;
using Kelvarin.Server;
using NetMsg.Chat;
using NetMsg.CrazyShopping;
using NetMsg.Hatch;
using NetMsg.Mail;
using NetMsg.Map;
using NetMsg.Music;
using NetMsg.ParallelWorld;
using Script.AOT.JsonFormatters;

namespace Kelvarin.Tests;

/// <summary>An evening with a clock that is far ahead, and what is left of it once the clock is right.</summary>
public sealed class CooldownTests : IDisposable
{
    const int AnalysedEgg = 3;
    static readonly TimeSpan _error = TimeSpan.FromDays(365);

    readonly TestServer _server = new();

    [Theory, InlineData(false), InlineData(true)]
    public void No_wait_is_longer_than_its_full_length(bool whileOnline)
    {
        _server.Clock.Advance(_error);
        using var line = _server.LogInNewPlayer("early");
        line.Send(new SignQ());
        line.Send(new AdSignQ());
        for (int i = 0; i < Get<BuyCfg>().AdSignTimesPerCoolDown; i++) line.Send(new NetMsg.CrazyShopping.WatchAdQ());
        Assert.Equal(HatchResult.Success, line.Request(new HatchQ(AnalysedEgg)).Result);
        _server.Command("bottlestate early Make");
        Assert.Equal(ChangeStateResult.Success, line.Request(new CancelMakeBottleQ()).Result);
        var target = new TargetInfo(Get<MapCfg>().GetSearchInfo(1).SearchIds[0], 0, 0, TargetReward.None);
        line.Send(new SearchQ([target]));
        line.Send(new RoamToTargetQ(target.Id, 1000));
        line.Request(new GetMapInfoQ());
        line.Request(new AddAddressQ(new("阿青", "13800001234", "纸灯路128弄", "7号楼")));
        List<long> cards = [line.Request(new NetMsg.Card.GetMailableCardsQ()).Cards[0].CardId];
        Assert.Equal(MakeOrderResult.Success, line.Request(new MakeOrderQ(cards, 0, PostCostType.Gold)).Result);

        _server.Tick();
        _server.Clock.Advance(-_error);
        _server.Tick();
        using var again = whileOnline ? null : _server.LogInAgain("early");
        var now = again ?? line;
        var shop = now.Request(new GetPostInfoQ());
        var egg = now.Request(new GetHatchEggInfoQ(AnalysedEgg)).HatchEgg;
        AssertEnds(shop.SignTime, Get<BuyCfg>().QuickSignWait);
        AssertEnds(shop.AdSignTime, Get<BuyCfg>().AdSignWait);
        AssertEnds(egg.HatchTime, Get<HatchCfg>().GetHatchWait(egg.Slot.Count));
        AssertEnds(now.Request(new GetParallelWorldQ()).CoolTime, Get<ParallelWorldCfg>().BottleWait);
        AssertEnds(now.Request(new GetMapInfoQ()).Info.RoamTimeStamp, new(Get<MapCfg>().GetRoamTime(1000)));
        var order = Assert.Single(now.Request(new GetOrderRecordsQ(0, 1)).OrderInfos);
        AssertEnds(Get<BuyCfg>().GetCloseTime(order.CreateTime), new(Get<BuyCfg>().GetCloseTime(0)));
    }

    [Fact]
    public void Games_are_paid_again_at_once()
    {
        _server.Clock.Advance(_error);
        using (var line = _server.LogInNewPlayer("early"))
        {
            line.Send(new GetRewardQ(false, 300, []));
            line.Send(new PassGameQ(15_000, true));
            line.Request(new GetPopStarQ());
        }
        _server.Clock.Advance(-_error);
        using var again = _server.LogInAgain("early");
        int gold = again.Read<NetMsg.Player.LoginInfoP>().Gold;
        again.Send(new GetRewardQ(false, 300, []));
        _server.Clock.Advance(TimeSpan.FromMinutes(1));
        again.Send(new PassGameQ(20_000, true));
        Assert.Equal(20_000, again.Request(new GetPopStarQ()).Score);
        using var third = _server.LogInAgain("early");
        Assert.Equal(gold + 300, third.Read<NetMsg.Player.LoginInfoP>().Gold);
    }

    [Fact]
    public void A_login_with_a_clock_that_is_ahead_costs_no_reward()
    {
        _server.LogInNewPlayer("early").Dispose();
        _server.Clock.Advance(_error);
        using var line = _server.LogInAgain("early");
        Assert.Contains(line.Request(new GetMailQ(0, 15)).Mails, mail => !mail.Geted && mail.Reward.Contains("1000"));
    }

    /// <summary>The rooms' last lines were written in the future.</summary>
    [Fact]
    public void Rooms_are_not_silent_afterwards()
    {
        _server.Clock.Advance(_error);
        _server.LogInNewPlayer("early").Dispose();
        int before = CountLines();
        _server.Clock.Advance(-_error);
        _server.LogInAgain("early").Dispose();
        Assert.True(CountLines() > before);

        int CountLines()
        {
            int lines = 0;
            _server.Run(() => lines = _server.Services.World.Module<RoomModule>().OpenToAll().Sum(room => room.LineCount));
            return lines;
        }
    }

    [Fact]
    public void Rooms_and_posts_do_not_stay_in_the_future()
    {
        _server.Clock.Advance(_error);
        using (var line = _server.LogInNewPlayer("early"))
        {
            line.Send(new SendFriendCircleQ("写错了日子"));
            line.Request(new GetMapInfoQ());
        }
        _server.Clock.Advance(-_error);
        _server.Tick();
        using var again = _server.LogInAgain("early");
        int now = (int)_server.Clock.GetUtcNow().ToUnixTimeSeconds();
        Assert.All(again.Request(new GetFriendCircleQ(now, 0, 50)).Infos, post => Assert.InRange(post.Time, 0, now));
        Assert.All(again.Request(new SearchRoomQ(5, 10, 0)).Rooms, room => Assert.InRange(room.TimeStamp, now, now + 10 * 86400));
    }

    static T Get<T>() where T : class => Tables.All.Get<T>();

    void AssertEnds(int end, Cooldown wait)
    {
        int now = (int)_server.Clock.GetUtcNow().ToUnixTimeSeconds();
        Assert.InRange(end, now + 1, wait.Begin(now));
    }

    public void Dispose() => _server.Dispose();
}
