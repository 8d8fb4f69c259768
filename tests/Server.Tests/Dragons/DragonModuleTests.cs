using System.Text.Json;
using Kelvarin.Server;
using NetMsg.App;
using NetMsg.Card;
using NetMsg.Dragon;
using NetMsg.Equip;
using NetMsg.Food;
using NetMsg.Hatch;
using NetMsg.Player;
using NetWorkMsg;
using Script.AOT.JsonFormatters;

namespace Kelvarin.Tests;

public sealed class DragonModuleTests : IDisposable
{
    const int FirstDragon = 1, UnknownEgg = 1, IceEgg = 2, FireEgg = 3;

    readonly TestServer _server = new();
    RawClient _client;

    public DragonModuleTests() => _client = _server.LogInNewPlayer("keeper");

    LoginInfoP LogInAgain()
    {
        _client.Dispose();
        var ticket = (LoginSuccess)_server.SignIn("keeper", "geheim");
        _client = new RawClient(ticket.Server!);
        _client.LogIn("keeper", ticket);
        return _client.Read<LoginInfoP>();
    }

    List<DragonInfo> Dragons => _client.Request(new GetDragonsQ()).Dragons;

    string Possessions()
    {
        Assert.NotEmpty(Dragons);
        var login = LogInAgain();
        object[] all =
        [
            login.Gold, login.Diamond, login.DataExp, login.Apps.Apps, Dragons, _client.Request(new GetEquipBagQ()),
            _client.Request(new GetFoodInfoQ()), _client.Request(new GetHatchInfoQ()), _client.Request(new GetHatchEggInfoQ(FireEgg)),
        ];
        return JsonSerializer.Serialize(all, new JsonSerializerOptions { IncludeFields = true });
    }

    static int[] OwnersOf(LoginInfoP login, AppType type) =>
        [.. login.Apps.Apps.Where(app => app.CfgId == (int)type).Select(app => app.Extra!.Id)];

    [Fact]
    public void A_login_restores_the_app_of_an_egg_or_dragon_that_the_client_did_not_install()
    {
        Assert.Equal(HatchResult.Success, _client.Request(new HatchQ(FireEgg)).Result);
        Assert.Equal([FireEgg], OwnersOf(LogInAgain(), AppType.Hatch));

        _client.Send(new SpeedUpQ(FireEgg));
        _client.Send(new SmashEggQ(FireEgg));
        var born = _client.Read<NewDragonP>().Info;
        _server.Restart();
        var login = LogInAgain();
        Assert.Equal([FirstDragon, born.DragonId], OwnersOf(login, AppType.Breed));
        Assert.Empty(OwnersOf(login, AppType.Hatch));
    }

    /// <summary>Its bases lack the bonuses of the piece that it consumed, and it wears another one.</summary>
    [Fact]
    public void An_evolved_dragon_of_an_older_save_keeps_its_strength_at_the_next_level()
    {
        _client.Send(new PutEquipOnQ(FirstDragon, 1));
        _server.Command($"experience keeper {FirstDragon} 50");
        var young = Assert.Single(Dragons);
        var world = _server.Services.World;
        long id = LogInAgain().PlayerId;
        _server.Run(() =>
        {
            var old = world.FindPlayer(id)!.Get<PlayerDragons>().Dragons[0];
            (old.HpMax, old.Attack) = (old.HpMax + 475, old.Attack + 60);
        });
        _server.Restart();
        LogInAgain();
        LogInAgain();
        _client.Send(new DragonUpgradeQ(FirstDragon));
        var dragon = Assert.Single(Dragons);
        Assert.Equal((2, young.HpBase + 475, young.AttackBase + 60), (dragon.Level, dragon.HpBase, dragon.AttackBase));
        Assert.InRange(dragon.HpMax, young.HpMax + 475 + 1, young.HpMax + 475 + 50);
        Assert.InRange(dragon.Attack, young.Attack + 60 + 1, young.Attack + 60 + 20);
    }

    [Fact]
    public void Requests_that_do_not_meet_their_conditions_change_nothing()
    {
        // Another player has dragons, pieces and eggs with the ids that this one lacks.
        using var other = _server.LogInNewPlayer("other");
        foreach (string command in (string[])["adddragon other 3 20", "addpiece other 1 9", "give other Egg 5 2"]) _server.Command(command);
        _client.Request(new HatchQ(FireEgg));
        _client.Send(new PutEquipOnQ(FirstDragon, 1));
        string before = Possessions();

        IIdPackable[] requests =
        [
            new UnInstallDragonQ(FirstDragon), new UnInstallDragonQ(2), new DragonFuseQ(FirstDragon, FirstDragon), new DragonFuseQ(1, 2),
            new DragonUpgradeQ(FirstDragon), new DragonEvolutionQ(FirstDragon, 1), new DragonBreakQ(FirstDragon), new EatFoodQ(2, 1),
            new EatFoodQ(FirstDragon, 999), new UpdateHpQ(FirstDragon, int.MaxValue), new ModifyNameQ(2, "偷来的"),
            new PutEquipOnQ(FirstDragon, 3), new PutEquipOnQ(FirstDragon, 1), new PutEquipOnQ(2, 2), new UnwieldEquipQ(2),
            new UpgradeQ(1), new UpgradeQ(3), new DragonEquipUpgradeQ(2), new ResolveQ(1), new ResolveQ(3), new DragonEquipResolveQ(2),
            new IdentifyQ(IceEgg), new IdentifyQ(4), new AnalyzeQ(UnknownEgg), new AnalyzeQ(FireEgg), new SellQ(FireEgg), new SellQ(4),
            new HatchQ(UnknownEgg), new HatchQ(FireEgg), new SacrificeQ(4, FireEgg, IceEgg), new SacrificeQ(0, FireEgg, FireEgg),
            new SacrificeQ(0, IceEgg, UnknownEgg), new SpeedUpQ(IceEgg), new SmashEggQ(FireEgg), new SmashEggQ(IceEgg),
            new InstallQ((int)AppType.Breed, new(2, 3)), new InstallQ((int)AppType.Hatch, new(IceEgg, 2)),
        ];
        foreach (var request in requests) _client.Send(request);
        Assert.Equal(before, Possessions());
    }

    [Fact]
    public void Evolving_and_breaking_each_give_a_card_of_their_own_however_often_they_are_requested()
    {
        foreach (string command in (string[])["adddragon keeper 1 10", "addpiece keeper 1 10", "friendship keeper 2 100"])
            _server.Command(command);
        _client.Send(new PutEquipOnQ(2, 3));
        for (int i = 0; i < 2; i++)
        {
            _client.Send(new DragonEvolutionQ(2, 3));
            _client.Send(new DragonBreakQ(2));
        }
        _client.Send(new GetAdSpeedTimesQ());
        List<int> cards = [];
        for (var message = _client.Read(); message is not GetAdSpeedTimesP; message = _client.Read())
            if (message is NoticeNewMailableCardP notice) cards.Add(notice.Card.CfgId);
        Assert.Equal(2, cards.Count);
        Assert.Distinct(cards);
        Assert.Equal(5, LogInAgain().Apps.Apps.Last(app => app.CfgId == (int)AppType.Breed).Extra!.CfgId);
    }

    [Fact]
    public void A_worn_piece_leaves_no_trace_once_it_has_been_upgraded_and_resolved()
    {
        var bare = Dragons[0];
        _client.Send(new PutEquipOnQ(FirstDragon, 2));
        var gains = _client.Request(new DragonEquipUpgradeQ(FirstDragon)).Info!.Value;
        Assert.Equal((bare.HpMax + 2 * gains.Health, bare.StormDef + 2 * gains.StormDef), (Dragons[0].HpMax, Dragons[0].StormDef));
        _client.Send(new DragonEquipResolveQ(FirstDragon));
        Assert.Equivalent(bare, Dragons[0]);
    }

    [Fact]
    public void Dragons_heal_while_the_player_is_away_but_not_by_logging_in_again()
    {
        _client.Send(new UpdateHpQ(FirstDragon, 0));
        Assert.Equal(1, Dragons[0].Hp);
        LogInAgain();
        Assert.Equal(1, Dragons[0].Hp);

        _server.Restart();
        _server.Clock.Advance(TimeSpan.FromHours(1));
        LogInAgain();
        Assert.Equal(Dragons[0].HpMax, Dragons[0].Hp);
    }

    public void Dispose()
    {
        _client.Dispose();
        _server.Dispose();
    }
}
