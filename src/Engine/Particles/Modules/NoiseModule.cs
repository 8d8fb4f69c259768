using System.Numerics;
using System.Runtime.CompilerServices;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>How often the noise field is warped; each level hides its regularity further and costs a little more.</summary>
public enum NoiseQuality { Low, Medium, High }

/// <summary>Turbulence: a smooth field of currents that carries particles along, and may also spin and resize them.</summary>
public sealed partial class NoiseModule : ParticleModule
{
    const int MostOctaves = 4;

    float _scroll;

    /// <summary>The speed of the strongest current, over a particle's life.</summary>
    [Stored] public MinMaxCurve Strength { get; set; } = 1;

    /// <summary>Factors of <see cref="Strength"/> for one axis each.</summary>
    [Stored] public MinMaxCurve StrengthX { get; set; } = 1;
    [Stored] public MinMaxCurve StrengthY { get; set; } = 1;
    [Stored] public MinMaxCurve StrengthZ { get; set; } = 1;

    /// <summary>Waves for each unit of distance.</summary>
    [Stored] public float Frequency { get; set; } = 0.5f;

    /// <summary>Waves a second by which the field drifts, over the system's duration.</summary>
    [Stored] public MinMaxCurve ScrollSpeed { get; set; } = 0.2f;

    /// <summary>Divides the strength by the frequency, so that the paths keep their form when the field is resized.</summary>
    [Stored] public bool Damping { get; set; }

    /// <summary>Layers of noise, up to four.</summary>
    [Stored] public int OctaveCount { get; set; } = 1;

    /// <summary>The strength of each further layer, compared with the one before.</summary>
    [Stored] public float OctaveMultiplier { get; set; } = 0.5f;

    /// <summary>The frequency of each further layer, compared with the one before.</summary>
    [Stored] public float OctaveScale { get; set; } = 2;

    [Stored] public NoiseQuality Quality { get; set; } = NoiseQuality.Medium;

    /// <summary>Replaces the noise: the curve's times 0 to 1 stand for the values -1 to 1.</summary>
    [Stored] public Curve? Remap { get; set; }

    /// <summary>In place of <see cref="Remap"/> for one axis each.</summary>
    [Stored] public Curve? RemapX { get; set; }
    [Stored] public Curve? RemapY { get; set; }
    [Stored] public Curve? RemapZ { get; set; }

    [Stored] public MinMaxCurve PositionAmount { get; set; } = 1;

    /// <summary>Degrees a second at full strength.</summary>
    [Stored] public MinMaxCurve RotationAmount { get; set; }

    /// <summary>The share by which a particle grows or shrinks at full strength.</summary>
    [Stored] public MinMaxCurve SizeAmount { get; set; }

    internal override void Update(Span<Particle> particles, in ParticleStep step)
    {
        _scroll += ScrollSpeed.At(step.Progress, 0.5f) * step.Seconds;
        var axes = new AxisCurves(StrengthX, StrengthY, StrengthZ, ParticleChoice.Noise);
        var (strength, position, rotation, size) = (Strength, PositionAmount, RotationAmount, SizeAmount);
        float damping = Damping && Frequency > 0 ? 1 / Frequency : 1;
        bool isRemapped = (Remap ?? RemapX ?? RemapY ?? RemapZ) is not null;
        bool onlyMoves = rotation.IsZero && size.IsZero;
        foreach (ref var particle in particles)
        {
            float life = particle.Life, random = particle.Random(ParticleChoice.Noise, 3);
            var noise = Sample(particle.Position * Frequency);
            if (isRemapped) noise = new(Remapped(noise.X, RemapX), Remapped(noise.Y, RemapY), Remapped(noise.Z, RemapZ));
            noise *= axes.At(life, particle) * (strength.At(life, random) * damping);
            particle.TotalVelocity += noise * position.At(life, random);
            if (onlyMoves) continue;
            particle.Rotation.Z += noise.X * rotation.At(life, random) * step.Seconds;
            particle.Size *= Math.Max(1 + noise.Y * size.At(life, random), 0);
        }
    }

    float Remapped(float value, Curve? ownCurve) => (ownCurve ?? Remap)?.At(value / 2 + 0.5f) ?? value;

    /// <summary>Each axis from -1 to 1.</summary>
    Vector3 Sample(Vector3 at)
    {
        var sum = Field(at);
        float weight = 1, weights = 1;
        for (int octave = 1; octave < Math.Min(OctaveCount, MostOctaves); octave++)
        {
            at *= OctaveScale;
            weight *= OctaveMultiplier;
            weights += Math.Abs(weight);
            sum += Field(at) * weight;
        }
        return sum / weights;
    }

    /// <summary>Each axis depends mostly on the other two, so that particles swirl instead of gathering in spots.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    Vector3 Field(Vector3 at)
    {
        var next = Vector3.Shuffle(at, 1, 2, 0);
        var last = Vector3.Shuffle(at, 2, 0, 1);
        var phase = next * 0.83f + last * 0.57f + new Vector3(0.13f, 0.47f, 0.71f) + new Vector3(1, 0.79f, -1.13f) * _scroll;
        if (Quality >= NoiseQuality.Medium) phase += Wave(last * 0.71f - next * 0.43f + at * 0.19f - new Vector3(_scroll * 0.61f)) * 0.3f;
        if (Quality >= NoiseQuality.High) phase += Wave(last * 1.37f + next * 1.09f + new Vector3(_scroll * 0.37f)) * 0.15f;
        return Wave(phase);
    }

    /// <summary>Close to a cosine with period 1, and much cheaper.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static Vector3 Wave(Vector3 phase)
    {
        var ramp = Vector3.Abs(phase - Vector3.Round(phase)) * 2;
        return Vector3.One - ramp * ramp * (new Vector3(6) - ramp * 4);
    }
}
