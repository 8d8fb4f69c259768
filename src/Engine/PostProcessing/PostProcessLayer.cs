using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Runs the effects of the <see cref="PostProcessVolume"/>s on its camera's picture. While none of them does anything it costs nothing.
/// Canvases on the screen are drawn afterwards and stay as they are.
/// </summary>
public sealed partial class PostProcessLayer : CameraEffect
{
    readonly Material _final = new("post-processing", "post");
    readonly BlurPasses _blur = new(), _bloom = new();
    readonly DepthPasses _depth = new();
    readonly ExposurePass _exposure = new();
    readonly GradingTable _grading = new();

    /// <summary>One bit for each layer whose volumes count.</summary>
    [Stored] public int VolumeLayer { get; set; } = -1;

    /// <summary>Keeps ambient occlusion and reflections under software drawing too, where they cost the frame rate.</summary>
    [Stored] public bool ForceExpensive { get; set; }

    /// <summary>What the volumes gave when the camera was last drawn.</summary>
    public PostProcessValues Values { get; } = new();

    protected internal override bool NeedsDepth => Values.NeedsDepth;

    protected internal override bool IsNeeded(DrawQueue queue)
    {
        World.Part<PostProcessVolumes>().Blend(Values, Transform.Position, VolumeLayer);
        if (queue.IsSoftware && !ForceExpensive) Values.DropExpensive();
        if (!Values.Exposure.IsOn) _exposure.Forget();
        return Values.IsAnyOn;
    }

    protected internal override void Apply(DrawQueue queue, RenderTexture source, in View destination)
    {
        if (Values.NeedsDepth && Get<Camera>() is { SceneDepth: not null } camera) source = _depth.Draw(queue, source, camera, Values);

        var blur = Values.Blur;
        _final.Set("_Blurred", blur.IsOn ? _blur.Draw(queue, source, blur.Shape) : null);
        _final.Set("_BlurMix", blur.Mix);
        _final.Set("_Exposure", Values.Exposure.IsOn ? _exposure.Draw(queue, source, Values.Exposure, World.Clock.UnscaledDelta) : null);
        Values.Bloom.Draw(queue, source, _bloom, _final);
        _final.Set("_Grading", Values.Grading.IsOn ? _grading.For(Values.Grading) : null);
        Values.Vignette.SetOn(_final, (float)source.Width / source.Height);
        queue.Blit(source, destination, _final);
    }

    protected override void OnDestroy()
    {
        _exposure.Dispose();
        _grading.Dispose();
    }
}
