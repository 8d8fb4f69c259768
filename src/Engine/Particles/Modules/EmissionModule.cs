using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>When particles are born: in a steady flow, along the emitter's path, and in bursts.</summary>
public sealed partial class EmissionModule : ParticleModule
{
    /// <summary>Particles a second, over the system's duration.</summary>
    [Stored] public MinMaxCurve RateOverTime { get; set; }

    /// <summary>Particles for each world unit that the emitter moves.</summary>
    [Stored] public MinMaxCurve RateOverDistance { get; set; }

    [Stored] public ParticleBurst[] Bursts { get; set; } = [];

    /// <summary>The largest of its rates and counts.</summary>
    internal float Peak =>
        Bursts.Select(burst => burst.Count.Peak).Append(RateOverTime.Peak).Append(RateOverDistance.Peak).Aggregate(Math.Max);

    /// <summary>Particles of the steady flow, with their fraction.</summary>
    internal float Flow(float progress, float seconds, float distance, ParticleRandom random)
    {
        float count = RateOverTime.At(progress, random.Next()) * seconds + RateOverDistance.At(progress, random.Next()) * distance;
        return Math.Max(count, 0);
    }

    /// <summary>Particles of the bursts from one time up to, but not including, another.</summary>
    /// <param name="loop">The length of a loop, after which the bursts begin again; 0 if they don't.</param>
    internal float BurstsBetween(float from, float to, float loop, ParticleRandom random)
    {
        float count = 0;
        foreach (var burst in Bursts)
        {
            float cycles = burst.CyclesBefore(to, loop) - burst.CyclesBefore(from, loop);
            if (cycles > 0 && random.Next() < burst.Probability)
                count += cycles * MathF.Round(Math.Max(burst.Count.At(loop > 0 ? from / loop : 0, random.Next()), 0));
        }
        return count;
    }
}

/// <summary>Many particles at once. Content writes the members in order: <c>Bursts="0 24|0.3 8..12 3 0.1"</c>.</summary>
public sealed partial class ParticleBurst
{
    const float ShortestInterval = 0.001f;

    /// <summary>Seconds after the emission began.</summary>
    [Stored] public float Time { get; set; }

    [Stored] public MinMaxCurve Count { get; set; } = 10;

    /// <summary>How often it fires; 0 repeats it for the whole duration.</summary>
    [Stored] public int CycleCount { get; set; } = 1;

    [Stored] public float RepeatInterval { get; set; } = 0.1f;

    /// <summary>The chance of each cycle, from 0 to 1.</summary>
    [Stored] public float Probability { get; set; } = 1;

    /// <summary>Computed rather than counted, so that no interval can stall a frame.</summary>
    internal float CyclesBefore(float time, float loop)
    {
        if (loop > 0 && time > loop) return MathF.Floor(time / loop) * CyclesBefore(loop, 0) + CyclesBefore(time % loop, 0);
        if (time <= Time) return 0;
        float cycles = MathF.Ceiling((time - Time) / Math.Max(RepeatInterval, ShortestInterval));
        return CycleCount > 0 ? Math.Min(cycles, CycleCount) : cycles;
    }
}
