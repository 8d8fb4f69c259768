/*
 * Draws occlusion and reflections into temporary targets of their own sizes, then blits the
 * picture once through a combining material that reads both. An effect that is off skips its pass
 * and hands the combining material null instead. The materials outlive the frame, so each call
 * sets their values again before its blits.
 */
using System.Numerics;

namespace Kelvarin.Engine;

/// <summary>Ambient occlusion and reflections: each is drawn from the depth buffer, then both are laid over the picture.</summary>
sealed class DepthPasses
{
    /// <summary>
    /// Two materials of one shader, because values are only read when the frame is played: with a
    /// shared one, both passes would see the last values set.
    /// </summary>
    readonly Material _occlusion = new("occlusion", "post_depth"), _reflection = new("reflection", "post_depth");
    readonly Material _combine = new("depth effects", "post_combine");

    public RenderTexture Draw(DrawQueue queue, RenderTexture source, Camera camera, PostProcessValues values)
    {
        var occlusion = values.AmbientOcclusion;
        _combine.Set("_Occlusion", occlusion.IsOn ? DrawOcclusion(queue, source, camera, occlusion) : null);
        _combine.Set("_OcclusionColor", occlusion.Color);
        _combine.Set("_Reflection", values.Reflections.IsOn ? DrawReflection(queue, source, camera, values.Reflections) : null);
        var combined = queue.Temporary(source.Width, source.Height);
        queue.Blit(source, combined, _combine);
        return combined;
    }

    RenderTexture DrawOcclusion(DrawQueue queue, RenderTexture source, Camera camera, in AmbientOcclusionValues values)
    {
        SetCamera(_occlusion, camera);
        float scales = values.Mode == AmbientOcclusionMode.MultiScale ? 3 : 1;
        _occlusion.Set("_Occlusion", new Vector4(values.Intensity, values.Radius, values.Samples, scales));
        var target = queue.Temporary(source.Width / 2, source.Height / 2);
        queue.Blit(source, target, _occlusion);
        return target;
    }

    RenderTexture DrawReflection(DrawQueue queue, RenderTexture source, Camera camera, in ReflectionValues values)
    {
        SetCamera(_reflection, camera);
        _reflection.Set("_Reflection", new Vector4(values.Intensity, values.MaximumMarchDistance, values.Steps, values.Thickness));
        // TransformNormal leaves out the matrix's translation, so only the direction of up is
        // carried over.
        _reflection.Set("_Up", new Vector4(Vector3.TransformNormal(Vector3.UnitY, camera.FromWorld), 0));
        // Scale is 0.5, 1 or 2, so a source 1280 wide gives a target 640, 1280 or 2560 wide.
        var target = queue.Temporary((int)(source.Width * values.Scale), (int)(source.Height * values.Scale));
        queue.Blit(source, target, _reflection);
        return target;
    }

    static void SetCamera(Material material, Camera camera)
    {
        var projection = camera.Projection;
        material.Set("_Depth", camera.SceneDepth);
        material.Set("_Lens", new Vector4(projection.M11, projection.M22, projection.M33, projection.M43));
        // M34 is -1 in a System.Numerics perspective matrix and 0 in an orthographic one.
        material.Set("_Perspective", projection.M34);
    }
}
