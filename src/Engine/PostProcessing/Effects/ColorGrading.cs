using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum GradingMode
{
    /// <summary>What gets brighter than white is cut off.</summary>
    LowDefinitionRange,

    /// <summary>What gets brighter than white is brought back by the tone mapper.</summary>
    HighDefinitionRange,

    /// <summary>Only <see cref="ColorGrading.ExternalLut"/> applies.</summary>
    External,
}

public enum Tonemapper
{
    None,

    /// <summary>Leaves dark and middle tones alone and rolls the highlights off.</summary>
    Neutral,

    /// <summary>An S-shaped curve with deeper shadows, like film.</summary>
    Filmic,
}

/// <summary>Changes the colours of the picture. Amounts go from -1 to 1, and 0 changes nothing.</summary>
public sealed partial class ColorGrading : PostProcessEffect
{
    [Stored] public GradingMode? GradingMode { get; set; }
    [Stored] public Tonemapper? Tonemapper { get; set; }

    /// <summary>In stops: 1 doubles the light.</summary>
    [Stored] public float? PostExposure { get; set; }

    /// <summary>From blue to orange.</summary>
    [Stored] public float? Temperature { get; set; }

    /// <summary>From green to magenta.</summary>
    [Stored] public float? Tint { get; set; }

    [Stored] public Color? ColorFilter { get; set; }
    [Stored] public float? Saturation { get; set; }
    [Stored] public float? Contrast { get; set; }

    /// <summary>Degrees around the colour wheel.</summary>
    [Stored] public float? HueShift { get; set; }

    /// <summary>The shares of red, green and blue that make up each new channel.</summary>
    [Stored] public Vector3? MixerRed { get; set; }

    [Stored] public Vector3? MixerGreen { get; set; }
    [Stored] public Vector3? MixerBlue { get; set; }

    /// <summary>Added to the shadows: red, green, blue, and a fourth number for all three.</summary>
    [Stored] public Vector4? Lift { get; set; }

    /// <summary>Applied to the middle tones, with the same four numbers as <see cref="Lift"/>.</summary>
    [Stored] public Vector4? Gamma { get; set; }

    /// <summary>Applied to the highlights, with the same four numbers as <see cref="Lift"/>.</summary>
    [Stored] public Vector4? Gain { get; set; }

    /// <summary>Maps values from 0 to 1 to new ones, before the curves of the single channels.</summary>
    [Stored] public Curve? MasterCurve { get; set; }

    [Stored] public Curve? RedCurve { get; set; }
    [Stored] public Curve? GreenCurve { get; set; }
    [Stored] public Curve? BlueCurve { get; set; }

    /// <summary>A factor of the saturation for each hue, from red at 0 through green and blue to red at 1.</summary>
    [Stored] public Curve? HueVsSatCurve { get; set; }

    /// <summary>A lookup table, applied last: n squares of n × n side by side for blue, with red to the right and green down.</summary>
    [Stored] public Texture? ExternalLut { get; set; }

    /// <summary>How much of the table shows, from 0 to 1.</summary>
    [Stored] public float? LutContribution { get; set; }

    internal override void BlendInto(PostProcessValues values, ParameterBlend blend)
    {
        var below = values.Grading;
        values.Grading = new()
        {
            GradingMode = GradingMode ?? below.GradingMode,
            Tonemapper = Tonemapper ?? below.Tonemapper,
            PostExposure = blend.Mix(below.PostExposure, PostExposure),
            Temperature = blend.Mix(below.Temperature, Temperature),
            Tint = blend.Mix(below.Tint, Tint),
            ColorFilter = blend.Mix(below.ColorFilter, ColorFilter),
            Saturation = blend.Mix(below.Saturation, Saturation),
            Contrast = blend.Mix(below.Contrast, Contrast),
            HueShift = blend.Mix(below.HueShift, HueShift),
            MixerRed = blend.Mix(below.MixerRed, MixerRed),
            MixerGreen = blend.Mix(below.MixerGreen, MixerGreen),
            MixerBlue = blend.Mix(below.MixerBlue, MixerBlue),
            Lift = blend.Mix(below.Lift, Lift),
            Gamma = blend.Mix(below.Gamma, Gamma),
            Gain = blend.Mix(below.Gain, Gain),
            MasterCurve = blend.Mix(below.MasterCurve, MasterCurve),
            RedCurve = blend.Mix(below.RedCurve, RedCurve),
            GreenCurve = blend.Mix(below.GreenCurve, GreenCurve),
            BlueCurve = blend.Mix(below.BlueCurve, BlueCurve),
            HueVsSatCurve = blend.Mix(below.HueVsSatCurve, HueVsSatCurve),
            ExternalLut = ExternalLut ?? below.ExternalLut,
            LutContribution = blend.Mix(below.LutContribution, LutContribution),
        };
    }
}

/// <summary>The blended parameters of <see cref="ColorGrading"/>, and their defaults.</summary>
public readonly record struct GradingValues()
{
    public GradingMode GradingMode { get; init; }
    public Tonemapper Tonemapper { get; init; }
    public float PostExposure { get; init; }
    public float Temperature { get; init; }
    public float Tint { get; init; }
    public Color ColorFilter { get; init; } = Color.White;
    public float Saturation { get; init; }
    public float Contrast { get; init; }
    public float HueShift { get; init; }
    public Vector3 MixerRed { get; init; } = Vector3.UnitX;
    public Vector3 MixerGreen { get; init; } = Vector3.UnitY;
    public Vector3 MixerBlue { get; init; } = Vector3.UnitZ;
    public Vector4 Lift { get; init; }
    public Vector4 Gamma { get; init; }
    public Vector4 Gain { get; init; }
    public CurveStrip MasterCurve { get; init; } = CurveStrip.Identity;
    public CurveStrip RedCurve { get; init; } = CurveStrip.Identity;
    public CurveStrip GreenCurve { get; init; } = CurveStrip.Identity;
    public CurveStrip BlueCurve { get; init; } = CurveStrip.Identity;
    public CurveStrip HueVsSatCurve { get; init; } = CurveStrip.One;
    public Texture? ExternalLut { get; init; }
    public float LutContribution { get; init; }

    public bool IsOn => this != new GradingValues();
}
