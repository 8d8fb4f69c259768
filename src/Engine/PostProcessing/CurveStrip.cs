using System.Runtime.CompilerServices;

namespace Kelvarin.Engine;

/// <summary>A curve from 0 to 1 baked into evenly spaced samples, so that curves with different keys can be blended.</summary>
[InlineArray(Length)]
public struct CurveStrip : IEquatable<CurveStrip>
{
    public const int Length = 33;

    float _first;

    /// <summary>Gives back what it is asked.</summary>
    public static CurveStrip Identity { get; } = Of(static place => place);

    /// <summary>1 everywhere.</summary>
    public static CurveStrip One { get; } = Of(static _ => 1);

    internal static float PlaceOf(int sample) => sample / (Length - 1f);

    public readonly float At(float place)
    {
        float exact = place > 0 ? Math.Min(place, 1) * (Length - 1) : 0;
        int sample = Math.Min((int)exact, Length - 2);
        return float.Lerp(this[sample], this[sample + 1], exact - sample);
    }

    public readonly bool Equals(CurveStrip other) => this[..].SequenceEqual(other);
    public override readonly bool Equals(object? obj) => obj is CurveStrip other && Equals(other);
    public override readonly int GetHashCode() => HashCode.Combine(this[0], this[Length / 2], this[Length - 1]);

    static CurveStrip Of(Func<float, float> curve)
    {
        var strip = new CurveStrip();
        for (int i = 0; i < Length; i++) strip[i] = curve(PlaceOf(i));
        return strip;
    }
}
