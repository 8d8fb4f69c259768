namespace Kelvarin.Data;

/// <summary>How a curve continues before its first and after its last key.</summary>
public enum CurveWrap
{
    Clamp,
    Repeat,
    BackAndForth,
}

/// <summary>
/// A key of a curve. The slopes are its incoming and outgoing tangents, in value per unit of time; an infinite slope holds the value until
/// the next key.
/// </summary>
[Stored]
public readonly partial record struct CurveKey(float Time, float Value, float InSlope = 0, float OutSlope = 0);

/// <summary>A value over time, interpolated smoothly through its keys. It can be evaluated at any time.</summary>
public sealed partial class Curve
{
    CurveKey[] _keys = [];

    public Curve() { }

    public Curve(params CurveKey[] keys) => Keys = keys;

    /// <summary>The keys in order of time; the setter sorts them.</summary>
    [Stored]
    public CurveKey[] Keys
    {
        get => _keys;
        set
        {
            _keys = value ?? [];
            for (int i = 1; i < _keys.Length; i++)
            {
                if (_keys[i].Time >= _keys[i - 1].Time) continue;
                _keys = [.. _keys.OrderBy(static key => key.Time)];
                break;
            }
        }
    }

    [Stored] public CurveWrap Before { get; set; }
    [Stored] public CurveWrap After { get; set; }

    /// <summary>Time of the first key.</summary>
    public float Start => _keys.Length == 0 ? 0 : _keys[0].Time;

    /// <summary>Time of the last key.</summary>
    public float End => _keys.Length == 0 ? 0 : _keys[^1].Time;

    /// <summary>Creates a curve that interpolates linearly between the points.</summary>
    public static Curve Linear(params ReadOnlySpan<(float Time, float Value)> points) => Through(points, smooth: false);

    /// <summary>Creates a smooth curve through the points.</summary>
    public static Curve Smooth(params ReadOnlySpan<(float Time, float Value)> points) => Through(points, smooth: true);

    /// <summary>The value at a time; 0 for a curve without keys.</summary>
    public float At(float time)
    {
        var keys = _keys;
        if (keys.Length == 0) return 0;
        time = Inside(time);
        int low = 0, high = keys.Length - 1;
        if (!(time > keys[0].Time)) return keys[0].Value;
        if (time >= keys[high].Time) return keys[high].Value;
        while (high - low > 1)
        {
            int middle = (low + high) >> 1;
            if (keys[middle].Time <= time) low = middle;
            else high = middle;
        }
        ref readonly var a = ref keys[low];
        ref readonly var b = ref keys[high];
        if (!float.IsFinite(a.OutSlope) || !float.IsFinite(b.InSlope)) return a.Value;

        float length = b.Time - a.Time, t = (time - a.Time) / length, t2 = t * t, t3 = t2 * t;
        return (2 * t3 - 3 * t2 + 1) * a.Value + (t3 - 2 * t2 + t) * length * a.OutSlope
            + (3 * t2 - 2 * t3) * b.Value + (t3 - t2) * length * b.InSlope;
    }

    /// <summary>Wraps a time into the range of the keys.</summary>
    float Inside(float time)
    {
        float start = Start, length = End - start;
        var wrap = time < start ? Before : time > End ? After : CurveWrap.Clamp;
        if (wrap == CurveWrap.Clamp || length <= 0 || !float.IsFinite(time)) return time;
        double rounds = ((double)time - start) / length, round = Math.Floor(rounds), part = rounds - round;
        if (wrap == CurveWrap.BackAndForth && Math.Abs(round % 2) == 1) part = 1 - part;
        return start + (float)part * length;
    }

    static Curve Through(ReadOnlySpan<(float Time, float Value)> points, bool smooth)
    {
        var keys = new CurveKey[points.Length];
        for (int i = 0; i < keys.Length; i++)
        {
            int before = Math.Max(i - 1, 0), after = Math.Min(i + 1, keys.Length - 1);
            var (into, onward) = smooth
                ? (Slope(points[before], points[after]), Slope(points[before], points[after]))
                : (Slope(points[before], points[i]), Slope(points[i], points[after]));
            keys[i] = new CurveKey(points[i].Time, points[i].Value, into, onward);
        }
        return new Curve(keys);

        static float Slope((float Time, float Value) a, (float Time, float Value) b) =>
            b.Time > a.Time ? (b.Value - a.Value) / (b.Time - a.Time) : 0;
    }
}
