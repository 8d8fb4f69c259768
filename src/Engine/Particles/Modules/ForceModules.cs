using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Accelerates particles, in units a second squared.</summary>
public sealed partial class ForceOverLifetimeModule : ParticleModule
{
    [Stored] public MinMaxCurve Y { get; set; }
    [Stored] public MinMaxCurve X { get; set; }
    [Stored] public MinMaxCurve Z { get; set; }
    [Stored] public SimulationSpace Space { get; set; }

    /// <summary>Ranges are drawn anew in each step instead of once for each particle.</summary>
    [Stored] public bool Randomized { get; set; }

    internal override void Update(Span<Particle> particles, in ParticleStep step)
    {
        var curves = new AxisCurves(X, Y, Z, ParticleChoice.Force);
        var axes = step.Space.Axes(Space);
        var random = step.System.Random;
        foreach (ref var particle in particles)
        {
            var force = Randomized ? curves.At(particle.Life, Vector3.Abs(random.InCube())) : curves.At(particle.Life, particle);
            particle.Velocity += Vector3.TransformNormal(force, axes) * step.Seconds;
        }
    }
}

/// <summary>Slows particles by air resistance, and above a top speed.</summary>
public sealed partial class LimitVelocityOverLifetimeModule : ParticleModule
{
    /// <summary>Speed falls by the factor e in 1 / drag seconds; a particle comes to rest after speed / drag units.</summary>
    [Stored] public MinMaxCurve Drag { get; set; }

    [Stored] public bool MultiplyDragByParticleSize { get; set; }
    [Stored] public bool MultiplyDragByParticleVelocity { get; set; }

    /// <summary>The top speed; none without it.</summary>
    [Stored] public MinMaxCurve? Limit { get; set; }

    /// <summary>Top speeds along the axes of <see cref="Space"/>.</summary>
    [Stored] public MinMaxCurve? LimitX { get; set; }
    [Stored] public MinMaxCurve? LimitY { get; set; }
    [Stored] public MinMaxCurve? LimitZ { get; set; }

    [Stored] public SimulationSpace Space { get; set; }

    /// <summary>The share of the excess speed that is lost in a sixtieth of a second.</summary>
    [Stored] public float Dampen { get; set; } = 1;

    internal override void Update(Span<Particle> particles, in ParticleStep step)
    {
        if (!Drag.IsZero) ApplyDrag(particles, step.Seconds);
        float share = 1 - MathF.Pow(1 - Math.Clamp(Dampen, 0, 1), step.Seconds * 60);
        if (Limit is { } limit) LimitSpeed(particles, limit, share);
        if ((LimitX ?? LimitY ?? LimitZ) is not null) LimitAxes(particles, step.Space.Axes(Space), share);
    }

    void ApplyDrag(Span<Particle> particles, float seconds)
    {
        var curve = Drag;
        foreach (ref var particle in particles)
        {
            float drag = Math.Max(curve.At(particle.Life, particle.Random(ParticleChoice.Limit)), 0);
            if (MultiplyDragByParticleSize) drag *= Math.Abs(particle.StartSize.X);
            if (MultiplyDragByParticleVelocity) drag *= particle.Velocity.Length();
            particle.Velocity *= 1 / (1 + drag * seconds);
        }
    }

    static void LimitSpeed(Span<Particle> particles, MinMaxCurve limit, float share)
    {
        foreach (ref var particle in particles)
        {
            float top = Math.Max(limit.At(particle.Life, particle.Random(ParticleChoice.Limit, 3)), 0);
            float speed = particle.Velocity.Length();
            if (speed > top) particle.Velocity *= float.Lerp(1, top / speed, share);
        }
    }

    void LimitAxes(Span<Particle> particles, Matrix4x4 axes, float share)
    {
        MinMaxCurve unlimited = float.MaxValue;
        var limits = new AxisCurves(LimitX ?? unlimited, LimitY ?? unlimited, LimitZ ?? unlimited, ParticleChoice.Limit);
        var toAxes = ParticleSpace.Inverse(axes);
        foreach (ref var particle in particles)
        {
            var top = Vector3.Abs(limits.At(particle.Life, particle));
            var velocity = Vector3.TransformNormal(particle.Velocity, toAxes);
            particle.Velocity = Vector3.TransformNormal(Vector3.Lerp(velocity, Vector3.Clamp(velocity, -top, top), share), axes);
        }
    }
}

public enum InheritVelocityMode
{
    /// <summary>The velocity of the emitter, or of the parent particle, at the particle's birth.</summary>
    Initial,

    /// <summary>The velocity that the emitter has now.</summary>
    Current,
}

/// <summary>Lets particles keep a share of the emitter's velocity. Local particles move with the emitter anyway.</summary>
public sealed partial class InheritVelocityModule : ParticleModule
{
    /// <summary>The share, over a particle's life.</summary>
    [Stored] public MinMaxCurve Curve { get; set; } = 1;

    [Stored] public InheritVelocityMode Mode { get; set; }

    internal override void Update(Span<Particle> particles, in ParticleStep step)
    {
        if (step.System is { SimulationSpace: SimulationSpace.Local, IsSubEmitter: false }) return;
        foreach (ref var particle in particles)
        {
            var velocity = Mode == InheritVelocityMode.Initial ? particle.BirthVelocity : step.EmitterVelocity;
            particle.TotalVelocity += velocity * Curve.At(particle.Life, particle.Random(ParticleChoice.Inherit));
        }
    }
}

/// <summary>Which force fields act on a system.</summary>
public enum InfluenceFilter { LayerMask, List, LayerMaskAndList }

/// <summary>Lets <see cref="ParticleForceField"/>s act on the particles.</summary>
public sealed partial class ExternalForcesModule : ParticleModule
{
    /// <summary>Scales all fields, over a particle's life.</summary>
    [Stored] public MinMaxCurve Multiplier { get; set; } = 1;

    [Stored] public InfluenceFilter InfluenceFilter { get; set; }

    /// <summary>One bit for each layer whose fields act.</summary>
    [Stored] public int InfluenceMask { get; set; } = -1;

    [Stored] public List<ParticleForceField> Influences { get; set; } = [];

    internal override void Update(Span<Particle> particles, in ParticleStep step)
    {
        foreach (var field in step.System.World.Part<ParticleWorld>().ForceFields)
        {
            bool isOnLayer = InfluenceFilter != InfluenceFilter.List && (InfluenceMask >> field.Object.Layer & 1) != 0;
            bool isListed = InfluenceFilter != InfluenceFilter.LayerMask && Influences.Contains(field);
            // Canvases and the world measure in different units, so a field stays on its side.
            bool isOnCanvas = field.Object.GetInParents<Canvas>() is not null;
            if (isListed || isOnLayer && isOnCanvas == step.Space.Host is not null) Apply(field, particles, step);
        }
    }

    void Apply(ParticleForceField field, Span<Particle> particles, in ParticleStep step)
    {
        var fromField = step.Space.PlaceOf(field.Transform) * step.Space.FromWorld;
        var toField = ParticleSpace.Inverse(fromField);
        foreach (ref var particle in particles)
        {
            var position = Vector3.Transform(particle.Position, toField);
            var acceleration = field.AccelerationAt(position, Vector3.TransformNormal(particle.Velocity, toField));
            float factor = Multiplier.At(particle.Life, particle.Random(ParticleChoice.Field));
            particle.Velocity += Vector3.TransformNormal(acceleration, fromField) * factor * step.Seconds;
        }
    }
}
