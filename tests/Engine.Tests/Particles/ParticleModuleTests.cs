/*
 * Checks what each particle module does to position, velocity, size, colour, collisions,
 * sub-emitters and lamps. Two tables drive the broad theories: Motions pairs a setup with the
 * position expected after a second, and Shapes holds a test for the start position and velocity.
 * Their keys are handed to xUnit as case names, so a new entry becomes a new case. The other tests
 * place a system, emit by call or by burst, advance the world, and compare the particles or
 * recorded reports with values worked out by hand.
 */
using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine.Tests;

public sealed class ParticleModuleTests : ParticleWorldTest
{
    /// <summary>
    /// The particle starts at (1, 0, 0), and a start speed sends it along Y. Gravity gives 9.81 *
    /// 0.1 / 2 = 0.49, which points along the emitter's negative X once it is turned. Drag 10 on
    /// speed 10 ends after 10 / 10 = 1 unit. Drag that grows with speed gives ln(1 + 1) = 0.69, and
    /// size 3 triples it: (1 - e^-3) / 3 = 0.32. Wind accelerates, so 1 becomes 0.5 after a second.
    /// A remap curve with one key of value 1 replaces the random noise by a constant, which makes
    /// its result exact.
    /// </summary>
    static readonly Dictionary<string, (Action<ParticleSystem> Set, Vector3 AfterOneSecond)> Motions = new()
    {
        ["gravity"] = (s => s.GravityModifier = 0.1f, new(1, -0.49f, 0)),
        ["gravity under a turned emitter"] = (s => (s.GravityModifier, s.Transform.LocalAngles) = (0.1f, new(0, 0, 90)), new(0.51f, 0, 0)),
        ["velocity"] = (s => s.VelocityOverLifetime = new() { Z = 2, SpeedModifier = 0.5f }, new(1, 0, 1)),
        ["orbit"] = (s => s.VelocityOverLifetime = new() { OrbitalZ = 90 }, new(0, 1, 0)),
        ["orbit around a point beside it"] = (s => s.VelocityOverLifetime = new() { OrbitalZ = 180, OrbitalOffsetX = 2 }, new(3, 0, 0)),
        ["orbit around an upright axis"] = (s => s.VelocityOverLifetime = new() { OrbitalY = 90 }, new(0, 0, -1)),
        ["radial"] = (s => s.VelocityOverLifetime = new() { Radial = 2 }, new(3, 0, 0)),
        ["force"] = (s => s.ForceOverLifetime = new() { X = 1 }, new(1.5f, 0, 0)),
        ["drag"] = (s => (s.StartSpeed, s.LimitVelocityOverLifetime) = (10, new() { Drag = 10 }), new(1, 1, 0)),
        ["drag that grows with the speed"] = (s =>
            (s.StartSpeed, s.LimitVelocityOverLifetime) = (1, new() { Drag = 1, MultiplyDragByParticleVelocity = true }), new(1, 0.69f, 0)),
        ["drag that grows with the size"] = (s => (s.StartSpeed, s.StartSize, s.LimitVelocityOverLifetime) =
            (1, 3, new() { Drag = 1, MultiplyDragByParticleSize = true }), new(1, 0.32f, 0)),
        ["limit"] = (s => (s.StartSpeed, s.LimitVelocityOverLifetime) = (10, new() { Limit = 2 }), new(1, 2, 0)),
        ["limit of one axis"] = (s => (s.StartSpeed, s.LimitVelocityOverLifetime) = (10, new() { LimitY = 3 }), new(1, 3, 0)),
        ["wind"] = (s => (s.ExternalForces, s.Object.Add<ParticleForceField>().Wind) = (new(), Vector3.UnitZ), new(1, 0, 0.5f)),
        ["twice the wind"] = (s =>
            (s.ExternalForces, s.Object.Add<ParticleForceField>().Wind) = (new() { Multiplier = 2 }, Vector3.UnitZ), new(1, 0, 1)),
        ["wind on another layer"] = (s =>
            (s.ExternalForces, s.Object.Add<ParticleForceField>().Wind) = (new() { InfluenceMask = 2 }, Vector3.UnitZ), new(1, 0, 0)),
        ["noise along one axis"] = (s => s.Noise = new()
        {
            Strength = 2,
            StrengthX = 0.5f,
            StrengthZ = 0,
            Remap = Curve.Linear((0, 1)),
            RemapY = Curve.Linear((0, 0)),
        }, new(2, 0, 0)),
        ["noise that only turns"] =
            (s => s.Noise = new() { Remap = Curve.Linear((0, 1)), PositionAmount = 0, RotationAmount = 90 }, new(1, 0, 0)),
        ["remapped noise"] = (s => s.Noise = new() { Strength = 2, OctaveCount = 3, Remap = Curve.Linear((0, 1)) }, new(3, 2, 2)),
        ["disabled module"] = (s => s.ForceOverLifetime = new() { X = 1, Enabled = false }, new(1, 0, 0)),
    };

    /// <summary>
    /// The start speed is 1, so the velocity is a unit vector, and a dot product of 2 at radius 2
    /// means straight out from the centre. The cone's angle is divided by 25 so that the tolerance
    /// is relative to it. For the cone's volume the particle is traced back along its path to y =
    /// 0, where it must lie on the base rim. A box edge has exactly two coordinates at half the
    /// box's size, and a cube's face lies 0.5 along its normal.
    /// </summary>
    static readonly Dictionary<ParticleShape, Func<Vector3, Vector3, bool>> Shapes = new()
    {
        [ParticleShape.Circle] = (at, way) => Is(at.Length(), 2) && at.Z == 0 && Is(Vector3.Dot(at, way), 2),
        [ParticleShape.Sphere] = (at, way) => Is(at.Length(), 2) && Is(Vector3.Dot(at, way), 2),
        [ParticleShape.Hemisphere] = (at, _) => Is(at.Length(), 2) && at.Y >= 0,
        [ParticleShape.Cone] = (at, way) => Is(at.Length(), 2) && at.Y == 0 && Is(Angles.Between(way, Vector3.UnitY) / 25, 1),
        [ParticleShape.Donut] = (at, _) => Is(new Vector2(at.AsVector2().Length() - 2, at.Z).Length(), 0.2f),
        [ParticleShape.Edge] = (at, way) => Math.Abs(at.X) <= 2 && at is { Y: 0, Z: 0 } && way == Vector3.UnitY,
        [ParticleShape.Rectangle] = (at, _) => at.Z == 0 && Math.Max(Math.Abs(at.X), Math.Abs(at.Y)) <= 0.5f,
        [ParticleShape.BoxShell] = (at, _) => Is(new[] { at.X, at.Y, at.Z }.Max(Math.Abs), 0.5f),
        [ParticleShape.ConeVolume] = (at, way) => at.Y is >= 0 and <= 1 && Is((at - way * (at.Y / way.Y)).Length(), 2),
        [ParticleShape.BoxEdge] = (at, _) => new[] { at.X, at.Y, at.Z }.Count(part => Math.Abs(part) == 0.5f) == 2,
        [ParticleShape.Mesh] = (at, way) => Is(Vector3.Dot(at, way), 0.5f),
    };

    /// <summary>
    /// Passes only the names; the test looks up the delegates itself, since xUnit cannot serialise
    /// those into separate cases.
    /// </summary>
    public static TheoryData<string> MotionNames => [.. Motions.Keys];
    public static TheoryData<ParticleShape> ShapeTypes => [.. Shapes.Keys];

    /// <summary>
    /// A NaN compares false, so a broken position fails the check instead of slipping through.
    /// </summary>
    static bool Is(float found, float expected) => Math.Abs(found - expected) < 0.001f;

    [Theory]
    [MemberData(nameof(MotionNames))]
    public void Modules_move_a_particle(string name)
    {
        var system = Place(new() { StartLifetime = 2, Shape = new() { ShapeType = ParticleShape.Edge, Position = Vector3.UnitX } });
        // The setup must come before Emit, because start speed and size are given to a particle at
        // its birth.
        Motions[name].Set(system);
        system.Emit(1);
        Seconds(1);
        Near(Motions[name].AfterOneSecond, system.Particles[0].Position);
    }

    [Theory]
    [MemberData(nameof(ShapeTypes))]
    public void Particles_start_on_the_rim_of_their_shape(ParticleShape type)
    {
        // A thickness of 0 leaves only the rim to emit from. The boxes and the rectangle do not
        // use the radius and stay within 0.5.
        var shape = new ShapeModule { ShapeType = type, Radius = 2, RadiusThickness = 0, Mesh = MeshShapes.Cube().ToMesh("cube") };
        var system = Place(new() { StartSpeed = 1, Shape = shape });
        system.Emit(50);
        Assert.Equal(50, system.Particles.ToArray().Count(particle => Shapes[type](particle.Position, particle.Velocity)));
    }

    /// <summary>
    /// The parent's scale is 3 and the system's own is 2. The hierarchy mode applies 3 * 2 = 6 to
    /// place and size, the local mode only 2, and the shape mode 6 to the place but nothing to the
    /// size. The custom space sits at y = 5, so positions relative to it have y = -5.
    /// </summary>
    [Theory]
    [InlineData(ParticleScaling.Hierarchy, 6, 6)]
    [InlineData(ParticleScaling.Local, 2, 2)]
    [InlineData(ParticleScaling.Shape, 6, 1)]
    public void The_scaling_mode_decides_which_scale_applies_in_a_custom_space(ParticleScaling mode, float x, float size)
    {
        var parent = new SceneObject("parent");
        var space = new SceneObject("space").Transform;
        var system = Place(new() { ScalingMode = mode, Shape = new() { Position = Vector3.UnitX } }, parent);
        (system.SimulationSpace, system.CustomSimulationSpace) = (SimulationSpace.Custom, space);
        (parent.Transform.LocalScale, system.Transform.LocalScale, space.Position) = (new(3), new(2), new(0, 5, 0));
        system.Emit(1);

        Near(new(x, -5, 0), system.Particles[0].Position);
        Near(new(size), system.Particles[0].Size);
    }

    [Fact]
    public void Particles_start_on_a_skinned_mesh_where_its_bones_have_moved_it()
    {
        MeshVertex[] corners = [.. new[] { Vector3.Zero, Vector3.UnitX, Vector3.UnitY }.Select(at => new MeshVertex { Position = at })];
        // Each corner hangs with full weight on bone 0, and the bind matrix is the identity, so
        // the bone's move to z = 7 carries the whole triangle there. Particles at z = 0 would mean
        // that the mesh was read in its unposed form.
        var skin = new MeshSkin(corners, [.. corners.Select(_ => new BoneWeight(0, 0, 0, 0, Vector4.UnitX))], [Matrix4x4.Identity]);
        var bone = new SceneObject("bone").Transform;
        var model = new SceneObject("model").Add<SkinnedMeshRenderer>();
        (model.Mesh, model.Bones, bone.Position) = (new("triangle", corners, [0, 1, 2]) { Skin = skin }, [bone], new(0, 0, 7));
        var system = Place(new() { Shape = new() { ShapeType = ParticleShape.Mesh, MeshRenderer = model } });
        system.Emit(20);

        Assert.Equal(20, system.Particles.ToArray().Count(p => Is(p.Position.Z, 7) && p.Position.X + p.Position.Y <= 1));
    }

    [Theory]
    [InlineData(EmitterVelocityMode.Transform)]
    [InlineData(EmitterVelocityMode.Rigidbody)]
    public void Particles_keep_a_share_of_the_emitters_velocity(EmitterVelocityMode mode)
    {
        // Both modes must find the body's speed of 4, of which half is kept. Interpolation moves
        // the transform between physics steps too, so a speed measured from it is steady; the
        // start delay lets the motion settle before the burst.
        var body = new SceneObject("body").Add<Body3D>();
        (body.UseGravity, body.Interpolation, body.Velocity) = (false, BodyInterpolation.Interpolate, new(4, 0, 0));
        var system = Place(new() { StartDelay = 0.5f, Emission = Burst(1), InheritVelocity = new() { Curve = 0.5f } }, body.Object);
        (system.SimulationSpace, system.EmitterVelocityMode) = (SimulationSpace.World, mode);
        Seconds(0.7);

        Near(new(2, 0, 0), system.Particles[0].TotalVelocity);
    }

    /// <summary>
    /// The force of 2 arrives as a velocity of 2; times the speed of 10 it is 20, times the size of
    /// 0.5 it is 1. A full loss of lifetime kills the particle at its hit, so it pushes once. With
    /// dynamic colliders off it flies through and survives.
    /// </summary>
    [Theory]
    [InlineData("as it is", 2, 0)]
    [InlineData("by its speed", 20, 0)]
    [InlineData("by its size", 1, 0)]
    [InlineData("not at all", 0, 1)]
    public void A_hit_pushes_a_body(string how, float push, int left)
    {
        var body = new SceneObject("body").Add<Body3D>();
        body.UseGravity = false;
        body.Object.Add<BoxCollider>();
        var collision = new CollisionModule
        {
            Type = ParticleCollisionType.World3D,
            ColliderForce = 2,
            LifetimeLoss = 1,
            MultiplyColliderForceByParticleSpeed = how == "by its speed",
            MultiplyColliderForceByParticleSize = how == "by its size",
            EnableDynamicColliders = how != "not at all",
        };
        var system = Place(new() { StartSpeed = 10, StartSize = 0.5f, Emission = Burst(1), Collision = collision }, null, new(0, -3, 0));
        Seconds(0.5);

        Assert.Equal(left, system.ParticleCount);
        Near(new(0, push, 0), body.Velocity, 0.05f);
    }

    [Fact]
    public void Only_those_that_are_neither_too_slow_nor_too_fast_survive_a_hit()
    {
        var floor = new SceneObject("floor").Transform;
        var collision = new CollisionModule { Planes = [floor], Bounce = 1, MinKillSpeed = 2, MaxKillSpeed = 8 };
        var system = Place(new() { StartLifetime = 9, Collision = collision }, null, new(0, 0.6f, 0));
        // With a bounce of 1 the speeds stay 1, 5 and 10 after the hit, and only 5 lies between
        // the limits of 2 and 8. Even the slowest crosses the 0.6 to the floor within the second,
        // so all three have been judged.
        foreach (float speed in (ReadOnlySpan<float>)[-1, -5, -10])
        {
            system.StartSpeed = speed;
            system.Emit(1);
        }
        Seconds(1);
        Near(new(0, 5, 0), Assert.Single(system.Particles.ToArray()).Velocity);
    }

    [Fact]
    public void A_texture_decides_where_particles_start_and_colours_them()
    {
        // Four bytes make a pixel: the left one is fully clear, the right one opaque red. A count
        // of all 40 shows that the clear half costs no particles, as each is placed on the red
        // one.
        var texture = new Texture("right half", 2, 1) { Pixels = [0, 0, 0, 0, 255, 0, 0, 255] };
        var system =
            Place(new() { Shape = new() { ShapeType = ParticleShape.Rectangle, Texture = texture, TextureColorAffectsParticles = true } });
        system.Emit(40);
        Assert.Equal(40, system.Particles.ToArray().Count(particle => particle.Position.X >= 0 && particle.Color == new Color(1, 0, 0)));
    }

    /// <summary>
    /// The speed of 3 is halfway through the range of 2 to 4, so the falling curve halves the size
    /// of 8 to 4, and the Y factor of 2 makes 8 there. This must hold right after Emit, before a
    /// frame has run. One second is half the life, which halves size and alpha again; full flipping
    /// turns the 90 degrees around.
    /// </summary>
    [Fact]
    public void Looks_follow_age_and_speed_from_the_first_frame_on()
    {
        var falling = Curve.Linear((0, 1), (1, 0));
        var system = Place(new()
        {
            StartLifetime = 2,
            StartSpeed = 3,
            StartSize = 8,
            SizeOverLifetime = new() { Size = falling, Y = 2 },
            SizeBySpeed = new() { Size = falling, Range = new(2, 4) },
            ColorOverLifetime = new() { Color = new Gradient { Alphas = [new(0, 1), new(1, 0)] } },
            RotationOverLifetime = new() { Z = 90 },
            FlipRotation = 1,
        });
        system.Emit(1);
        Near(new(4, 8, 4), system.Particles[0].Size);

        Seconds(1);
        Near(new(2, 4, 2), system.Particles[0].Size);
        Near(new(0, 0, -90), system.Particles[0].Rotation);
        Assert.Equal(0.5f, system.Particles[0].Color.A, 0.01f);
    }

    /// <summary>
    /// At speed 300 the particle covers about 5 units in a frame of 1/60 second and starts 2 above
    /// the floor, so a test of its end position alone would miss the thin plane. The bounce of 0.01
    /// leaves a speed of 3. At rest its centre is held at 0.1, its radius, above the surface.
    /// </summary>
    [Theory]
    [InlineData(ParticleCollisionType.Planes)]
    [InlineData(ParticleCollisionType.World2D)]
    [InlineData(ParticleCollisionType.World3D)]
    public void A_fast_particle_bounces_and_comes_to_rest_on_the_floor(ParticleCollisionType type)
    {
        var box = new SceneObject("box");
        box.Transform.Position = new(0, -0.5f, 0);
        if (type == ParticleCollisionType.World2D) box.Add<BoxCollider2D>();
        if (type == ParticleCollisionType.World3D) box.Add<BoxCollider>();
        Transform[] planes = type == ParticleCollisionType.Planes ? [new SceneObject("plane").Transform] : [];
        var collision = new CollisionModule { Type = type, Planes = planes, Bounce = 0.01f, SendCollisionMessages = true };
        var system = Place(new() { StartLifetime = 9, StartSpeed = -300, StartSize = 0.2f, GravityModifier = 1, Collision = collision });
        var hits = new List<ParticleHit>();
        system.Collided.Add(hits.Add);
        system.EmitAt(new(0, 2, 0), 1);

        Frames();
        Near(new(0, 3, 0), system.Particles[0].Velocity);
        Near(default, Assert.Single(hits).Point);
        Near(Vector3.UnitY, hits[0].Normal);
        Seconds(4);
        Near(new(0, 0.1f, 0), system.Particles[0].Position);
    }

    /// <summary>
    /// The zone reaches from -0.5 to 0.5. At speed 2 from y = -1 the particle is inside from about
    /// 0.25 to 0.75 seconds, so it lives at 0.7 and is gone at 0.9. The exit is set to kill and not
    /// to call back, so only the entry is reported.
    /// </summary>
    [Fact]
    public void A_trigger_reports_the_entry_once_and_kills_at_the_exit()
    {
        var zone = new SceneObject("zone").Add<BoxCollider>();
        var trigger = new TriggerModule { Colliders = [zone], Enter = ParticleOverlapAction.Callback, Exit = ParticleOverlapAction.Kill };
        var system = Place(new() { StartLifetime = 9, StartSpeed = 2, StartSize = 0.1f, Trigger = trigger }, null, new(0, -1, 0));
        var seen = new List<ParticleOverlap>();
        system.Triggered.Add(report => seen.Add(report.Overlap));
        system.Emit(1);

        Seconds(0.7);
        Assert.Equal(1, system.ParticleCount);
        Seconds(0.2);
        Assert.Equal(0, system.ParticleCount);
        Assert.Equal([ParticleOverlap.Enter], seen);
    }

    [Fact]
    public void A_rocket_leaves_a_tail_and_bursts_in_its_colour_where_it_dies()
    {
        var red = new Color(1, 0, 0);
        // Being used as sub-emitters, neither system plays by itself: the stars' burst must not
        // have happened at 0.5 seconds. The tail emits 20 a second while the rocket lives, and the
        // rocket dies after one second at speed 5, at (3, 5, 0). Both sub-systems' particles live
        // 9 seconds, so the counts at the end are totals.
        var tail = Place(new() { Loop = true, StartLifetime = 9, Emission = new() { RateOverTime = 20 } });
        var stars = Place(new() { StartLifetime = 9, SimulationSpace = SimulationSpace.World, Emission = Burst(12) });
        List<SubEmitter> emitters =
        [
            new() { System = tail, Type = SubEmitterType.Birth },
            new() { System = stars, Properties = SubEmitterProperties.Color },
        ];
        Place(new() { StartSpeed = 5, StartColor = red, Emission = Burst(1), SubEmitters = new() { Emitters = emitters } },
            null, new(3, 0, 0));

        Seconds(0.5);
        Assert.Equal(0, stars.ParticleCount);
        Seconds(1.5);
        Assert.InRange(tail.ParticleCount, 18, 22);
        Assert.Equal(12, stars.ParticleCount);
        Near(new(3, 5, 0), stars.Particles[0].Position, 0.1f);
        Assert.Equal(red, stars.Particles[0].Color);
    }

    /// <summary>
    /// Each death sets off bursts in the other system, and a birth in the first sets off its own.
    /// Without the limit of 40 per system the count would grow without end; at least 40 shows that
    /// the chain still runs. The links come after Place because each needs the other system to
    /// exist.
    /// </summary>
    [Fact]
    public void Systems_that_emit_each_other_stay_within_their_limits()
    {
        var one = Place(new() { StartLifetime = 0.01f, MaxParticles = 40, Emission = Burst(9) });
        var other = Place(new() { StartLifetime = 0.01f, MaxParticles = 40, Emission = Burst(9) });
        one.SubEmitters = new() { Emitters = [new() { System = other }, new() { System = one, Type = SubEmitterType.Birth }] };
        other.SubEmitters = new() { Emitters = [new() { System = one }] };
        one.Emit(1);
        Seconds(0.5);
        Assert.InRange(one.ParticleCount + other.ParticleCount, 40, 80);
    }

    [Fact]
    public void Lamps_follow_particles_and_go_out_with_them()
    {
        var system = Place(new() { StartSpeed = 2, Emission = Burst(5), Lights = new() { MaxLights = 2 } });
        Seconds(0.5);
        // The list is taken while the lamps burn and checked again after the particles have died.
        var lamps = system.Object.GetAllInChildren<Light>();
        Assert.Equal(2, lamps.Count);
        Near(system.Particles[0].Position, lamps[0].Transform.Position);

        Seconds(1);
        Assert.DoesNotContain(lamps, lamp => lamp.IsRunning);
    }

    [Fact]
    public void Particles_start_on_the_opaque_part_of_a_flipped_sprite_renderer()
    {
        // The left pixel is opaque and the right one clear. FlipX mirrors them, so particles
        // belong between the figure's centre at x = 5 and its right edge. The large scale makes a
        // wrong side plain to see.
        var texture = new Texture("half", 2, 1) { Pixels = [255, 255, 255, 255, 0, 0, 0, 0] };
        var figure = new SceneObject("figure").Add<SpriteRenderer>();
        (figure.Sprite, figure.FlipX) = (new("half", texture, new(0, 0, 2, 1)), true);
        (figure.Transform.Position, figure.Transform.LocalScale) = (new(5, 0, 0), new(100));
        var system = Place(new() { Shape = new() { ShapeType = ParticleShape.Sprite, SpriteRenderer = figure } });
        system.Emit(20);

        Assert.Equal(20, system.ParticleCount);
        Assert.All(system.Particles.ToArray(), particle => Assert.InRange(particle.Position.X, 5, figure.Bounds.Max.X));
    }

    [Theory]
    [InlineData(0, 20)]
    [InlineData(1, 20)]
    [InlineData(2, 0)]
    public void Only_the_chosen_sub_mesh_emits(int slot, int count)
    {
        // The first three corners lie at z = 0 and the last three at z = 1, so a particle's z
        // tells which sub-mesh it came from. Slot 2 does not exist and must give no particles and
        // no exception.
        Vector3[] corners = [new(0, 0, 0), new(0, 1, 0), new(1, 0, 0), new(0, 0, 1), new(0, 1, 1), new(1, 0, 1)];
        MeshVertex[] vertices = [.. corners.Select(corner => new MeshVertex { Position = corner })];
        var mesh = new Mesh("two", vertices, [0, 1, 2, 3, 4, 5]) { SubMeshes = [3, 3] };
        var system = Place(new() { Shape = new() { ShapeType = ParticleShape.Mesh, Mesh = mesh, MeshMaterialIndex = slot } });
        system.Emit(20);

        Assert.Equal(count, system.ParticleCount);
        Assert.All(system.Particles.ToArray(), particle => Assert.Equal(slot, particle.Position.Z, 0.001f));
    }

    [Fact]
    public void Evenly_spread_lamps_follow_the_ratio_and_may_be_destroyed_with_their_effect()
    {
        // A ratio of 0.25 on 12 particles gives 3 lamps, below the limit of 9. Without random
        // distribution the number is exact. A child goes before its system, and the empty log
        // shows that the system copes with it.
        var system = Place(new() { Emission = Burst(12), Lights = new() { Ratio = 0.25f, UseRandomDistribution = false, MaxLights = 9 } });
        Frames(2);
        Assert.Equal(3, system.Object.GetAllInChildren<Light>().Count());
        system.Object.Child(0).Destroy();
        system.Object.Destroy();
        Frames();
        Assert.Empty(Logged);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_lamp_takes_after_its_particle_as_told(bool isAlike)
    {
        var model = new SceneObject("model").Add<Light>();
        (model.Range, model.Intensity, model.IsEnabled) = (3, 2, false);
        // When alike, the range is 3 * 4 = 12, the intensity 2 * 0.5 = 1, and the red particle
        // leaves no green. Otherwise the model's own values come through.
        var lights = new LightsModule
        {
            Light = model,
            UseParticleColor = isAlike,
            SizeAffectsRange = isAlike,
            AlphaAffectsIntensity = isAlike,
        };
        var system = Place(new() { StartSize = 4, StartColor = new Color(1, 0, 0, 0.5f), Emission = Burst(1), Lights = lights });
        Frames(2);
        var lamp = Assert.Single(system.Object.GetAllInChildren<Light>());
        Assert.Equal(isAlike ? (12f, 1f, 0f) : (3f, 2f, 1f), (lamp.Range, lamp.Intensity, lamp.Color.G));
    }
}
