using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>How many steps a reflected ray takes.</summary>
public enum ReflectionPreset
{
    Low,
    Medium,
    High,

    /// <summary>As many as <see cref="ScreenSpaceReflections.MaximumIterationCount"/> says.</summary>
    Custom,
}

/// <summary>The size at which reflections are drawn: half, once or twice that of the picture.</summary>
public enum ReflectionResolution { Downsampled, FullSize, Supersampled }

/// <summary>Mirrors what the camera sees in surfaces that face upwards. It is off under software drawing.</summary>
public sealed partial class ScreenSpaceReflections : PostProcessEffect
{
    /// <summary>From 0 (off) to 1 (a mirror).</summary>
    [Stored] public float? Intensity { get; set; }

    [Stored] public ReflectionPreset? Preset { get; set; }
    [Stored] public ReflectionResolution? Resolution { get; set; }
    [Stored] public int? MaximumIterationCount { get; set; }

    /// <summary>Reflections fade out towards this distance from the surface, in world units.</summary>
    [Stored] public float? MaximumMarchDistance { get; set; }

    /// <summary>How deep things are assumed to be behind their visible surface.</summary>
    [Stored] public float? Thickness { get; set; }

    internal override void BlendInto(PostProcessValues values, ParameterBlend blend)
    {
        var below = values.Reflections;
        values.Reflections = new()
        {
            Intensity = blend.Mix(below.Intensity, Intensity),
            Preset = Preset ?? below.Preset,
            Resolution = Resolution ?? below.Resolution,
            MaximumIterationCount = blend.Mix(below.MaximumIterationCount, MaximumIterationCount),
            MaximumMarchDistance = blend.Mix(below.MaximumMarchDistance, MaximumMarchDistance),
            Thickness = blend.Mix(below.Thickness, Thickness),
        };
    }
}

/// <summary>The blended parameters of <see cref="ScreenSpaceReflections"/>, and their defaults.</summary>
public readonly record struct ReflectionValues()
{
    public float Intensity { get; init; }
    public ReflectionPreset Preset { get; init; } = ReflectionPreset.Medium;
    public ReflectionResolution Resolution { get; init; }
    public int MaximumIterationCount { get; init; } = 32;
    public float MaximumMarchDistance { get; init; } = 4;
    public float Thickness { get; init; } = 0.4f;

    public bool IsOn => Intensity > 0 && MaximumMarchDistance > 0;

    internal int Steps => Preset == ReflectionPreset.Custom ? Math.Clamp(MaximumIterationCount, 1, 256) : 16 << (int)Preset;
    internal float Scale => (1 << (int)Resolution) / 2f;
}
