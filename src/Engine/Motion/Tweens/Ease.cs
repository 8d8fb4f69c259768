namespace Kelvarin.Engine;

/// <summary>
/// Easing functions, in groups of three: accelerate (In), decelerate (Out), or both. Only the first of a group has a curve of its own, in
/// <see cref="Eases"/>.
/// </summary>
public enum Ease
{
    Linear,
    InSine, OutSine, InOutSine,
    InQuad, OutQuad, InOutQuad,
    InCubic, OutCubic, InOutCubic,
    InQuart, OutQuart, InOutQuart,
    InQuint, OutQuint, InOutQuint,
    InExpo, OutExpo, InOutExpo,
    InCirc, OutCirc, InOutCirc,

    /// <summary>Overshoots at the start or the end; strength is the amount (default 1.7).</summary>
    InBack, OutBack, InOutBack,

    /// <summary>Oscillates like a spring; strength is the period (default 0.3).</summary>
    InElastic, OutElastic, InOutElastic,
    InBounce, OutBounce, InOutBounce,

    /// <summary>
    /// Flashes back and forth; strength is the count (default 2). Fade, from 0 to 1, weakens the later flashes. An odd count ends at the
    /// end value.
    /// </summary>
    InFlash, OutFlash, InOutFlash,
}

public static class Eases
{
    /// <summary>
    /// Maps normalized time to progress, both from 0 to 1 (overshooting eases go beyond). A strength of 0 selects the default.
    /// </summary>
    public static float At(this Ease ease, float time, float strength = 0, float fade = 0)
    {
        if (ease == Ease.Linear) return time;
        int mode = ((int)ease - 1) % 3;
        var first = ease - mode;
        if (first == Ease.InFlash) return Flash(Apply(Ease.InSine, 0), strength > 0 ? strength : 2, fade);
        if (time <= 0) return 0;
        if (time >= 1) return 1;
        return Apply(first, strength);

        float Apply(Ease first, float strength) => mode switch
        {
            0 => In(first, time, strength),
            1 => 1 - In(first, 1 - time, strength),
            _ => time < 0.5f ? In(first, 2 * time, strength) / 2 : 1 - In(first, 2 - 2 * time, strength) / 2,
        };
    }

    static float In(Ease first, float t, float strength) => first switch
    {
        Ease.InSine => 1 - MathF.Cos(t * MathF.PI / 2),
        Ease.InQuad => t * t,
        Ease.InCubic => t * t * t,
        Ease.InQuart => t * t * t * t,
        Ease.InQuint => t * t * t * t * t,
        Ease.InExpo => t <= 0 ? 0 : MathF.Pow(2, 10 * (t - 1)),
        Ease.InCirc => 1 - MathF.Sqrt(1 - t * t),
        Ease.InBack => Back(t, strength > 0 ? strength : 1.70158f),
        Ease.InElastic => t is <= 0 or >= 1 ? t : Swing(t - 1, strength > 0 ? strength : 0.3f),
        Ease.InBounce => 1 - Bounce(1 - t),
        _ => throw new ArgumentOutOfRangeException(nameof(first), first, "This ease has no curve"),
    };

    static float Back(float t, float strength) => t * t * ((strength + 1) * t - strength);

    static float Swing(float t, float length) => -MathF.Pow(2, 10 * t) * MathF.Sin((t - length / 4) * 2 * MathF.PI / length);

    static float Bounce(float t)
    {
        const float steepness = 7.5625f, part = 1 / 2.75f;
        return t < part ? steepness * t * t
            : t < 2 * part ? steepness * (t -= 1.5f * part) * t + 0.75f
            : t < 2.5f * part ? steepness * (t -= 2.25f * part) * t + 0.9375f
            : steepness * (t -= 2.625f * part) * t + 0.984375f;
    }

    static float Flash(float time, float count, float fade)
    {
        float at = Math.Clamp(time, 0, 1) * count, part = at % 2;
        return (part <= 1 ? part : 2 - part) * (1 - fade * time);
    }
}
