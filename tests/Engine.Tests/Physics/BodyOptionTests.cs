/*
 * Sets options of bodies and colliders, plays a number of steps and compares the outcome with
 * values worked out by hand. Put makes an object for a component and With adds another to the same
 * object, so With(Put(collider), body) returns a body whose collider is already in place. Where a
 * test passes its own frame length, frames and steps of 0.02 s no longer fall together.
 */
using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine.Tests;

/// <summary>Each stored option of bodies and colliders has its effect. A frame is one step here.</summary>
public sealed class BodyOptionTests() : TestWorld(frame: 0.02)
{
    static T Put<T>(T component, Vector3 at = default) where T : Component
    {
        var owner = new SceneObject("thing");
        owner.Transform.Position = at;
        owner.Add(component);
        return component;
    }

    static T With<T>(Component neighbor, T component) where T : Component
    {
        neighbor.Object.Add(component);
        return component;
    }

    [Fact]
    public void A_convex_mesh_lands_on_another_and_is_found_by_boxes_and_thick_rays()
    {
        var cube = MeshShapes.Cube().ToMesh("cube");
        var floor = Put(new MeshCollider { Mesh = cube, IsConvex = true });
        floor.Transform.LocalScale = new(20, 1, 20);
        var drum = With(Put(new MeshCollider { Mesh = MeshShapes.Cylinder().ToMesh("drum") }, new(2, 3, 0)), new Body3D());
        Frames(200);
        Assert.True(Vector3.Distance(drum.Position, new(2, 1, 0)) < 0.05f, $"at {drum.Position}");

        var physics = World.Part<Physics3D>();
        // The sphere's centre stops at x = 2 - 0.5 - 0.25 = 1.25, which is 4.25 from its start at
        // -3. The direction has length 3, so this also shows that the distance is in units and not
        // in multiples of the direction.
        Assert.True(physics.SphereCast(new(-3, 1.2f, 0), 0.25f, new(3, 0, 0), 10, out var hit));
        Assert.Equal((drum, 4.25, -1), (hit.Collider.Body, Math.Round(hit.Distance * 4) / 4, MathF.Round(hit.Normal.X)));
        var rod = new Vector3(4, 0.1f, 0.1f);
        // The rod lies along X and reaches the drum; turned by 90 degrees about Y it lies along Z
        // and misses. At y = 1 it clears the floor both times.
        Assert.Equal(1, physics.OverlapBox(new(0, 1, 0), rod, Quaternion.Identity));
        Assert.Equal(0, physics.OverlapBox(new(0, 1, 0), rod, Angles.ToRotation(new(0, 90, 0))));
    }

    [Theory]
    [InlineData(BodyConstraints.PositionX | BodyConstraints.Rotation)]
    [InlineData(BodyConstraints.PositionZ | BodyConstraints.Rotation)]
    public void A_constrained_ball_slides_down_a_slope_along_its_free_axes_only(BodyConstraints constraints)
    {
        var slope = Put(new BoxCollider { Size = new(40, 1, 40), Material = new() { FrictionCombine = MaterialCombine.Multiply } });
        (slope.Material!.DynamicFriction, slope.Material.StaticFriction) = (0.05f, 0.05f);
        // Tilted about two axes, so the ball is pulled along X and Z alike and the constraint
        // alone decides which way it goes.
        slope.Transform.LocalAngles = new(20, 0, 20);
        var ball = With(Put(new SphereCollider(), new(0, 1.3f, 0)), new Body3D { Constraints = constraints });
        Frames(75);
        var (frozen, free) = constraints.HasFlag(BodyConstraints.PositionX) ? (0, 2) : (2, 0);
        Assert.Equal(0, ball.Position[frozen]);
        Assert.InRange(Math.Abs(ball.Position[free]), 1.5f, 5);
        Assert.Equal(1, Math.Abs(ball.Rotation.W), 1e-4f);
    }

    [Fact]
    public void Auto_mass_is_the_area_of_the_solid_colliders_and_follows_their_size()
    {
        var box = Put(new BoxCollider2D { Size = new(2, 3) });
        With(box, new CircleCollider2D { Radius = 5, IsTrigger = true });
        var body = With(box, new Body2D { UseAutoMass = true, Mass = 5, GravityScale = 0 });
        // Before its first step, as a knock-back at birth would be.
        body.AddForce(new(12, 0), ForceMode.Impulse);
        // The box has an area of 2 * 3 = 6; the trigger's area and the stored mass of 5 do not
        // count. The impulse of 12 then gives a speed of 12 / 6 = 2.
        Assert.Equal((6, 2), (MathF.Round(body.Mass, 2), MathF.Round(body.Velocity.X, 2)));
        box.Size = new(1, 3);
        Frames();
        Assert.Equal(3, body.Mass, 0.01f);
    }

    [Fact]
    public void A_body_that_is_asleep_or_not_simulated_ignores_gravity_until_it_is_woken()
    {
        var sleeper = With(Put(new CircleCollider2D()), new Body2D { SleepMode = SleepMode.StartAsleep });
        var paused = With(Put(new CircleCollider2D(), new(5, 0, 0)), new Body2D { Simulated = false });
        Frames(20);
        Assert.Equal((0f, 0f), (sleeper.Position.Y, paused.Position.Y));
        Assert.Equal(0, World.Part<Physics2D>().OverlapPoint(paused.Position));
        // Setting a velocity is what wakes the sleeper. Both then fall for 20 steps, 0.4 s, which
        // at a gravity of 9.81 makes about 0.8.
        sleeper.Velocity = new(0.5f, 0);
        paused.Simulated = true;
        Frames(20);
        Assert.All([sleeper, paused], body => Assert.InRange(body.Position.Y, -1, -0.6f));
    }

    [Theory, InlineData(true, "+-"), InlineData(false, "")]
    public void A_kinematic_body_hears_a_static_wall_only_with_full_contacts(bool isFull, string heard)
    {
        Put(new BoxCollider2D(), new(3, 0, 0));
        var body = With(Put(new BoxCollider2D()), new Body2D { Type = BodyType.Kinematic, UseFullKinematicContacts = isFull });
        var listener = body.Object.Add<ContactTests.Listener>();
        body.Velocity = new(10, 0);
        Frames(30);
        // At 10 units a second for 0.6 s it comes to x = 6, so the wall at 3 stops it in neither
        // case.
        Assert.Equal((heard, 6), (listener.Heard, MathF.Round(body.Position.X)));
    }

    [Fact]
    public void An_extrapolated_body_is_shown_where_it_is_by_now()
    {
        var body = Put(new Body3D { UseGravity = false, Interpolation = BodyInterpolation.Extrapolate });
        body.Velocity = new(6, 0, 0);
        Frames(10, 1 / 60.0);
        // Ten frames of 1/60 s at speed 6 make 1.0. The eight whole steps that fit into them reach
        // only 0.96, so the tolerance of 0.01 demands the extrapolated rest.
        Assert.Equal(1, body.Transform.Position.X, 0.01f);
    }

    [Fact]
    public void A_hollow_composite_keeps_a_fast_body_inside_and_a_manual_one_waits_to_be_generated()
    {
        var room = Put(new CompositeCollider2D { GeometryType = CompositeGeometry.Outlines, GenerationType = CompositeGeneration.Manual });
        With(room, new BoxCollider2D { Size = new(6), UsedByComposite = true });
        var wing = With(room, new BoxCollider2D { Size = new(6, 2), Offset = new(5, 0), UsedByComposite = true });
        var physics = World.Part<Physics2D>();
        // Outlines have no inside: the nearest edge is 3 away from the middle, so a circle of
        // radius 1 touches nothing.
        Assert.Equal(0, physics.OverlapCircle(default, 1));
        var ball = With(Put(new CircleCollider2D()), new Body2D { GravityScale = 0 });
        ball.Velocity = new(70, 0);
        Frames(20);
        // The wing ends at x = 5 + 3 = 8, less the ball's radius of 0.5. The ball moves 1.4 in a
        // step, more than its own width, and still must not skip the edge.
        Assert.Equal(7.5f, ball.Position.X, 0.05f);

        wing.IsEnabled = false;
        // Room and wing share one outline with 8 corners, which stays as it is without the wing
        // until it is generated anew; the room alone has 4.
        Assert.Equal(8, Assert.Single(room.Paths).Length);
        room.GenerateGeometry();
        Assert.Equal(4, Assert.Single(room.Paths).Length);
    }

    [Fact]
    public void Auto_tiling_colliders_follow_their_sliced_sprite()
    {
        var sprite = new Sprite("beam", new Texture("beam", 2, 2), new(0, 0, 2, 2));
        var beam = Put(new SpriteRenderer { Sprite = sprite, DrawMode = SpriteDrawMode.Sliced, Size = new(2, 1) });
        var box = With(beam, new BoxCollider2D { AutoTiling = true });
        var wedge = With(beam, new PolygonCollider2D { AutoTiling = true, Points = [[new(-1, -1), new(1, 0), new(-1, 1)]] });
        Frames();
        beam.Size = new(10, 1);
        Frames();
        Assert.True(box.Overlaps(new(4.5f, 0, 0)) && wedge.Overlaps(new(4.5f, 0, 0)));
        // Stretched from a width of 2 to 10, the wedge has its tip at x = 5 and is very thin at
        // 4.5.
        Assert.False(wedge.Overlaps(new(4.5f, 0.3f, 0)));
    }

    [Theory, InlineData(1), InlineData(0.5f)]
    public void A_tweened_shot_on_a_canvas_meets_the_first_area_on_its_way_that_is_switched_on(float scale)
    {
        var canvas = Put(new Canvas { ScaleFactor = scale });
        ContactTests.Listener Area(float y, bool isOn = true)
        {
            var rect = new SceneObject("area", canvas.Object).Add<RectTransform>();
            rect.AnchoredPosition = new(0, y);
            rect.Object.Add(new BoxCollider2D { Size = new(120, 20), IsTrigger = true, IsEnabled = isOn });
            return rect.Object.Add<ContactTests.Listener>();
        }

        // The areas are 20 high and the shot covers about 65 in an average step, so near and far
        // can fall into the same one. The shot destroys itself at its first contact, so far must
        // hear nothing.
        var (shot, off, near, far) = (Area(0), Area(-200, isOn: false), Area(-400), Area(-425));
        With(shot, new Body2D { Type = BodyType.Kinematic });
        shot.Begun = shot.Object.Destroy;
        Frames();
        var moved = shot.Object.Rect!;
        shot.TweenTo(() => moved.AnchoredPosition.Y, y => moved.AnchoredPosition = new(0, y), -1300, 0.4f);
        Frames(30, 1 / 60.0);
        Assert.Equal(("", "+-", ""), (off.Heard, near.Heard, far.Heard));
    }
}
