/*
 * Walks followers through a small walled room and checks where they end, how long they take and
 * that they keep out of walls. The constructor builds the tilemap and lays a graph with one node
 * per tile over it; Follower then makes an interpolating, a steering or a physics-driven walker,
 * and Arrive plays frames until its path ends. Many expected times and distances follow from the
 * map in Rows and from default speeds, so a change to either shifts them.
 */
using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Tests;

namespace Kelvarin.Engine.Tests;

public sealed class PathFollowerTests : TileWorld
{
    /// <summary>
    /// The wall at y = 5, counted from the bottom row as 0, parts Above from Below and leaves a gap
    /// only at x = 10 and 11. WalledOff lies in a single open tile with walls all round it.
    /// </summary>
    static readonly Vector2 Above = new(6.5f, 8.5f), Below = new(6.5f, 2.5f), WalledOff = new(1.5f, 1.5f);

    const string Rows = """
        #############
        #...........#
        #...........#
        #...........#
        #...........#
        #...........#
        ##########..#
        #...........#
        #...........#
        ###.........#
        #.#.........#
        #############
        """;

    readonly Tilemap _room;
    readonly PathGraph _graph;

    public PathFollowerTests()
    {
        _room = Room(Rows);
        // Centred on half its size, so that node (x, y) covers tile (x, y). The large MaxFrameTime
        // leaves searches room to finish at once; one test sets it to 0 to make them wait.
        _graph = (PathGraph)_room.Object.Add(new PathGraph { Width = 13, Depth = 12, Center = new(6.5f, 6), MaxFrameTime = 1000 });
        _room.Object.Add<RVOSimulator>();
        _room.Object.Add<RVONavmesh>();
    }

    /// <summary>
    /// A steerer without a body has no collider to hold it back, so the graph has to keep it out of
    /// walls; one with a body leaves that to its circle. A misspelt kind would give a steerer with
    /// neither.
    /// </summary>
    static PathFollower Follower(string kind, Vector2 position)
    {
        var owner = At(position);
        if (kind == "lerp") return owner.Add<PathLerp>();
        if (kind == "body") AddBody(owner, new CircleCollider2D { Radius = 0.38f });
        owner.Add<RVOController>();
        return (PathFollower)owner.Add(new PathSteer { ConstrainInsideGraph = kind == "steer" });
    }

    static Vector2 PositionOf(Component component) => component.Transform.Position.AsVector2();

    /// <summary>Plays until the follower has arrived, and returns the seconds that it took.</summary>
    double Arrive(PathFollower follower, double frame = 1 / 60.0, Action? eachFrame = null)
    {
        double start = World.Clock.Time;
        // Plays no frame and returns 0 if the path has already ended, so a new Destination has to
        // clear ReachedEndOfPath at once.
        while (!follower.ReachedEndOfPath)
        {
            Frames(1, frame);
            eachFrame?.Invoke();
            Assert.True(_graph.Grid.IsWalkable(PositionOf(follower)), $"inside a wall at {PositionOf(follower)}");
            Assert.True(World.Clock.Time - start < 20, $"stuck at {PositionOf(follower)}");
        }
        return World.Clock.Time - start;
    }

    [Theory]
    [InlineData("lerp", 1 / 60.0)]
    [InlineData("steer", 1 / 60.0)]
    [InlineData("body", 1 / 60.0)]
    [InlineData("lerp", 2)]
    [InlineData("steer", 2)]
    [InlineData("body", 2)]
    public void A_follower_goes_round_the_wall_and_ends_beside_a_target_that_it_cannot_reach(string kind, double frame)
    {
        var follower = Follower(kind, Above);
        follower.Destination = Below;
        // Round the corners of the gap the way is about 4.3 + 1 + 4.3 = 9.6 units, which takes 3.2
        // s at 3 units a second. Frames of 2 s get a wider limit because arrival is noticed only
        // between frames.
        Assert.InRange(Arrive(follower, frame), 3.2, frame < 1 ? 4.8 : 8);
        Assert.True(follower.ReachedDestination && Vector2.Distance(Below, PositionOf(follower)) <= 0.2f);

        follower.Destination = WalledOff;
        Assert.False(follower.ReachedEndOfPath);
        Arrive(follower, frame);
        Assert.False(follower.ReachedDestination);
        // The nearest tiles that can be reached begin 1.5 from the target, at x = 3 and at y = 3,
        // and a follower stops a little inside them.
        Assert.InRange(Vector2.Distance(WalledOff, PositionOf(follower)), 1.5f, 2.2f);
    }

    [Fact]
    public void The_interpolating_follower_keeps_its_speed_stops_teleports_and_walks_straight_without_a_graph()
    {
        var follower = Follower("lerp", Above);
        follower.Destination = Below;
        Frames(30);
        Assert.Equal(3, follower.Velocity.Length(), 0.01f);
        follower.IsStopped = true;
        float remaining = follower.RemainingDistance;
        Frames(30);
        Assert.Equal(remaining, follower.RemainingDistance);

        follower.IsStopped = false;
        follower.Teleport(Below);
        Assert.True(Arrive(follower) < 0.05);
        follower.Destination = new(500, 500);
        // A failed search must end the path too, or this would run into the limit of 20 s.
        Arrive(follower);
        Assert.Equal((PathResult.Failed, Below), (follower.Result, PositionOf(follower)));

        _graph.IsEnabled = false;
        follower.Destination = Above;
        // Six units at 3 a second take 120 frames, and one more is allowed. The straight line runs
        // through the wall, so Arrive with its wall check cannot be used here.
        Frames(121);
        Assert.Equal((true, Above), (follower.ReachedDestination, PositionOf(follower)));
        follower.Destination = new(float.NaN, 0);
        Frames(5);
        Assert.Equal(Above, PositionOf(follower));
    }

    [Theory]
    [InlineData("lerp"), InlineData("steer")]
    public void A_follower_born_in_a_wall_walks_out_and_one_destroyed_while_it_waits_for_a_path_is_dropped(string kind)
    {
        (_graph.MaxFrameTime, _graph.LogPathResults) = (0, PathLog.Normal);
        // The first starts inside the wall tile (6, 5) and has to leave it before it can go round.
        // The second is destroyed one frame after it asked for a path, and its request must not
        // hold up the first.
        var (first, lost) = (Follower(kind, new(6.5f, 5.7f)), Follower(kind, Above));
        first.Destination = lost.Destination = Below;
        Frames();
        lost.Object.Destroy();
        Frames(420);
        Assert.True(first.ReachedDestination, $"stuck at {PositionOf(first)}");
    }

    [Fact]
    public void A_door_that_opens_shortens_the_way_and_bodies_and_triggers_block_no_node()
    {
        At(new(6.5f, 3.5f)).Add(new BoxCollider2D { IsTrigger = true });
        var follower = Follower("body", Above);
        Frames();
        Assert.True(_graph.Grid.IsWalkable(Above) && _graph.Grid.IsWalkable(6, 3));

        _room.SetTile(new(6, 5), null);
        _graph.UpdateArea(new Rect(6, 5, 1, 1));
        follower.Destination = Below;
        // Through the door it is 6 units, about 2 s. The upper limit lies below the 3.2 s that the
        // way round needs, so the old path would fail.
        Assert.InRange(Arrive(follower), 1.8, 2.5);
    }

    [Theory]
    [InlineData("steer")]
    [InlineData("body")]
    public void Five_born_at_one_point_part_pass_the_gap_and_gather_round_their_target(string kind)
    {
        var prey = At(Below).Add<RVOController>();
        var pack = Enumerable.Range(0, 5).Select(_ => Follower(kind, Above)).ToList();
        pack.ForEach(follower => follower.Target = prey.Transform);
        float Closest() => pack.Min(a => pack.Where(b => b != a).Min(b => Vector2.Distance(PositionOf(a), PositionOf(b))));
        // All five start on the same point, so their distances are checked only after a second of
        // parting.
        Frames(60);
        for (int frame = 0; frame < 480; frame++)
        {
            Frames();
            Assert.True(Closest() > 0.6f, $"two are {Closest()} apart in frame {frame}");
            Assert.All(pack, follower => Assert.True(_graph.Grid.IsWalkable(PositionOf(follower))));
        }
        Assert.All(pack, follower => Assert.InRange(Vector2.Distance(Below, PositionOf(follower)), 0.6f, 2));
        if (kind == "steer") Assert.Equal(0, Allocated.By(() => Frames(60)));
    }

    /// <summary>
    /// As a layer mask, -1 has all bits set and 0 has none. With equal priorities the first gives
    /// way a little; with 1 against 0, or when it collides with nobody, it keeps its line and the
    /// second makes the detour.
    /// </summary>
    [Theory]
    [InlineData(0.5f, -1)]
    [InlineData(1, -1)]
    [InlineData(0.5f, 0)]
    public void Two_who_meet_head_on_pass_each_other_by_priority_and_layer(float priority, int collidesWith)
    {
        var (left, right) = (new Vector2(2, 8.5f), new Vector2(11, 8.5f));
        var (first, second) = (Follower("steer", left), Follower("steer", right));
        (first.Destination, second.Destination) = (right, left);
        (first.Get<RVOController>()!.Priority, second.Get<RVOController>()!.Priority) = (priority, 1 - priority);
        first.Get<RVOController>()!.CollidesWith = collidesWith;
        float closest = 9, firstDetour = 0;
        double seconds = Arrive(first, eachFrame: () =>
        {
            closest = Math.Min(closest, Vector2.Distance(PositionOf(first), PositionOf(second)));
            firstDetour = Math.Max(firstDetour, Math.Abs(PositionOf(first).Y - 8.5f));
        });
        Assert.True(closest > 0.7f && seconds < 4.2, $"{closest} apart, {seconds} s");
        Assert.Equal(priority < 1 && collidesWith != 0, firstDetour > 0.1f);
    }

    [Fact]
    public void A_tree_walks_to_its_target_halts_when_interrupted_and_fails_when_there_is_no_way()
    {
        var prey = new SharedObject { Name = "Prey" };
        var follower = Follower("body", Above);
        var source = new BehaviourSource { Variables = [prey], Root = new() { Children = [new WalkToTask { Target = prey, Within = 1 }] } };
        var tree = (BehaviourTree)follower.Object.Add(new BehaviourTree { ExternalBehavior = source });
        // Puts a new object at the position, runs the tree for 5.5 s and returns its status. The
        // second call sets out from where the first ended.
        BehaviourStatus Chase(Vector2 position)
        {
            tree.SetVariable<SceneObject?>("Prey", At(position));
            tree.Start();
            Frames(330);
            return tree.ExecutionStatus;
        }

        Assert.Equal(BehaviourStatus.Success, Chase(Below));
        Assert.Equal((null, Vector2.Zero), (follower.Destination, follower.Velocity));
        // No tile that can be reached comes within 1 of this point, so walking to the end of a
        // partial path must not count as success.
        Assert.Equal(BehaviourStatus.Failure, Chase(WalledOff));
    }

    [Fact]
    public void Zero_sizes_and_speeds_that_are_no_number_leave_everybody_in_the_room()
    {
        var followers = new List<Component>();
        foreach (float value in (float[])[0, -1, float.NaN])
        {
            followers.Add(At(Above).Add(new PathLerp { Speed = value, Destination = Below }));
            followers.Add(At(Above).Add(new PathSteer { MaxSpeed = value, Destination = Below }));
            followers.Add(At(Above).Add(new PathSteer { MaxAcceleration = value, Destination = Below }));
            followers.Add(At(Above).Add(new PathSteer { Radius = value, SlowdownDistance = value, Destination = Below }));
        }
        // Twelve followers now share one point without a radius or a time horizon. They need not
        // arrive, only stay on walkable nodes.
        followers.ForEach(follower => follower.Object.Add(new RVOController { Radius = 0, AgentTimeHorizon = 0 }));
        Frames(120);
        Assert.All(followers, follower => Assert.True(_graph.Grid.IsWalkable(PositionOf(follower)), $"{PositionOf(follower)}"));
    }

    [Theory]
    [InlineData("lerp", FollowerOrientation.XAxisForward)]
    [InlineData("steer", FollowerOrientation.YAxisForward)]
    [InlineData("body", FollowerOrientation.YAxisForward)]
    [InlineData("steer", FollowerOrientation.ZAxisForward)]
    public void A_follower_turns_its_forward_axis_to_where_it_walks(string kind, FollowerOrientation orientation)
    {
        var follower = Follower(kind, Above);
        (follower.EnableRotation, follower.Orientation, follower.Destination) = (true, orientation, Above - 4 * Vector2.UnitX);
        Arrive(follower);
        // Indexed by the number of the orientation, so the order must match the enum: up for Y,
        // right for X, forward for Z.
        Vector3[] axes = [follower.Transform.Up, follower.Transform.Right, follower.Transform.Forward];
        Assert.Equal(-1, axes[(int)orientation].X, 0.01f);
    }

    [Fact]
    public void A_locked_agent_is_walked_round_and_batched_updates_wait_for_their_interval()
    {
        var (walker, sleeper) = (Follower("steer", Above - 3 * Vector2.UnitX), Follower("steer", Above));
        sleeper.Get<RVOController>()!.LockWhenNotMoving = true;
        walker.Destination = Above + 3 * Vector2.UnitX;
        Arrive(walker, eachFrame: () => Assert.True(Vector2.Distance(Above, PositionOf(walker)) > 0.7f));
        Assert.Equal(Above, PositionOf(sleeper));

        _graph.BatchGraphUpdates = true;
        // The first update is applied within its frame. The second comes one frame later and is
        // held back until the interval is over, which 15 more frames cover.
        foreach (int x in (int[])[2, 4])
        {
            _room.SetTile(new(x, 5), null);
            _graph.UpdateArea(new Rect(x, 5, 1, 1));
            Frames();
        }
        Assert.Equal((true, false), (_graph.Grid.IsWalkable(2, 5), _graph.Grid.IsWalkable(4, 5)));
        Frames(15);
        Assert.True(_graph.Grid.IsWalkable(4, 5));
    }
}
