using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Adds a velocity that doesn't accumulate: straight, around an axis, or away from the middle.</summary>
public sealed partial class VelocityOverLifetimeModule : ParticleModule
{
    /// <summary>Multiplies the whole speed, whatever causes it: <c>0:1 1:0</c> brings a particle to rest.</summary>
    [Stored] public MinMaxCurve SpeedModifier { get; set; } = 1;

    [Stored] public MinMaxCurve X { get; set; }
    [Stored] public MinMaxCurve Y { get; set; }
    [Stored] public MinMaxCurve Z { get; set; }

    /// <summary>The axes of <see cref="X"/>, <see cref="Y"/> and <see cref="Z"/>.</summary>
    [Stored] public SimulationSpace Space { get; set; }

    /// <summary>Degrees a second around the emitter's axes.</summary>
    [Stored] public MinMaxCurve OrbitalX { get; set; }
    [Stored] public MinMaxCurve OrbitalY { get; set; }
    [Stored] public MinMaxCurve OrbitalZ { get; set; }

    /// <summary>The middle of the orbits, seen from the emitter.</summary>
    [Stored] public MinMaxCurve OrbitalOffsetX { get; set; }
    [Stored] public MinMaxCurve OrbitalOffsetY { get; set; }
    [Stored] public MinMaxCurve OrbitalOffsetZ { get; set; }

    /// <summary>Speed away from the middle of the orbits; negative draws particles in.</summary>
    [Stored] public MinMaxCurve Radial { get; set; }

    internal override void Update(Span<Particle> particles, in ParticleStep step)
    {
        var linear = new AxisCurves(X, Y, Z, ParticleChoice.Velocity);
        if (!linear.IsZero)
        {
            var axes = step.Space.Axes(Space);
            foreach (ref var particle in particles)
                particle.TotalVelocity += Vector3.TransformNormal(linear.At(particle.Life, particle), axes);
        }
        Orbit(particles, step);

        var modifier = SpeedModifier;
        if (modifier == 1) return;
        foreach (ref var particle in particles)
        {
            // The particle's own velocity is added afterwards, unchanged.
            float factor = modifier.At(particle.Life, particle.Random(ParticleChoice.Velocity, 3));
            particle.TotalVelocity = (particle.TotalVelocity + particle.Velocity) * factor - particle.Velocity;
        }
    }

    void Orbit(Span<Particle> particles, in ParticleStep step)
    {
        var orbit = new AxisCurves(OrbitalX, OrbitalY, OrbitalZ, ParticleChoice.Orbit);
        if (orbit.IsZero && Radial.IsZero || step.Seconds <= 0) return;
        var offset = new AxisCurves(OrbitalOffsetX, OrbitalOffsetY, OrbitalOffsetZ, ParticleChoice.Orbit);
        var fromEmitter = step.Space.FromEmitter;
        var toEmitter = ParticleSpace.Inverse(fromEmitter);
        foreach (ref var particle in particles)
        {
            var arm = Vector3.Transform(particle.Position, toEmitter) - offset.At(particle.Life, particle);
            var velocity = arm.DirectionOr(default) * Radial.At(particle.Life, particle.Random(ParticleChoice.Orbit, 3));
            // Along the chord rather than the tangent, or orbits would widen with each step.
            var turn = Vector3.DegreesToRadians(orbit.At(particle.Life, particle)) * step.Seconds;
            if (turn.Length() is > 0 and var angle)
                velocity += (Vector3.Transform(arm, Quaternion.CreateFromAxisAngle(turn / angle, angle)) - arm) / step.Seconds;
            particle.TotalVelocity += Vector3.TransformNormal(velocity, fromEmitter);
        }
    }
}
