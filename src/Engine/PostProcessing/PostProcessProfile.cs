using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>A set of effects with the parameters that it overrides. Content writes it in "profiles"; volumes apply it.</summary>
public sealed partial class PostProcessProfile : IStoredReference
{
    [Stored] public string Name { get; set; } = "";
    [Stored] public List<PostProcessEffect> Settings { get; set; } = [];

    /// <summary>Its effect of this kind, or null. An asset is shared: a change shows in every volume that uses it.</summary>
    public T? Get<T>() where T : PostProcessEffect
    {
        foreach (var effect in Settings)
            if (effect is T found) return found;
        return null;
    }
}

/// <summary>
/// One effect of a profile. Its parameters are nullable: one that is null is not overridden, and keeps the value of the volumes below or
/// its default.
/// </summary>
public abstract partial class PostProcessEffect
{
    [Stored] public bool Active { get; set; } = true;

    /// <summary>Moves the values towards the overridden parameters; a weight of 1 reaches them.</summary>
    internal abstract void BlendInto(PostProcessValues values, ParameterBlend blend);
}

/// <summary>Blends one parameter into a value. What can't be blended switches as soon as the weight is above 0.</summary>
readonly record struct ParameterBlend(float Weight)
{
    public float Mix(float below, float? parameter) => parameter is { } top ? float.Lerp(below, top, Weight) : below;
    public int Mix(int below, int? parameter) => parameter is { } top ? (int)MathF.Round(float.Lerp(below, top, Weight)) : below;
    public Color Mix(Color below, Color? parameter) => parameter is { } top ? Color.Lerp(below, top, Weight) : below;
    public Vector2 Mix(Vector2 below, Vector2? parameter) => parameter is { } top ? Vector2.Lerp(below, top, Weight) : below;
    public Vector3 Mix(Vector3 below, Vector3? parameter) => parameter is { } top ? Vector3.Lerp(below, top, Weight) : below;
    public Vector4 Mix(Vector4 below, Vector4? parameter) => parameter is { } top ? Vector4.Lerp(below, top, Weight) : below;

    public CurveStrip Mix(CurveStrip below, Curve? parameter)
    {
        if (parameter is null) return below;
        for (int i = 0; i < CurveStrip.Length; i++) below[i] = float.Lerp(below[i], parameter.At(CurveStrip.PlaceOf(i)), Weight);
        return below;
    }
}
