using System.Text.Json;
using Kelvarin.Battles;
using Kelvarin.Game;
using Kelvarin.Rules;
using Logics.Gates;
using NetMsg.Map;
using Script.AOT.JsonFormatters;

namespace Kelvarin.Tests;

/// <summary>Searches, travels and wins through the client's models and compares the result with a new login.</summary>
public sealed class MapTests : IDisposable
{
    const string Account = "scout";

    readonly TestServer _server = new();
    readonly HeadlessClient _phone = new();

    static Player Me => HeadlessClient.Player;
    static MapInfo Info => Me.Map.Info!;
    static T Table<T>() where T : class => Tables.All.Get<T>();

    void LogIn()
    {
        HeadlessClient.LogOut(_server);
        HeadlessClient.LogIn(Account, (LoginSuccess)_server.SignIn(Account, "geheim"), Account);
        HeadlessClient.Wait(Me.Map.CheckSynchronized);
        HeadlessClient.Wait(() => Me.Dragons.CheckDragonSynchronized());
        HeadlessClient.Wait(Me.Food.GetFoodInfoAsync);
        HeadlessClient.Wait(Me.Map.GetQuestAsync);
    }

    static void Sync() => HeadlessClient.Wait(async CoroutineTask () => await Gate.SendAsync(new NetMsg.Player.GetPayFlagsQ()));

    static string Everything()
    {
        Sync();
        var quest = HeadlessClient.Wait(Me.Map.GetQuestAsync);
        object[] all =
        [
            Me.Gold, Me.Diamond, Me.Stamina, Info, quest.Dragons, quest.State.Data,
            Me.Dragons.DragonDict.Values.Select(dragon => dragon.ToMessage()),
            HeadlessClient.Wait(Me.Food.GetFoodInfoAsync).Values.OrderBy(food => food.CfgId),
            HeadlessClient.Wait(Me.Hatch.GetEggsAsync).Values,
        ];
        return JsonSerializer.Serialize(all, new JsonSerializerOptions { IncludeFields = true });
    }

    /// <summary>What the fight does with a target, the characters of its fighters included.</summary>
    static void Win(TargetInfo target)
    {
        Info.Targets.Remove(target);
        Gate.Send(new FightWithTargetQ(target.Id));
        var monster = Table<MonsterCfgs>()[target.Id]!;
        var reward = new FightReward(monster, target.Reward);
        for (var pos = FighterPos.Left; pos <= FighterPos.Right; pos++)
        {
            if (Me.Map.GetFighter((int)pos) is not { } dragon) continue;
            int needExp = Table<DragonExpCfgs>()[dragon.Level]!.NeedExp;
            reward.Apply(Table<CharacterCfgs>()[dragon.CharacterId]!, pos, monster, Info.Fighters, needExp);
        }
        Me.Map.GetReward(reward);
    }

    [Fact]
    public void A_new_login_shows_what_the_player_won()
    {
        _server.Register(Account, "geheim");
        LogIn();
        foreach (int kind in (int[])[1, 2]) _server.Command($"adddragon {Account} {kind} 5");
        LogIn();
        Assert.Equal([0, 1, 0], Info.Fighters);
        Me.Map.PutOnFighter(1, 0);
        Me.Map.PutOnFighter(0, 2);
        Me.Map.PutOnFighter(2, 3);
        Me.Map.UpdateLocationReq(new(121.5f, 31.2f));

        var search = Table<MapCfg>().GetSearchInfo(1);
        Me.CheckDeductStamina(Table<MapCfg>().SearchPrice);
        Me.Map.SearchReq([.. search.SearchIds.Select((id, i) => new TargetInfo(id, 121.51f, 31.2f, (TargetReward)(i % 4)))]);
        Assert.Equal(search.SearchNums, Info.Targets.Count);

        Me.ModifyGold(-Table<MapCfg>().GetRoamPrice(953));
        Me.Map.ConfirmRoam(Info.Targets[0].Id, Gate.ServerTime + Table<MapCfg>().GetRoamTime(953), 953);
        var (travelling, arrival) = (Everything(), Info.RoamTimeStamp);
        LogIn();
        // The server sets out when it hears of it, which may fall into a later second.
        Assert.InRange(Info.RoamTimeStamp, arrival, arrival + 10);
        Info.RoamTimeStamp = arrival;
        Assert.Equal(travelling, Everything());

        // The next search leaves the trip's monster where it is.
        var paid = Info.Targets[0];
        Me.CheckDeductStamina(Table<MapCfg>().SearchPrice);
        Me.Map.SearchReq([.. search.SearchIds.Select(id => new TargetInfo(id, 121.49f, 31.2f, TargetReward.None))]);
        Assert.Equal((search.SearchNums, paid), (Info.Targets.Count, Info.TripTarget));
        string searched = Everything();
        LogIn();
        Info.RoamTimeStamp = arrival;
        Assert.Equal(searched, Everything());

        Me.Map.CancelRoamReq();
        foreach (var target in Info.Targets.ToArray()) Win(target);
        Assert.Equal(DailyQuestState.Completed, HeadlessClient.Wait(Me.Map.GetQuestStateAsync));
        Me.Map.GetQuestReward();
        Me.Map.GetQuestReward();
        string won = Everything();
        LogIn();
        Assert.Equal(won, Everything());
        Assert.Equal(DailyQuestState.Rewarded, HeadlessClient.Wait(Me.Map.GetQuestStateAsync));
    }

    [Fact]
    public void A_trip_of_an_older_save_ends_if_its_monster_is_gone()
    {
        _server.Register(Account, "geheim");
        LogIn();
        Me.Map.SearchReq([new(2, 121.5f, 31.2f, TargetReward.None)]);
        Me.Map.ConfirmRoam(2, Gate.ServerTime + 30, 1000);
        Sync();
        long id = Me.PlayerId;
        _server.Run(() =>
        {
            var map = _server.Services.World.FindPlayer(id)!.Get<Kelvarin.Server.PlayerMap>();
            Assert.Equal(2, map.TripTarget);
            map.Targets.Clear();
        });
        LogIn();
        Assert.Equal((0, 0), (Info.CurrentTarget, Info.RoamTimeStamp));
    }

    [Fact]
    public void The_server_pays_once_for_a_started_fight_and_no_more_than_the_tables_allow()
    {
        _server.Register(Account, "geheim");
        LogIn();
        int gold = Me.Gold, diamonds = Me.Diamond;
        int monster = Table<MapCfg>().GetSearchInfo(1).SearchIds[0];
        var greedy = new GetMonsterRewardQ(
            monster, int.MaxValue, [new(1, int.MaxValue), new(1, 7)], MonsterExtraRawardType.Diamond, 0, int.MaxValue);
        var most = new FightReward(Table<MonsterCfgs>()[monster]!, TargetReward.Diamond);
        var target = new TargetInfo(monster, 0, 0, TargetReward.Diamond);

        // A reward without a fight, a fight with a monster that isn't there, and the last one of a lost connection.
        Gate.Send(greedy);
        Gate.Send(new FightWithTargetQ(monster));
        Gate.Send(greedy);
        Gate.Send(new RoamToTargetQ(monster, 100));
        Gate.Send(new SearchQ([target, target, new(99, 0, 0, TargetReward.Egg), new(monster + 1, float.NaN, 0, TargetReward.Egg)]));
        Gate.Send(new RoamToTargetQ(monster, -1_000_000));
        Gate.Send(new FightWithTargetQ(monster));
        LogIn();
        Assert.Equal((gold, diamonds, 0), (Me.Gold, Me.Diamond, Info.Targets.Count));
        Gate.Send(greedy);

        Gate.Send(new SearchQ([target]));
        Gate.Send(new FightWithTargetQ(monster));
        Gate.Send(greedy);
        Gate.Send(greedy);
        foreach (var (slot, dragon) in ((int, int)[])[(1, 0), (0, 1), (0, 9), (7, 1)]) Gate.Send(new SelectFighterQ(slot, dragon));
        Gate.Send(new FighterLeaveQ(FighterPos.Centre));
        Gate.Send(new GetDiaryQuestRewardQ());
        Sync();
        LogIn();
        // A character may add up to 30 % gold and one diamond.
        Assert.InRange(Me.Gold, gold + most.Gold, gold + most.Gold * 13 / 10);
        Assert.InRange(Me.Diamond, diamonds + most.Extra.Number, diamonds + most.Extra.Number + 1);
        Assert.InRange(Me.Dragons.GetDragon(1)!.NowExp, most.Exp, most.Exp + 10);
        Assert.Equal([0, 1, 0], Info.Fighters);
    }

    /// <summary>It is on no map, and the game may end before it reports the guides of the first fight as done.</summary>
    [Fact]
    public void The_tutorials_monster_pays_once()
    {
        _server.Register(Account, "geheim");
        LogIn();
        var (gold, monster) = (Me.Gold, Table<MonsterCfgs>()[Table<MapCfg>().GuideMonsterId]!);
        for (int i = 0; i < 20; i++)
        {
            Gate.Send(new FightWithTargetQ(monster.Id));
            Gate.Send(new GetMonsterRewardQ(monster.Id, monster.Reward.Gold, [], MonsterExtraRawardType.None, 0, 0));
        }
        Sync();
        LogIn();
        Assert.Equal(gold + monster.Reward.Gold, Me.Gold);
        Assert.True(Me.Guides[GuideNameEnum.ClickMap] && Me.Guides[GuideNameEnum.EnterMap] && Me.Guides[GuideNameEnum.FirstWin]);
    }

    public void Dispose()
    {
        _phone.Dispose();
        _server.Dispose();
    }
}
