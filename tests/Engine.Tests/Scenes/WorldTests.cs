using Kelvarin.Data;

namespace Kelvarin.Engine.Tests;

public sealed class WorldTests
{
    static readonly WorldLocal<string> _name = new(() => "new");
    static readonly WorldLocal<List<string>> _list = new(() => []);

    /// <summary>Several games on one thread, as in tests with two players.</summary>
    [Fact]
    public void Each_world_of_a_thread_has_its_own_variables()
    {
        _name.Value = "none";
        World first = new(), second = new();
        _name.Value = "second";
        first.Enter();
        Assert.Equal((first, "new"), (World.Current, _name.Value));
        _name.Value = "first";
        _list.Value.Add("only here");
        second.NextFrame();
        Assert.Equal((second, "second", 0), (World.Current, _name.Value, _list.Value.Count));

        // They may end in any order.
        first.Dispose();
        Assert.Throws<InvalidOperationException>(() => World.Current);
        second.Dispose();
        Assert.Equal("none", _name.Value);
        Assert.Null(SynchronizationContext.Current);
    }

    [Fact]
    public void A_nested_world_returns_to_the_outer_one()
    {
        using var outer = new World();
        _name.Value = "outer";
        using (new World()) Assert.Equal("new", _name.Value);
        Assert.Equal((outer, "outer"), (World.Current, _name.Value));
        new SceneObject("in the outer world");
        Assert.Single(outer.Scenes.Active.Roots);
    }

    [Fact]
    public async Task Work_on_other_threads_keeps_its_world_even_after_its_end()
    {
        var (goOn, seen) = (new TaskCompletionSource(), new List<string>());
        Task late;
        using (var world = new World())
        {
            _name.Value = "its own";
            late = Task.Run(async () =>
            {
                Assert.Throws<InvalidOperationException>(() => World.Current);
                await goOn.Task.ConfigureAwait(false);
                seen.Add(_name.Value);
            }, TestContext.Current.CancellationToken);
            var thread = new Thread(() => seen.Add(_name.Value));
            thread.Start();
            thread.Join();
        }
        using (new World())
        {
            _name.Value = "the next one";
            goOn.SetResult();
            SpinWait.SpinUntil(() => late.IsCompleted);
        }
        await late;
        Assert.Equal(["its own", "its own"], seen);
        // The pool's threads forget it.
        Assert.NotEqual("its own", await Task.Run(() => _name.Value, TestContext.Current.CancellationToken));
    }

    [Fact]
    public void A_listener_hears_its_own_world_and_what_belongs_to_none()
    {
        var heard = new List<string>();
        Action<LogEntry> toFirst = entry => heard.Add($"first {entry.Message}"), toSecond = entry => heard.Add($"second {entry.Message}");
        World first = new(), second = new();
        Log.MessageLogged += toSecond;
        first.Enter();
        Log.MessageLogged += toFirst;
        Log.Info("one");
        second.Enter();
        Log.Info("two");
        var outside = new Thread(() => Log.Info("outside"));
        // Leaves the execution context behind, and the world with it.
        outside.UnsafeStart();
        outside.Join();
        Log.MessageLogged -= toFirst;
        Log.MessageLogged -= toSecond;
        second.Dispose();
        first.Dispose();
        // Other tests may log outside any world too.
        Assert.Equal(
            ["first one", "second two", "second outside", "first outside"],
            heard.Where(line => line[(line.IndexOf(' ') + 1)..] is "one" or "two" or "outside"));
    }
}
