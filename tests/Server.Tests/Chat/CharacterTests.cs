using Kelvarin.Battles;
using Kelvarin.Game;
using Kelvarin.Game.NpcChat;
using Kelvarin.Rules;
using Logics.Gates;
using NetMsg.App;
using NetMsg.Chat;
using Script.AOT.JsonFormatters;
using Script.AssetManagers;

namespace Kelvarin.Tests;

public sealed class CharacterTests : IDisposable
{
    const int Teacher = 3, Friend = 4, Courier = 6, Lamplighter = 72;

    readonly TestServer _server = new();
    readonly HeadlessClient _phone = new();

    public CharacterTests()
    {
        _server.Register("ann1", "geheim");
        LogIn("ann1");
        Chat.BeginNpcChat(Tables.All.Get<NpcCfgs>().FirstFriend);
    }

    static Chat Chat => HeadlessClient.Player.Chat;

    void LogIn(string? newName = null) => HeadlessClient.LogIn("ann1", (LoginSuccess)_server.SignIn("ann1", "geheim"), newName);

    void LogInAgain()
    {
        HeadlessClient.LogOut(_server);
        LogIn();
    }

    static NpcInfo? Talk(int npcId) => HeadlessClient.Wait(() => Chat.GetNpcChatInfos(npcId));

    static IEnumerable<string> Contacts() =>
        HeadlessClient.Wait(Chat.GetRecentChatInfosAsync)
            .Where(contact => contact.Type == RecentContactType.Npc)
            .Select(contact => $"{contact.Id} {contact.Message}");

    static IEnumerable<int> Gifts() => HeadlessClient.Wait(HeadlessClient.Player.WishMission.GetGiftsAsync);

    [Fact]
    public void A_talk_goes_on_where_it_was()
    {
        Assert.Equal(("phone_courier", 1), (Talk(Courier)!.Tree, Talk(Courier)!.NodeId));
        Assert.Null(Talk(Friend));
        Assert.Equal(["3 你好。我是白老师。"], Contacts());

        var talk = Talk(Teacher)!;
        talk.NodeId = 32767;
        (talk[5], talk[32767]) = (0, 1);
        talk[5] = 1;
        talk.OfflineTime = Gate.ServerTime + 30;
        Chat.AddNpcChatInfo(Tables.All.Get<NpcCfgs>()[Friend]!);
        HeadlessClient.Until(() => Contacts().Count() == 2);
        LogInAgain();

        var again = Talk(Teacher)!;
        Assert.Equal((talk.Tree, 32767, talk.OfflineTime), (again.Tree, again.NodeId, again.OfflineTime));
        Assert.Equal((0, 1, null), (again[5], again[32767], again[6]));
        Assert.Equal(["3 ", "4 喂喂喂！看得见字吗！"], Contacts().Order());

        // The same graph keeps its choices, another one forgets them.
        again.Tree = talk.Tree;
        Assert.Equal(0, again[5]);
        (again.Tree, again.NodeId) = ("bai_dawn", 1);
        LogInAgain();
        Assert.Equal(("bai_dawn", 1, null), (Talk(Teacher)!.Tree, Talk(Teacher)!.NodeId, Talk(Teacher)![5]));
    }

    /// <summary>The first three levels bring calls of 阿箬, 老陆 and 阿箬 again.</summary>
    [Fact]
    public void Each_caller_rings_for_what_waits_and_tells_it_in_order()
    {
        _server.Command("give ann1 DataExp 1000000 0");
        for (int level = 2; level <= 4; level++) HeadlessClient.Player.AppSets.UpgradeSystemLevel(0);
        AwaitCaller(Courier);
        HeadlessClient.Player.Phone.ReplyNpcCallReq(Courier, accept: false);
        LogInAgain();
        AwaitCaller(Lamplighter);
        HeadlessClient.Player.Phone.ReplyNpcCallReq(Lamplighter, accept: true);
        Assert.Null(Chat.NextCaller);

        var talk = TakeUp(Courier);
        Assert.Equal(("call_2", 1), (talk.Tree, talk.NodeId));
        talk.NodeId = 5;
        LogInAgain();
        talk = TakeUp(Courier);
        Assert.Equal(("call_2", 5), (talk.Tree, talk.NodeId));
        Assert.Null(Chat.NextCaller);

        Chat.EndCall(talk, checkId: 0);
        AwaitCaller(Courier);
        Assert.Equal("call_4", TakeUp(Courier).Tree);
        Chat.EndCall(talk, checkId: 0);
        LogInAgain();
        Assert.Equal("phone_courier", TakeUp(Courier).Tree);
        Assert.Equal("call_3", TakeUp(Lamplighter).Tree);

        // What follows a call has its conditions, and a level that was only set brings nothing.
        Chat.EndCall(Talk(Lamplighter)!, checkId: 10);
        LogInAgain();
        _server.Command("phonelevel ann1 10");
        LogInAgain();
        talk = Talk(Lamplighter)!;
        Assert.Null(Chat.NextCaller);
        for (int i = 0; i < 2; i++) Chat.EndCall(talk, checkId: 10);
        AwaitCaller(417);
        LogInAgain();
        Assert.Equal("call_10", TakeUp(417).Tree);
        Assert.False(Chat.HasStep(417));

        static void AwaitCaller(int npcId) => HeadlessClient.Until(() => Chat.NextCaller == npcId);
        static NpcInfo TakeUp(int npcId) => HeadlessClient.Wait(() => Chat.TakeUpCallAsync(npcId))!;
    }

    /// <summary>They put a caller's talk at its beginning, and then the phone rang.</summary>
    [Fact]
    public void Whoever_was_about_to_call_in_an_earlier_version_rings_now()
    {
        foreach (string place in (string[])["417 call_10 1", "72 call_7 1", "6 call_8 2"]) _server.Command($"talk ann1 {place}");
        LogInAgain();
        Assert.Equal(("phone_sea", "phone_lu", "call_8"), (Talk(417)!.Tree, Talk(Lamplighter)!.Tree, Talk(Courier)!.Tree));
        HeadlessClient.Until(() => Chat.NextCaller == Lamplighter);
        HeadlessClient.Player.Phone.ReplyNpcCallReq(Lamplighter, accept: false);
        Assert.Equal(417, Chat.NextCaller);

        // Cut short during the first line, a call waits in silence.
        Assert.Equal("call_10", HeadlessClient.Wait(() => Chat.TakeUpCallAsync(417))!.Tree);
        LogInAgain();
        Assert.Equal("call_10", Talk(417)!.Tree);
        Assert.Null(Chat.NextCaller);
    }

    [Fact]
    public void The_red_dot_calls_the_player_to_whoever_would_go_on_and_to_nobody_else()
    {
        const int Line = 1, Choice = 2, Absence = 3, Rest = 4;
        var talk = new DialogueTree(Line, new()
        {
            [Line] = new Say { NextId = Choice },
            [Choice] = new Branch { Branches1 = new() { NextId = Absence }, Branches2 = new() { NextId = Absence } },
            [Absence] = new Offline { Time = 30, NextId = Rest },
            [Rest] = new Idle(),
        });
        AssetManager.UpdateResource(Talk(Teacher)!.Tree.Binary(), DatabaseHelper.Serialize(talk), 1);
        Assert.True(HasDot());
        Talk(Teacher)!.NodeId = Choice;
        Assert.False(HasDot());
        Talk(Teacher)!.NodeId = Absence;
        Talk(Teacher)!.OfflineTime = Gate.ServerTime + 30;
        Assert.False(HasDot());
        Talk(Teacher)!.OfflineTime = Gate.ServerTime - 1;
        LogInAgain();
        Assert.True(HasDot());
        Talk(Teacher)!.NodeId = Rest;
        Talk(Teacher)!.OfflineTime = 0;
        Assert.False(HasDot());

        // News move the character up in the list, once.
        int before = RowTime();
        _server.Clock.Advance(TimeSpan.FromHours(1));
        Chat.EndCall(Talk(Courier)!, checkId: 14);
        HeadlessClient.Until(() => Chat.HasStep(Teacher));
        Assert.True(HasDot());
        int news = RowTime();
        Assert.InRange(news - before, 3600, 3700);
        _server.Clock.Advance(TimeSpan.FromHours(1));
        LogInAgain();
        Assert.True(HasDot());
        Assert.Equal(news, RowTime());

        static int RowTime() => HeadlessClient.Wait(Chat.GetRecentChatInfosAsync).First(row => row.Type == RecentContactType.Npc).Time;

        static bool HasDot()
        {
            _ = Contacts().Count();
            Chat.AnnounceCharacters();
            return Notifier.CheckNotice(AppType.Chat, ChatNotice.Character);
        }
    }

    [Fact]
    public void A_gift_comes_once_and_goes_once()
    {
        Assert.Empty(Gifts());
        Chat.NpcSendGift(2);
        Assert.Equal([2], Gifts());
        LogInAgain();
        Assert.Equal([2], Gifts());
        Chat.SendGiftToNpc(2);
        // The character repeats the gift, because the server ended before it heard that the talk had gone on.
        Chat.NpcSendGift(2);
        LogInAgain();
        Assert.Empty(Gifts());
    }

    [Fact]
    public void The_history_follows_the_recorded_replies()
    {
        var tree = new DialogueTree(1, new()
        {
            [1] = new Say { Content = "在吗？", NextId = 2 },
            [2] = new Branch { Branches1 = new() { Choise = "在", NextId = 3 }, Branches2 = new() { Choise = "什么？", NextId = 1 } },
            [3] = new Offline { Time = 5, NextId = 4 },
            [4] = new Say { Content = "好。", NextId = 5 },
            [5] = new Idle(),
        });
        Assert.Equal(["在吗？", "在", "白老师下线了", "白老师上线了", "好。"], History(nodeId: 5, reply: 0));
        Assert.Equal(["在吗？", "在"], History(nodeId: 3, reply: 0));
        // A question that an update has put above the current line has no reply yet, and shows the first.
        Assert.Equal(["在吗？", "在", "白老师下线了", "白老师上线了", "好。"], History(nodeId: 5));
        // A reply that leads in a circle ends it.
        Assert.Equal(["在吗？", "什么？"], History(nodeId: 5, reply: 1));

        IEnumerable<string> History(int nodeId, params int[] reply)
        {
            var talk = new NpcInfo(new ChatNpcInfo(Teacher, "test", nodeId, 0, [.. reply.Select(index => 2 << 16 | index)]));
            var teacher = Tables.All.Get<NpcCfgs>()[Teacher]!;
            return NpcChatHistory.Rebuild(tree, talk, teacher, Tables.All.Get<ChatCfg>().Str).Select(line => line.Content);
        }
    }

    public void Dispose()
    {
        _phone.Dispose();
        _server.Dispose();
    }
}
