/*
 * Checks that fast balls stay inside thin walls in 3D, and measures time and allocation of a crowd
 * of 2D bodies, some of them run by behaviour trees. Run calls Shoot once and Crowd twice, with
 * and without walls, and joins the results into one figure. Both build their own World on a
 * ManualTime that advances 0.02 s a step. Random numbers come from fixed seeds, so each run of the
 * program makes the same choices.
 */
using System.Numerics;
using Kelvarin.Engine;

namespace Kelvarin.Bench;

static class PhysicsBench
{
    const int Shots = 10_000, Bodies = 200, Trees = 50;
    /// <summary>
    /// Equal to half the table's width, so that the arch around ArchCenter meets the side walls at
    /// Z = 9 and touches the top wall at Z = 19.
    /// </summary>
    const float ArchRadius = 10;

    static readonly Vector3 ArchCenter = new(0, 0, 9);

    [Benchmark("physics")]
    static Figure Run()
    {
        var (escaped, tableBytes) = Shoot();
        var (seconds, walledBytes) = Crowd(hasWalls: true);
        // The 2D solver allocates only in its continuous test against walls, so a room without walls shows the engine's own share.
        long ownBytes = Crowd(hasWalls: false).Bytes;
        string ours = $"{escaped} of {Shots} shots through a wall, {tableBytes} bytes a 3D frame; {Bodies} 2D bodies "
            + $"and {Trees} trees: {seconds * 1e3:0.000} ms a step, {ownBytes} bytes, and {walledBytes - ownBytes} bytes in the 2D library";
        // The walled room gives the time and the open room gives the bytes that are judged. What
        // the walls add in bytes is only printed.
        return new Figure(escaped == 0 && tableBytes == 0 && ownBytes == 0 && seconds < 0.001, ours, null, "0 shots, under 1 ms, 0 bytes");
    }

    /// <summary>
    /// A table of 20 by 38 with walls 0.1 thick, an arch of triangles at its top and a flipper that never rests. Every tenth shot starts
    /// five balls at one point.
    /// </summary>
    static (int Escaped, long Bytes) Shoot()
    {
        var time = new ManualTime();
        using var world = new World(time);
        // Z runs down the slope of the table, and the small pull along Y holds the balls to its
        // floor.
        world.Part<Physics3D>().Gravity = new(0, -5, -30);
        var bouncy = new PhysicsMaterial { Bounciness = 0.6f, BounceCombine = MaterialCombine.Maximum };
        var half = new Vector3(10, 1.6f, 19);
        foreach (var side in (Vector3[])[Vector3.UnitX, -Vector3.UnitX, Vector3.UnitY, -Vector3.UnitY, Vector3.UnitZ, -Vector3.UnitZ])
        {
            // Thin along the side's own axis and one unit longer than the table along the others,
            // so that walls overlap at the corners. For the X side the size is (0.1, 4.2, 39).
            var size = Vector3.Lerp(half * 2 + Vector3.One, new Vector3(0.1f), Vector3.Abs(side));
            new SceneObject("wall").Add(new BoxCollider { Center = side * half, Size = size, Material = bouncy });
        }
        new SceneObject("bumper").Add(new CapsuleCollider { Center = new(3, 0, 12), Radius = 1, Height = 8, Material = bouncy });
        new SceneObject("hole").Add(new SphereCollider { Center = new(-3, -1, 5), IsTrigger = true });
        var arch = MeshShapes.Grid(32, 1, uv =>
        {
            // uv.X sweeps half a circle from the left over the top to the right: 0.5 gives the
            // direction (0, 0, 1) and a point at Z = 19. The normals point inwards, to the side
            // where the balls are.
            var (sin, cos) = MathF.SinCos(uv.X * MathF.PI);
            var outwards = new Vector3(-cos, 0, sin);
            return (ArchCenter + outwards * ArchRadius + Vector3.UnitY * (2 - 4 * uv.Y), -outwards);
        });
        new SceneObject("arch").Add(new MeshCollider { Mesh = arch.ToMesh("arch"), Material = bouncy });
        var flipper = new SceneObject("flipper");
        flipper.Transform.Position = new(-4, 0, -13);
        flipper.Add(new Body3D { IsKinematic = true });
        flipper.Add(new BoxCollider { Center = new(2, 0, 0), Size = new(4, 4, 0.5f) });
        var balls = new Body3D[5];
        for (int i = 0; i < balls.Length; i++) balls[i] = new SceneObject("ball").Add<SphereCollider>().Object.Add<Body3D>();

        void Frame()
        {
            // The remainder is taken in double before the cast, since over 300,000 frames the
            // growing time would cost the float its precision. One swing takes about 0.31 s, some
            // 16 frames.
            flipper.Transform.LocalAngles = new(0, 30 * MathF.Sin((float)(world.Clock.Time * 20 % MathF.Tau)), 0);
            time.Advance(0.02);
            world.NextFrame();
        }

        var random = new Random(1);
        int escaped = 0;
        for (int shot = 1; shot <= Shots; shot++)
        {
            var start = new Vector3(random.NextSingle() * 16 - 8, -1.05f, random.NextSingle() * 26 - 17);
            for (int i = 0; i < balls.Length; i++)
            {
                // Balls that sit out a shot are still moved to its start, which lies inside the
                // table and so adds nothing to the escaped count.
                balls[i].Object.IsActive = i == 0 || shot % 10 == 0;
                balls[i].Position = start;
            }
            var (sin, cos) = MathF.SinCos(random.NextSingle() * MathF.Tau);
            // At 40 to 80 units a second a ball moves 0.8 to 1.6 in a step, many times the wall's
            // thickness of 0.1, so a test of end positions alone would miss the wall.
            balls[0].Velocity = new Vector3(cos, 0, sin) * (40 + 40 * random.NextSingle());
            for (int step = 0; step < 30; step++) Frame();
            // Looks at the balls after 30 steps, or 0.6 s. It counts balls, so a shot with five of
            // them can add up to five.
            escaped += balls.Count(ball => Vector3.GreaterThanAny(Vector3.Abs(ball.Position), half) || IsBehindArch(ball.Position));
        }
        // The last shot is number 10,000, a tenth one, so all five balls are active while
        // allocation is measured.
        return (escaped, Measure.Allocated(200, Frame));
    }

    /// <summary>
    /// Below Z = 9 the side walls bound the table, so the circle matters only above it. Height is
    /// left out: (9, 1, 15) lies about 10.8 from the centre in the plane and so is behind the arch.
    /// </summary>
    static bool IsBehindArch(Vector3 point) => point.Z > ArchCenter.Z && Vector3.Distance(point with { Y = 0 }, ArchCenter) > ArchRadius;

    /// <summary>Bodies that keep running into each other and through triggers. Some are run by behaviour trees.</summary>
    static (double Seconds, long Bytes) Crowd(bool hasWalls)
    {
        var time = new ManualTime();
        using var world = new World(time);
        world.Random.Seed(1);
        var room = new SceneObject("room");
        // Two outlines, the outer one 34 wide and the inner one 30, enclose the room.
        if (hasWalls) room.Add(new PolygonCollider2D { Points = [Square(17), Square(15)] });
        for (int i = 0; i < 20; i++) room.Add(new BoxCollider2D { Offset = new(i % 5 * 5 - 10, i / 5 * 5 - 8), IsTrigger = true });
        var bodies = new Body2D[Bodies];
        for (int i = 0; i < Bodies; i++)
        {
            var figure = new SceneObject("figure");
            figure.Add(i % 2 == 0 ? new CircleCollider2D { Radius = 0.4f } : new BoxCollider2D { Size = new(0.7f) });
            bodies[i] = (Body2D)figure.Add(new Body2D { GravityScale = 0, FreezeRotation = true });
            // Rows of 15 at a distance of 1.9, from -13.3 to 13.3 across, start the bodies inside
            // the walls and without overlap.
            bodies[i].Position = new Vector2(i % 15 - 7, i / 15 - 7) * 1.9f;
        }
        var hunter = Hunter();
        var trees = new BehaviourTree[Trees];
        for (int i = 0; i < Trees; i++)
        {
            trees[i] = (BehaviourTree)bodies[i].Object.Add(new BehaviourTree { ExternalBehavior = hunter });
            // The trees share one source, so each gets its own prey by name. Body 0 hunts body 199
            // and body 49 hunts body 150, so no prey has a tree itself.
            trees[i].SetVariable("Prey", bodies[^(i + 1)].Object);
        }
        var random = new Random(1);

        void Step()
        {
            trees[random.Next(Trees)].SendEvent("Hit", Vector2.UnitX);
            for (int i = 0; i < 10; i++)
            {
                var body = bodies[random.Next(Bodies)];
                // Goals lie up to 25 from the middle on each axis, beyond the walls at 15, so that
                // bodies keep running into them.
                var goal = new Vector2(random.NextSingle() - 0.5f, random.NextSingle() - 0.5f) * 50;
                body.Velocity = Vector2.Normalize(goal - body.Position) * 4;
            }
            time.Advance(0.02);
            world.NextFrame();
        }

        double seconds = Measure.Median(5000, Step);
        return (seconds, Measure.Allocated(200, Step));
    }

    /// <summary>A monster's tree: it runs to its prey, rests beside it, and is knocked back by a hit.</summary>
    static BehaviourSource Hunter()
    {
        var prey = new SharedObject { Name = "Prey" };
        var push = new SharedVector2 { Name = "Push" };
        // The wait is reached only when the prey is within 2 units. Otherwise the sequence fails
        // and the priority below goes on to the chase.
        var rest = new SequenceTask { Children = [new WithinTask { Distance = 2, Of = prey }, new WaitTask { Seconds = 0.5f, UpTo = 1 }] };
        var choice = new PriorityTask { Children = [rest, new MoveToTask { Target = prey, Speed = 3 }] };
        return new BehaviourSource
        {
            Variables = [prey, push],
            Root = new RepeatTask { Children = [choice] },
            Handlers = [new OnTask { Event = "Hit", Into = [push], Children = [new SetVelocityTask { Direction = push, Speed = 6 }] }],
        };
    }

    static Vector2[] Square(float half) => [new(-half, -half), new(half, -half), new(half, half), new(-half, half)];
}
