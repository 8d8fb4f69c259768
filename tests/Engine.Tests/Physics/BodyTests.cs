using System.Numerics;

namespace Kelvarin.Engine.Tests;

public sealed class BodyTests() : TestWorld(frame: 0.02)
{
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
}
