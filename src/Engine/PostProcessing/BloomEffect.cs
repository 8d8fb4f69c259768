using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Bloom for one camera, without a profile or a volume: what is brighter than the threshold glows.</summary>
public sealed partial class BloomEffect : CameraEffect, IContentValidator
{
    const string DefaultShader = "post";

    readonly BlurPasses _passes = new();
    Material? _final;

    /// <inheritdoc cref="Bloom.Threshold"/>
    [Stored] public float Threshold { get; set; } = 0.7f;

    [Stored] public float Intensity { get; set; } = 1;

    /// <inheritdoc cref="Bloom.BlurSize"/>
    [Stored] public float BlurSize { get; set; } = 1;

    /// <inheritdoc cref="Bloom.BlurIterations"/>
    [Stored] public int BlurIterations { get; set; } = 2;

    [Stored] public BlurType BlurType { get; set; }

    /// <summary>Combines the picture with the glow, which it gets as <c>_Bloom</c> and <c>_BloomColor</c>. Blank is the engine's.</summary>
    [Stored] public string Shader { get; set; } = "";

    public IEnumerable<string> Validate()
    {
        if (Shader != "" && ShaderSource.Find(Shader)?.Properties.ContainsKey("_Bloom") != true)
            yield return $"there is no shader \"{Shader}\" with a texture _Bloom: name one, or leave Shader out";
    }

    protected internal override bool IsNeeded(DrawQueue queue) => Intensity > 0;

    protected internal override void Apply(DrawQueue queue, RenderTexture source, in View destination)
    {
        string shader = Shader == "" ? DefaultShader : Shader;
        if (_final?.Shader != shader) _final = new("bloom", shader);
        var values = new BloomValues
        {
            Threshold = Threshold,
            Intensity = Intensity,
            BlurSize = BlurSize,
            BlurIterations = BlurIterations,
            BlurType = BlurType,
        };
        values.Draw(queue, source, _passes, _final);
        queue.Blit(source, destination, _final);
    }
}
