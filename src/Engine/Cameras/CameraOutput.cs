/*
 * Decides for each camera view whether the scene is drawn straight to its target or first into a
 * temporary texture, which is then filtered, passed through the effects and copied to the target.
 * Begin makes that choice and leaves the texture, destination and effect list in fields. End reads
 * them after the scene is drawn, so the two calls must come in pairs, one camera at a time.
 */
using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Brings a camera's picture to its target: directly, or through an off-screen texture for smooth edges and effects.</summary>
sealed class CameraOutput
{
    const int Samples = 4;

    static readonly Material EdgeFilter = new("smooth edges", "smooth");

    readonly List<CameraEffect> _effects = [];
    /// <summary>
    /// Null while the scene is drawn directly, which makes End do nothing.
    /// </summary>
    RenderTexture? _scene;
    View _destination;
    bool _filtersEdges;

    /// <summary>Begins the view that the scene is drawn into.</summary>
    /// <param name="sharesDepth">Another camera uses the same depth buffer, which an off-screen texture would separate.</param>
    public void Begin(DrawQueue queue, Camera camera, in View view, bool sharesDepth)
    {
        bool needsDepth = CollectEffects(queue, camera);
        bool smooths = camera.SmoothEdges && view.UsesDepth && !sharesDepth;
        float scale = queue.IsSoftware && !sharesDepth ? Math.Clamp(camera.SoftwareScale, 0.25f, 1) : 1;
        camera.SceneDepth = null;
        _scene = null;
        if (!smooths && scale == 1 && _effects.Count == 0)
        {
            queue.Begin(view);
            return;
        }

        var whole = view.Target is { } target ? new Vector2(target.Width, target.Height) : Screen.Area.Size * queue.PixelScale;
        var size = Vector2.Round(whole * view.Viewport.Size * scale);
        // The last effect that names a size wins, over the software scale too. Without one, a 1920
        // x 1080 target with a half-wide viewport and scale 0.5 gives 480 x 540.
        foreach (var effect in _effects) size = effect.SceneSize ?? size;
        _scene = queue.Temporary((int)size.X, (int)size.Y, depth: 24, smooths && !queue.IsSoftware ? Samples : 1);
        _filtersEdges = smooths && queue.IsSoftware;
        // The edge filter reads whole pixels, and single ones are the fastest to read.
        if (_filtersEdges && (scale == 1 || _effects.Count > 0)) _scene.Filter = TextureFilter.Sharp;
        if (needsDepth) camera.SceneDepth = _scene.DepthTexture;
        // Without a clear colour the texture starts as Color.Clear and the final copy isn't marked
        // as replacing, so that earlier pixels of the target can stay.
        _destination = View.OfScreen with { Target = view.Target, Viewport = view.Viewport, Replaces = view.Clear is not null };
        queue.Begin(view with { Target = _scene, Viewport = new Rect(0, 0, 1, 1), Clear = view.Clear ?? Color.Clear, ClearDepth = true });
    }

    public void End(DrawQueue queue)
    {
        if (_scene is not { } source) return;
        if (_effects.Count == 0)
        {
            queue.Blit(source, _destination, _filtersEdges ? EdgeFilter : null);
            return;
        }
        // Effects get the filtered picture, so the filter needs a pass of its own here; without
        // effects it is part of the final copy.
        if (_filtersEdges) queue.Blit(_scene, source = queue.Temporary(source.Width, source.Height), EdgeFilter);
        for (int i = 0; i < _effects.Count; i++)
        {
            // Only the last effect writes to the destination. With two, the first goes from scene
            // to temporary, the second from there to the target.
            var next = i < _effects.Count - 1 ? queue.Temporary(source.Width, source.Height) : null;
            Apply(_effects[i], queue, source, next is null ? _destination : View.OfScreen with { Target = next, Replaces = true });
            source = next ?? source;
        }
        _effects.Clear();
    }

    static void Apply(CameraEffect effect, DrawQueue queue, RenderTexture source, in View destination)
    {
        try
        {
            effect.Apply(queue, source, destination);
        }
        catch (Exception e)
        {
            Log.Exception(e, effect.ToString());
            // The unchanged picture is passed on, because the next effect or the target still
            // depends on this destination being filled.
            queue.Blit(source, destination);
        }
    }

    /// <summary>Returns whether one of them reads the depth.</summary>
    bool CollectEffects(DrawQueue queue, Camera camera)
    {
        _effects.Clear();
        bool needsDepth = false;
        var components = camera.Object.Components;
        for (int i = 0; i < components.Count; i++)
        {
            if (components[i] is not CameraEffect { IsRunning: true } effect || !effect.IsNeeded(queue)) continue;
            _effects.Add(effect);
            needsDepth |= effect.NeedsDepth;
        }
        return needsDepth;
    }
}
