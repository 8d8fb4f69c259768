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
using NetMsg.Phone;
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
    public void Nothing_in_the_chat_app_stays_in_the_future()
    {
        _server.Clock.Advance(_error);
        int character = Get<NpcCfgs>().FirstFriend.Id;
        using (var line = _server.LogInNewPlayer("early"))
        {
            line.Send(new SendFriendCircleQ("写错了日子"));
            line.Send(new AddNpcQ(character));
            line.Send(new SyncChatNpcNumQ(character, SyncChatNpcNumType.OfflineTime, Now + 60));
            line.Request(new SendChatInfoQ(line.Request(new GetPhoneQ()).Friends[0], "今天是几号？"));
        }
        _server.Clock.Advance(-_error);
        _server.Tick();
        using var again = _server.LogInAgain("early");
        Assert.All(again.Request(new GetFriendCircleQ(Now, 0, 50)).Infos, post => Assert.InRange(post.Time, 0, Now));
        Assert.All(again.Request(new SearchRoomQ(5, 10, 0)).Rooms, room => Assert.InRange(room.TimeStamp, Now, Now + 10 * 86400));
        Assert.All(again.Request(new GetNpcChatInfoQ()).Infos, talk => Assert.InRange(talk.OfflineTime, 0, Now));
        var contacts = again.Request(new GetRecentContactInfoQ()).Infos.FindAll(contact => contact.Type != RecentContactType.Room);
        Assert.All(contacts, contact => Assert.InRange(contact.Time, 0, Now));
    }

    /// <summary>A clock without a battery starts there, and is set when the machine has a network.</summary>
    [Fact]
    public void An_evening_with_a_clock_that_is_years_behind_changes_no_rooms_and_posts()
    {
        using (var line = _server.LogInNewPlayer("early")) line.Send(new SendFriendCircleQ("今天搬家"));
        var before = Read();
        _server.Clock.Advance(-10 * _error);
        _server.Tick();
        Read();
        _server.Clock.Advance(10 * _error);
        _server.Tick();
        Assert.Equal(before, Read());

        (string, int) Read()
        {
            using var line = _server.LogInAgain("early");
            var rooms = line.Request(new SearchRoomQ(5, 10, 0)).Rooms.Select(room => (room.RoomId, room.TimeStamp));
            var posts = line.Request(new GetFriendCircleQ(Now, 0, 50)).Infos;
            return (string.Join(' ', rooms), posts.Single(post => post.Content == "今天搬家").Time);
        }
    }

    int Now => (int)_server.Clock.GetUtcNow().ToUnixTimeSeconds();

    static T Get<T>() where T : class => Tables.All.Get<T>();

    void AssertEnds(int end, Cooldown wait)
    {
        Assert.InRange(end, Now + 1, wait.Begin(Now));
    }

    public void Dispose() => _server.Dispose();
}
