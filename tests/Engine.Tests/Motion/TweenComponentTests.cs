/*
 * Checks the tween components TweenAnimation and TweenPath, the curves of WaypointPath, shakes,
 * punches and awaiting a tween. The tests build objects in a TestWorld, step it with Frames at 0.1
 * seconds a frame and compare positions, angles and heard events. A tween shows its starting value
 * in its first frame and time counts from the next, so Frames(5) after a start means 0.4 seconds
 * have passed. The expected numbers rest on that rule.
 */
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
        // The copy is as inactive as its template, so nothing may play during the next two frames.
        // The handler goes on the copy's own component.
        var popup = template.Copy();
        var anim = popup.Get<TweenAnimation>()!;
        anim.OnComplete.Add(() => ends++);
        Frames(2);
        Assert.Equal(1, popup.Transform.LocalScale.X);
        popup.IsActive = true;
        Frames(1);
        // IsFrom turns the animation round: it runs from the given 0 to the scale the object had,
        // 1.
        Assert.Equal(0, popup.Transform.LocalScale.X);
        Frames(10);
        Assert.Equal((1, 1), (popup.Transform.LocalScale.X, ends));
        // Hiding and showing again does not replay a finished animation; the scale would be 0
        // after one frame if it did.
        popup.IsActive = false;
        popup.IsActive = true;
        Frames(1);
        Assert.Equal(1, popup.Transform.LocalScale.X);

        anim.Restart();
        Frames(3);
        // Three frames are 0.2 of 0.5 seconds, which is 0.4 of the way from 0 to 1.
        Assert.Equal(0.4f, popup.Transform.LocalScale.X, 2);
        anim.PlayBackwards();
        Frames(9);
        Assert.Equal(0, popup.Transform.LocalScale.X);
        anim.Complete();
        anim.Rewind();
        // The ends are the first showing and the Complete above. Arriving back at the start by
        // PlayBackwards did not count as one.
        Assert.Equal((0, 2), (popup.Transform.LocalScale.X, ends));
    }

    [Fact]
    public void Told_before_it_is_shown_or_without_anything_to_move_it_is_quiet()
    {
        var hidden = new SceneObject("hidden", active: false);
        // There is no image or group to fade on this object, so besides the orders given while
        // hidden, the automatic start on showing must also come to nothing.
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
        // The way is 100 across and 300 up, 400 in all. Half the time covers 200 units, the first
        // leg and 100 of the second; equal time per leg would give (100, 150) instead... the
        // corner itself.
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
        // The square measures 40 around, and a curve through its four corners bulges outwards, so
        // it is somewhat longer.
        Assert.InRange(round.Length, 40, 50);
        // Distances wrap around a closed path, negative ones too: two whole rounds less is the
        // same point.
        Assert.Equal(round.PointAt(3), round.PointAt(3 - round.Length * 2));
        // An eighth of the round is the middle of the first side. From the centre that is 5 on a
        // straight side and about 7.07 on a circle through the corners; the curve lies between.
        Assert.InRange(Vector3.Distance(new(5, 5, 0), round.PointAt(round.Length / 8)), 5, 7.1f);
        for (float at = 0; at < round.Length; at++)
        {
            // A step of one along the path must move about one unit in space, and the direction
            // may turn by less than about 37 degrees. The last step reaches past the length, so
            // the seam is tested too.
            Assert.Equal(1, Vector3.Distance(round.PointAt(at), round.PointAt(at + 1)), 0.05);
            Assert.True(Vector3.Dot(round.DirectionAt(at), round.DirectionAt(at + 1)) > 0.8f);
        }
        // With a single waypoint there is no length to travel, and any distance gives that point.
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
            // Folds the angle into -180 to 180, so that 350 counts as 10 degrees off and not as
            // 350.
            widest = Math.Max(widest, MathF.Abs(MathF.IEEERemainder(rect.LocalAngles.Z, 360)));
            Assert.Equal(rect.LocalScale.X, rect.LocalScale.Y);
        }
        // The lower bounds prove that something moved. The upper one limits the distance itself to
        // 10, not each axis, which would allow about 14.1 diagonally.
        Assert.InRange(farthest, 2, 10.01f);
        Assert.InRange(widest, 10, 60.01f);
        Frames(4);
        Assert.Equal((new Vector2(50, 60), Vector3.One), (rect.AnchoredPosition, rect.LocalScale));
        Assert.Equal(0, MathF.IEEERemainder(rect.LocalAngles.Z, 360), 0.01);
    }

    [Fact]
    public void A_speed_decides_the_duration_anew_at_each_start()
    {
        var rect = new SceneObject("moving").Add<RectTransform>();
        var move = (TweenAnimation)rect.Object.Add(new TweenAnimation
        {
            AnimationType = TweenAnimationType.Move,
            EndValueV3 = new(300, 0, 0),
            Duration = 100,
            IsSpeedBased = true,
            EaseType = Ease.Linear,
        });
        Frames(11);
        // With IsSpeedBased the Duration of 100 is units per second, so 300 units take three
        // seconds and eleven frames cover 100.
        Assert.Equal(100, rect.AnchoredPosition.X, 0.01);
        move.Complete();
        rect.AnchoredPosition = new(250, 0);
        // From 250 there are 50 units left, half a second at the same speed. It still plays after
        // 0.4 seconds and is over after 0.6; the old length of three seconds would fail here.
        move.Restart(fromHere: true);
        Frames(5);
        Assert.True(move.IsPlaying);
        Frames(2);
        Assert.Equal((false, 300f), (move.IsPlaying, rect.AnchoredPosition.X));

        // A sequence has to know how long its steps are.
        int ends = 0;
        // The turn takes 90 / 180 = 0.5 seconds and the move from 300 to 200 takes one, 1.5
        // together. Fifteen frames are 1.4 seconds, just short of the end, and two more pass it.
        rect.Sequence().Append(rect.TurnTo(90, 180).SpeedBased()).Append(rect.MoveXTo(200, 100).SpeedBased()).OnComplete(() => ends++);
        Frames(15);
        Assert.Equal(0, ends);
        Frames(2);
        Assert.Equal(1, ends);
    }

    [Theory]
    [InlineData(PathMode.TopDown2D, 100, 100, 45, 0)]
    [InlineData(PathMode.TopDown2D, -100, 100, 135, 0)]
    [InlineData(PathMode.SideScroller2D, -100, 100, 45, 180)]
    public void It_faces_the_way_of_its_path(PathMode mode, float x, float y, float z, float mirrored)
    {
        var rect = new SceneObject("plane").Add<RectTransform>();
        rect.Object.Add(new TweenPath { Waypoints = [new(x, y, 0)], Facing = new() { PathMode = mode } });
        Frames(3);
        // Seen from above, the angle is that of the direction, 135 degrees for up and left. From
        // the side, going left mirrors the object by 180 degrees around Y and leaves a slope of
        // 45.
        Assert.Equal((z, mirrored), (MathF.Round(rect.LocalAngles.Z), MathF.Round(rect.LocalAngles.Y)));
    }

    [Fact]
    public void In_space_it_looks_at_a_target_but_stays_upright_when_told()
    {
        var drone = new SceneObject("drone");
        var goal = new SceneObject("goal").Transform;
        goal.Position = new(0, 50, 50);
        var facing = new PathFacing
        {
            OrientType = PathOrientation.LookAtTransform,
            LookAtTransform = goal,
            PathMode = PathMode.Full3D,
        };
        // The path is almost without length, so the drone stays at the origin and the goal's
        // position doubles as the direction to it.
        var path = (TweenPath)drone.Add(new TweenPath { Waypoints = [new(0, 0, 0.01f)], Facing = facing, AutoPlay = false });
        path.Restart();
        Frames(3);
        Assert.True(Angles.Between(drone.Transform.Forward, goal.Position) < 0.1f);
        // The path holds this same object, so the change counts from the next Restart. Locking X
        // takes away the pitch, and the drone looks level along Z although the goal is 45 degrees
        // up. The angles are reset so that no tilt is left from the first run.
        facing.LockRotation = RotationAxes.X;
        drone.Transform.LocalAngles = default;
        path.Restart();
        Frames(3);
        Assert.True(Angles.Between(drone.Transform.Forward, Vector3.UnitZ) < 0.1f);
    }

    [Fact]
    public void Handles_bend_a_path_and_may_be_offsets()
    {
        var rect = new SceneObject("moving").Add<RectTransform>();
        rect.AnchoredPosition = new(50, 0);
        rect.Object.Add(new TweenPath
        {
            Waypoints = [new(100, 0, 0)],
            PathType = PathType.Bezier,
            ControlPoints = [new(new(0, 80, 0), new(100, 80, 0))],
            IsRelative = true,
            Duration = 0.8f,
            EaseType = Ease.Linear,
        });
        Frames(5);
        Assert.Equal(100, rect.AnchoredPosition.X, 0.5);
        // The points are offsets from (50, 0): the curve ends at (150, 0) with handles at (50, 80)
        // and (150, 80). Halfway its height is 3/8 * 80 + 3/8 * 80 = 60, and by symmetry X is 100.
        Assert.Equal(60, rect.AnchoredPosition.Y, 0.5);
        Frames(6);
        Assert.Equal(new Vector2(150, 0), rect.AnchoredPosition);
    }

    [Theory]
    [InlineData(true, 4.5)]
    [InlineData(false, 10)]
    public void Only_a_body_is_stopped_by_a_wall(bool movesBody, double end)
    {
        var wall = new SceneObject("wall");
        wall.Add<BoxCollider>().Size = new(1, 20, 20);
        wall.Transform.Position = new(5.5f, 0, 0);
        var ball = new SceneObject("ball");
        ball.Add<Body3D>().UseGravity = false;
        ball.Add<SphereCollider>();
        ball.Add(new TweenPath { Waypoints = [new(10, 0, 0)], IsLocal = false, TweenRigidbody = movesBody, Duration = 2 });
        Frames(25);
        // The wall's near face is at 5.5 - 0.5 = 5, and the ball's centre stops half a unit before
        // it. Without TweenRigidbody the position is set directly and goes through to 10.
        Assert.Equal(end, ball.Transform.Position.X, 0.05);
    }

    [Fact]
    public void Tweens_rest_while_hidden_and_tell_what_happens_to_them()
    {
        var page = new SceneObject("page");
        var rect = new SceneObject("loop", page).Add<RectTransform>();
        var sway = (TweenAnimation)rect.Object.Add(new TweenAnimation
        {
            Id = "sway",
            AnimationType = TweenAnimationType.Move,
            EndValueV3 = new(100, 0, 0),
            EaseType = Ease.Linear,
            Loops = -1,
            IsIndependentUpdate = false,
        });
        rect.Object.Add<TweenVisualManager>();
        var heard = new List<string>();
        sway.OnStart.Add(() => heard.Add("start"));
        sway.OnPlay.Add(() => heard.Add("play"));
        sway.OnStepComplete.Add(() => heard.Add("step"));
        sway.OnRewind.Add(() => heard.Add("rewind"));
        Frames(6);
        // Hides the parent, not the object itself; the tween must rest all the same.
        page.IsActive = false;
        Frames(30);
        Assert.Equal(50, rect.AnchoredPosition.X, 0.01);
        page.IsActive = true;
        Frames(1);
        World.Clock.Scale = 0;
        Frames(10);
        // With the clock's scale at 0 a tween that is not independent stands still. The range
        // allows one frame of 10 units for the frame before the clock stopped.
        Assert.InRange(rect.AnchoredPosition.X, 50, 61);
        World.Clock.Scale = 1;
        Frames(6);
        Assert.Same(sway, Assert.Single(page.TweensNamed("sway")));
        sway.Rewind();
        // The second play comes from the page being shown again, without a second start. The six
        // frames after the clock resumed complete one round, hence one step.
        Assert.Equal(["start", "play", "play", "step", "rewind"], heard);
    }

    [Fact]
    public void Played_again_after_it_was_forgotten_it_starts_from_there()
    {
        var room = new SceneObject("room").Transform;
        room.Position = new(10, 0, 0);
        // The parent's offset and scale make local and world positions differ, so the checks below
        // hold only if the goal is met in world space.
        room.LocalScale = new(2);
        var goal = new SceneObject("goal").Transform;
        goal.Position = new(30, 0, 0);
        var moved = new SceneObject("moved", room.Object);
        var move = (TweenAnimation)moved.Add(new TweenAnimation
        {
            AnimationType = TweenAnimationType.Move,
            EndValueTransform = goal,
            Duration = 0.4f,
            AutoKill = true,
            EaseType = Ease.Linear,
        });
        Frames(6);
        Assert.Equal(goal.Position, moved.Transform.Position);
        goal.Position = new(50, 0, 0);
        // AutoKill has dropped the finished tween, so Play has to make a new one, from 30 to the
        // goal's new place. Half of 0.4 seconds later it is at 40.
        move.Play();
        Frames(3);
        Assert.Equal(40, moved.Transform.Position.X, 0.01);
    }

    [Fact]
    public void A_punch_goes_out_first_and_springs_back_weaker()
    {
        var rect = new SceneObject("hit").Add<RectTransform>();
        rect.AnchoredPosition = new(50, 60);
        rect.Punch(new(0, -40), 2, perSecond: 0.5f, elasticity: 0.5f);
        var places = new List<float>();
        for (int i = 0; i < 25; i++)
        {
            Frames(1);
            places.Add(rect.AnchoredPosition.Y - 60);
        }
        Assert.Equal(-40, places.Min(), 12.0);
        Assert.InRange(places.Max(), 2, 10);
        // The strongest swing must come before the rebound the other way; the sizes alone would
        // not show the order.
        Assert.True(places.IndexOf(places.Min()) < places.IndexOf(places.Max()));
        Assert.Equal(0, places[^1]);
    }

    [Fact]
    public void Who_awaits_a_tween_goes_on_at_its_end_and_never_when_it_is_killed()
    {
        var rect = new SceneObject("moving").Add<RectTransform>();
        var kept = rect.MoveXTo(100, 0.2f).KeepAlive();
        int ends = 0;
        // Runs at once up to the first await and continues from there as the frames below end the
        // tweens.
        var playing = Play();
        Frames(9);
        Assert.Equal(2, ends);
        // The scaling of one second is still running here. Killing it must leave its waiter
        // waiting for good.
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
            // Restarting after the end works because the tween was kept alive, and the second wait
            // must not be answered by the first end.
            await kept.Restart().WaitForCompletion();
            ends++;
            await rect.ScaleTo(2, 1).WaitForCompletion();
        }
    }
}
