using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>When a particle makes another system emit.</summary>
public enum SubEmitterType
{
    /// <summary>The other system's bursts, where the particle dies.</summary>
    Death,

    /// <summary>The particle is the other system's emitter from its birth on, with all rates and bursts.</summary>
    Birth,
    Collision,

    /// <summary>When the <see cref="TriggerModule"/> asks for a callback.</summary>
    Trigger,

    /// <summary>At <see cref="ParticleSystem.TriggerSubEmitter"/>.</summary>
    Manual,
}

/// <summary>What the new particles take from the one that causes them.</summary>
[Flags]
public enum SubEmitterProperties
{
    Nothing = 0,
    Color = 1,
    Size = 2,
    Rotation = 4,

    /// <summary>Their lifetime is multiplied by the share of life that it has left.</summary>
    Lifetime = 8,

    /// <summary>The other system's duration is stretched over its life.</summary>
    Duration = 16,
}

/// <summary>
/// Lets particles cause those of other systems: a rocket's tail and its burst. Those systems no longer emit by themselves.
/// </summary>
public sealed partial class SubEmittersModule : ParticleModule
{
    /// <summary>Content writes the members of each in order: <c>SubEmitters="tail Birth|stars Death Color"</c>.</summary>
    [Stored] public List<SubEmitter> Emitters { get; set; } = [];

    internal void Claim(ParticleSystem owner)
    {
        foreach (var emitter in Emitters)
            if (emitter.Target(owner) is { } target) target.IsSubEmitter = true;
    }

    internal void SimulateTargets(ParticleSystem owner, float seconds)
    {
        foreach (var emitter in Emitters) emitter.Target(owner)?.Simulate(seconds);
    }

    internal override void Update(Span<Particle> particles, in ParticleStep step)
    {
        foreach (var emitter in Emitters)
        {
            if (emitter.Type != SubEmitterType.Birth) continue;
            foreach (ref readonly var particle in particles) emitter.Follow(particle, step);
        }
    }

    internal void Fire(ParticleEventKind cause, ParticleSystem owner, in Particle particle)
    {
        var type = cause switch
        {
            ParticleEventKind.Collision => SubEmitterType.Collision,
            ParticleEventKind.Trigger => SubEmitterType.Trigger,
            _ => SubEmitterType.Death,
        };
        foreach (var emitter in Emitters)
            if (emitter.Type == type) emitter.Fire(owner, particle);
    }
}

/// <summary>One entry of a <see cref="SubEmittersModule"/>.</summary>
public sealed partial class SubEmitter
{
    const float GoldenRatio = 0.618034f;

    [Stored] public ParticleSystem? System { get; set; }
    [Stored] public SubEmitterType Type { get; set; }
    [Stored] public SubEmitterProperties Properties { get; set; }

    /// <summary>The share of particles that cause anything.</summary>
    [Stored] public float Probability { get; set; } = 1;

    /// <summary>Never the owner itself, whose particles are being walked while this emits.</summary>
    internal ParticleSystem? Target(ParticleSystem owner) => System == owner ? null : System.Live();

    /// <summary>Emits all bursts of the other system at once.</summary>
    internal void Fire(ParticleSystem owner, in Particle particle)
    {
        if (Target(owner) is not { Emission: { Enabled: true } emission } target || owner.Random.Next() >= Probability) return;
        Emit(target, emission.BurstsBetween(0, target.Duration, 0, owner.Random), owner, particle);
    }

    /// <summary>Emits what the other system's timeline holds for this step of the particle's life.</summary>
    internal void Follow(in Particle particle, in ParticleStep step)
    {
        var owner = step.System;
        if (Target(owner) is not { Emission: { Enabled: true } emission } target) return;
        if (particle.Random(ParticleChoice.SubEmitter) >= Probability) return;

        float pace = (Properties & SubEmitterProperties.Duration) != 0 ? target.Duration / particle.Lifetime : 1;
        float from = Math.Max(particle.Age - step.Seconds, 0) * pace, to = particle.Age * pace;
        if (!target.Loop && from >= target.Duration) return;
        float flow = emission.Flow(from / target.Duration % 1, step.Seconds, particle.Speed * step.Seconds, owner.Random);
        // Rounds the fraction up in evenly spaced steps, which saves each particle a counter for each sub-emitter.
        float dither = (particle.Random(ParticleChoice.SubEmitter, 1) + owner.StepCount % 4096 * GoldenRatio) % 1;
        float bursts = emission.BurstsBetween(from, to, target.Loop ? target.Duration : 0, owner.Random);
        Emit(target, MathF.Floor(flow + dither) + bursts, owner, particle);
    }

    void Emit(ParticleSystem target, float count, ParticleSystem owner, in Particle particle)
    {
        if (count < 1) return;
        var toWorld = owner.Space.ToWorld;
        var inherited = new ParticleInheritance(
            (Properties & SubEmitterProperties.Color) != 0 ? particle.StartColor : Color.White,
            (Properties & SubEmitterProperties.Size) != 0 ? particle.Size : Vector3.One,
            (Properties & SubEmitterProperties.Rotation) != 0 ? particle.Rotation : default,
            (Properties & SubEmitterProperties.Lifetime) != 0 && Type != SubEmitterType.Death ? 1 - particle.Life : 1,
            Vector3.TransformNormal(particle.TotalVelocity, toWorld),
            particle.Seed);
        target.Emit(count, Vector3.Transform(particle.Position, toWorld), inherited);
    }
}
