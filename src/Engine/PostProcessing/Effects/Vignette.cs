using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum VignetteMode
{
    /// <summary>An oval around the centre.</summary>
    Classic,

    /// <summary>Where the mask is dark or clear.</summary>
    Masked,
}

/// <summary>Lays a colour over the edges of the picture.</summary>
public sealed partial class Vignette : PostProcessEffect
{
    [Stored] public VignetteMode? Mode { get; set; }

    /// <summary>Its alpha is the most that it covers.</summary>
    [Stored] public Color? Color { get; set; }

    /// <summary>From 0 (off) to 1, where the oval has closed in on the centre.</summary>
    [Stored] public float? Intensity { get; set; }

    /// <summary>The width of the transition, from 0 to 1.</summary>
    [Stored] public float? Smoothness { get; set; }

    /// <summary>From 0,0 at the lower left to 1,1.</summary>
    [Stored] public Vector2? Center { get; set; }

    /// <summary>A circle instead of an oval of the picture's proportions.</summary>
    [Stored] public bool? Rounded { get; set; }

    /// <summary>Covers the whole picture; without one nothing is covered.</summary>
    [Stored] public Texture? Mask { get; set; }

    /// <summary>How much of the mask shows, from 0 to 1.</summary>
    [Stored] public float? Opacity { get; set; }

    internal override void BlendInto(PostProcessValues values, ParameterBlend blend)
    {
        var below = values.Vignette;
        values.Vignette = new()
        {
            Mode = Mode ?? below.Mode,
            Color = blend.Mix(below.Color, Color),
            Intensity = blend.Mix(below.Intensity, Intensity),
            Smoothness = blend.Mix(below.Smoothness, Smoothness),
            Center = blend.Mix(below.Center, Center),
            Rounded = Rounded ?? below.Rounded,
            Mask = Mask ?? below.Mask,
            Opacity = blend.Mix(below.Opacity, Opacity),
        };
    }
}

/// <summary>The blended parameters of <see cref="Vignette"/>, and their defaults.</summary>
public readonly record struct VignetteValues()
{
    public VignetteMode Mode { get; init; }
    public Color Color { get; init; } = Color.Black;
    public float Intensity { get; init; }
    public float Smoothness { get; init; } = 0.6f;
    public Vector2 Center { get; init; } = new(0.5f);
    public bool Rounded { get; init; }
    public Texture? Mask { get; init; }
    public float Opacity { get; init; }

    public bool IsOn => Mode == VignetteMode.Classic ? Intensity > 0 : Mask is not null && Opacity > 0;

    internal void SetOn(Material final, float aspect)
    {
        bool isOval = IsOn && Mode == VignetteMode.Classic;
        // In distances of which the corners have 1. At an intensity of 0 the transition begins just there.
        float inner = 1 - Math.Min(Intensity, 1);
        final.Set("_Vignette", isOval ? new Vector4(Center.X, 1 - Center.Y, inner, inner + Math.Max(Smoothness, 0.01f)) : default);
        final.Set("_VignetteShape", new Vector4(Vector2.Normalize(new(Rounded ? aspect : 1, 1)) * 2, 0, 0));
        final.Set("_VignetteMask", IsOn && !isOval ? Mask : null);
        final.Set("_VignetteColor", Color.WithAlpha(Color.A * (isOval ? 1 : Opacity)));
    }
}
