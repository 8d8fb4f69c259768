using Kelvarin.Data;

namespace Kelvarin.Engine.Tests;

/// <summary>Tells each of its hooks to the test's diary.</summary>
partial class Teller : Component
{
    public List<string> Diary = [];
    public string Id = "";
    public Action? InWake, InFrame, InEnable, InDisable;

    protected override void OnWake()
    {
        Diary.Add($"{Id} wakes");
        InWake?.Invoke();
    }

    protected override void OnEnable()
    {
        Diary.Add($"{Id} on");
        InEnable?.Invoke();
    }

    protected override void OnFirstFrame() => Diary.Add($"{Id} starts");

    protected override void OnFrame()
    {
        Diary.Add($"{Id} frame");
        InFrame?.Invoke();
    }

    protected override void OnDisable()
    {
        Diary.Add($"{Id} off");
        InDisable?.Invoke();
    }

    protected override void OnDestroy() => Diary.Add($"{Id} ends");
}

public sealed class HookTests : TestWorld
{
    readonly List<string> _diary = [];
    readonly List<LogEntry> _log = [];

    public HookTests()
    {
        Log.MessageLogged += Note;
    }

    public override void Dispose()
    {
        Log.MessageLogged -= Note;
        base.Dispose();
    }

    // Other tests log on their own threads.
    void Note(LogEntry entry)
    {
        if (entry.Message.Contains("(hooks)")) _log.Add(entry);
    }

    Teller Tell(SceneObject on, string id)
    {
        var teller = new Teller { Diary = _diary, Id = id };
        on.Add(teller);
        return teller;
    }

    string Said()
    {
        string said = string.Join(", ", _diary);
        _diary.Clear();
        return said;
    }

    [Fact]
    public void Activation_goes_from_parents_to_children_and_first_frames_come_after_all_wakes()
    {
        var root = new SceneObject("root", active: false);
        var first = new SceneObject("first", root);
        var second = new SceneObject("second", root);
        var leaf = new SceneObject("leaf", first);
        Tell(second, "second");
        Tell(leaf, "leaf");
        Tell(first, "first a");
        Tell(first, "first b").IsEnabled = false;
        Tell(root, "root");
        Assert.Equal("", Said());

        root.IsActive = true;
        Assert.Equal("root wakes, root on, first a wakes, first a on, first b wakes, leaf wakes, leaf on, second wakes, second on", Said());
        Frames();
        Assert.Equal(
            "root starts, first a starts, leaf starts, second starts, root frame, first a frame, leaf frame, second frame", Said());
        root.IsActive = false;
        Assert.Equal("second off, leaf off, first a off, root off", Said());
        root.IsActive = true;
        Frames();
        Assert.Equal("root on, first a on, leaf on, second on, root frame, first a frame, leaf frame, second frame", Said());
        root.Destroy();
        Assert.Equal("second off, leaf off, first a off, root off, second ends, leaf ends, first b ends, first a ends, root ends", Said());
    }

    [Fact]
    public void A_reference_to_a_destroyed_component_does_not_keep_its_scene_in_memory()
    {
        var (kept, root, sibling) = DestroyScene();
        Frames();
        GC.Collect();
        Assert.True(kept.IsDestroyed);
        Assert.False(root.IsAlive || sibling.IsAlive);

        (Teller, WeakReference, WeakReference) DestroyScene()
        {
            var scene = new SceneObject("scene");
            var leaf = Tell(new SceneObject("leaf", new SceneObject("window", scene)), "leaf");
            var other = new SceneObject("other", scene);
            scene.Destroy();
            return (leaf, new(scene), new(other));
        }
    }

    [Fact]
    public void Hooks_may_switch_add_and_destroy_what_is_still_to_come()
    {
        var root = new SceneObject("root", active: false);
        var teller = Tell(root, "root");
        var doomed = new SceneObject("doomed", root);
        Tell(doomed, "doomed");
        var late = new SceneObject("late", root, active: false);
        Tell(late, "late");
        teller.InWake = () =>
        {
            doomed.Destroy();
            late.IsActive = true;
            Tell(root, "added");
        };
        root.IsActive = true;
        Assert.Equal("root wakes, late wakes, late on, added wakes, added on, root on", Said());
        Assert.True(doomed.IsDestroyed);
        Assert.Null(doomed.Live());

        teller.InEnable = () => root.IsActive = false;
        root.IsActive = false;
        Said();
        root.IsActive = true;
        Assert.Equal("root on, root off", Said());
    }

    [Fact]
    public void Who_moves_or_ends_itself_in_a_hook_takes_nobodys_turn()
    {
        var root = new SceneObject("root", active: false);
        var children = new[] { "a", "b", "c", "d" }.Select(id => new SceneObject(id, root)).ToArray();
        var tellers = children.Select(child => Tell(child, child.Name)).ToArray();
        tellers[0].InEnable = children[0].MoveToFront;
        tellers[1].InWake = children[1].Destroy;
        tellers[2].InWake = tellers[2].Destroy;
        Tell(children[2], "beside c");
        root.IsActive = true;
        Assert.Equal("a wakes, a on, b wakes, b ends, c wakes, c ends, beside c wakes, beside c on, d wakes, d on", Said());

        tellers[0].InDisable = children[0].MoveToBack;
        root.IsActive = false;
        Assert.Equal("a off, d off, beside c off", Said());
    }

    [Fact]
    public void A_hook_that_throws_harms_nobody_else_and_runs_again()
    {
        var root = new SceneObject("root (hooks)");
        Tell(root, "bad").InFrame = () => throw new InvalidOperationException("no");
        Tell(root, "good");
        Frames();
        Said();
        Frames();
        Assert.Equal("bad frame, good frame", Said());
        Assert.Equal(2, _log.Count);
        Assert.Contains("Teller on root (hooks): InvalidOperationException: no", _log[0].Message);
    }

    [Fact]
    public void Components_may_leave_and_come_while_a_frame_runs()
    {
        var root = new SceneObject("root");
        var a = Tell(root, "a");
        var b = Tell(root, "b");
        Frames();
        Said();
        a.InFrame = () =>
        {
            b.Destroy();
            Tell(root, "c");
            a.InFrame = null;
        };
        Frames();
        Assert.Equal("a frame, b off, b ends, c wakes, c on", Said());
        Frames();
        Assert.Equal("c starts, a frame, c frame", Said());
    }

    [Fact]
    public void Scenes_are_unloaded_in_a_later_frame_and_what_lasts_stays()
    {
        var scene = World.Scenes.Active;
        Tell(new SceneObject("old"), "old");
        var kept = new SceneObject("kept");
        Tell(new SceneObject("below", kept), "kept");
        World.Scenes.MakePersistent(kept);
        Said();

        var next = World.Scenes.Create("next");
        World.Scenes.Activate(next);
        World.Scenes.Unload(scene);
        Tell(new SceneObject("new"), "new");
        Assert.Equal("new wakes, new on", Said());
        Frames();
        Assert.StartsWith("old off, old ends, kept starts, new starts", Said());
        Assert.True(scene.IsUnloaded);
        Assert.False(kept.IsDestroyed);
        Assert.Same(next, new SceneObject("x").Scene);
    }

    [Fact]
    public void A_component_that_destroys_itself_while_it_is_destroyed_ends_once()
    {
        var teller = (Teller)new SceneObject("buff").Add(new Teller { Diary = _diary, Id = "buff" });
        teller.InDisable = teller.Destroy;
        teller.Destroy();
        Assert.Equal(["buff wakes", "buff on", "buff off", "buff ends"], _diary);
    }
}
