using System.Numerics;
using Kelvarin.Engine;
using Kelvarin.Game;
using Kelvarin.Game.Pinball;
using Card = Kelvarin.Game.Pinball.Card;

namespace Kelvarin.Desktop.Tests;

/// <summary>Single situations on the real table, without a login.</summary>
public sealed class PinballTests : IDisposable
{
    readonly Phone _phone = new(logIn: false);

    public void Dispose() => _phone.Dispose();

    [Fact]
    public void A_hole_and_a_dialog_hold_a_ball_until_both_have_let_go()
    {
        var round = _phone.StartPinball();
        var (ball, dialog) = (round.Balls[0], round.Panel.Messages);
        Drop(ball, round.All<Blackhole>()[0]);
        dialog.DisplayBack();
        dialog.OnNoClick();
        Assert.True(ball is { IsFrozen: true, IsShown: false });

        // The hole's wait ends during the dialog, and the ball leaves it afterwards without being swallowed again.
        dialog.DisplayBack();
        _phone.Settle(200);
        Assert.True(ball is { IsFrozen: true, IsShown: true });
        dialog.OnNoClick();
        _phone.Settle(3);
        Assert.True(ball is { IsFrozen: false, Velocity.Z: > 10 });

        // A ball that hatches during a dialog waits too.
        Drop(ball, round.All<Incubator>()[0]);
        dialog.DisplayBack();
        _phone.Settle(200);
        Assert.Equal([true, true, true, true], round.Balls.Select(each => each.IsFrozen));
    }

    [Fact]
    public void The_first_end_counts_and_the_caller_hears_of_it_once()
    {
        var round = _phone.StartPinball();
        var results = new List<bool>();
        Manager.OnGameEnd = results.Add;
        round.Boss.Health = 1;
        Drop(round.Balls[0], round.Boss, new(0, 0, -2.1f));
        foreach (var ball in round.Balls.ToList()) ball.Kill();
        Assert.Equal((MsgboxShowType.Win, round.Boss.Cfg.Reward, 0f),
            (round.Panel.Messages.ShowType, round.Gold, _phone.World.Clock.Scale));

        round.Panel.Messages.OnYesClick();
        round.Panel.Messages.OnYesClick();
        Assert.Equal([true], results);
        _phone.StartPinball();
        Assert.Null(Manager.OnGameEnd);
    }

    [Fact]
    public void Balls_and_boss_wait_while_the_player_looks_away()
    {
        var round = _phone.StartPinball(boss: 3);
        var ball = round.Balls[0];
        ball.BlinkTo(round.ManagerCfg.ResetPoint);
        _phone.Feed(InputEvent.FocusLost);
        var position = ball.Position;
        _phone.Settle(400);
        Assert.Equal((position, Ball.NormalRadius), (ball.Position, ball.Radius));

        _phone.Feed(InputEvent.KeyDown(Key.Enter), InputEvent.KeyUp(Key.Enter));
        _phone.Settle(5);
        Assert.NotEqual(position, ball.Position);

        // The end of a round holds the game by itself, and needs no pause over its dialog.
        foreach (var each in round.Balls.ToList()) each.Kill();
        _phone.Feed(InputEvent.FocusLost);
        _phone.Feed(InputEvent.FocusGained);
        Assert.Equal(0, _phone.World.Clock.Scale);
        _phone.Feed(InputEvent.KeyDown(Key.Enter), InputEvent.KeyUp(Key.Enter));
        _phone.Frame();
        Assert.Equal((false, 1f), (round.IsOver, _phone.World.Clock.Scale));
    }

    [Fact]
    public void Without_a_login_a_revival_is_free_and_brings_one_ball()
    {
        var round = _phone.StartPinball();
        foreach (var ball in round.Balls.ToList())
        {
            Assert.False(round.IsOver);
            Drop(ball, round.All<ExitArea>()[0]);
        }
        Assert.Equal(MsgboxShowType.Continue, round.Panel.Messages.ShowType);
        round.Panel.Messages.OnYesClick();
        _phone.Settle();
        Assert.True(round is { IsOver: false, Balls.Count: 1, StartKicker.HasBall: true });
    }

    [Fact]
    public void A_set_of_cards_rises_again_when_all_three_are_hit_at_once()
    {
        var round = _phone.StartPinball();
        var cards = round.All<Card>()[..3];
        foreach (var (card, ball) in cards.Zip(round.Balls))
        {
            ball.BlinkTo(card.Transform.Position - card.Transform.Forward);
            ball.Velocity = card.Transform.Forward * 20;
        }
        _phone.Settle(8);
        Assert.DoesNotContain(cards, card => card.State == CardState.Standing);
        round.Pause(showBalls: true);
        _phone.Settle(150);
        Assert.All(cards, card => Assert.Equal(CardState.Standing, card.State));
    }

    [Fact]
    public void A_kicker_kicks_once_and_a_reset_does_not_use_it_up()
    {
        var round = _phone.StartPinball();
        var (kicker, ball) = (round.All<Kicker>()[0], round.Balls[0]);
        foreach (var other in round.Balls[1..]) other.Kill();
        Drop(ball, kicker);
        round.ResetBalls();
        Assert.Equal(round.ManagerCfg.ResetPoint, ball.Position);
        _phone.Frame();

        Drop(ball, kicker);
        _phone.Settle(152);
        Assert.True(ball.Velocity.Z > 20);

        Drop(ball, kicker);
        _phone.Settle();
        Assert.True(round.IsOver);
    }

    [Fact]
    public void A_flipper_moves_in_the_frame_of_its_key_unless_it_is_paralysed()
    {
        var round = _phone.StartPinball();
        var (left, right) = (round.LeftFlipper.Transform, round.RightFlipper.Transform);
        var (leftRest, rightRest) = (left.Right, right.Right);
        round.Boss.Attack();
        _phone.Feed(InputEvent.KeyDown(Key.Left), InputEvent.KeyDown(Key.Right));
        Assert.Equal((true, false), (left.Right == leftRest, right.Right == rightRest));
        _phone.Settle(200);
        Assert.True(left.Right.Z > 0);
    }

    [Fact]
    public void A_boss_that_is_left_alone_resizes_the_balls_for_a_while()
    {
        var round = _phone.StartPinball(boss: 3);
        _phone.Settle(330);
        Assert.All(round.Balls, ball => Assert.InRange(ball.Radius, 0.3f, 0.4f));

        // A ball comes back from the pool at its normal size.
        round.Balls[0].Kill();
        Assert.Equal(Ball.NormalRadius, round.AllocBall().Radius);
        round.Pause(showBalls: true);
        _phone.Settle(330);
        Assert.All(round.Balls, ball => Assert.Equal(Ball.NormalRadius, ball.Radius));
    }

    [Fact]
    public void Leaving_while_every_piece_is_busy_leaves_nothing_behind()
    {
        var round = _phone.StartPinball(boss: 2);
        TablePiece[] pieces =
            [round.All<Kicker>()[0], round.All<Wormhole>()[0], round.All<Blackhole>()[0], round.All<Incubator>()[0], round.All<Candy>()[0]];
        foreach (var piece in pieces) Drop(round.AllocBall(), piece);
        var balls = round.Balls.ToList();
        round.Boss.Attack();
        round.StartKicker.OnPush();
        round.Panel.Messages.DisplayBack();
        round.Panel.Messages.OnYesClick();
        _phone.Until(() => Manager.Instance is null);
        _phone.Settle(400);

        var world = _phone.World;
        Assert.Equal((1, 0.02f, 0), (world.Clock.Scale, world.Clock.FixedStep, world.Part<Physics3D>().Gravity.Z));
        Assert.All(balls, ball => Assert.Null(ball.Live()));
    }

    /// <summary>Puts the ball on a piece and runs the frame in which the piece notices.</summary>
    void Drop(Ball ball, Component piece, Vector3 offset = default)
    {
        ball.BlinkTo(piece.Transform.Position + offset);
        ball.Velocity = default;
        _phone.Frame();
    }
}
