using Kelvarin.Battles;
using Kelvarin.Rules;
using Kelvarin.Server;
using NetMsg.Gate;
using NetMsg.Player;
using Script.AOT.JsonFormatters;

namespace Kelvarin.Tests;

public sealed class SettingsTests : IDisposable
{
    readonly TestServer _server = new();

    public void Dispose() => _server.Dispose();

    [Theory]
    [InlineData(Sex.Male, 1)]
    [InlineData(Sex.Female, 2)]
    public void A_new_player_wears_the_head_of_the_chosen_figure(Sex sex, int head)
    {
        _server.Register("newcomer", "geheim");
        var ticket = (LoginSuccess)_server.SignIn("newcomer", "geheim");
        using var client = new RawClient(ticket.Server!);
        client.LogIn("newcomer", ticket);
        client.Request(new CreateQ("newcomer", "小灯", sex));
        long id = client.Read<LoginInfoP>().PlayerId;

        var card = client.Request(new GetPlayerDynamicQ(new((int)PlayerDynamicTag.Head), id)).Dynamics[0];
        Assert.Equal([head], card.Numerics);
    }

    [Fact]
    public void Invented_players_wear_the_face_of_no_character()
    {
        var characters = Tables.All.Get<NpcCfgs>().Npcs.Values.Select(npc => npc.Head);
        Assert.Empty(Bots.All.Select(bot => bot.Head).Concat(Rival.All.Select(rival => rival.Head)).Intersect(characters));
    }
}
