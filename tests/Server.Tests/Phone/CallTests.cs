using System.Runtime.InteropServices;
using Kelvarin.Rules;
using NetMsg.Chat;
using NetMsg.Phone;
using NetMsg.Player;
using NetMsg.Setting;

namespace Kelvarin.Tests;

/// <summary>Calls between players who send whatever they like, at any moment.</summary>
public sealed class CallTests : IDisposable
{
    readonly TestServer _server = new();
    readonly ChatPeer _ann, _bob, _eve;

    public CallTests()
    {
        _server.Command("presence offline");
        (_ann, _bob, _eve) = (new(_server, "ann1"), new(_server, "bob1"), new(_server, "eve1"));
    }

    [Fact]
    public void Only_the_two_sides_of_a_call_can_answer_it_talk_in_it_and_end_it()
    {
        int id = Ring(_ann, _bob);
        _eve.Send(new ReplyCallQ(id, true));
        _ann.Send(new ReplyCallQ(id, true));
        _bob.Send(new HangUpQ());
        Assert.Empty(_ann.Pushes<NoticeReplyCallP>());
        Assert.Equal(CallPlayerR.Busy, _eve.Request(new CallPlayerQ(_bob.Id)).Result);

        _bob.Send(new VoiceInfoQ(new()));
        _bob.Send(new ReplyCallQ(id, true));
        _bob.Pushes<NoticeCallP>();
        Assert.True(_ann.Pushes<NoticeReplyCallP>().Single().Accept);
        _eve.Send(new BeginSpeakQ());
        _eve.Pushes<NoticeSpeakP>();
        Assert.Empty(_ann.Pushes<NoticeVoiceInfoP>());

        byte[] voice = MemoryMarshal.AsBytes<short>([1, -1, short.MaxValue]).ToArray();
        _ann.Send(new BeginSpeakQ());
        _ann.Send(new VoiceInfoQ(new() { Data = voice, Offset = 2, Used = 4 }));
        _ann.Send(new VoiceInfoQ(new()));
        _ann.Pushes<NoticeSpeakP>();
        Assert.Single(_bob.Pushes<NoticeSpeakP>());
        Assert.Equal([voice[2..], []], _bob.Pushes<NoticeVoiceInfoP>().Select(piece => piece.Info));

        _ann.Send(new HangUpQ());
        _ann.Pushes<NoticeHangUpP>();
        _bob.Send(new HangUpQ());
        Assert.Single(_bob.Pushes<NoticeHangUpP>());
        Assert.Empty(_ann.Pushes<NoticeHangUpP>());
        Assert.Equal((true, _bob.Id, 1), Log(_ann).Single());
        Assert.Equal((false, _ann.Id, 1), Log(_bob).Single());
        Assert.Empty(Log(_eve));
    }

    [Fact]
    public void A_call_that_nobody_answers_ends_on_both_phones()
    {
        Ring(_ann, _bob);
        _server.Clock.Advance(TimeSpan.FromSeconds(31));
        _server.Tick();
        Assert.False(_ann.Pushes<NoticeReplyCallP>().Single().Accept);
        Assert.Single(_bob.Pushes<NoticeHangUpP>());

        int second = Ring(_ann, _bob);
        _ann.Send(new HangUpQ());
        _ann.Pushes<NoticeHangUpP>();
        Assert.Single(_bob.Pushes<NoticeHangUpP>());
        // Picked up at the very moment: the client has opened a conversation that must close again.
        _bob.Send(new ReplyCallQ(second, true));
        Assert.Single(_bob.Pushes<NoticeHangUpP>());

        int third = Ring(_ann, _bob);
        _bob.LogOut();
        Assert.Equal((third, false), _ann.Pushes<NoticeReplyCallP>().Select(answer => (answer.CallId, answer.Accept)).Single());
        Assert.Equal(CallPlayerR.Offline, _ann.Request(new CallPlayerQ(_bob.Id)).Result);
        Assert.All(Log(_ann), call => Assert.Equal(2, call.State));
        _bob.LogInAgain();
        Assert.Equal(3, Log(_bob).Count);
    }

    [Fact]
    public void Two_players_who_dial_each_other_reach_each_other()
    {
        int id = Ring(_ann, _bob);
        Assert.Equal(CallPlayerR.Busy, _bob.Request(new CallPlayerQ(_ann.Id)).Result);
        _bob.Send(new ReplyCallQ(id, true));
        _bob.Pushes<NoticeCallP>();
        Assert.True(_ann.Pushes<NoticeReplyCallP>().Single().Accept);

        // Whoever dials somebody else leaves the call.
        Ring(_bob, _eve);
        Assert.Single(_ann.Pushes<NoticeHangUpP>());
    }

    [Fact]
    public void Players_decide_who_may_call_them()
    {
        Assert.Equal(CallPlayerR.Offline, _ann.Request(new CallPlayerQ(_ann.Id)).Result);
        Assert.Equal(CallPlayerR.Offline, _ann.Request(new CallPlayerQ(6)).Result);
        _bob.Send(new SetCallerSetupQ(CallerSetup.OnlyContacts));
        _bob.Pushes<NoticeCallP>();
        Assert.Equal(CallPlayerR.TargetForbidden, _ann.Request(new CallPlayerQ(_bob.Id)).Result);
        _ann.Befriend(_bob);
        Ring(_ann, _bob);
        _eve.Request(new AddBlackListQ(_ann.Id));
        Assert.Equal(CallPlayerR.InBlackList, _ann.Request(new CallPlayerQ(_eve.Id)).Result);
        Assert.Equal(CallPlayerR.TargetInBlackList, _eve.Request(new CallPlayerQ(_ann.Id)).Result);
        _eve.Send(new ChangeIdleQ(false));
        _eve.Pushes<NoticeCallP>();
        Assert.Equal(CallPlayerR.Busy, _bob.Request(new CallPlayerQ(_eve.Id)).Result);
    }

    [Fact]
    public void The_quiz_takes_one_answer_for_each_question()
    {
        _bob.Send(new ReplyCallQ(Ring(_ann, _bob), true));
        _bob.Pushes<NoticeCallP>();
        foreach (int question in (int[])[0, 9999, 3, 4]) _ann.Send(new AskQuestionQ(question));
        _bob.Send(new AskQuestionQ(5));
        Assert.Empty(_ann.Pushes<NoticeAskQuestionP>());
        Assert.Equal(3, _bob.Pushes<NoticeAskQuestionP>().Single().QuestionId);
        foreach (int answer in (int[])[-1, 99, 2, 1]) _bob.Send(new AnswerQuestionQ(answer));
        _bob.Pushes<NoticeAnswerP>();
        Assert.Equal(2, _ann.Pushes<NoticeAnswerP>().Single().Choose);
    }

    [Fact]
    public void A_bot_picks_up_plays_the_quiz_and_hangs_up_on_silence()
    {
        _server.Command("presence online");
        long bot = Kelvarin.Server.Bots.All[4].Id;
        Assert.Equal(CallPlayerR.Success, _ann.Request(new CallPlayerQ(bot)).Result);
        Assert.True(Await<NoticeReplyCallP>(_ann).Accept);
        for (int turn = 0; turn < Kelvarin.Battles.Tables.All.Get<PhoneCfg>().LightningRoundTimes; turn++)
        {
            _ann.Send(new AskQuestionQ(turn + 1));
            _ann.Pushes<NoticeSpeakP>();
            Assert.InRange(Await<NoticeAnswerP>(_ann).Choose, 0, 2);
        }
        Await<NoticeSpeakP>(_ann);
        Assert.NotEmpty(Await<NoticeVoiceInfoP>(_ann).Info);
        Await<NoticeHangUpP>(_ann);
    }

    [Fact]
    public void A_bot_that_calls_asks_different_questions_whatever_the_player_says_in_between()
    {
        _server.Command("presence online");
        _server.Command($"ring ann1 {Kelvarin.Server.Bots.All[4].Name}");
        _ann.Send(new ReplyCallQ(Await<NoticeCallP>(_ann).CallId, true));
        var asked = new HashSet<int>();
        for (int turn = 0; turn < Kelvarin.Battles.Tables.All.Get<PhoneCfg>().LightningRoundTimes; turn++)
        {
            _ann.Send(new VoiceInfoQ(new()));
            Assert.True(asked.Add(Await<NoticeAskQuestionP>(_ann).QuestionId));
            _ann.Send(new VoiceInfoQ(new()));
            _ann.Send(new AnswerQuestionQ(0));
        }
        Await<NoticeSpeakP>(_ann);
        _ann.Send(new VoiceInfoQ(new()));
        Assert.NotEmpty(Await<NoticeVoiceInfoP>(_ann).Info);
        Assert.Empty(_ann.Pushes<NoticeSpeakP>());
    }

    [Fact]
    public void The_log_names_the_character_who_rang()
    {
        foreach (int id in (int[])[6, 72, -1, 99999]) _ann.Send(new ReplyNpcCallQ(id, id == 6));
        _ann.Pushes<NoticeCallP>();
        Assert.Equal([(false, 72, 2), (false, 6, 1)], Log(_ann));
    }

    [Fact]
    public void The_log_keeps_the_way_back_to_a_story_call_until_it_is_heard()
    {
        _server.Command("talk ann1 417 call_10 1");
        for (int i = 0; i < 80; i++) _ann.Send(new ReplyNpcCallQ(i < 2 ? 417 : 6, false));
        Assert.Equal([.. Enumerable.Repeat((false, 6L, 2), 15), (false, 417, 2)], Log(_ann));
        _ann.Send(new EndNpcCallQ(417, 0));
        Assert.Equal(15, Log(_ann).Count);
    }

    [Fact]
    public void New_friends_and_answered_calls_count_for_both_sides()
    {
        _ann.Befriend(_bob);
        _bob.Send(new ReplyCallQ(Ring(_ann, _bob), true));
        _ann.Send(new ReplyNpcCallQ(6, true));
        _ann.Send(new ReplyNpcCallQ(72, false));
        // Bob first: the reply to him shows that the server has also handled his answer to the call.
        Assert.Equal([(AchievementType.FriendNumbers, 1), (AchievementType.CallTimes, 1)], Achievements(_bob));
        Assert.Equal([(AchievementType.FriendNumbers, 1), (AchievementType.CallTimes, 2)], Achievements(_ann));
    }

    [Fact]
    public void Bots_ring_now_and_then_but_not_as_soon_as_the_machine_wakes()
    {
        _server.Command("presence online");
        _server.Clock.Advance(TimeSpan.FromHours(8));
        _server.Tick();
        Assert.Empty(_ann.Pushes<NoticeCallP>());
        // The next call is up to 90 minutes away. With steps of a minute, a slow machine would seem to have slept.
        for (double minutes = 0; _ann.Pushes<NoticeCallP>() is []; minutes += 0.5)
        {
            Assert.True(minutes <= 91, "no bot has rung");
            _server.Clock.Advance(TimeSpan.FromMinutes(0.5));
            _server.Tick();
        }
    }

    static List<(AchievementType, int)> Achievements(ChatPeer player) =>
        [.. player.Request(new GetAchievementInfoQ()).Infos.Select(info => ((AchievementType)info.AchievementId, info.Times))];

    /// <summary>Lets time pass until a push of this type comes.</summary>
    T Await<T>(ChatPeer player)
    {
        for (int seconds = 0; seconds < 100; seconds++)
        {
            if (player.Pushes<T>() is [var push, ..]) return push;
            _server.Clock.Advance(TimeSpan.FromSeconds(1));
            _server.Tick();
        }
        throw new TimeoutException($"no {typeof(T).Name} came");
    }

    static int Ring(ChatPeer caller, ChatPeer callee)
    {
        var reply = caller.Request(new CallPlayerQ(callee.Id));
        Assert.Equal(CallPlayerR.Success, reply.Result);
        Assert.Equal((reply.CallId, caller.Id), callee.Pushes<NoticeCallP>().Select(call => (call.CallId, call.CallerId)).Single());
        return reply.CallId;
    }

    static List<(bool IsCaller, long TargetId, int State)> Log(ChatPeer player) =>
        [.. player.Request(new GetPhoneRecordsQ(0, 15, 0)).Records.Select(call => (call.IsCaller, call.TargetId, call.State))];

    public void Dispose()
    {
        foreach (var player in (ChatPeer[])[_ann, _bob, _eve]) player.Dispose();
        _server.Dispose();
    }
}
