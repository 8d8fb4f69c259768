using System.Numerics;

namespace Kelvarin.Engine;

enum ParticleEventKind { Death, Collision, Trigger }

/// <summary>A particle has hit something. Point, normal and velocity are in the scene; the velocity is that before the hit.</summary>
/// <param name="Other">The collider, or the transform of a plane.</param>
public readonly record struct ParticleHit(Component Other, Vector3 Point, Vector3 Normal, Vector3 Velocity);

/// <summary>Where a particle is, compared with the colliders of a <see cref="TriggerModule"/>.</summary>
public enum ParticleOverlap { Outside, Enter, Inside, Exit }

/// <summary>A copy of a particle for which a <see cref="TriggerModule"/> asks for a callback.</summary>
public readonly record struct ParticleTrigger(ParticleOverlap Overlap, Particle Particle);

// Events wait until a step is over, so that listeners and sub-emitters may emit into, clear or destroy any system.
partial class ParticleSystem
{
    readonly Queue<ParticleEvent> _events = [];

    readonly record struct ParticleEvent(ParticleEventKind Kind, Particle Particle, ParticleHit Hit, ParticleOverlap Overlap);

    /// <summary>Fires for each hit if <see cref="CollisionModule.SendCollisionMessages"/> is set.</summary>
    public Signal<ParticleHit> Collided { get; } = new();

    /// <summary>Fires for each particle for which the <see cref="Trigger"/> module asks for a callback.</summary>
    public Signal<ParticleTrigger> Triggered { get; } = new();

    /// <summary>Fires a sub-emitter from every live particle; meant for those of type <see cref="SubEmitterType.Manual"/>.</summary>
    public void TriggerSubEmitter(int index)
    {
        if (SubEmitters is not { Enabled: true } module) return;
        foreach (ref readonly var particle in Particles) module.Emitters[index].Fire(this, particle);
    }

    internal void Report(ParticleEventKind kind, in Particle particle, in ParticleHit hit = default, ParticleOverlap overlap = default)
    {
        bool hasListener = kind == ParticleEventKind.Collision
            ? Collided.Count > 0
            : kind == ParticleEventKind.Trigger && Triggered.Count > 0;
        if (hasListener || SubEmitters is { Enabled: true }) _events.Enqueue(new(kind, particle, hit, overlap));
    }

    void DeliverEvents()
    {
        // Those that listeners cause wait for the next step, so that this always ends.
        for (int left = _events.Count; left > 0 && _events.TryDequeue(out var next); left--)
        {
            if (SubEmitters is { Enabled: true } subEmitters) subEmitters.Fire(next.Kind, this, next.Particle);
            if (next.Kind == ParticleEventKind.Collision && Collision is { SendCollisionMessages: true }) Collided.Invoke(next.Hit);
            if (next.Kind == ParticleEventKind.Trigger) Triggered.Invoke(new(next.Overlap, next.Particle));
        }
    }
}
