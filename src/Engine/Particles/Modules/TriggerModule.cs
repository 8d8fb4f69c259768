using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum ParticleOverlapAction
{
    Ignore,
    Kill,

    /// <summary>Fires <see cref="ParticleSystem.Triggered"/> and the sub-emitters of type <see cref="SubEmitterType.Trigger"/>.</summary>
    Callback,
}

/// <summary>
/// Reacts to particles that are in, or cross the border of, some colliders: coins that reach the purse, rain under a roof.
/// </summary>
public sealed partial class TriggerModule : ParticleModule
{
    /// <summary>2D or 3D, triggers or not. Together they count as one region.</summary>
    [Stored] public Collider[] Colliders { get; set; } = [];

    [Stored] public ParticleOverlapAction Inside { get; set; }
    [Stored] public ParticleOverlapAction Outside { get; set; }
    [Stored] public ParticleOverlapAction Enter { get; set; }
    [Stored] public ParticleOverlapAction Exit { get; set; }

    /// <inheritdoc cref="CollisionModule.RadiusScale"/>
    [Stored] public float RadiusScale { get; set; } = 1;

    internal override void Update(Span<Particle> particles, in ParticleStep step)
    {
        var toScene = step.Space.ToScene;
        float radiusPerSize = ParticleSpace.ScaleOf(toScene) * RadiusScale / 2;
        foreach (ref var particle in particles)
        {
            bool wasInside = particle.IsInside;
            particle.IsInside = Overlaps(Vector3.Transform(particle.Position, toScene), Math.Abs(particle.Size.X) * radiusPerSize);
            if (particle.IsInside && !wasInside) Act(Enter, ParticleOverlap.Enter, ref particle, step.System);
            if (!particle.IsInside && wasInside) Act(Exit, ParticleOverlap.Exit, ref particle, step.System);
            if (particle.IsInside) Act(Inside, ParticleOverlap.Inside, ref particle, step.System);
            else Act(Outside, ParticleOverlap.Outside, ref particle, step.System);
        }
    }

    bool Overlaps(Vector3 center, float radius)
    {
        foreach (var collider in Colliders)
            if (collider is { IsDestroyed: false } && collider.Overlaps(center, radius)) return true;
        return false;
    }

    static void Act(ParticleOverlapAction action, ParticleOverlap overlap, ref Particle particle, ParticleSystem system)
    {
        if (action == ParticleOverlapAction.Kill) particle.Kill();
        if (action == ParticleOverlapAction.Callback) system.Report(ParticleEventKind.Trigger, particle, overlap: overlap);
    }
}
