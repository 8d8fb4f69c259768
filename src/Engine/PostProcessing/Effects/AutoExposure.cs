using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum EyeAdaptation
{
    /// <summary>Follows a change of brightness over a second or two, as an eye does.</summary>
    Progressive,

    /// <summary>Follows at once.</summary>
    Fixed,
}

/// <summary>Brightens dark views and dims bright ones. Exposures are in stops, from -4 to 4; equal limits fix it.</summary>
public sealed partial class AutoExposure : PostProcessEffect
{
    /// <summary>How far a bright view may be dimmed: 0 or less.</summary>
    [Stored] public float? MinExposure { get; set; }

    /// <summary>How far a dark view may be brightened: 0 or more.</summary>
    [Stored] public float? MaxExposure { get; set; }

    /// <summary>The average brightness that it aims at, from 0 to 1.</summary>
    [Stored] public float? KeyValue { get; set; }

    [Stored] public EyeAdaptation? EyeAdaptation { get; set; }

    /// <summary>How fast it follows when the view gets brighter; 1 takes about a second.</summary>
    [Stored] public float? SpeedUp { get; set; }

    /// <summary>How fast it follows when the view gets darker.</summary>
    [Stored] public float? SpeedDown { get; set; }

    internal override void BlendInto(PostProcessValues values, ParameterBlend blend)
    {
        var below = values.Exposure;
        values.Exposure = new()
        {
            MinExposure = blend.Mix(below.MinExposure, MinExposure),
            MaxExposure = blend.Mix(below.MaxExposure, MaxExposure),
            KeyValue = blend.Mix(below.KeyValue, KeyValue),
            EyeAdaptation = EyeAdaptation ?? below.EyeAdaptation,
            SpeedUp = blend.Mix(below.SpeedUp, SpeedUp),
            SpeedDown = blend.Mix(below.SpeedDown, SpeedDown),
        };
    }
}

/// <summary>The blended parameters of <see cref="AutoExposure"/>, and their defaults.</summary>
public readonly record struct ExposureValues()
{
    public float MinExposure { get; init; }
    public float MaxExposure { get; init; }
    public float KeyValue { get; init; } = 0.35f;
    public EyeAdaptation EyeAdaptation { get; init; }
    public float SpeedUp { get; init; } = 2;
    public float SpeedDown { get; init; } = 1;

    public bool IsOn => MinExposure != 0 || MaxExposure != 0;
}
