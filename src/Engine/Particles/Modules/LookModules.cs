using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>A module whose curves are read over a particle's life, or over a range of speeds.</summary>
public abstract class ParticleCurveModule : ParticleModule
{
    /// <summary>The speeds that stand for 0 and 1 on the curves; null reads them by age.</summary>
    private protected virtual Vector2? SpeedRange => null;

    /// <summary>Where a particle reads the curves, from 0 to 1.</summary>
    internal static float Input(in Particle particle, Vector2? speedRange) => speedRange is { } range
        ? Math.Clamp((particle.Speed - range.X) / Math.Max(range.Y - range.X, 0.0001f), 0, 1)
        : particle.Life;
}

/// <summary>Multiplies the start size.</summary>
public partial class SizeOverLifetimeModule : ParticleCurveModule
{
    [Stored] public MinMaxCurve Size { get; set; } = 1;

    /// <summary>Further factors for one axis each.</summary>
    [Stored] public MinMaxCurve X { get; set; } = 1;
    [Stored] public MinMaxCurve Y { get; set; } = 1;
    [Stored] public MinMaxCurve Z { get; set; } = 1;

    internal override void Update(Span<Particle> particles, in ParticleStep step)
    {
        var (size, x, y, z, range) = (Size, X, Y, Z, SpeedRange);
        foreach (ref var particle in particles)
        {
            float at = Input(particle, range), random = particle.Random(ParticleChoice.Size);
            particle.Size *= new Vector3(x.At(at, random), y.At(at, random), z.At(at, random)) * size.At(at, random);
        }
    }
}

/// <summary>Multiplies the start colour.</summary>
public partial class ColorOverLifetimeModule : ParticleCurveModule
{
    [Stored] public MinMaxGradient Color { get; set; } = Data.Color.White;

    internal override void Update(Span<Particle> particles, in ParticleStep step)
    {
        var (color, range) = (Color, SpeedRange);
        foreach (ref var particle in particles) particle.Color *= color.At(Input(particle, range), particle.Random(ParticleChoice.Color));
    }
}

/// <summary>Spins particles, in degrees a second. Spinning about x or y makes a flat particle tumble.</summary>
public partial class RotationOverLifetimeModule : ParticleCurveModule
{
    [Stored] public MinMaxCurve Z { get; set; }
    [Stored] public MinMaxCurve X { get; set; }
    [Stored] public MinMaxCurve Y { get; set; }

    internal override void Update(Span<Particle> particles, in ParticleStep step)
    {
        var (spin, range) = (new AxisCurves(X, Y, Z, ParticleChoice.Spin), SpeedRange);
        foreach (ref var particle in particles)
            particle.Rotation += spin.At(Input(particle, range), particle) * (particle.IsFlipped ? -step.Seconds : step.Seconds);
    }
}

/// <summary>Multiplies the size by curves over the particle's speed.</summary>
public sealed partial class SizeBySpeedModule : SizeOverLifetimeModule
{
    /// <summary>The speeds at the two ends of the curves.</summary>
    [Stored] public Vector2 Range { get; set; } = new(0, 1);

    private protected override Vector2? SpeedRange => Range;
}

/// <summary>Multiplies the colour by a gradient over the particle's speed.</summary>
public sealed partial class ColorBySpeedModule : ColorOverLifetimeModule
{
    /// <summary>The speeds at the two ends of the gradient.</summary>
    [Stored] public Vector2 Range { get; set; } = new(0, 1);

    private protected override Vector2? SpeedRange => Range;
}

/// <summary>Spins particles by curves over their speed.</summary>
public sealed partial class RotationBySpeedModule : RotationOverLifetimeModule
{
    /// <summary>The speeds at the two ends of the curves.</summary>
    [Stored] public Vector2 Range { get; set; } = new(0, 1);

    private protected override Vector2? SpeedRange => Range;
}

/// <summary>Three curves as one vector, with a random choice of its own for each axis.</summary>
readonly struct AxisCurves(MinMaxCurve x, MinMaxCurve y, MinMaxCurve z, ParticleChoice choice)
{
    readonly bool _isConstant = x.IsConstant && y.IsConstant && z.IsConstant;

    public bool IsZero => x.IsZero && y.IsZero && z.IsZero;

    public Vector3 At(float time, in Particle particle) => _isConstant
        ? new(x.Min, y.Min, z.Min)
        : At(time, new Vector3(particle.Random(choice), particle.Random(choice, 1), particle.Random(choice, 2)));

    public Vector3 At(float time, Vector3 random) => new(x.At(time, random.X), y.At(time, random.Y), z.At(time, random.Z));
}
