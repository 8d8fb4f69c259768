using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Game.Tests;

public sealed class TimerTests : CoreWorld
{
    readonly List<string> _ran = [];

    [Fact]
    public void Timers_run_on_time_and_in_order_and_a_short_one_several_times_a_frame()
    {
        TimerManager.AddTimer(0.2f, () => _ran.Add("late"));
        TimerManager.AddTimer(0.1f, () => _ran.Add("early"));
        TimerManager.AddTimer(0, () => _ran.Add("now"), cycle: true);
        var key = new TimerValueRef();
        TimerManager.AddTimer(new SceneObject("owner"), 0.06f, () => _ran.Add("tick"), true, key);
        Frame(0.001);
        Assert.Equal(["now"], _ran);
        World.Clock.Scale = 0;
        Frame(0.21);
        Assert.Equal(["now", "tick", "early", "tick", "tick", "late"], _ran);
        Assert.True(key.IsInRunning);
        key.Stop();
        Frame(1);
        Assert.Equal(6, _ran.Count);
        Assert.False(key.IsInRunning);
    }

    /// <summary>As in a loop that awaits a delay which the content has set to 0.</summary>
    [Fact]
    public void An_action_that_starts_itself_again_runs_once_a_frame()
    {
        void Again()
        {
            _ran.Add("again");
            TimerManager.AddTimer(0, Again);
        }
        Again();
        Frame();
        Frame();
        Assert.Equal(3, _ran.Count);
    }

    [Fact]
    public void A_bound_timer_outlives_its_objects_rest_but_not_its_end()
    {
        var owner = new SceneObject("owner");
        var key = new TimerValueRef();
        TimerManager.AddTimer(owner, 0.1f, () => _ran.Add("first"));
        TimerManager.AddTimer(owner, 0.3f, () => _ran.Add("never"), false, key);
        owner.IsActive = false;
        Frame(0.2);
        owner.Destroy();
        Assert.True(key.IsInRunning);
        TimerManager.StopOrphaned();
        Assert.False(key.IsInRunning);
        Frame(0.2);
        Assert.Equal(["first"], _ran);
    }

    [Fact]
    public void A_timer_used_again_never_runs_for_its_former_owner()
    {
        var key = new TimerValueRef();
        // Both are due in one frame; the first stops the second, whose timer is taken up at once by a third.
        TimerManager.AddTimer(0.1f, () =>
        {
            key.Stop();
            TimerManager.AddTimer(0.5f, () => _ran.Add("third"));
        });
        TimerManager.AddTimer(null, 1, () => { }, false, null);
        key.Set(TimerManager.AddTimer(0.1f, () => _ran.Add("second")));
        Frame(0.2);
        Assert.Empty(_ran);
        Frame(0.6);
        Assert.Equal(["third"], _ran);
    }

    [Fact]
    public void An_action_that_throws_is_logged_and_the_others_run()
    {
        TimerManager.AddTimer(0.1f, () => throw new InvalidOperationException("no"));
        TimerManager.AddTimer(0.1f, () => _ran.Add("timer"));
        FrameDispatcher.Post(() => throw new InvalidOperationException("no"));
        FrameDispatcher.Post(() => FrameDispatcher.Post(() => _ran.Add("next frame")));
        Frame(0.2);
        Assert.Equal(["timer"], _ran);
        Assert.Equal(2, Log.Count);
        Frame();
        Assert.Equal("next frame", _ran[^1]);
    }

    [Fact]
    public void Timers_of_their_own_thread_need_no_frame()
    {
        using var ran = new ManualResetEventSlim();
        var key = new TimerValueRef();
        key.Set(TimerManager.AddTimer(0.01f, ran.Set, cycle: true, mainThread: false));
        Assert.True(ran.Wait(5000));
        key.Stop();
    }

    [Fact]
    public void A_repeating_action_that_keeps_failing_is_logged_once_and_tried_again()
    {
        var key = new TimerValueRef();
        TimerManager.AddTimer(new SceneObject("owner"), 1, Fail, true, key);
        Frame(3.5);
        Assert.Equal((3, 1), (_ran.Count, Log.Count));
        key.Stop();
        TimerManager.AddTimer(1, Fail);
        Frame(1.5);
        Assert.Equal(2, Log.Count);

        void Fail()
        {
            _ran.Add("tried");
            throw new InvalidOperationException("no");
        }
    }

    [Fact]
    public void A_clock_that_is_set_back_is_logged_once_and_delays_no_timer()
    {
        TimerManager.AddTimer(1, () => _ran.Add("tick"), cycle: true);
        Frame(1.1);
        Time.Skip(-3600);
        Frame(1);
        Frame(1);
        Assert.Equal(3, _ran.Count);
        Assert.Single(Log, e => e.Type == LogType.Warning);
    }
}
