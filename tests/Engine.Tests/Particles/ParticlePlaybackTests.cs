/*
 * Checks when particle systems emit, pause, stop, loop and go away, and that the outcome does not
 * depend on the frame length. Tests place systems, drive them with Play, Pause, Stop, Emit or
 * activation, advance the world, and compare counts and ages. Some set the world's clock scale to
 * 0 to tell scaled from unscaled time. Others look at the log, which must stay empty when an
 * effect is destroyed in its own callbacks.
 */
using Kelvarin.Tests;

namespace Kelvarin.Engine.Tests;

public sealed class ParticlePlaybackTests : ParticleWorldTest
{
    [Theory]
    [InlineData(1 / 144.0)]
    [InlineData(1 / 60.0)]
    [InlineData(0.3)]
    public void Rates_and_bursts_give_the_same_count_at_any_frame_rate(double frame)
    {
        var once = Place(new()
        {
            StartDelay = 0.25f,
            StartLifetime = 100,
            Emission = new() { RateOverTime = 20.5f, Bursts = [new() { Count = 5 }, new() { Time = 0.3f, Count = 2, CycleCount = 3 }] },
        });
        var looping = Place(new() { Loop = true, Duration = 0.35f, StartLifetime = 100, Emission = Burst(3) });

        // Each case covers 3 seconds, in 432, 180 or 10 frames. Nothing dies in that time, so
        // counts are totals. The rate gives 20 whole particles, the bursts 5 and 3 * 2. The loop
        // of 0.35 seconds starts 9 times, from 0 to 2.8, also when a frame is nearly as long as a
        // loop.
        Frames((int)Math.Round(3 / frame), frame);

        Assert.Equal(20 + 5 + 6, once.ParticleCount);
        Assert.False(once.IsEmitting);
        Assert.Equal(9 * 3, looping.ParticleCount);
    }

    [Fact]
    public void The_stop_action_waits_for_the_children_and_activation_plays_again()
    {
        var root = Place(new() { Duration = 0.1f, StartLifetime = 0.2f, Emission = Burst(1), StopAction = ParticleStopAction.Disable });
        var child = Place(new() { Duration = 0.1f, StartLifetime = 1, Emission = Burst(4) }, root.Object);
        int stops = 0;
        root.Stopped.Add(() => stops++);

        // The root's own particle is long dead here, but the child's live for a second, so the
        // object may not be disabled before 1 second has passed.
        Seconds(0.8);
        Assert.True(root.Object.IsActive);
        Seconds(0.4);
        Assert.Equal((false, 1), (root.Object.IsActive, stops));

        root.Object.IsActive = true;
        Frames();
        Assert.Equal((1, 4), (root.ParticleCount, child.ParticleCount));
    }

    [Fact]
    public void Pause_and_time_scale_freeze_particles_and_stop_lets_them_finish()
    {
        var scaled = Place(new() { Loop = true, Emission = new() { RateOverTime = 60 } });
        var unscaled = Place(new() { Loop = true, UseUnscaledTime = true, Emission = new() { RateOverTime = 60 } });
        World.Clock.Scale = 0;
        Seconds(0.5);
        Assert.Equal(0, scaled.ParticleCount);

        unscaled.Pause();
        float age = unscaled.Particles[0].Age;
        Seconds(2);
        Assert.Equal(age, unscaled.Particles[0].Age);

        // Play ends the pause and Stop follows without a frame between them, so nothing new is
        // emitted. The roughly 30 particles of the first half second are still there after 0.2
        // more, and gone a second later.
        unscaled.Play();
        unscaled.Stop();
        Seconds(0.2);
        Assert.InRange(unscaled.ParticleCount, 29, 30);
        Seconds(1);
        Assert.False(unscaled.IsAlive());
    }

    [Fact]
    public void Nested_systems_wait_for_their_root_and_share_its_clock()
    {
        var root = Place(new() { PlayOnAwake = false, UseUnscaledTime = true });
        var child = Place(new() { Emission = Burst(4) }, root.Object);
        Frames();
        Assert.Equal(0, child.ParticleCount);

        // The child is not set to unscaled time itself; it can only burst at a scale of 0 if it
        // follows the root's clock.
        World.Clock.Scale = 0;
        root.Play();
        Frames();
        Assert.Equal(4, child.ParticleCount);
    }

    [Fact]
    public void World_particles_lie_evenly_along_the_emitters_path_and_local_ones_travel_with_it()
    {
        // A function, so that each system gets a module object of its own.
        var emission = () => new EmissionModule { RateOverDistance = 1 };
        var inWorld = Place(new() { Loop = true, SimulationSpace = SimulationSpace.World, Emission = emission() });
        var local = Place(new() { Loop = true, Emission = emission() }, inWorld.Object);
        Frames();
        inWorld.Transform.Position = new(4, 0, 0);
        Frames();

        // The move of 4 happens in one frame, yet the particles are spread over the path, each in
        // the middle of its unit of distance.
        Assert.Equal([0.5f, 1.5f, 2.5f, 3.5f], inWorld.Particles.ToArray().Select(particle => particle.Position.X));
        Assert.All(local.Particles.ToArray(), particle => Near(default, particle.Position));
    }

    [Fact]
    public void A_seed_repeats_the_effect_and_a_copy_simulates_by_itself()
    {
        var original = Place(new() { RandomSeed = 7, StartSpeed = new(1, 5), Shape = new(), Emission = Burst(8), Trails = new() });
        var copy = original.Object.Copy().Get<ParticleSystem>()!;
        Seconds(0.3);

        Assert.NotSame(original.Trails, copy.Trails);
        // Eight distinct positions show that the seed does vary the particles; otherwise the match
        // with the copy would prove nothing.
        Assert.Equal(8, original.Particles.ToArray().Select(particle => particle.Position).Distinct().Count());
        Assert.Equal(original.Particles.ToArray().Select(p => p.Position), copy.Particles.ToArray().Select(p => p.Position));
    }

    [Fact]
    public void A_prewarmed_loop_starts_full_and_a_ring_buffer_keeps_the_newest()
    {
        var warm = Place(new() { Loop = true, Prewarm = true, StartLifetime = 2, Emission = new() { RateOverTime = 10 } });
        var ring = Place(new() { MaxParticles = 3, StartLifetime = 0.1f, RingBufferMode = ParticleRingBuffer.PauseUntilReplaced });
        Frames();
        // A rate of 10 over a life of 2 seconds fills up to 20, here after a single frame.
        Assert.InRange(warm.ParticleCount, 19, 21);

        // Five particles compete for 3 places, so those at 0 and 1 give way. The rest are held far
        // beyond their life of 0.1 seconds.
        for (int x = 0; x < 5; x++) ring.EmitAt(new(x, 0, 0), 1);
        Seconds(1);
        Assert.Equal([2f, 3, 4], ring.Particles.ToArray().Select(particle => particle.Position.X));
    }

    [Fact]
    public void An_unseen_system_pauses_and_catches_up()
    {
        var camera = new SceneObject("camera").Add<Camera>();
        var system = Place(new() { StartLifetime = 10, Emission = Burst(1), CullingMode = ParticleCulling.PauseAndCatchUp },
            null, new(0, 0, -50));
        // The system lies behind the camera, so its age stands still. At z = -60 the camera has it
        // 10 units ahead, and one frame must make up the 2 seconds missed.
        Seconds(2);
        Assert.True(system.Particles[0].Age < 0.1f);

        camera.Transform.Position = new(0, 0, -60);
        Frames();
        Assert.Equal(2, system.Particles[0].Age, 0.05f);
    }

    [Theory]
    [InlineData(1e12f)]
    [InlineData(float.PositiveInfinity)]
    [InlineData(float.NaN)]
    public void An_absurd_rate_is_capped_and_reported_once(float rate)
    {
        // A loop of no length, an endless life and a burst repeated at an interval of 0 would each
        // keep emission busy without end if followed literally. The limit of 50 must still hold,
        // and several frames may log only one message.
        var system = Place(new()
        {
            Loop = true,
            Prewarm = true,
            Duration = 0,
            StartLifetime = 1e9f,
            MaxParticles = 50,
            Emission = new() { RateOverTime = rate, Bursts = [new() { Count = 1, CycleCount = 0, RepeatInterval = 0 }] },
        });
        Seconds(0.2);

        Assert.Equal(50, system.ParticleCount);
        Assert.Contains("emission rate", Assert.Single(Logged));
        Assert.Contains("write at most", Assert.Single(system.Validate()));
    }

    [Fact]
    public void An_effect_may_be_destroyed_or_restarted_in_its_own_callbacks()
    {
        var floor = new SceneObject("floor").Transform;
        var collision = new CollisionModule { Planes = [floor], SendCollisionMessages = true, RadiusScale = 0 };
        // All ten particles reach the floor after 0.2 seconds, within the first long frame. The
        // first hit destroys the system, so the other nine must not be reported.
        var hitting = Place(new() { StartSpeed = -5, Emission = Burst(10), Collision = collision }, null, new(0, 1, 0));
        var ending = Place(new() { Duration = 0.1f, StopAction = ParticleStopAction.Destroy });
        var sibling = Place(new() { Loop = true });
        var again = Place(new() { Duration = 0.1f, StopAction = ParticleStopAction.Destroy });
        int hits = 0;
        hitting.Collided.Add(_ =>
        {
            hits++;
            hitting.Object.Destroy();
        });
        // The object is destroyed by the callback and by the stop action, which must do no harm;
        // the sibling is destroyed from a foreign callback. A system restarted in its callback
        // must escape its own stop action.
        ending.Stopped.Add(ending.Object.Destroy);
        ending.Stopped.Add(sibling.Object.Destroy);
        again.Stopped.Add(() => again.Play());

        Frames(3, 0.3);

        Assert.Equal(1, hits);
        Assert.True(ending.IsDestroyed && sibling.IsDestroyed && !again.IsDestroyed);
        Assert.Empty(Logged);
    }

    [Fact]
    public void A_steady_effect_allocates_nothing()
    {
        new SceneObject("camera").Add<Camera>().Transform.Position = new(0, 0, -10);
        var host = Add<UiParticle>("host", Root, new(500, 500, 10, 10)).Object;
        // Covers both ways of drawing, on a canvas and in the scene, with sub-emitters, trails,
        // lamps and sorting at work.
        foreach (var parent in new[] { host, null })
        {
            var stars = Place(new() { StartLifetime = 0.2f, Emission = Burst(3) }, parent);
            var rockets = Place(new()
            {
                Loop = true,
                StartSpeed = 3,
                Emission = new() { RateOverTime = 60 },
                Shape = new() { ShapeType = ParticleShape.Sphere },
                Noise = new(),
                Trails = new(),
                Lights = new(),
                SubEmitters = new() { Emitters = [new() { System = stars }] },
            }, parent);
            rockets.Get<ParticleSystemRenderer>()!.SortMode = ParticleSortMode.Distance;
        }
        var queue = new DrawQueue();
        // Buffers and pools have to reach their full size first; only the steady state is
        // measured.
        Seconds(4);

        Assert.Equal(0, Allocated.By(() =>
        {
            Frames();
            queue.Reset();
            World.Draw(queue);
        }));
        Assert.Empty(Logged);
    }

    [Fact]
    public void A_looping_ring_buffer_holds_a_particle_in_its_range_until_it_is_replaced()
    {
        var system = Place(new()
        {
            MaxParticles = 1,
            RingBufferMode = ParticleRingBuffer.LoopUntilReplaced,
            RingBufferLoopRange = new(0.2f, 0.4f),
        });
        system.Emit(1);
        Seconds(3);
        Assert.InRange(system.Particles[0].Life, 0.2f, 0.4f);
        system.Emit(1);
        // The replaced particle is not cut off but lives out its life from at most 0.4 on. After
        // half a second it is at 0.9 at the latest and still counts, above the limit of 1; after a
        // whole second it is gone.
        Seconds(0.5);
        Assert.Equal(2, system.ParticleCount);
        Seconds(0.5);
        Assert.Equal(1, system.ParticleCount);
    }

    [Fact]
    public void A_ring_buffer_that_is_fed_by_code_holds_particles_again_after_reactivation()
    {
        var system = Place(new() { PlayOnAwake = false, RingBufferMode = ParticleRingBuffer.PauseUntilReplaced });
        // Nothing plays here, so holding must work for particles emitted by code alone, even after
        // the object was switched off and on.
        system.Object.IsActive = false;
        system.Object.IsActive = true;
        system.Emit(1);
        Seconds(2);
        Assert.Equal(1, system.ParticleCount);
    }
}
