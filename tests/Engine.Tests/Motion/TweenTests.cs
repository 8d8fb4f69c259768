/*
 * Checks tweens made by code: their timing, callbacks, rounds, orders such as Rewind and Complete,
 * and the values they can move. xUnit creates the class anew for each test, so _rect and _diary
 * start fresh, and Write notes callbacks in the diary so their order can be compared. Time moves
 * only through Frames, 0.1 seconds a frame unless told otherwise. The first frame after a start or
 * an order to play takes no time, which is why many tests step one frame on its own before
 * counting.
 */
using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine.Tests;

public sealed class TweenTests : TestWorld
{
    readonly RectTransform _rect;
    readonly List<string> _diary = [];

    public TweenTests() : base(frame: 0.1)
    {
        _rect = NewRect();
    }

    static RectTransform NewRect() => new SceneObject("box").Add<RectTransform>();

    Action Write(string line) => () => _diary.Add(line);

    [Fact]
    public void A_tween_runs_from_its_first_frame_to_its_end_and_is_over()
    {
        var tween = _rect.MoveTo(new(100, 50), 1).Ease(Ease.Linear).Delay(0.2f)
            .OnStart(Write("start")).OnPlay(Write("play")).OnLoop(Write("round")).OnComplete(Write("end"));
        // Three frames are 0.2 seconds, exactly the delay: the tween has started but not moved.
        // Five more bring it halfway.
        Frames(3);
        Assert.Equal(Vector2.Zero, _rect.AnchoredPosition);
        Assert.Equal(["start", "play"], _diary);
        Frames(5);
        Assert.Equal(50, _rect.AnchoredPosition.X, 2);
        Assert.True(tween.IsPlaying && _rect.IsTweening && _rect.Object.IsTweening);
        Frames(6);
        Assert.Equal(new Vector2(100, 50), _rect.AnchoredPosition);
        // The last round is told as a round too, before the end.
        Assert.Equal(["start", "play", "round", "end"], _diary);
        Assert.False(tween.Exists || _rect.IsTweening);
    }

    [Fact]
    public void Without_a_duration_the_goal_is_reached_in_the_same_frame_also_in_a_chain()
    {
        // The second move is created in the first one's callback and must still finish within the
        // frame that is running.
        _rect.MoveXTo(5, 0).OnComplete(() => _rect.MoveYTo(6, 0).OnComplete(Write("end")));
        // A negative duration counts as none.
        _rect.ScaleTo(2, -1);
        Frames(1);
        Assert.Equal((new Vector2(5, 6), new Vector3(2)), (_rect.AnchoredPosition, _rect.LocalScale));
        Assert.Equal(["end"], _diary);

        int rounds = 0;
        void Again()
        {
            rounds++;
            _rect.MoveXTo(0, 0).OnComplete(Again);
        }
        // Each end begins the next tween without a duration, a chain that never ends. The engine
        // has to cut it off within a frame, or Frames would not return; the upper bound checks
        // that.
        Again();
        Frames(2);
        Assert.InRange(rounds, 2, 100);
    }

    /// <summary>
    /// Resizes a rect from the late hook, once per assignment: the field is cleared after use, so
    /// later frames leave the size alone.
    /// </summary>
    internal sealed class LateGrower : Component
    {
        public RectTransform? Grown;

        protected override void OnLateFrame()
        {
            Grown?.SizeTo(new(100, 300), 0);
            Grown = null;
        }
    }

    [Fact]
    public void What_a_late_hook_resizes_at_once_is_laid_out_in_the_same_frame()
    {
        // The group must not set the children's heights itself, or the tweened size would be
        // overwritten.
        _rect.Object.Add<VerticalLayoutGroup>().ChildControlHeight = false;
        var first = new SceneObject("first", _rect.Object).Add<RectTransform>();
        var second = new SceneObject("second", _rect.Object).Add<RectTransform>();
        var grower = _rect.Object.Add<LateGrower>();
        Frames(2);
        float before = second.LocalPosition.Y;
        grower.Grown = first;
        Frames(1);
        // The first child grows from 100 to 300, which pushes the second down by 200. Seeing it
        // after one frame proves that layout ran after the late hook.
        Assert.Equal(before - 200, second.LocalPosition.Y, 0.01);
    }

    [Fact]
    public void A_kept_tween_is_played_back_restarted_rewound_and_completed()
    {
        var tween = _rect.MoveYTo(100, 1).Ease(Ease.Linear).KeepAlive().Pause().OnPlay(Write("play")).OnComplete(Write("end"));
        Frames(3);
        Assert.Equal(0, _rect.AnchoredPosition.Y);
        tween.Play();
        Frames(20);
        Assert.True(tween.IsComplete && !tween.IsPlaying);
        tween.PlayBackwards();
        Frames(6);
        // Six frames after the order to go back are 0.5 seconds, from 100 down to 50. Play then
        // turns round where it is, and 0.3 seconds later it is at 80.
        Assert.Equal(50, _rect.AnchoredPosition.Y, 2);
        tween.Play();
        Frames(4);
        Assert.Equal(80, _rect.AnchoredPosition.Y, 2);
        tween.Rewind();
        Assert.Equal(0, _rect.AnchoredPosition.Y);
        // Rewind leaves no line here, and neither did creating the tween paused; each change to
        // playing left one.
        Assert.Equal(["play", "end", "play", "play"], _diary);

        tween.GoTo(0.3f);
        Assert.Equal(30, _rect.AnchoredPosition.Y, 2);
        // GoTo shows the value at once but does not set a rewound tween going.
        Frames(3);
        Assert.Equal(30, _rect.AnchoredPosition.Y, 2);
        _diary.Clear();
        tween.Complete();
        // Completing a tween that is already complete must not tell the end again.
        tween.Complete();
        Assert.Equal((100, 1), (_rect.AnchoredPosition.Y, _diary.Count(line => line == "end")));

        _rect.AnchoredPosition = new(0, 200);
        tween.Restart(fromHere: true);
        Frames(1);
        Assert.Equal(200, _rect.AnchoredPosition.Y);
        Frames(20);
        Assert.Equal(100, _rect.AnchoredPosition.Y);
        tween.Restart();
        Frames(1);
        // A plain Restart returns to the start taken by fromHere, 200, and not to the very first
        // one.
        Assert.Equal(200, _rect.AnchoredPosition.Y);
        _diary.Clear();
        tween.Complete(callbacks: false);
        Assert.Empty(_diary);
    }

    [Fact]
    public void Rounds_repeat_or_lead_back_and_an_endless_one_has_no_end()
    {
        _rect.MoveXTo(10, 0.5f).Ease(Ease.Linear).BackAndForth(4).OnLoop(Write("round")).OnComplete(Write("end"));
        Frames(1);
        Frames(8);
        // After 0.8 seconds the second round is 0.3 of 0.5 seconds old and leads back: 10 - 6 = 4.
        // Four rounds are two trips there and back, so it ends at 0.
        Assert.Equal(4, _rect.AnchoredPosition.X, 2);
        Frames(30);
        Assert.Equal(0, _rect.AnchoredPosition.X, 3);
        Assert.Equal(["round", "round", "round", "round", "end"], _diary);

        var endless = _rect.MoveXTo(10, 0.5f).Ease(Ease.Linear).Repeat();
        Frames(1);
        Frames(1001);
        // 100.1 seconds are 200 rounds and 0.1 seconds, a fifth of the way. Errors adding up over
        // the rounds would show here.
        Assert.Equal(2, _rect.AnchoredPosition.X, 1);
        // Without a last round there is nothing to complete, so the order is ignored.
        endless.Complete();
        Assert.True(endless.IsPlaying);
        Frames(1, 0.3);
        _rect.KillTweens();
        Assert.False(endless.Exists);
    }

    [Fact]
    public void A_pulse_can_stop_at_the_end_of_a_round_and_go_on_later()
    {
        int rounds = 0;
        // Assigned beforehand because the callback captures the variable before the tween exists.
        Tween pulse = default;
        pulse = _rect.ScaleTo(1.5f, 0.5f).BackAndForth().OnLoop(() =>
        {
            if (++rounds % 2 == 0) pulse.Pause();
        });
        Frames(1);
        Frames(20, 0.3);
        // Frames of 0.3 seconds step over the round's end at 1.0. The pause must hold the value of
        // the end itself, so the scale is exactly 1.
        Assert.Equal((1, false), (_rect.LocalScale.X, pulse.IsPlaying));
        pulse.Play();
        Frames(2, 0.25);
        // Half of the next round has passed. The default ease is then at 0.75 of the way: 1 + 0.5
        // * 0.75 = 1.375.
        Assert.Equal(1.375f, _rect.LocalScale.X, 2);
    }

    [Fact]
    public void Turning_goes_all_the_way_and_rotating_the_short_one()
    {
        _rect.TurnTo(360, 1).Ease(Ease.Linear).Repeat();
        Frames(1);
        Frames(13);
        // 1.3 seconds are one full turn and 0.3 of the next, 0.3 * 360 = 108. The short way to 360
        // would be no movement at all.
        Assert.Equal(108, _rect.LocalAngles.Z, 1);
        _rect.KillTweens();
        _rect.LocalAngles = new(0, 0, 350);
        _rect.RotateTo(10, 1).Ease(Ease.Linear);
        Frames(1);
        Frames(5);
        // From 350 to 10 the short way is 20 degrees, and its middle is 360, the same as 0. The
        // long way would be at 180.
        Assert.Equal(0, MathF.IEEERemainder(_rect.LocalAngles.Z, 360), 1);
        Frames(10);
        _rect.TurnBy(-45, 0.1f);
        Frames(4);
        // 10 - 45 = -35, which reads as 325.
        Assert.Equal(325, _rect.LocalAngles.Z, 1);
    }

    [Fact]
    public void A_tween_from_its_goal_shows_it_at_once_and_comes_back()
    {
        _rect.AnchoredPosition = new(10, 0);
        _rect.MoveBy(new(-100, 0), 1).From().Delay(0.5f);
        Frames(2);
        // The goal is 10 - 100 = -90 and is shown although the delay of 0.5 seconds still runs.
        Assert.Equal(-90, _rect.AnchoredPosition.X);
        Frames(20);
        Assert.Equal(10, _rect.AnchoredPosition.X);
    }

    [Fact]
    public void Killed_restarted_or_destroyed_in_its_own_callback_a_tween_does_no_harm()
    {
        var other = NewRect();
        _rect.MoveXTo(100, 1).Ease(Ease.Linear).OnUpdate(() =>
        {
            // The value reaches 50 in the frame at 0.5 seconds; 45 keeps the comparison clear of
            // rounding.
            if (_rect.AnchoredPosition.X < 45) return;
            _rect.KillTweens();
            other.MoveXTo(7, 0.1f);
        }).OnComplete(Write("never"));
        int ends = 0;
        Tween again = default;
        again = other.MoveYTo(5, 0.2f).OnComplete(() =>
        {
            // Restarts itself from its own end twice, so three ends are counted and then it is
            // gone.
            if (++ends < 3) again.Restart();
        });
        var doomed = NewRect();
        doomed.ScaleTo(3, 0.1f).OnUpdate(doomed.Object.Destroy).OnComplete(Write("never"));
        // Exceptions in callbacks and setters must not leave the frame or keep the other tweens
        // from going on.
        NewRect().ScaleTo(3, 0.1f).OnComplete(() => throw new InvalidOperationException("a fault in a screen"));
        _rect.TweenTo(() => 0f, _ => throw new InvalidOperationException("a fault in a setter"), 1, 1).OnComplete(Write("never"));
        Frames(30);
        Assert.Equal(50, _rect.AnchoredPosition.X, 1);
        Assert.Equal((7, 3), (other.AnchoredPosition.X, ends));
        Assert.False(again.Exists);
        Assert.Empty(_diary);
    }

    [Fact]
    public void A_reference_to_a_tween_that_is_over_never_reaches_the_next_one()
    {
        var old = _rect.MoveXTo(1, 0.1f);
        Frames(4);
        var young = _rect.MoveXTo(50, 1);
        old.Kill();
        old.Pause();
        // Orders through the old reference must not change the young tween's ease, rounds or
        // callbacks, and a default Tween takes orders without failing.
        old.Ease(Ease.Linear).Repeat().OnComplete(Write("never")).Complete();
        default(Tween).Play().Restart().Kill();
        Frames(5);
        Assert.True(young.IsPlaying && !old.IsPlaying);
        Frames(10);
        Assert.Equal(50, _rect.AnchoredPosition.X);
        Assert.Empty(_diary);
    }

    [Fact]
    public void Tweens_run_in_real_time_unless_they_follow_the_game()
    {
        World.Clock.Scale = 0;
        var other = NewRect();
        _rect.MoveXTo(1, 0.2f);
        other.MoveXTo(1, 0.2f).OnGameTime();
        Frames(5);
        // The clock of the game stands still, so the tween following it has not moved while the
        // other is done.
        Assert.Equal((1, 0), (_rect.AnchoredPosition.X, other.AnchoredPosition.X));
    }

    [Fact]
    public void Every_ease_runs_from_start_to_goal()
    {
        foreach (var ease in Enum.GetValues<Ease>())
        {
            // These take a second argument that decides where they end, so they are checked apart:
            // with 5 at the goal, with 60 back at the start.
            if (ease is Ease.InFlash or Ease.OutFlash or Ease.InOutFlash) continue;
            Assert.Equal((0, 1), (ease.At(0), ease.At(1)));
            // Values close to the ends reveal a curve that jumps there, which the exact ends alone
            // would hide.
            Assert.Equal(0, ease.At(0.0001f), 0.02);
            Assert.Equal(1, ease.At(0.9999f), 0.02);
            // InOut names also begin with In, but are not slow throughout the first half in the
            // same sense, so they are left out.
            bool isSlowFirst = ease.ToString().StartsWith("In") && !ease.ToString().StartsWith("InOut");
            if (isSlowFirst) Assert.True(ease.At(0.5f) < 0.5f, ease.ToString());
        }
        Assert.Equal(1, Ease.OutFlash.At(1, 5), 3);
        Assert.Equal(0, Ease.OutFlash.At(1, 60), 3);
    }

    [Fact]
    public void Any_number_colour_or_vector_can_be_moved_by_code()
    {
        float number = 0;
        var color = Color.Black;
        _rect.TweenTo(() => number, value => number = value, 3, 0.1f);
        _rect.TweenTo(() => color, value => color = value, Color.White, 0.1f);
        Frames(4);
        Assert.Equal((3, Color.White), (number, color));
    }

    [Fact]
    public void Looks_and_lists_are_moved_as_well()
    {
        var image = _rect.Object.Add<Image>();
        image.Color = Color.Black;
        image.ColorTo(new(1, 0, 0), 0.1f);
        image.FillTo(0.5f, 0.1f);
        var group = _rect.Object.Add<CanvasGroup>();
        group.FadeTo(0.25f, 0.1f);
        var sprite = new SceneObject("sprite").Add<SpriteRenderer>();
        sprite.FadeTo(0, 0.1f);
        var view = NewRect().Object.Add<ScrollView>();
        view.Content = new SceneObject("content", view.Object).Add<RectTransform>();
        // Larger than the view, so that there is something to scroll; the normalized positions
        // need that.
        view.Content.Size = new(500, 500);
        view.ScrollTo(new(0.5f, 0.25f), 0.1f);
        var material = new Material("lamp", "unlit");
        material.ColorTo("_Color", Color.White, 0.1f);
        Frames(4);
        Assert.Equal((new Color(1, 0, 0), 0.5f, 0.25f, 0), (image.Color, image.FillAmount, group.Alpha, sprite.Color.A));
        Assert.Equal(0.5f, view.HorizontalNormalizedPosition, 0.01);
        Assert.Equal(0.25f, view.VerticalNormalizedPosition, 0.01);
        Assert.Equal(Color.White, material.GetColor("_Color"));
    }
}
