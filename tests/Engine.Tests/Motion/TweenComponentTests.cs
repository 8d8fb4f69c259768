using System.Numerics;

namespace Kelvarin.Engine.Tests;

public sealed class TweenComponentTests() : TestWorld(frame: 0.1)
{
    [Fact]
    public void A_template_plays_when_shown_and_again_when_told()
    {
        int ends = 0;
        var template = new SceneObject("popup", active: false);
        template.Add<RectTransform>();
        template.Add(new TweenAnimation
        {
            AnimationType = TweenAnimationType.Scale,
            EndValueV3 = default,
            IsFrom = true,
            Duration = 0.5f,
            EaseType = Ease.Linear,
        });
        var popup = template.Copy();
        var anim = popup.Get<TweenAnimation>()!;
        anim.OnComplete.Add(() => ends++);
        Frames(2);
        Assert.Equal(1, popup.Transform.LocalScale.X);
        popup.IsActive = true;
        Frames(1);
        Assert.Equal(0, popup.Transform.LocalScale.X);
        Frames(10);
        Assert.Equal((1, 1), (popup.Transform.LocalScale.X, ends));
        popup.IsActive = false;
        popup.IsActive = true;
        Frames(1);
        Assert.Equal(1, popup.Transform.LocalScale.X);

        anim.Restart();
        Frames(3);
        Assert.Equal(0.4f, popup.Transform.LocalScale.X, 2);
        anim.PlayBackwards();
        Frames(9);
        Assert.Equal(0, popup.Transform.LocalScale.X);
        anim.Complete();
        anim.Rewind();
        Assert.Equal((0, 2), (popup.Transform.LocalScale.X, ends));
    }

    [Fact]
    public void Told_before_it_is_shown_or_without_anything_to_move_it_is_quiet()
    {
        var hidden = new SceneObject("hidden", active: false);
        var fade = (TweenAnimation)hidden.Add(new TweenAnimation { AnimationType = TweenAnimationType.Fade });
        fade.Rewind();
        fade.Restart();
        fade.PlayBackwards();
        hidden.IsActive = true;
        Frames(2);
        Assert.False(fade.IsPlaying);
    }

    [Fact]
    public void A_path_is_travelled_at_an_even_pace_and_back()
    {
        var rect = new SceneObject("moving").Add<RectTransform>();
        var path = (TweenPath)rect.Object.Add(new TweenPath
        {
            Waypoints = [new(100, 0, 0), new(100, 300, 0)],
            PathType = PathType.Straight,
            Duration = 0.8f,
            EaseType = Ease.Linear,
        });
        Frames(5);
        Assert.Equal(new Vector2(100, 100), rect.AnchoredPosition);
        Frames(6);
        Assert.Equal(new Vector2(100, 300), rect.AnchoredPosition);
        path.PlayBackwards();
        Frames(10);
        Assert.Equal(Vector2.Zero, rect.AnchoredPosition);
    }

    [Fact]
    public void A_route_has_no_corners_and_leads_round_when_closed()
    {
        var round = new WaypointPath([new(0, 0, 0), new(10, 0, 0), new(10, 10, 0), new(0, 10, 0)], isClosed: true);
        Assert.InRange(round.Length, 40, 50);
        Assert.Equal(round.PointAt(3), round.PointAt(3 - round.Length * 2));
        Assert.InRange(Vector3.Distance(new(5, 5, 0), round.PointAt(round.Length / 8)), 5, 7.1f);
        for (float at = 0; at < round.Length; at++)
        {
            Assert.Equal(1, Vector3.Distance(round.PointAt(at), round.PointAt(at + 1)), 0.05);
            Assert.True(Vector3.Dot(round.DirectionAt(at), round.DirectionAt(at + 1)) > 0.8f);
        }
        Assert.Equal(new Vector3(1, 2, 3), new WaypointPath([new(1, 2, 3)]).PointAt(7));
    }

    [Fact]
    public void A_shake_stays_near_and_ends_where_it_began()
    {
        var rect = new SceneObject("shaken").Add<RectTransform>();
        rect.AnchoredPosition = new(50, 60);
        rect.Shake(new(10, 10), 1);
        rect.ShakeAngles(new(0, 0, 60), 1, perSecond: 6, randomness: 60);
        rect.ShakeScale(0.2f, 1);
        float farthest = 0, widest = 0;
        for (int i = 0; i < 9; i++)
        {
            Frames(1);
            farthest = Math.Max(farthest, Vector2.Distance(rect.AnchoredPosition, new(50, 60)));
            widest = Math.Max(widest, MathF.Abs(MathF.IEEERemainder(rect.LocalAngles.Z, 360)));
            Assert.Equal(rect.LocalScale.X, rect.LocalScale.Y);
        }
        Assert.InRange(farthest, 2, 10.01f);
        Assert.InRange(widest, 10, 60.01f);
        Frames(4);
        Assert.Equal((new Vector2(50, 60), Vector3.One), (rect.AnchoredPosition, rect.LocalScale));
        Assert.Equal(0, MathF.IEEERemainder(rect.LocalAngles.Z, 360), 0.01);
    }

    [Fact]
    public void Who_awaits_a_tween_goes_on_at_its_end_and_never_when_it_is_killed()
    {
        var rect = new SceneObject("moving").Add<RectTransform>();
        var kept = rect.MoveXTo(100, 0.2f).KeepAlive();
        int ends = 0;
        var playing = Play();
        Frames(9);
        Assert.Equal(2, ends);
        rect.KillTweens();
        // This one takes the place of the killed one in the pool.
        Frames();
        rect.MoveYTo(100, 0.1f);
        Frames(30);
        Assert.False(playing.IsCompleted);

        async Task Play()
        {
            await kept.WaitForCompletion();
            ends++;
            await kept.Restart().WaitForCompletion();
            ends++;
            await rect.ScaleTo(2, 1).WaitForCompletion();
        }
    }
}
