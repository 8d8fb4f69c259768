using Kelvarin.Battles;
using Kelvarin.Data;
using Kelvarin.Game;
using Kelvarin.Rules;
using Kelvarin.Tests;
using NetMsg.CardBattle;
using Script.UI.CardBattle.Renderers;

namespace Kelvarin.Desktop.Tests;

public sealed class BattleSceneTests : IDisposable
{
    readonly Phone _phone = new();

    public void Dispose() => _phone.Dispose();

    /// <summary>A battle without the opening pick, in which each side holds the first four cards of its deck.</summary>
    BattleTable Start(int seed, bool isFirst, Action<BattleInitData>? prepare = null) => new(_phone, seed, isFirst, setup =>
    {
        prepare?.Invoke(setup);
        setup.NoPickState = true;
        foreach (var fighter in setup.Fighters) (fighter.Hands, fighter.Decks) = (fighter.Decks[..4], fighter.Decks[4..]);
    });

    [Fact, Trait("soak", "battle-scene")]
    public void With_all_cards_the_queue_drains_and_the_views_equal_the_rules()
    {
        var unplayed = Tables.Battle.Cards.Table.Where(card => !card.IsFiller).Select(card => card.Id).ToHashSet();
        for (int battle = 0; unplayed.Count > 0 || battle < Soak.Count(0, 300); battle++)
        {
            Assert.True(unplayed.Count == 0 || battle < 30, $"never played: {string.Join(' ', unplayed)}");
            var table = Start(Soak.Seed + battle, isFirst: battle % 2 == 0, setup =>
            {
                var viewer = setup.Fighters[0];
                viewer.Decks = [.. unplayed.Concat(viewer.Decks).Take(viewer.Decks.Count)];
                foreach (var fighter in setup.Fighters) fighter.InitStamina = fighter.StaminaUnLocked = 4 + battle % 7;
            });
            table.PlayToEnd();
            unplayed.ExceptWith(table.Played);
        }
    }

    [Fact]
    public void A_player_who_does_nothing_sees_true_clocks_and_an_end()
    {
        var table = new BattleTable(_phone, 1, isFirst: true, setup => setup.RoundLimit = 3);
        table.Until(() => table.Screen.RenderAction is RenderBeginChose);
        Assert.InRange(table.Screen.SecondsLeft, 20, table.Agent.InitData.PickDuration - 1);

        table.AwaitTurn();
        table.AssertViewsEqualRules();
        table.Until(() => !table.IsViewersTurn);
        Assert.InRange(table.Screen.SecondsLeft, 0, 0.1);
        table.Until(() => table.Screen.IsOver, seconds: 200);
    }

    [Fact]
    public void A_full_board_fights_faster_and_giving_up_shows_the_end_at_once()
    {
        int[] board = [19, 19, 60, 19, 19, 19, 47, 47, 47, 47, 47, 47];
        var table = Start(4, isFirst: true, setup =>
        {
            setup.Round = 2;
            setup.Fields = [.. board.Index().Select(field => new FieldInitData { FieldId = field.Index, SkinId = field.Item })];
        });
        table.AwaitTurn();
        table.Agent.Handle(new EndTurn(table.Agent.ViewTargetId));
        int frames = 0;
        for (; table.Screen.RenderAction is not RenderAutoFightFinished; frames++) _phone.Frame(1 / 60.0);
        Assert.InRange(frames, 5 * 60, 7 * 60);

        long viewer = table.Agent.ViewTargetId;
        table.Until(() => table.Screen.RenderAction is RenderTurnStart start && start.PlayerId == viewer);
        Assert.Equal(1, table.Screen.Tempo);
        table.Agent.Handle(new Surrender(viewer));
        table.Frame();
        Assert.True(table.Screen.IsOver);
        // The banner of the turn goes on behind the end panel, and may not switch the controls on.
        for (int i = 0; i < 100; i++) table.Frame();
        Assert.DoesNotContain(table.Seat.Operators, control => control is EndTurnOprator { CanOperate: true });
    }

    [Fact]
    public void A_skills_caption_makes_way_for_the_opponents_next_card()
    {
        var table = Start(1, isFirst: true);
        table.AwaitTurn();
        var caption = CanvasHelper.Instanse!.Object.GetInChildren<SkillCaption>()!;
        caption.Display("怒焰公牛", Color.White, "攻击+1");
        var opponent = table.Agent.GetEnemy(table.Agent.ViewTargetId);
        table.Screen.Render(new RenderPlayCard(opponent.PlayerId, opponent.FieldOffset, SkinId: 33));
        for (int i = 0; i < 10; i++) table.Frame();
        Assert.IsType<RenderPlayCard>(table.Screen.RenderAction);
        Assert.False(caption.IsVisible);
    }

    [Fact]
    public void Events_that_fail_hang_or_complete_twice_do_not_stop_the_battle()
    {
        _phone.ExpectedError = "";
        var table = Start(2, isFirst: true, setup => setup.Fields = [new() { FieldId = 0, SkinId = 53 }, new() { FieldId = 2 }]);
        table.AwaitTurn();
        var finished = table.Screen.RenderAction!;

        // Events that the rules never made, so that the screen has something to repair.
        foreach (long playerId in table.Screen.Fighters.Keys)
        {
            table.Screen.Render(new RenderDrawCard(playerId, [33], true));
            table.Screen.Render(new RenderCrystalResonance(playerId, [1]));
            table.Screen.Render(new RenderUnLockedStaminaModify(playerId, 2));
            table.Screen.Render(new RenderStaminaModify(playerId, -2));
        }
        table.Screen.Render(new RenderMoveCard(0, 1));
        table.Screen.Render(new RenderMoveCard(0, 99));
        table.Screen.Render(new RenderBuffTrigger(null!, []));
        var hanging = new Hanging();
        table.Screen.Render(hanging);
        table.Until(() => table.Screen.RenderAction == hanging, seconds: 15);
        table.Agent.OnRenderComplete(finished);
        Assert.False(table.Screen.IsIdle);
        table.Until(() => table.Screen.IsIdle, BattleRenderer.EventTimeout + 1);
        table.Frame();

        _phone.ExpectedError = null;
        table.PlayToEnd();
    }

    [Fact]
    public void A_lost_connection_stops_the_battle_and_its_timers()
    {
        var table = Start(3, isFirst: true);
        table.AwaitTurn();
        table.Agent.Handle(new EndTurn(table.Agent.ViewTargetId));
        Logics.Gates.Gate.OnLost();
        table.Frame();
        ulong state = table.Agent.Server.StateHash;
        for (int i = 0; i < 100; i++) _phone.Frame(1);
        Assert.Equal(state, table.Agent.Server.StateHash);
        Assert.False(table.Screen.IsOver);
    }

    sealed class Hanging : IRenderable
    {
        public void Rendering(IRenderer renderer) { }
    }
}
