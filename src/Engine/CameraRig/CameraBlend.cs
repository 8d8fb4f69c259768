using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum BlendStyle { Cut, EaseInOut, EaseIn, EaseOut, HardIn, HardOut, Linear, Custom }

/// <summary>How the view passes from one virtual camera to another.</summary>
public sealed partial class CameraBlend
{
    [Stored] public BlendStyle Style = BlendStyle.EaseInOut;

    /// <summary>Seconds.</summary>
    [Stored] public float Time = 1;

    /// <summary>For <see cref="BlendStyle.Custom"/>: from 0:0 to 1:1.</summary>
    [Stored] public Curve? CustomCurve;

    public bool IsCut => Style == BlendStyle.Cut || !(Time > 0);

    /// <summary>The weight of the new camera after a share of the time.</summary>
    public float WeightAt(float t) => Style switch
    {
        BlendStyle.EaseInOut => t * t * (3 - 2 * t),
        // "In" and "out" name the shots: into the new one, out of the old one.
        BlendStyle.EaseIn => t + t * t * (1 - t),
        BlendStyle.EaseOut => t * t * (2 - t),
        BlendStyle.HardIn => t * t * t,
        BlendStyle.HardOut => 1 - (1 - t) * (1 - t) * (1 - t),
        BlendStyle.Custom when CustomCurve is not null => CustomCurve.At(t),
        _ => t,
    };
}

/// <summary>The blend between two virtual cameras, by the names of their objects. An empty name stands for any camera.</summary>
public sealed partial class CustomBlend
{
    [Stored] public string From = "";
    [Stored] public string To = "";
    [Stored] public CameraBlend Blend = new();
}
