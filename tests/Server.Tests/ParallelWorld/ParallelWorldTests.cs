using Kelvarin.Game;
using Logics.Gates;
using NetMsg.App;
using NetMsg.ParallelWorld;
using Script.AOT.JsonFormatters;

namespace Kelvarin.Tests;

/// <summary>The client's model of the parallel world against the real server.</summary>
public sealed class ParallelWorldTests : IDisposable
{
    readonly TestServer _server = new();
    readonly HeadlessClient _phone = new();

    public ParallelWorldTests()
    {
        _server.Register("ann1", "geheim");
        LogIn("ann1");
    }

    static ParallelWorld Model => HeadlessClient.Player.ParallelWorld;

    void LogIn(string? newName = null)
    {
        HeadlessClient.LogOut(_server);
        HeadlessClient.LogIn("ann1", (LoginSuccess)_server.SignIn("ann1", "geheim"), newName);
    }

    static (ParallelWorldState, int, int, int) Load()
    {
        var world = HeadlessClient.Wait(Model.GetParallelWorldAsync);
        return (world.State, world.CoolTime, world.ThemeTimes, world.MatchTimes);
    }

    static int CountEggs() => HeadlessClient.Wait(HeadlessClient.Player.Hatch.GetEggsAsync).Count;

    [Fact]
    public void Each_step_is_the_same_after_a_new_login()
    {
        int eggs = CountEggs();
        Check(ParallelWorldState.Reward);
        Assert.Equal(ChangeStateResult.Success, HeadlessClient.Wait(Model.SignInAsync));
        HeadlessClient.Until(() => CountEggs() == eggs + 1);
        Check(ParallelWorldState.Make);
        Model.ChangeThemeReq();
        Check(ParallelWorldState.Make);
        Assert.Equal(ChangeStateResult.Success, HeadlessClient.Wait(() => Model.SendDriftBottleAsync(0, "晚安")));
        Check(ParallelWorldState.WaitToMatch);
        _server.Command("bottlein ann1 -5");
        HeadlessClient.Until(() => Load().Item1 == ParallelWorldState.Match);
        Assert.NotEmpty(HeadlessClient.Wait(Model.GetDriftBottleAsync).Info!.Info);
        Check(ParallelWorldState.Match);
        Assert.Equal(ChangeStateResult.Success, HeadlessClient.Wait(Model.ChangeToRewardAsync));
        Check(ParallelWorldState.Reward);
        Assert.Equal(eggs + 1, CountEggs());

        void Check(ParallelWorldState state)
        {
            var before = Load();
            Assert.Equal(state, before.Item1);
            LogIn();
            var after = Load();
            // The client sets the end of a wait when the reply arrives, which may be in another second.
            Assert.InRange(before.Item2 - after.Item2, -1, 1);
            Assert.Equal(before with { Item2 = 0 }, after with { Item2 = 0 });
        }
    }

    [Fact]
    public void A_refused_step_changes_nothing_and_shows_the_true_state()
    {
        Load();
        Model.State = ParallelWorldState.Make;
        Assert.Equal(ChangeStateResult.StateError, HeadlessClient.Wait(() => Model.SendDriftBottleAsync(0, "晚安")));
        Assert.Equal(ParallelWorldState.Reward, Load().Item1);
        Assert.Equal(GetDriftBottleResult.StateError, HeadlessClient.Wait(Model.GetDriftBottleAsync).Result);
        Assert.Equal((ParallelWorldState.Reward, 0, 2, 3), Load());

        // Two taps on the eggs bring them once.
        int eggs = CountEggs();
        var second = Model.ChangeToConfirmAsync();
        HeadlessClient.Wait(Model.SignInAsync);
        HeadlessClient.Until(() => second.IsCompleted && Load().Item1 == ParallelWorldState.Make);
        Assert.Equal(eggs + 1, CountEggs());

        // The server keeps the limit of eggs too.
        _server.Command("give ann1 Egg 10 1");
        _server.Command("bottlestate ann1 Reward");
        Assert.Equal(ChangeStateResult.StateError, HeadlessClient.Wait(Model.SignInAsync));
    }

    [Fact]
    public void An_upgrade_of_the_app_adds_to_what_is_left()
    {
        foreach (string command in (string[])["app ann1 13", "phonelevel ann1 8", "give ann1 Gold 50000 0"]) _server.Command(command);
        LogIn();
        HeadlessClient.Wait(Model.SignInAsync);
        Model.ChangeThemeReq();
        var app = HeadlessClient.Player.AppSets.GetAppByCfgId((int)AppType.ParallelWorld)!;
        while (app.Level < 5) HeadlessClient.Wait(() => HeadlessClient.Player.AppSets.UpgradeAsync(app));
        Assert.Equal((ParallelWorldState.Make, 0, 3, 5), Load());
        LogIn();
        Assert.Equal((ParallelWorldState.Make, 0, 3, 5), Load());
    }

    [Fact]
    public void Players_read_each_others_bottles_and_never_their_own()
    {
        using var bob = _server.LogInNewPlayer("bob1");
        Assert.Equal(ChangeStateResult.Success, bob.Request(new ChangeToConfirmQ()).Result);
        Assert.Equal(ChangeStateResult.Success, bob.Request(new GetMatchRewardQ()).Result);
        Assert.Equal(ChangeStateResult.StateError, bob.Request(new SendDriftBottleQ(99, "晚安")).Result);
        Assert.Equal(ChangeStateResult.StateError, bob.Request(new SendDriftBottleQ(0, " \n")).Result);
        Assert.Equal(ChangeStateResult.Success, bob.Request(new SendDriftBottleQ(1, "<size=300>鲍勃的\n瓶子")).Result);

        Assert.Single(ReadAll("ann1"), "＜size=300>鲍勃的瓶子");
        Assert.DoesNotContain(ReadAll("bob1"), text => text.Contains("鲍勃"));

        List<string> ReadAll(string name)
        {
            List<string> texts = [];
            bool isOnline = false;
            for (int round = 0; round < 6; round++)
            {
                _server.Command($"bottlestate {name} Reward");
                if (name == "ann1")
                {
                    HeadlessClient.Wait(Model.SignInAsync);
                    _server.Command($"bottlestate {name} Match");
                    for (int i = 0; i < 3; i++) texts.Add(HeadlessClient.Wait(Model.GetDriftBottleAsync).Info!.Info);
                    continue;
                }
                bob.Request(new ChangeToConfirmQ());
                bob.Request(new GetMatchRewardQ());
                _server.Command($"bottlestate {name} Match");
                for (int i = 0; i < 3; i++)
                {
                    var bottle = bob.Request(new GetDriftBottleQ()).Info!;
                    texts.Add(bottle.Info);
                    // In the evening, the reader can call every sender.
                    _server.Run(() => isOnline = _server.Services.World.FindProfile(bottle.PlayerId)!.IsOnline);
                    Assert.True(isOnline, bottle.PlayerName);
                }
                Assert.Equal(GetDriftBottleResult.NoTimes, bob.Request(new GetDriftBottleQ()).Result);
            }
            return texts;
        }
    }

    [Fact]
    public void An_impossible_score_earns_neither_a_rank_nor_stamina()
    {
        _server.Command("stamina ann1 50");
        HeadlessClient.Until(() => HeadlessClient.Player.Stamina == 50);
        var record = HeadlessClient.Wait(Model.GetPopStarAsync);
        record.PassGame(1_000_000, hasReward: true);
        HeadlessClient.Until(() => HeadlessClient.Player.Stamina == 50);
        record.PassGame(15_000, hasReward: true);
        // The second one comes sooner than a level can be played.
        record.PassGame(20_000, hasReward: true);
        HeadlessClient.Until(() => HeadlessClient.Player.Stamina == 60);
        // Reported again later, the first one is no new level.
        _server.Clock.Advance(TimeSpan.FromSeconds(20));
        record.PassGame(15_000, hasReward: true);
        HeadlessClient.Until(() => HeadlessClient.Player.Stamina == 60);
        // A quick player's next one.
        _server.Clock.Advance(TimeSpan.FromSeconds(12));
        record.PassGame(20_000, hasReward: true);

        LogIn();
        Assert.Equal(70, HeadlessClient.Player.Stamina);
        record = HeadlessClient.Wait(Model.GetPopStarAsync);
        Assert.Equal(20_000, record.Score);
        var first = HeadlessClient.Wait(() => record.GetRangeRanks(0, 10));
        var second = HeadlessClient.Wait(() => record.GetRangeRanks(10, 10));
        var scores = first.Concat(second).Select(row => row!.Score).ToList();
        Assert.Equal(scores.OrderDescending(), scores);
        Assert.Equal(20, first.Concat(second).Select(row => row!.PlayerId).Distinct().Count());
        int rank = HeadlessClient.Wait(() => record.GetRank(0, 10)).Rank;
        Assert.Equal(20_000, HeadlessClient.Wait(() => record.GetRangeRanks(rank - 1, 1))[0]!.Score);

        record.WatchAd();
        Assert.Equal(0, record.AdTimes);
        Assert.Empty(HeadlessClient.Wait(() => record.GetRangeRanks(300, 10)));
    }

    public void Dispose()
    {
        _phone.Dispose();
        _server.Dispose();
    }
}
