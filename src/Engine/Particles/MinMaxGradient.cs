using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// A colour that may differ between particles and change over time: a random blend of two colours or of two gradients.
/// Content writes <c>Lamp</c>, <c>Lamp..Ember</c>, <c>0:Lamp 1:Ember/0%</c> or, for one of several, <c>Lamp|Jade|Sky</c>.
/// </summary>
/// <param name="IsRandomColor">Each particle keeps the colour at a random place of <paramref name="GradientMax"/>.</param>
[Stored]
public readonly partial record struct MinMaxGradient(
    Color ColorMin, Color ColorMax, Gradient? GradientMin = null, Gradient? GradientMax = null, bool IsRandomColor = false)
{
    public static implicit operator MinMaxGradient(Color color) => new(color, color);

    public static implicit operator MinMaxGradient(Gradient gradient) => new(Color.White, Color.White, gradient, gradient);

    /// <summary>Each particle gets one of the colours, all equally likely.</summary>
    public static MinMaxGradient OneOf(params Color[] colors)
    {
        var steps = new Gradient
        {
            Colors = [.. colors.Select((color, i) => new ColorKey((float)i / colors.Length, color))],
            Alphas = [.. colors.Select((color, i) => new AlphaKey((float)i / colors.Length, color.A))],
            IsStepped = true,
        };
        return new(Color.White, Color.White, steps, steps, IsRandomColor: true);
    }

    /// <inheritdoc cref="MinMaxCurve.At"/>
    public Color At(float time, float random)
    {
        var upper = GradientMax?.At(IsRandomColor ? random : time) ?? ColorMax;
        if (IsRandomColor || GradientMin is not null && GradientMin == GradientMax) return upper;
        return Color.Lerp(GradientMin?.At(time) ?? ColorMin, upper, random);
    }
}
