/*
 * Measures 5000 particles in ten systems, once for updating them and once for queueing what is
 * drawn of them. Update advances a ManualTime by 1/60 s and runs the world, while Draw empties one
 * DrawQueue and fills it again without moving time on. Allocation and time are taken separately
 * for the two, and the live particles are counted after that. The drawing time is only reported,
 * but its bytes count towards the goal.
 */
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Bench;

static class Particles
{
    const int Count = 5000;

    /// <summary>Ten systems with the modules that the library's effects use, in which particles are born and die all the time.</summary>
    [Benchmark("particles")]
    static Figure Living()
    {
        const int systemCount = 10;
        var time = new ManualTime();
        using var world = new World(time);
        var camera = new SceneObject("camera").Add<Camera>();
        camera.Transform.Position = new(0, 0, -20);
        var systems = new ParticleSystem[systemCount];
        for (int i = 0; i < systemCount; i++)
        {
            systems[i] = Fountain(Count / systemCount);
            var emitter = new SceneObject("emitter");
            emitter.Add(systems[i]);
            emitter.Add<ParticleSystemRenderer>();
        }
        var queue = new DrawQueue();

        void Update()
        {
            time.Advance(1 / 60.0);
            world.NextFrame();
        }

        void Draw()
        {
            // Without the reset the queue would gather the quads of all earlier draws, and its
            // growth would show up as allocation.
            queue.Reset();
            world.Draw(queue);
        }

        long bytes = Measure.Allocated(600, Update) + Measure.Allocated(300, Draw);
        double update = Measure.Median(1000, Update), draw = Measure.Median(300, Draw);
        // Counted so that a fast result from half-empty systems does not pass: the ten must hold
        // 500 each to reach 5000.
        int live = systems.Sum(system => system.ParticleCount);
        string figure =
            $"{live} live: {update * 1e3:0.000} ms to update, {draw * 1e3:0.000} ms to queue their quads, {bytes} bytes a frame";
        return new Figure(live >= Count && bytes == 0 && update < 0.001, figure, null, $"{Count} updated in under 1 ms, 0 bytes");
    }

    /// <summary>
    /// Emits twice the maximum a second while a particle lives for at least 1 s. With 500 particles
    /// that is 1000 births a second, so the system stays at its limit and refills as particles die.
    /// </summary>
    static ParticleSystem Fountain(int particles) => new()
    {
        Loop = true,
        MaxParticles = particles,
        StartLifetime = new(1, 2),
        StartSpeed = new(2, 5),
        StartSize = new(0.1f, 0.3f),
        GravityModifier = 0.5f,
        Emission = new() { RateOverTime = particles * 2 },
        Shape = new() { ShapeType = ParticleShape.Cone, Radius = 0.2f },
        LimitVelocityOverLifetime = new() { Drag = 1 },
        Noise = new() { Strength = 0.5f },
        RotationOverLifetime = new() { Z = new(-180, 180) },
        SizeOverLifetime = new() { Size = Curve.Smooth((0, 0), (0.2f, 1), (1, 0)) },
        ColorOverLifetime = new()
        {
            Color = new Gradient { Colors = [new(0, Color.White), new(1, Color.Black)], Alphas = [new(0, 1), new(1, 0)] },
        },
    };
}
