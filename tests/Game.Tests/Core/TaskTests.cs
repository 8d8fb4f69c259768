using Auxiliary.Awaiters;
using Kelvarin.Engine;

namespace Kelvarin.Game.Tests;

public sealed class TaskTests : CoreWorld
{
    readonly List<string> _did = [];

    [Fact]
    public void A_coroutine_task_runs_at_once_while_the_frame_has_time_and_later_when_it_has_not()
    {
        _ = Outer();
        Assert.Equal(["inner 1", "outer 1"], _did);
        Time.Advance(0.035);
        _ = Inner(2);
        Assert.Equal(2, _did.Count);
        Frame();
        Assert.Equal(["inner 1", "outer 1", "after a frame", "inner 2"], _did);

        async CoroutineTask Outer()
        {
            int number = await Inner(1);
            _did.Add($"outer {number}");
            await AwaiterHelper.Yield;
            _did.Add("after a frame");
        }

        async CoroutineTask<int> Inner(int number)
        {
            _did.Add($"inner {number}");
            await AwaiterHelper.YieldCheck;
            return number;
        }
    }

    [Fact]
    public void A_coroutine_task_that_fails_is_logged_and_never_ends()
    {
        _ = Waits(Fails());
        Frame();
        Assert.Empty(_did);
        Assert.Single(Log, e => e.Message.StartsWith("协程Task执行错误:"));

        async CoroutineTask Waits(CoroutineTask other)
        {
            await other;
            _did.Add("never");
        }

        static async CoroutineTask Fails()
        {
            await AwaiterHelper.YieldCheck;
            throw new InvalidOperationException("no");
        }
    }

    [Fact]
    public void Awaiters_can_be_awaited_again_by_what_they_resume()
    {
        var click = new ActionAwaiter();
        var answer = new ActionAwaiter<int>();
        _ = Clicks();
        _ = Answers();
        for (int i = 1; i <= 3; i++)
        {
            click.Invoke();
            answer.Invoke(i);
        }
        Assert.Equal(["click", "answer 1", "click", "answer 2", "click", "answer 3"], _did);

        var jobs = new AsyncCompletedWaiter(2);
        _ = Jobs();
        jobs.Signal();
        Assert.Equal(6, _did.Count);
        jobs.Signal();
        Assert.Equal("jobs done", _did[^1]);

        async CoroutineTask Clicks()
        {
            while (true)
            {
                await click;
                _did.Add("click");
            }
        }

        async CoroutineTask Answers()
        {
            while (true) _did.Add($"answer {await answer}");
        }

        async CoroutineTask Jobs()
        {
            await jobs;
            _did.Add("jobs done");
        }
    }

    [Fact]
    public void A_stopped_delay_never_resumes()
    {
        var owner = new SceneObject("owner").Add<AudioSource>();
        var key = new TimerValueRef();
        _ = Wait(0.1f, "first", key);
        Frame(0.2);
        _ = Wait(0.1f, "second", key);
        key.Stop();
        Frame(0.2);
        Assert.Equal(["first"], _did);

        async CoroutineTask Wait(float seconds, string name, TimerValueRef valueRef)
        {
            await owner.Delay(seconds, valueRef);
            _did.Add(name);
        }
    }

    [Fact]
    public void A_coroutine_task_can_wait_for_a_standard_one()
    {
        var work = new TaskCompletionSource<string>();
        _ = Wait();
        Frame();
        Assert.Empty(_did);
        work.SetResult("done");
        Frame();
        _ = Wait();
        Assert.Equal(["done", "done"], _did);

        async CoroutineTask Wait()
        {
            await new AsyncOperationAwaiter(work.Task);
            _did.Add(work.Task.Result);
            await AwaiterHelper.Idle;
        }
    }

    [Fact]
    public void A_barrier_lets_all_go_together_and_holds_them_again()
    {
        var barrier = new AsyncVoidBarrier(2);
        Walk("a", 3);
        Assert.Empty(_did);
        Walk("b", 2);
        Assert.Equal(["a 0", "a 1", "b 0", "b 1"], _did.Order());
        Assert.Equal(1, barrier.ParticipantsRemaining);

        async void Walk(string who, int rounds)
        {
            for (int i = 0; i < rounds; i++)
            {
                await barrier;
                _did.Add($"{who} {i}");
            }
        }
    }

    [Theory]
    [InlineData("file", "used file")]
    [InlineData("bad", "failed")]
    public void A_lent_resource_is_released_when_its_method_is_over(string resource, string outcome)
    {
        Lend();
        Assert.Empty(_did);
        Frame();
        Assert.Equal([$"released {resource}", outcome], _did);

        async void Lend()
        {
            try
            {
                _did.Add(await Use().Alloc(resource, lent => _did.Add($"released {lent}")));
            }
            catch (IOException)
            {
                _did.Add("failed");
            }
        }

        static async ResourceTask<string> Use()
        {
            object first = await ResourceTask.Require();
            await AwaiterHelper.Yield;
            return first is "bad" ? throw new IOException() : $"used {await ResourceTask.GetResource()}";
        }
    }

    [Fact]
    public void A_context_reaches_the_readers_at_every_depth()
    {
        var task = Outer();
        Assert.Throws<InvalidOperationException>(() => task.GetResult());
        Assert.Equal("dragon 6 6", task.Apply("dragon").GetResult());
        Assert.Throws<InvalidOperationException>(() => task.Apply("egg"));

        static async ReaderTask<string> Outer() => $"{await ReaderTask<string>.Read()} {await Length()} {await Length()}";
        static async ReaderTask<int> Length() => await ReaderTask<int>.Read((string text) => text.Length);
    }
}
