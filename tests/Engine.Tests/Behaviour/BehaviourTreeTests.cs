using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Tests;
using static Kelvarin.Engine.BehaviourStatus;

namespace Kelvarin.Engine.Tests;

/// <summary>Answers by its script, a letter for each update: Success, Failure or Running. The last letter repeats.</summary>
sealed partial class ScriptedTask : BehaviourTask
{
    [Stored] public string Id = "";
    [Stored] public string Script = "S";

    int _updates;

    TaskTrace Trace => Object.Get<TaskTrace>()!;

    protected override void OnStart() => _updates = 0;

    protected override BehaviourStatus OnUpdate()
    {
        Trace.Text += Id;
        Trace.OnUpdate?.Invoke(Id);
        return Script[Math.Min(_updates++, Script.Length - 1)] switch { 'S' => Success, 'F' => Failure, _ => Running };
    }

    protected override void OnEnd() => Trace.Ended += Id;
}

sealed class TaskTrace : Component
{
    public string Text = "", Ended = "";
    public Action<string>? OnUpdate;
}

public sealed class BehaviourTreeTests : TestWorld
{
    TaskTrace _trace = null!;

    static ScriptedTask Do(string id, string script = "S") => new() { Id = id, Script = script };

    static T Of<T>(params BehaviourTask[] children) where T : CompositeTask, new() => new() { Children = children };

    BehaviourTree Run(BehaviourTask[] tasks, OnTask[]? handlers = null, params SharedVariable[] variables)
    {
        var owner = new SceneObject("actor");
        _trace = owner.Add<TaskTrace>();
        var source = new BehaviourSource { Root = Of<SequenceTask>(tasks), Handlers = handlers ?? [], Variables = [.. variables] };
        return (BehaviourTree)owner.Add(new BehaviourTree { ExternalBehavior = source });
    }

    /// <summary>The tasks that were updated in each frame.</summary>
    string Play(int frames)
    {
        var updates = new List<string>();
        for (int i = 0; i < frames; i++)
        {
            _trace.Text = "";
            Frames();
            updates.Add(_trace.Text);
        }
        return string.Join(' ', updates).Trim();
    }

    [Fact]
    public void Composites_and_decorators_run_their_children_in_order_and_end_as_stated()
    {
        (BehaviourTask Task, string Updates, BehaviourStatus Result)[] cases =
        [
            (Of<SequenceTask>(Do("a"), Do("b", "RS"), Do("c")), "ab bc", Success),
            (Of<SequenceTask>(Do("a", "F"), Do("b")), "a", Failure),
            (Of<SelectorTask>(Do("a", "F"), Do("b", "RS"), Do("c")), "ab b", Success),
            (Of<SelectorTask>(Do("a", "F"), Do("b", "F")), "ab", Failure),
            (Of<ParallelTask>(Do("a"), Do("b", "RRS")), "ab b b", Success),
            (Of<ParallelTask>(Do("a", "R"), Do("b", "RF")), "ab ab", Failure),
            (new ParallelTask { Until = ParallelEnd.Any, Children = [Do("a", "F"), Do("b", "RS"), Do("c", "R")] }, "abc b", Success),
            (new ParallelTask { Until = ParallelEnd.First, Children = [Do("a", "R"), Do("b", "RF")] }, "ab ab", Failure),
            (Of<InvertTask>(Do("a", "RF")), "a a", Success),
            (Of<TryTask>(Do("a", "F"), Do("b")), "a", Success),
            (Of<RepeatTask>(Do("a", "F")), "a a a a", Running),
            (new RepeatTask { Times = 2, Children = [Do("a"), Do("b")] }, "ab ab", Success),
            (new RepeatTask { Until = Failure, Children = [Do("a", "RF")] }, "a a", Success),
            (new RandomChoiceTask { Weights = [0, 1, 0], Children = [Do("a"), Do("b", "RS"), Do("c")] }, "b b", Success),
            (Of<SequenceTask>(new WaitTask { Seconds = 0.04f }, Do("a")), "a", Success),
        ];
        foreach (var (task, updates, result) in cases)
        {
            var tree = Run([task]);
            Assert.Equal((updates, result), (Play(4), tree.ExecutionStatus));
            tree.Object.Destroy();
            Assert.Equal(_trace.Ended.Distinct().Order(), updates.Replace(" ", "").Distinct().Order());
        }
    }

    [Fact]
    public void A_condition_that_changes_interrupts_the_running_branch_before_the_next_one_starts()
    {
        var isNear = new SharedBool { Name = "IsNear" };
        var attack = Of<WhileTask>(new IsSetTask { Variable = isNear }, Do("a", "R"));
        var tree = Run([Of<PriorityTask>(attack, Do("w", "R"))], null, isNear);
        Assert.Equal("w w", Play(2));

        tree.SetVariable("IsNear", true);
        _trace.OnUpdate = id => Assert.Equal(id == "a" ? "w" : "wa", _trace.Ended);
        Assert.Equal("a a", Play(2));
        tree.SetVariable("IsNear", false);
        Assert.Equal("w w", Play(2));
        Assert.False(isNear.Value, "the shared source is never written to");
    }

    [Fact]
    public void A_handler_runs_inside_the_call_that_sends_its_event_even_when_the_tree_ends_right_after()
    {
        SharedVariable[] arguments =
        [
            new SharedString { Name = "tag" },
            new SharedVector3 { Name = "way" },
            new SharedObject { Name = "other" },
        ];
        var isMonster = new EqualTask { Variable = arguments[0], To = (SharedString)"Monster" };
        var tree = Run([], [new OnTask { Event = "Hit", Into = arguments, Children = [isMonster, Do("h"), Do("r", "RS")] }], arguments);
        var other = new SceneObject("other");

        tree.SendEvent("Hit", "Wall", Vector2.UnitY, other);
        tree.SendEvent("Miss");
        Assert.Equal("", _trace.Text);
        tree.SendEvent("Hit", "Monster", Vector2.UnitX, other);
        Assert.Equal(("hr", Vector3.UnitX), (_trace.Text, tree.GetVariable<Vector3>("way")));
        Assert.Equal("r", Play(3));

        other.Destroy();
        Assert.Null(tree.GetVariable<SceneObject?>("other"));
        tree.IsEnabled = false;
        tree.SendEvent("Hit", "Monster", Vector2.UnitX, other);
        Assert.Equal("", _trace.Text);
    }

    [Fact]
    public void An_event_is_received_once_and_is_forgotten_by_a_restart()
    {
        var tree =
            Run([Of<RepeatTask>(Of<PriorityTask>(Of<SequenceTask>(new ReceivedTask { Event = "Go" }, Do("g", "RS")), Do("i", "R")))]);
        Assert.Equal("i", Play(1));
        tree.SendEvent("Go");
        Assert.Equal("g g i i", Play(4));
        tree.SendEvent("Go");
        tree.Start();
        Assert.Equal("i", Play(1));
    }

    [Theory]
    [InlineData("disable", "a")]
    [InlineData("deactivate", "a")]
    [InlineData("destroy", "a")]
    [InlineData("replace", "a")]
    [InlineData("restart", "a a a")]
    public void A_task_may_end_its_own_tree_and_nothing_after_it_runs(string how, string updates)
    {
        var tree = Run([Of<ParallelTask>(Of<SequenceTask>(Do("a"), Do("b")), Do("c"))]);
        _trace.OnUpdate = _ =>
        {
            if (how == "disable") tree.IsEnabled = false;
            else if (how == "deactivate") tree.Object.IsActive = false;
            else if (how == "destroy") tree.Object.Destroy();
            else if (how == "replace") tree.ExternalBehavior = null;
            else tree.Start();
        };
        Assert.Equal(updates, Play(3));
        Assert.Equal(updates.Replace(" ", ""), _trace.Ended);
    }

    [Fact]
    public void A_task_that_pauses_its_own_tree_holds_back_the_rest_until_it_resumes()
    {
        var tree = Run([Of<ParallelTask>(Of<SequenceTask>(Do("a"), Do("b")), Do("c", "RS"))]);
        (tree.PauseWhenDisabled, tree.LogTaskChanges) = (true, true);
        _trace.OnUpdate = id => tree.IsEnabled = id != "a";
        Assert.Equal("a", Play(2));
        tree.IsEnabled = true;
        Assert.Equal(("bc c", Success), (Play(3), tree.ExecutionStatus));
    }

    [Theory]
    [InlineData("RR", "r h")]
    [InlineData("S", "r")]
    public void A_handler_that_replaces_its_tree_leaves_nothing_of_the_old_one_running(string script, string updates)
    {
        OnTask[] handlers = [new() { Event = "Hit", Children = [Do("h", script)] }, new() { Event = "Hit", Children = [Do("x", "R")] }];
        var tree = Run([Do("r", "R")], handlers);
        string before = Play(1);
        bool replacesAtOnce = script == "S";
        if (!replacesAtOnce) tree.SendEvent("Hit");
        _trace.OnUpdate = _ => tree.ExternalBehavior = new BehaviourSource();
        _trace.Text = "";
        if (replacesAtOnce) tree.SendEvent("Hit");
        Assert.Equal(replacesAtOnce ? "h" : "", _trace.Text);
        Assert.Equal(updates, $"{before} {Play(2)}".Trim());
    }

    [Fact]
    public void A_handler_that_sends_its_own_event_does_not_loop_and_a_task_that_throws_only_fails()
    {
        var tree = Run([Of<SelectorTask>(Do("x"), Do("y"))], [new OnTask { Event = "Blast", Children = [Do("b")] }]);
        _trace.OnUpdate = id =>
        {
            if (id == "x") throw new InvalidOperationException("on purpose");
            tree.SendEvent("Blast");
        };
        Assert.Equal("xyb", Play(2));
    }

    [Fact]
    public void The_switches_decide_whether_it_starts_pauses_restarts_and_resets()
    {
        var count = new SharedFloat { Name = "Count" };
        var tree = Run([Do("a"), new SetTask { Variable = count, To = (SharedFloat)9 }, Do("b", "RRS")], null, count);
        tree.SetVariable("Count", 3);
        tree.SetVariable("Unused", Vector2.One);
        Assert.Throws<ArgumentException>(() => tree.SetVariable("Count", "three"));
        string AfterOffAndOn(int frames)
        {
            tree.IsEnabled = false;
            Frames();
            tree.IsEnabled = true;
            return Play(frames);
        }

        Assert.Equal("ab", Play(1));
        Assert.Equal("ab", AfterOffAndOn(1));
        tree.PauseWhenDisabled = true;
        Assert.Equal("b b", AfterOffAndOn(4));
        tree.RestartWhenComplete = true;
        Assert.Equal("ab b b ab", Play(4));

        (tree.PauseWhenDisabled, tree.StartWhenEnabled, tree.ResetValuesOnRestart) = (false, false, true);
        Assert.Equal("", AfterOffAndOn(2));
        tree.Start();
        Assert.Equal(3, tree.GetVariable<float>("Count"));
    }

    [Fact]
    public void Copies_of_an_object_have_variables_of_their_own_and_running_trees_allocate_nothing()
    {
        SharedVariable[] variables = [new SharedObject { Name = "Prey" }, new SharedVector2 { Name = "Way" }];
        var (prey, way) = ((SharedObject)variables[0], variables[1]);
        var chase = new MoveToTask { Target = prey, Speed = 1 };
        var rest = Of<SequenceTask>(new WithinTask { Distance = 1, Of = prey }, new WaitTask { Seconds = 0.1f });
        var tree = Run([Of<RepeatTask>(Of<PriorityTask>(rest, chase))], [new OnTask { Event = "Hit", Into = [way] }], variables);
        var target = new SceneObject("prey", tree.Object);
        tree.Variables = [new SharedObject { Name = "Prey", Value = target }];
        target.Transform.Position = new(5, 0, 0);

        var copy = tree.Object.Copy().Get<BehaviourTree>()!;
        Assert.Same(copy.Object, copy.GetVariable<SceneObject?>(BehaviourSource.Self));
        Assert.Same(copy.Object.Child(0), copy.GetVariable<SceneObject?>("Prey"));
        Assert.Equal(0, Allocated.By(() =>
        {
            copy.SendEvent("Hit", Vector3.One);
            Frames(10);
        }));
        Assert.Equal((Vector2.Zero, Vector2.One), (tree.GetVariable<Vector2>("Way"), copy.GetVariable<Vector2>("Way")));
    }

    [Fact]
    public void General_tasks_act_on_the_owner_and_fail_without_what_they_need()
    {
        var way = new SharedVector2 { Name = "Way", Value = new(3, 4) };
        BehaviourTask[] tasks =
        [
            new SetVelocityTask { Direction = way, Speed = 10 },
            new SetActiveTask { Child = "glow", To = false },
            new SetBoolTask { Name = "walk" },
            new SendTask { Event = "Done" },
        ];
        var tree = Run(tasks, [new OnTask { Event = "Done", Children = [Do("d")] }], way);
        Assert.Equal(("", Failure), (Play(1), tree.ExecutionStatus));

        var body = (Body2D)tree.Object.Add(new Body2D { GravityScale = 0 });
        var glow = new SceneObject("glow", tree.Object);
        var controller = new AnimatorController { Parameters = [new("walk", ParameterType.Bool)], States = [new() { Name = "idle" }] };
        var animator = (Animator)tree.Object.Add(new Animator { Controller = controller });
        tree.Start();
        Assert.Equal("d", Play(1));
        Assert.Equal((new Vector2(6, 8), false, true), (body.Velocity, glow.IsActive, animator.GetBool("walk")));
    }
}
