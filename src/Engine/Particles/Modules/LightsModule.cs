using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Lets some particles carry a lamp. A camera uses only the few lamps nearest to it, so keep them rare.</summary>
public sealed partial class LightsModule : ParticleModule
{
    readonly List<Light> _lamps = [];

    /// <summary>The share of particles that carry a lamp.</summary>
    [Stored] public float Ratio { get; set; } = 1;

    /// <summary>Off, the lamps are spread evenly: at a ratio of 0.25 every fourth particle has one.</summary>
    [Stored] public bool UseRandomDistribution { get; set; } = true;

    /// <summary>Gives the lamps their colour, intensity and range; usually disabled. Without it they are white, 1 and 1.</summary>
    [Stored] public Light? Light { get; set; }

    [Stored] public bool UseParticleColor { get; set; } = true;
    [Stored] public bool SizeAffectsRange { get; set; }
    [Stored] public bool AlphaAffectsIntensity { get; set; } = true;

    /// <summary>A factor over the particle's life.</summary>
    [Stored] public MinMaxCurve Range { get; set; } = 1;

    /// <summary>A factor over the particle's life.</summary>
    [Stored] public MinMaxCurve Intensity { get; set; } = 1;

    [Stored] public int MaxLights { get; set; } = 2;

    internal override void Update(Span<Particle> particles, in ParticleStep step)
    {
        int used = 0;
        // Nothing on a canvas is lit.
        int most = step.Space.Host is null ? MaxLights : 0;
        for (int i = 0; i < particles.Length && used < most; i++)
            if (HasLamp(particles[i])) Shine(Lamp(used++, step.System), particles[i], step.Space.ToWorld);
        SwitchOff(used);
    }

    internal void SwitchOff(int from = 0)
    {
        for (int i = from; i < _lamps.Count; i++) _lamps[i].IsEnabled = false;
    }

    bool HasLamp(in Particle particle) =>
        (UseRandomDistribution ? particle.Random(ParticleChoice.Light) : particle.Number * (double)Ratio % 1) < Ratio;

    Light Lamp(int index, ParticleSystem system)
    {
        if (index < _lamps.Count && !_lamps[index].IsDestroyed) return _lamps[index];
        var lamp = new SceneObject("particle light", system.Object) { IsTransient = true }.Add<Light>();
        lamp.Type = LightType.Lamp;
        if (index < _lamps.Count) _lamps[index] = lamp;
        else _lamps.Add(lamp);
        return lamp;
    }

    void Shine(Light lamp, in Particle particle, in Matrix4x4 toWorld)
    {
        var model = Light.Live();
        float random = particle.Random(ParticleChoice.Light, 1);
        float size = SizeAffectsRange ? particle.Size.X : 1;
        float alpha = AlphaAffectsIntensity ? particle.Color.A : 1;
        lamp.Transform.Position = Vector3.Transform(particle.Position, toWorld);
        lamp.Color = (model?.Color ?? Color.White) * (UseParticleColor ? particle.Color : Color.White);
        lamp.Range = (model?.Range ?? 1) * Range.At(particle.Life, random) * size * ParticleSpace.ScaleOf(toWorld);
        lamp.Intensity = (model?.Intensity ?? 1) * Intensity.At(particle.Life, random) * alpha;
        lamp.IsEnabled = true;
    }
}
