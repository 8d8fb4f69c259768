using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Tests;

namespace Kelvarin.Engine.Tests;

/// <summary>A frame is one step here. Every case runs in 2D and in 3D.</summary>
public sealed class ContactTests() : TestWorld(frame: 0.02)
{
    internal sealed class Listener : Component, IContactBegin, IContactStay, IContactEnd
    {
        public string Heard = "";
        public int Stays;
        public Action? Begun;

        public void OnContactBegin(Contact contact)
        {
            Heard += "+";
            Begun?.Invoke();
        }

        public void OnContactStay(Contact contact) => Stays++;
        public void OnContactEnd(Contact contact) => Heard += "-";
    }

    static Listener Ball(bool flat, Vector3 at = default)
    {
        var ball = new SceneObject("ball");
        ball.Transform.Position = at;
        ball.Add(flat ? new CircleCollider2D() : new SphereCollider());
        ball.Add(flat ? new Body2D { GravityScale = 0 } : new Body3D { UseGravity = false });
        return ball.Add<Listener>();
    }

    static Listener Box(bool flat, Vector3 at, Vector3 size, bool isTrigger = false)
    {
        var box = new SceneObject("box");
        box.Transform.Position = at;
        box.Transform.LocalScale = size;
        box.Add(flat ? new BoxCollider2D { IsTrigger = isTrigger } : new BoxCollider { IsTrigger = isTrigger });
        return box.Add<Listener>();
    }

    static void Throw(Component ball, Vector3 velocity)
    {
        ball.Get<Body2D>()?.Velocity = velocity.AsVector2();
        ball.Get<Body3D>()?.Velocity = velocity;
    }

    public static MatrixTheoryData<bool, bool, string> PairRules => new([true, false], [true, false],
    [
        ":+", "away:+-", "away back:+-+", "hide:+-", "hide show:+-+", "destroy:+-", "off:+", "off on:+", "off away:+", "off away on:+-",
        "off away back on:+", "off hide:+-", "off destroy:+-", "layer:+-",
    ]);

    [Theory, MemberData(nameof(PairRules))]
    public void Both_sides_hear_the_same_begins_and_ends(bool flat, bool isTrigger, string rule)
    {
        var start = new Vector3(0.99f, 0, 0);
        var box = Box(flat, default, Vector3.One, isTrigger);
        var ball = Ball(flat, start);
        Frames(4);
        foreach (string action in rule.Split(':')[0].Split(' '))
        {
            if (action is "away" or "back") ball.Transform.Position = action == "away" ? start * 9 : start;
            if (action is "hide" or "show") ball.Object.IsActive = action == "show";
            if (action is "off" or "on") ball.Get<Collider>()!.IsEnabled = action == "on";
            if (action is "show") ball.Transform.Position = start;
            if (action is "destroy") ball.Object.Destroy();
            if (action is "layer") ball.Object.Layer = Layers.Named("Prop");
            Frames(4);
        }
        Assert.Equal((rule.Split(':')[1], rule.Split(':')[1]), (ball.Heard, box.Heard));
        Assert.True(ball.Stays > 0);
    }

    [Theory, InlineData(true), InlineData(false)]
    public void A_fast_ball_is_noticed_by_a_thin_trigger_and_may_destroy_itself_at_the_wall(bool flat)
    {
        var gate = Box(flat, new(3.9f, 0, 0), new(0.05f, 4, 4), isTrigger: true);
        var wall = Box(flat, new(9, 0, 0), new(0.05f, 4, 4));
        var ball = Ball(flat);
        ball.Begun = () => (ball.Heard.Length > 1 ? ball.Object : null)?.Destroy();
        Throw(ball, new(80, 0, 0));
        Frames(20);
        Assert.Equal(("+-", "+-", "+-+-"), (gate.Heard, wall.Heard, ball.Heard));
    }

    [Theory, InlineData(true), InlineData(false)]
    public void Five_balls_born_at_one_point_part_calmly(bool flat)
    {
        var balls = Enumerable.Range(0, 5).Select(_ => Ball(flat)).ToList();
        Frames(50);
        foreach (var ball in balls)
        {
            Assert.InRange(ball.Transform.Position.Length(), 0, 10);
            Assert.Single(balls, other => Vector3.Distance(other.Transform.Position, ball.Transform.Position) < 0.9f);
        }
    }

    [Theory, InlineData(true), InlineData(false)]
    public void Motion_is_even_between_steps(bool flat)
    {
        var ball = Ball(flat);
        Throw(ball, new(6, 0, 0));
        Frames(5, 1 / 60.0);
        for (int i = 0; i < 12; i++)
        {
            float before = ball.Transform.Position.X;
            Frames(1, 1 / 60.0);
            Assert.Equal(0.1f, ball.Transform.Position.X - before, 0.002f);
        }
    }

    [Fact]
    public void Rays_hit_every_collider_nearest_first_except_the_one_they_start_in()
    {
        foreach (bool flat in (bool[])[true, false])
            foreach (float x in (float[])[6, 0, 3]) Box(flat, new(x, 0, 0), Vector3.One);
        List<RayHit2D> flatHits = [];
        List<RayHit3D> hits = [];
        World.Part<Physics2D>().RaycastAll(default, new(2, 0), 10, flatHits);
        World.Part<Physics3D>().RaycastAll(default, new(2, 0, 0), 10, hits);
        Assert.Equal([2.5f, 5.5f], flatHits.Select(hit => MathF.Round(hit.Distance, 2)));
        Assert.Equal([2.5f, 5.5f], hits.Select(hit => MathF.Round(hit.Distance, 2)));
    }

    [Theory, InlineData(true), InlineData(false), Trait("soak", "physics")]
    public void Random_abuse_leaves_every_ball_in_its_room_and_every_begin_with_its_end(bool flat)
    {
        int thread = Environment.CurrentManagedThreadId;
        var logged = new List<string>();
        void Note(LogEntry entry) => (Environment.CurrentManagedThreadId == thread ? logged : null)?.Add(entry.StackTrace);
        Log.MessageLogged += Note;
        var random = new Random(Soak.Seed);
        Vector3 Any(float size) => (new Vector3(random.NextSingle(), random.NextSingle(), random.NextSingle()) * 2 - Vector3.One) * size;
        var all = new List<Listener> { Box(flat, default, new(3), isTrigger: true) };
        foreach (var axis in (Vector3[])[Vector3.UnitX, Vector3.UnitY, Vector3.UnitZ])
            if (!flat || axis.Z == 0)
                all.AddRange([Box(flat, axis * 7, new Vector3(16) - axis * 14), Box(flat, axis * -7, new Vector3(16) - axis * 14)]);
        var balls = new Listener?[8];
        for (int i = 0; i < Soak.Count(1500, 200_000); i++)
        {
            int index = random.Next(balls.Length);
            if (balls[index].Live() is not { } ball) all.Add(ball = balls[index] = Ball(flat));
            var other = balls[random.Next(balls.Length)];
            Action[] actions =
            [
                () => Throw(ball, Any(45)),
                () => Throw(ball, new(float.NaN)),
                () => ball.Transform.Position = random.Next(2) == 0 ? Any(4) : new(float.NaN),
                () => ball.Object.IsActive ^= true,
                () => ball.Begun = () => other?.Object.Destroy(),
                () => ball.Begun = ball.Object.Destroy,
                () => all[0].Transform.LocalScale = new(random.Next(4)),
                () => all[0].Get<Collider>()!.IsEnabled ^= true,
            ];
            actions[random.Next(actions.Length)]();
            Frames(1, random.Next(50) == 0 ? 2 : 1 / 60.0);
            foreach (var one in balls)
                if (one is { IsRunning: true }) Assert.InRange(one.Transform.Position.Length(), 0, 11);
        }
        all.ForEach(one => one.Object.Destroy());
        Log.MessageLogged -= Note;
        Assert.Empty(logged);
        Assert.All(all, one => Assert.Equal(one.Heard.Count('+'), one.Heard.Count('-')));
    }
}
