using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum AmbientOcclusionMode
{
    /// <summary>Looks as far as the radius.</summary>
    SingleScale,

    /// <summary>Spreads its samples over three radii, which shades fine creases and wide hollows alike.</summary>
    MultiScale,
}

public enum AmbientOcclusionQuality { Lowest, Low, Medium, High, Ultra }

/// <summary>Darkens creases and the ground close to solid things. It is off under software drawing.</summary>
public sealed partial class AmbientOcclusion : PostProcessEffect
{
    /// <summary>0 is off.</summary>
    [Stored] public float? Intensity { get; set; }

    /// <summary>How far a surface shades its neighbours, in world units.</summary>
    [Stored] public float? Radius { get; set; }

    /// <summary>What the deepest shade is multiplied with.</summary>
    [Stored] public Color? Color { get; set; }

    [Stored] public AmbientOcclusionMode? Mode { get; set; }
    [Stored] public AmbientOcclusionQuality? Quality { get; set; }

    internal override void BlendInto(PostProcessValues values, ParameterBlend blend)
    {
        var below = values.AmbientOcclusion;
        values.AmbientOcclusion = new()
        {
            Intensity = blend.Mix(below.Intensity, Intensity),
            Radius = blend.Mix(below.Radius, Radius),
            Color = blend.Mix(below.Color, Color),
            Mode = Mode ?? below.Mode,
            Quality = Quality ?? below.Quality,
        };
    }
}

/// <summary>The blended parameters of <see cref="AmbientOcclusion"/>, and their defaults.</summary>
public readonly record struct AmbientOcclusionValues()
{
    public float Intensity { get; init; }
    public float Radius { get; init; } = 0.5f;
    public Color Color { get; init; } = Color.Black;
    public AmbientOcclusionMode Mode { get; init; }
    public AmbientOcclusionQuality Quality { get; init; } = AmbientOcclusionQuality.Medium;

    public bool IsOn => Intensity > 0 && Radius > 0;

    internal int Samples => 4 + (int)Quality * 4;
}
