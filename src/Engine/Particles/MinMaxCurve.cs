using System.Runtime.CompilerServices;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// A number that may differ between particles and change over time: a random blend of <c>Min × CurveMin</c> and <c>Max × CurveMax</c>.
/// A missing curve counts as 1. Content writes <c>2</c>, <c>1..3</c>, <c>0:0 1:5</c> or <c>1..3 * 0:1 1:0</c>.
/// </summary>
[Stored]
public readonly partial record struct MinMaxCurve(float Min, float Max, Curve? CurveMin = null, Curve? CurveMax = null)
{
    /// <summary>Whether every particle has the same value at every time.</summary>
    public bool IsConstant => Min == Max && CurveMin is null && CurveMax is null;

    public bool IsZero => Min == 0 && Max == 0;

    /// <summary>The largest magnitude at any key; not finite if one of its numbers isn't.</summary>
    public float Peak => Math.Max(Math.Abs(Min) * PeakOf(CurveMin), Math.Abs(Max) * PeakOf(CurveMax));

    public static implicit operator MinMaxCurve(float constant) => new(constant, constant);

    public static implicit operator MinMaxCurve(Curve curve) => new(1, 1, curve, curve);

    public static MinMaxCurve operator *(MinMaxCurve value, float factor) =>
        value with { Min = value.Min * factor, Max = value.Max * factor };

    /// <param name="time">Where the curves are read, usually from 0 to 1.</param>
    /// <param name="random">0 gives the lower value, 1 the upper one.</param>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public float At(float time, float random)
    {
        if (CurveMin is null && CurveMax is null) return Min + (Max - Min) * random;
        return OnCurves(time, random);
    }

    float OnCurves(float time, float random)
    {
        float upper = CurveMax?.At(time) ?? 1;
        float lower = CurveMin == CurveMax ? upper : CurveMin?.At(time) ?? 1;
        return float.Lerp(Min * lower, Max * upper, random);
    }

    static float PeakOf(Curve? curve)
    {
        if (curve is null) return 1;
        float peak = 0;
        foreach (var key in curve.Keys) peak = Math.Max(peak, Math.Abs(key.Value));
        return peak;
    }
}
