using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Two more values for each particle, over its life. Shaders get the first number of the first as <c>vertexCustom</c>;
/// code reads all with <see cref="ParticleData.Of"/>.
/// </summary>
public sealed partial class CustomDataModule : ParticleModule
{
    [Stored] public ParticleData? First { get; set; }
    [Stored] public ParticleData? Second { get; set; }
}

/// <summary>Up to four curves, or a colour in their place.</summary>
public sealed partial class ParticleData
{
    [Stored] public MinMaxCurve[] Vector { get; set; } = [];
    [Stored] public MinMaxGradient? Color { get; set; }

    public Vector4 Of(in Particle particle)
    {
        if (Color?.At(particle.Life, particle.Random(ParticleChoice.Custom)) is { } color) return new(color.R, color.G, color.B, color.A);
        var value = Vector4.Zero;
        for (int i = 0; i < Math.Min(Vector.Length, 4); i++)
            value[i] = Vector[i].At(particle.Life, particle.Random(ParticleChoice.Custom, i));
        return value;
    }
}
