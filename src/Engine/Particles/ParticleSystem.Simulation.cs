using System.Numerics;

namespace Kelvarin.Engine;

// One step of the live particles.
partial class ParticleSystem
{
    const float Gravity = 9.81f;

    Particle[] _particles = [];

    /// <summary>Stopped by a call: a ring buffer lets go of its particles.</summary>
    bool _isReleased;

    public int ParticleCount { get; private set; }

    /// <summary>The live particles, oldest first. They may be changed; the span is valid until the next step or emission.</summary>
    public Span<Particle> Particles => _particles.AsSpan(0, ParticleCount);

    internal ParticleSpace Space { get; } = new();
    internal ParticleRandom Random { get; } = new();

    /// <summary>Rises with each step and each emission.</summary>
    internal int Version { get; private set; }

    internal uint StepCount { get; private set; }

    void RunStep(in ParticleStep step)
    {
        Version++;
        StepCount++;
        Age(step);
        var particles = Particles;
        ForceOverLifetime.Run(particles, step);
        ExternalForces.Run(particles, step);
        LimitVelocityOverLifetime.Run(particles, step);
        InheritVelocity.Run(particles, step);
        Noise.Run(particles, step);
        VelocityOverLifetime.Run(particles, step);
        foreach (ref var particle in particles)
        {
            particle.TotalVelocity += particle.Velocity;
            particle.Position += particle.TotalVelocity * step.Seconds;
        }
        RotationOverLifetime.Run(particles, step);
        RotationBySpeed.Run(particles, step);
        UpdateLooks(particles, step);
        Collision.Run(particles, step);
        Trigger.Run(particles, step);

        if (IsEmitting && !IsSubEmitter) RunTimeline(step);
        SubEmitters.Run(Particles, step);
        if (Trails is { Enabled: false }) Trails.Clear();
        Trails.Run(Particles, step);
        if (Lights is { Enabled: false }) Lights.SwitchOff();
        Lights.Run(Particles, step);
    }

    void UpdateLooks(Span<Particle> particles, in ParticleStep step)
    {
        SizeOverLifetime.Run(particles, step);
        SizeBySpeed.Run(particles, step);
        ColorOverLifetime.Run(particles, step);
        ColorBySpeed.Run(particles, step);
    }

    /// <summary>Removes the dead, keeps the order of the others, and resets what modules compute anew in each step.</summary>
    void Age(in ParticleStep step)
    {
        var particles = Particles;
        var gravity = GravityModifier;
        var fall = Vector3.TransformNormal(new(0, -Gravity * step.Seconds, 0), Space.Axes(SimulationSpace.World));
        bool isRing = RingBufferMode != ParticleRingBuffer.Disabled && !_isReleased;
        int firstHeld = isRing ? particles.Length - MaxParticles : int.MaxValue;
        float progress = step.Progress;
        int alive = 0;
        for (int i = 0; i < particles.Length; i++)
        {
            ref var particle = ref particles[i];
            particle.Age += step.Seconds;
            bool isHeld = i >= firstHeld;
            if (isHeld) Hold(ref particle);
            // Written so that a lifetime or a position that is no number ends the particle too.
            if (particle.IsKilled || !(isHeld || particle.Age < particle.Lifetime) || !float.IsFinite(Vector3.Sum(particle.Position)))
            {
                Report(ParticleEventKind.Death, particle);
                continue;
            }
            particle.Life = particle.Age / particle.Lifetime;
            particle.Velocity += fall * gravity.At(progress, particle.Random(ParticleChoice.Gravity));
            (particle.TotalVelocity, particle.Size, particle.Color) = (default, particle.StartSize, particle.StartColor);
            if (alive != i) particles[alive] = particle;
            alive++;
        }
        ParticleCount = alive;
    }

    void Hold(ref Particle particle)
    {
        var range = RingBufferMode == ParticleRingBuffer.LoopUntilReplaced
            ? RingBufferLoopRange * particle.Lifetime
            : new(particle.Lifetime);
        if (particle.Age < range.Y) return;
        particle.Age = range.Y > range.X ? range.X + (particle.Age - range.Y) % (range.Y - range.X) : range.Y;
    }
}

/// <summary>What modules know of the step that they take part in.</summary>
readonly record struct ParticleStep(ParticleSystem System, float Seconds)
{
    public ParticleSpace Space => System.Space;

    /// <summary>How much of the system's duration has passed, from 0 to 1.</summary>
    public float Progress => System.Time / System.Duration;

    /// <summary>In the simulation space.</summary>
    public Vector3 EmitterVelocity { get; init; }

    /// <summary>How far the emitter moves in the world during this step.</summary>
    public Vector3 EmitterTravel { get; init; }

    /// <summary>How far it has still to go after this step to where it stands in this frame.</summary>
    public Vector3 EmitterLag { get; init; }
}
