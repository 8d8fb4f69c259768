/*
 * Finds the colour at a place by searching the colour keys and the alpha keys separately, then
 * blending or holding the neighbours. At relies on both arrays being in ascending order of place.
 * Null or empty arrays count as white and as an alpha of 1.
 */
namespace Kelvarin.Data;

[Stored]
public readonly partial record struct ColorKey(float At, Color Color);

[Stored]
public readonly partial record struct AlphaKey(float At, float Alpha);

/// <summary>A colour gradient from 0 to 1, with separate, ordered keys for colour and alpha.</summary>
public sealed partial class Gradient
{
    [Stored] public ColorKey[] Colors { get; set; } = [new(0, Color.White)];
    [Stored] public AlphaKey[] Alphas { get; set; } = [new(0, 1)];

    /// <summary>Whether each key's colour holds until the next key instead of blending.</summary>
    [Stored] public bool IsStepped { get; set; }

    public Color At(float place)
    {
        var color = Color.White;
        float alpha = 1;
        if (Colors is { Length: > 0 } colors)
        {
            // Ends as the index of the first key beyond the place. Of two keys at the same place
            // the later wins, which makes a hard edge.
            int next = 0;
            while (next < colors.Length && colors[next].At <= place) next++;
            color = next == 0 ? colors[0].Color : next == colors.Length || IsStepped ? colors[next - 1].Color
                : Color.Lerp(colors[next - 1].Color, colors[next].Color, Share(colors[next - 1].At, colors[next].At));
        }
        if (Alphas is { Length: > 0 } alphas)
        {
            int next = 0;
            while (next < alphas.Length && alphas[next].At <= place) next++;
            alpha = next == 0 ? alphas[0].Alpha : next == alphas.Length || IsStepped ? alphas[next - 1].Alpha
                : float.Lerp(alphas[next - 1].Alpha, alphas[next].Alpha, Share(alphas[next - 1].At, alphas[next].At));
        }
        // Alpha comes from the alpha keys alone; that of the colour keys is dropped.
        return color.WithAlpha(alpha);

        // The search leaves a <= place < b, so the divisor is above 0.
        float Share(float a, float b) => (place - a) / (b - a);
    }
}
