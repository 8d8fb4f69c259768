namespace Kelvarin.Engine;

/// <summary>The values of all effects for one camera, after its volumes have been blended. By default no effect does anything.</summary>
public sealed class PostProcessValues
{
    public PostProcessValues() => Reset();

    public AmbientOcclusionValues AmbientOcclusion { get; internal set; }
    public ReflectionValues Reflections { get; internal set; }
    public BlurValues Blur { get; internal set; }
    public ExposureValues Exposure { get; internal set; }
    public BloomValues Bloom { get; internal set; }
    public GradingValues Grading { get; internal set; }
    public VignetteValues Vignette { get; internal set; }

    internal bool NeedsDepth => AmbientOcclusion.IsOn || Reflections.IsOn;
    internal bool IsAnyOn => NeedsDepth || Blur.IsOn || Exposure.IsOn || Bloom.IsOn || Grading.IsOn || Vignette.IsOn;

    internal void Reset()
    {
        (AmbientOcclusion, Reflections) = (new(), new());
        (Blur, Exposure, Bloom, Grading, Vignette) = (new(), new(), new(), new(), new());
    }

    /// <summary>Drops the effects that read many pixels for each one; a processor can't draw them at full frame rate.</summary>
    internal void DropExpensive() => (AmbientOcclusion, Reflections) = (new(), new());
}
