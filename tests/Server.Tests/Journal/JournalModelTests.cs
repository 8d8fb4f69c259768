using Kelvarin.Game;
using Logics.Gates;
using NetMsg.Journal;
using Script.AOT.JsonFormatters;
using static Kelvarin.Tests.HeadlessClient;

namespace Kelvarin.Tests;

/// <summary>The client's diaries against the real server: whatever it books, the next login must show the same.</summary>
public sealed class JournalModelTests : IDisposable
{
    const string Name = "reader";

    readonly TestServer _server = new();
    readonly HeadlessClient _phone = new();

    public JournalModelTests()
    {
        _server.Register(Name, "geheim");
        LogIn(Name, (LoginSuccess)_server.SignIn(Name, "geheim"), Name);
    }

    public void Dispose()
    {
        _phone.Dispose();
        _server.Dispose();
    }

    static Journal.Diary? Diary => Wait(() => Game.Player.Current.Journal.GetDiary(1));

    static string State() => Diary is { } diary
        ? $"{diary.Opened} {diary.Readed} {diary.Rewarded}, {Wait(Game.Player.Current.Card.GetDuelCoin)} coins"
        : "none";

    void AssertKept(string expected)
    {
        Assert.Equal(expected, State());
        LogOut(_server);
        LogIn(Name, (LoginSuccess)_server.SignIn(Name, "geheim"));
        Assert.Equal(expected, State());
    }

    [Fact]
    public void A_bought_diary_opens_at_all_its_places_and_can_be_read_again()
    {
        AssertKept("none");
        // Otherwise its reply may come after the command's push, and undo the deduction.
        Wait(Game.Player.Current.Card.GetDuelCoin);
        _server.Command($"duelcoins {Name} 130");
        Until(() => Wait(Game.Player.Current.Card.GetDuelCoin) == 130);
        Assert.True(Game.Player.Current.Card.CheckDeductDuelCoin(100));
        Game.Player.Current.Journal.BuyDiary(1);
        AssertKept("False False False, 30 coins");

        var chapter = Wait(() => Diary!.GetChapter(1));
        Assert.All(Enumerable.Range(1, 4), point => Assert.True(chapter.IsTransportOpened(point)));
        Assert.False(chapter.IsTransportOpened(5));

        Game.Player.Current.Journal.FinishDiary(1);
        AssertKept("True True False, 30 coins");
        Diary!.ReReadDiary();
        AssertKept("True False True, 30 coins");
    }

    [Fact]
    public void Characters_and_missions_that_the_server_pushes_last_until_the_diary_is_read_again()
    {
        AssertKept("none");
        _server.Command($"duelcoins {Name} 100");
        var journal = Game.Player.Current.Journal;
        journal.BuyDiary(1);
        foreach (int diary in (int[])[1, 9])
        {
            journal.Dispatch(new GetNpcsP(diary, [new(3, "diary_cat", 7, [2, 5])]), null);
            journal.Dispatch(new GetMissionP(diary, 2, [new(1, MissionStatus.Done), new(2, MissionStatus.Running)]), null);
        }
        var cat = Assert.Single(Diary!.Npcs).Value;
        Assert.Equal((3, "diary_cat", 7, true, false),
            (cat.NpcId, cat.DialogueTree, cat.DialogueNodeId, cat.Completed.Contains(5), cat.Completed.Contains(7)));
        Assert.Equal((2, MissionStatus.Done), (Diary!.Missions!.Main, Diary!.Missions.All[1].Status));
        Diary!.ReReadDiary();
        Assert.True(Diary!.Npcs.Count == 0 && Diary.Missions is null);
    }
}
