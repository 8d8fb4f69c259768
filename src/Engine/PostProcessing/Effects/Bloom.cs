using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Lets bright parts of the picture glow.</summary>
public sealed partial class Bloom : PostProcessEffect
{
    /// <summary>0 is off.</summary>
    [Stored] public float? Intensity { get; set; }

    /// <summary>The brightness, from 0 to 1, above which a pixel glows.</summary>
    [Stored] public float? Threshold { get; set; }

    /// <summary>0 cuts hard at the threshold; 1 lets darker pixels glow a little too.</summary>
    [Stored] public float? SoftKnee { get; set; }

    /// <summary>How far the glow spreads; above 2 it shows rings.</summary>
    [Stored] public float? BlurSize { get; set; }

    /// <summary>Each one, up to 6, spreads the glow further and costs two small passes.</summary>
    [Stored] public int? BlurIterations { get; set; }

    [Stored] public BlurType? BlurType { get; set; }
    [Stored] public Color? Color { get; set; }

    internal override void BlendInto(PostProcessValues values, ParameterBlend blend)
    {
        var below = values.Bloom;
        values.Bloom = new()
        {
            Intensity = blend.Mix(below.Intensity, Intensity),
            Threshold = blend.Mix(below.Threshold, Threshold),
            SoftKnee = blend.Mix(below.SoftKnee, SoftKnee),
            BlurSize = blend.Mix(below.BlurSize, BlurSize),
            BlurIterations = blend.Mix(below.BlurIterations, BlurIterations),
            BlurType = BlurType ?? below.BlurType,
            Color = blend.Mix(below.Color, Color),
        };
    }
}

/// <summary>The blended parameters of <see cref="Bloom"/>, and their defaults.</summary>
public readonly record struct BloomValues()
{
    public float Intensity { get; init; }
    public float Threshold { get; init; } = 0.7f;
    public float SoftKnee { get; init; } = 0.5f;
    public float BlurSize { get; init; } = 1;
    public int BlurIterations { get; init; } = 2;
    public BlurType BlurType { get; init; }
    public Color Color { get; init; } = Color.White;

    public bool IsOn => Intensity > 0;

    /// <summary>Draws the glow and hands it to the material of the last pass.</summary>
    internal void Draw(DrawQueue queue, RenderTexture source, BlurPasses passes, Material final)
    {
        var shape = new BlurShape(BlurSize, BlurIterations, BlurType, Threshold, SoftKnee * 0.3f);
        final.Set("_Bloom", IsOn ? passes.Draw(queue, source, shape) : null);
        final.Set("_BloomColor", new Vector4(Color.R, Color.G, Color.B, 0) * Intensity);
    }
}
