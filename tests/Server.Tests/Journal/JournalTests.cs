using Kelvarin.Server;
using NetMsg.Card;
using NetMsg.Journal;

namespace Kelvarin.Tests;

/// <summary>Requests about diaries and their room that the game's own screens never send.</summary>
public sealed class JournalTests : IDisposable
{
    readonly TestServer _server = new();
    readonly RawClient _lu, _ruo;
    readonly long _luId, _ruoId;

    public JournalTests()
    {
        (_lu, _luId) = LogIn("lulu");
        (_ruo, _ruoId) = LogIn("ruoruo");
        _server.Command("diarybots 0");

        (RawClient, long) LogIn(string name)
        {
            var client = _server.LogInNewPlayer(name);
            return (client, client.Read<NetMsg.Player.LoginInfoP>().PlayerId);
        }
    }

    public void Dispose()
    {
        _lu.Dispose();
        _ruo.Dispose();
        _server.Dispose();
    }

    [Fact]
    public void A_diary_is_paid_once_and_only_with_coins_that_the_player_has()
    {
        _lu.Send(new BuyDiaryQ(1));
        Assert.Empty(_lu.Read<GetJournalP>().Diaries);
        Assert.Empty(_lu.Request(new GetChapterQ(1, 1)).Chapters);

        _server.Command("duelcoins lulu 250");
        _lu.Send(new BuyDiaryQ(1));
        Assert.Equal(1, Assert.Single(_lu.Request(new GetJournalQ()).Diaries).Id);
        foreach (int id in (int[])[1, 99, -1])
        {
            _lu.Send(new BuyDiaryQ(id));
            Assert.Equal(150, _lu.Read<GetCardsInfoP>().Gold);
        }

        var chapter = Assert.Single(_lu.Request(new GetChapterQ(1, 7)).Chapters);
        Assert.Equal((1, 0b11110), (chapter.ChapterId, chapter.Opened.Data));
        _server.Command("diaryread lulu 1");
        Assert.True(_lu.Read<GetJournalP>().Diaries[0].Readed);
        _lu.Send(new ReReadQ(1));
        Assert.False(_lu.Request(new GetJournalQ()).Diaries[0].Readed);
    }

    [Fact]
    public void Players_see_each_other_in_one_area_and_nobody_moves_or_speaks_for_another()
    {
        int room = Join(_lu);
        Assert.Equal(room, Join(_ruo));
        _lu.Send(new PushSyncDataQ(room, new EnterArea(_luId, 2, 910000, 0)));
        _ruo.Send(new PushSyncDataQ(room, new EnterArea(_luId, 2, 950000, -5000)));
        var seen = Assert.IsType<EnterArea>(Assert.Single(_lu.Read<SyncDiaryRoomP>().Infos));
        Assert.Equal((_ruoId, 950000, -5000), (seen.PlayerId, seen.X, seen.Y));
        Assert.Equal(_luId, Assert.Single(_ruo.Read<SyncDiaryRoomP>().Infos).PlayerId);

        // The sender is whoever is logged in, and a foreign room doesn't listen.
        _ruo.Send(new PushSyncDataQ(room + 1, new PositionData(_ruoId, 1, 1)));
        _ruo.Send(new NetMsg.Journal.SendChatQ(room + 1, "谁在那儿"));
        _ruo.Send(new PushSyncDataQ(room, new ExitData(_luId)));
        _ruo.Send(new PushSyncDataQ(room, new PositionData(_luId, 960000, 0)));
        Assert.Equal(_ruoId, Assert.IsType<PositionData>(Assert.Single(_lu.Read<SyncDiaryRoomP>().Infos)).PlayerId);
        _ruo.Send(new NetMsg.Journal.SendChatQ(room, "<size=300>你好</size>"));
        foreach (var client in (RawClient[])[_lu, _ruo])
        {
            var line = client.Read<NoticeChatP>();
            Assert.Equal(_ruoId, line.PlayerId);
            Assert.DoesNotContain("<", line.Info);
        }

        // Another area, then a lost connection.
        _ruo.Send(new PushSyncDataQ(room, new EnterArea(_ruoId, 3, 1950000, 0)));
        Assert.IsType<ExitData>(Assert.Single(_lu.Read<SyncDiaryRoomP>().Infos));
        _ruo.Send(new PushSyncDataQ(room, new EnterArea(_ruoId, 2, 910000, 0)));
        Assert.IsType<EnterArea>(Assert.Single(_lu.Read<SyncDiaryRoomP>().Infos));
        _ruo.Dispose();
        Assert.Equal(_ruoId, Assert.IsType<ExitData>(Assert.Single(_lu.Read<SyncDiaryRoomP>().Infos)).PlayerId);

        static int Join(RawClient client)
        {
            client.Send(new RequireRoomQ());
            return client.Read<RequireRoomP>().RoomId;
        }
    }

    [Fact]
    public void Bots_walk_and_answer_a_player_who_is_alone()
    {
        _server.Command("diarybots 2");
        _lu.Send(new RequireRoomQ());
        int room = _lu.Read<RequireRoomP>().RoomId;
        _lu.Send(new PushSyncDataQ(room, new EnterArea(_luId, 1, 0, 0)));
        Assert.Equal(2, _lu.Read<SyncDiaryRoomP>().Infos.Count);
        _lu.Send(new NetMsg.Journal.SendChatQ(room, "你好"));
        Assert.Equal(_luId, _lu.Read<NoticeChatP>().PlayerId);
        _server.Clock.Advance(TimeSpan.FromSeconds(20));
        _server.Tick();
        var walk = _lu.Read<SyncDiaryRoomP>().Infos;
        Assert.Equal([typeof(StopedData), typeof(PositionData)], walk.Select(step => step.GetType()));
        Assert.NotEqual(_luId, _lu.Read<NoticeChatP>().PlayerId);

        // A cry for help is answered once and at once, in place of what was being typed, and what follows gets comfort.
        foreach (string line in (string[])["你吃了吗", "我不想活了", "真的不想活了"]) Say(line);
        Assert.Contains("告诉一个你信任的人", Answer().Info);
        Say("告诉谁");
        var comfort = Answer();
        Assert.Contains(comfort.Info, BotTexts.LinesOf(Bots.Find(comfort.PlayerId)!.Temperament, new(Topic.Grief)));

        void Say(string line)
        {
            _lu.Send(new NetMsg.Journal.SendChatQ(room, line));
            Assert.Equal(_luId, _lu.Read<NoticeChatP>().PlayerId);
        }

        NoticeChatP Answer()
        {
            _server.Clock.Advance(TimeSpan.FromSeconds(20));
            _server.Tick();
            return _lu.Read<NoticeChatP>();
        }
    }
}
