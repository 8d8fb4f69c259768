namespace Kelvarin.Engine.Tests;

public sealed class TimeTests : TestWorld
{
    readonly Teller _owner;
    readonly List<string> _diary = [];

    public TimeTests() : base(frame: 0.1)
    {
        _owner = new SceneObject("owner").Add<Teller>();
    }

    [Fact]
    public void A_scene_switch_resets_what_the_last_scene_changed()
    {
        var physics = World.Part<Physics3D>();
        var gravity = physics.Gravity;
        (World.Clock.Scale, World.Clock.FixedStep) = (0, 0.5f);
        World.Input.MultiTouch = World.Input.Gyroscope.IsEnabled = World.Input.IsMouseCaptured = true;
        physics.Gravity = default;

        World.Scenes.Activate(World.Scenes.Create("next"));

        Assert.Equal((1, 0.02f), (World.Clock.Scale, World.Clock.FixedStep));
        Assert.False(World.Input.MultiTouch || World.Input.Gyroscope.IsEnabled || World.Input.IsMouseCaptured);
        Assert.Equal(gravity, physics.Gravity);
    }

    [Fact]
    public void Game_time_follows_its_scale_and_steps_follow_game_time()
    {
        int steps = 0;
        _owner.Run(Count());
        World.Clock.FixedStep = 0.05f;
        World.Clock.Scale = 0.5f;
        Frames(10);
        Assert.Equal(0.5, World.Clock.Time, 3);
        Assert.Equal(1, World.Clock.UnscaledTime, 3);
        Assert.InRange(steps, 9, 10);
        World.Scenes.Activate(World.Scenes.Create("next"));
        World.Clock.Scale = 0.5f;
        Frames(2);
        Assert.Equal(0.1, World.Clock.SceneTime, 3);
        World.Clock.Scale = 0;
        int before = steps;
        Frames(10);
        Assert.Equal(before, steps);

        // The machine sleeps.
        double time = World.Clock.RealTime;
        Time.Advance(3600);
        World.NextFrame();
        Assert.True(World.Clock.UnscaledDelta < 0.5f);
        Assert.Equal(time, World.Clock.RealTime, 3);
        Frames(10);
        Assert.Equal(time + 1, World.Clock.RealTime, 3);

        IEnumerator<Wait> Count()
        {
            while (true)
            {
                yield return Wait.Step;
                steps++;
            }
        }
    }

    [Fact]
    public void Routines_wait_nest_stop_and_end_with_their_object()
    {
        _owner.Run(Outer());
        Assert.Equal(["begin"], _diary);
        Frames(3);
        Assert.Equal(["begin", "inner", "after inner"], _diary);
        _owner.Object.IsActive = false;
        Frames(10);
        Assert.Equal("disposed", _diary[^1]);
        Assert.DoesNotContain("never", _diary);

        IEnumerator<Wait> Outer()
        {
            try
            {
                _diary.Add("begin");
                yield return Wait.For(Inner());
                _diary.Add("after inner");
                yield return Wait.RealSeconds(0.5);
                _diary.Add("never");
            }
            finally
            {
                _diary.Add("disposed");
            }
        }

        IEnumerator<Wait> Inner()
        {
            yield return Wait.Frame;
            _diary.Add("inner");
            yield return Wait.Seconds(0.15);
        }
    }

    [Fact]
    public void After_a_frame_what_a_routine_has_made_has_had_its_first_one()
    {
        var diary = new List<string>();
        var screen = new SceneObject("screen").Add<Teller>();
        screen.InFrame = () => screen.Run(Open());
        Frames(1);
        screen.InFrame = null;
        Frames(1);
        Assert.Equal(["row wakes", "row on", "row starts", "row frame", "scroll to it"], diary);

        IEnumerator<Wait> Open()
        {
            new SceneObject("row").Add(new Teller { Diary = diary, Id = "row" });
            yield return Wait.Frame;
            diary.Add("scroll to it");
        }
    }

    [Fact]
    public void Awaited_work_comes_back_to_the_worlds_thread_once_a_frame()
    {
        int thread = Environment.CurrentManagedThreadId, cameBack = 0;
        var work = Work();
        Thread.Sleep(50);
        Assert.Equal(0, cameBack);
        // On a busy machine it takes a while until the work begins.
        for (int i = 0; i < 6000 && !work.IsCompleted; i++)
        {
            Frames(1);
            Thread.Sleep(5);
        }
        Assert.Equal(thread, cameBack);

        async Task Work()
        {
            await Task.Run(() => Thread.Sleep(20));
            cameBack = Environment.CurrentManagedThreadId;
            Assert.Same(World, World.Current);
        }
    }

    [Theory]
    [InlineData("hides")]
    [InlineData("destroys")]
    [InlineData("stops")]
    public void A_routine_that_ends_its_owner_in_its_first_step_has_no_second(string how)
    {
        _owner.Run(Close());
        Frames(2);
        Assert.Empty(_diary);

        IEnumerator<Wait> Close()
        {
            if (how == "hides") _owner.Object.IsActive = false;
            else if (how == "destroys") _owner.Destroy();
            else _owner.StopRoutines();
            yield return Wait.Frame;
            _diary.Add("goes on");
        }
    }

    [Fact]
    public void A_routine_that_fails_while_it_is_stopped_keeps_nothing_alive()
    {
        _owner.Run(Failing());
        _owner.Object.Destroy();
        Assert.True(_owner.IsDestroyed);

        static IEnumerator<Wait> Failing()
        {
            try
            {
                yield return Wait.Frame;
            }
            finally
            {
                Fail();
            }
        }

        static void Fail() => throw new InvalidOperationException("a fault in a screen");
    }
}
