using System.Numerics;
using Kelvarin.Engine;
using Kelvarin.Game;
using Kelvarin.Tests;
using NetMsg.CardBattle;

namespace Kelvarin.Desktop.Tests;

public sealed class BattleInputTests : IDisposable
{
    /// <summary>Cards whose skills aim at one card, two cards, rows, columns and free positions, on entry and in every turn.</summary>
    static readonly int[] Skilled = [4, 8, 12, 14, 17, 20, 27, 32, 34, 42, 57, 1];

    readonly Phone _phone = new();

    public void Dispose() => _phone.Dispose();

    [Fact, Trait("soak", "battle-input")]
    public void Hasty_input_across_deadlines_leaves_no_control_open_and_the_views_right()
    {
        HashSet<Type> leftOpen = [];
        for (int battle = 0; battle < Soak.Count(2, 100) || leftOpen.Count < 2; battle++)
        {
            Assert.True(battle < Soak.Count(20, 100), "the gestures never got as far as offering and aiming a skill");
            var random = new Random(Soak.Seed + battle);
            var table = new BattleTable(_phone, Soak.Seed + battle, isFirst: battle % 2 == 0, setup =>
            {
                (setup.PickDuration, setup.TurnDuration, setup.RoundLimit) = (6, 14, 12);
                setup.Fighters[0].Decks = [.. random.GetItems(Skilled, 10)];
                setup.Fighters[0].InitStamina = setup.Fighters[0].StaminaUnLocked = 7;
            });
            int checkedRound = 0;
            for (int gestures = 0; !table.Screen.IsOver; gestures++)
            {
                Assert.True(gestures < 20_000, "the battle doesn't end");
                MakeGesture(table, random);
                if (OpenControl(table.Screen) is { } open && random.Next(12) == 0)
                {
                    leftOpen.Add(open.GetType());
                    table.Until(() => !table.Screen.ViewTarget.IsInTurn || table.Screen.IsOver);
                }
                if (!table.Screen.ViewTarget.IsInTurn) AssertNothingIsOpen(table.Screen);
                if (table.Screen.Round == checkedRound || !table.IsViewersTurn || !IsAtRest(table.Screen)) continue;
                checkedRound = table.Screen.Round;
                table.AssertViewsEqualRules();
            }
            Assert.NotEqual(0, checkedRound);
        }
    }

    [Fact]
    public void An_emoji_that_does_not_exist_is_skipped()
    {
        var table = new BattleTable(_phone, 1, isFirst: true, setup => setup.NoPickState = true);
        table.AwaitTurn();
        foreach (int id in (int[])[-1, 99]) table.Agent.Handle(new SendEmoji(table.Screen.Enemy.PlayerId, id));
        table.Until(() => table.Screen.IsIdle, seconds: 1);
    }

    static bool IsAtRest(BattleRenderer screen) =>
        screen.IsIdle && !screen.ViewTarget.ActionPoint.IsModifying && !screen.Enemy.ActionPoint.IsModifying;

    static Operator? OpenControl(BattleRenderer screen) =>
        Array.Find<Operator>([screen.UseSkillOperator, screen.SkillSelectOprator], control => control.Object.IsActive);

    static void AssertNothingIsOpen(BattleRenderer screen)
    {
        Assert.Null(OpenControl(screen));
        Assert.Null(screen.BoardRenderer.DragAgent.HandCard);
        Assert.All(
            screen.BoardRenderer, field => Assert.True(field.State is FieldRenderer.StateType.None or FieldRenderer.StateType.Skill));
        Assert.All(screen.ViewTarget.Hands, card => Assert.Equal(1, card.Get<CanvasGroup>()!.Alpha));
    }

    /// <summary>A tap or a drag between two things that take input, sometimes held for a while or interrupted by the back key.</summary>
    void MakeGesture(BattleTable table, Random random)
    {
        var screen = table.Screen;
        var buttons = CardBattleManager.Current.Object.GetAllInChildren<Button>(onlyActive: true)
            .Where(button => button.Object.Name is not ("_endTrun" or "ReturnButton") || random.Next(40) == 0)
            .Where(button => button.Object.Name != "giveUp");
        Component[] fields = [.. screen.BoardRenderer];
        Component[] targets = [.. fields, .. screen.ViewTarget.Hands, .. screen.ViewTarget.Hands, .. buttons, .. buttons];
        var from = targets[random.Next(targets.Length)];
        var to = from is HandCardRenderer || random.Next(8) == 0 ? fields[random.Next(fields.Length)] : from;
        var (start, end) = (from.Transform.Position.AsVector2(), to.Transform.Position.AsVector2());
        foreach (var input in (InputEvent[])
        [
            InputEvent.Move(start),
            InputEvent.Press(start),
            InputEvent.Move(end),
            InputEvent.Release(end),
        ])
        {
            _phone.World.Input.Feed(input);
            if (random.Next(120) == 0) _phone.Feed(InputEvent.KeyDown(Key.Escape), InputEvent.KeyUp(Key.Escape));
            for (int frames = random.Next(30) == 0 ? 12 : 1; frames > 0; frames--) table.Frame();
            if (screen.IsOver) break;
        }
        _phone.World.Input.Feed(InputEvent.Cancel());
    }
}
