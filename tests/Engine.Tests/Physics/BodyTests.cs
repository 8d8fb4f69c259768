using System.Numerics;

namespace Kelvarin.Engine.Tests;

public sealed class BodyTests() : TestWorld(frame: 0.02)
{
    internal sealed class StepWalker : Component
    {
        protected override void OnFixedStep() => Get<Body2D>()!.MovePosition(Transform.Position.AsVector2() + new Vector2(0.1f, 0));
    }

    [Fact]
    public void A_figure_that_steps_on_from_its_transform_loses_no_way_to_interpolation()
    {
        var figure = new SceneObject("figure").Add<Body2D>();
        figure.Object.Add<StepWalker>();
        Frames(60, 1 / 60.0);
        Assert.Equal(5, figure.Position.X, 0.11f);
    }

    [Fact]
    public void A_ball_bounces_off_a_mesh_by_its_material_and_comes_to_rest_on_it()
    {
        var floor = new SceneObject("floor");
        floor.Transform.LocalScale = new(20, 1, 20);
        var bouncy = new PhysicsMaterial { Bounciness = 0.6f, BounceCombine = MaterialCombine.Maximum };
        floor.Add(new MeshCollider { Mesh = MeshShapes.Cube().ToMesh("cube"), Material = bouncy });
        var ball = new SceneObject("ball").Add<SphereCollider>().Object.Add<Body3D>();
        ball.Position = new(2, 3, 1);
        ball.Velocity = new(0, -60, 0);
        Frames(3);
        Assert.InRange(ball.Velocity.Y, 34, 38);
        Frames(1500);
        Assert.True(Vector3.Distance(ball.Position, new(2, 1, 1)) < 0.05f, $"at {ball.Position}");
    }

    [Fact]
    public void A_figure_that_presses_against_merged_boxes_slides_along_them_at_full_speed()
    {
        var wall = new SceneObject("wall").Add<CompositeCollider2D>();
        for (int x = -1; x < 12; x++) wall.Object.Add(new BoxCollider2D { Offset = new(x, 1.1f), UsedByComposite = true });
        var figure = new SceneObject("figure").Add<BoxCollider2D>().Object.Add<Body2D>();
        figure.FreezeRotation = true;
        for (int step = 0; step < 100; step++)
        {
            figure.MovePosition(figure.Position + new Vector2(0.1f));
            Frames();
        }
        Assert.Equal(4, Assert.Single(wall.Paths).Length);
        Assert.Equal(10, figure.Position.X, 0.2f);
        Assert.Equal(0.1f, figure.Position.Y, 0.03f);
    }

    [Theory, InlineData(true, 400), InlineData(false, 2)]
    public void A_kinematic_trigger_moved_by_its_transform_meets_what_lies_on_its_way(bool flat, float stride)
    {
        Collider Area() => flat ? new BoxCollider2D { IsTrigger = true } : new BoxCollider { IsTrigger = true, Size = new(0.3f) };
        var target = new SceneObject("target").Add(Area()).Object.Add<ContactTests.Listener>();
        target.Transform.Position = new(stride * 1.5f, 0, 0);
        var shot = new SceneObject("shot").Add(Area());
        shot.Object.Add(flat ? new Body2D { Type = BodyType.Kinematic } : new Body3D { IsKinematic = true });
        for (int step = 0; step < 6; step++)
        {
            shot.Transform.Position = new(stride * step, 0, 0);
            Frames();
        }
        Assert.Equal("+-", target.Heard);
    }

    [Fact]
    public void A_frozen_ball_stays_put_and_flies_on_with_its_old_velocity_when_thawed()
    {
        var collider = new SceneObject("ball").Add<SphereCollider>();
        var ball = collider.Object.Add<Body3D>();
        ball.Velocity = new(10, 0, 0);
        Frames(3);
        var (position, velocity) = (ball.Position, ball.Velocity);
        (ball.IsKinematic, ball.Constraints, collider.IsEnabled) = (true, BodyConstraints.All, false);
        Frames(10);
        Assert.Equal(position, ball.Transform.Position);
        Assert.Equal(0, World.Part<Physics3D>().OverlapSphere(position, 1));

        (ball.IsKinematic, ball.Constraints, collider.IsEnabled) = (false, BodyConstraints.None, true);
        ball.AddForce(velocity, ForceMode.VelocityChange);
        Frames(5);
        Assert.Equal(position.X + 1, ball.Position.X, 0.21f);
        Assert.Equal(1, World.Part<Physics3D>().OverlapSphere(ball.Position, 1));
    }

    [Fact]
    public void A_figure_finds_the_area_it_was_just_put_in_and_is_knocked_back_by_its_mass()
    {
        var area = new SceneObject("area").Add(new BoxCollider2D { Offset = new(5, 0), IsTrigger = true });
        var collider = new SceneObject("figure").Add<CircleCollider2D>();
        var figure = (Body2D)collider.Object.Add(new Body2D { Mass = 2, Constraints = BodyConstraints.PositionY });
        figure.Transform.Position = new(5, 0, 0);
        List<Collider2D> found = [];
        World.Part<Physics2D>().OverlapCollider(collider, found);
        Assert.Same(area, Assert.Single(found));

        figure.AddForce(new(100, 0));
        Frames(5);
        Assert.Equal((1f, 0f), (MathF.Round(figure.Velocity.X, 3), figure.Position.Y));
    }

    [Fact]
    public void A_large_ball_does_not_kick_a_small_one_through_a_thin_wall()
    {
        new SceneObject("wall").Add(new BoxCollider2D { Size = new(0.05f, 20) });
        static Body2D Ball(float radius, float mass, float x)
        {
            var body = new Body2D { Mass = mass, GravityScale = 0, FreezeRotation = true };
            new SceneObject("ball").Add(new CircleCollider2D { Radius = radius, Material = new() { Bounciness = 1 } }).Object.Add(body);
            body.Position = new(x, 0);
            return body;
        }

        var (small, large) = (Ball(0.1f, 1, -0.9f), Ball(3, 200, -3.999f));
        large.Velocity = new(30, 0);
        Frames();
        Assert.InRange(small.Position.X, -0.89f, 0);
    }
}
