/*
 * Draws the world once per camera and holds the lists that this needs: renderers, lights and
 * projectors enter and leave them as they are enabled and disabled. OnDraw sorts the cameras by
 * depth, and for each one Draw collects the visible renderers, fills the view with its lighting
 * and queues the renderers in order. Each renderer may then be drawn again by the projectors. The
 * list, output, stencil and lamp fields are working state shared by all cameras, so one camera
 * must be finished before the next begins.
 */
using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Draws all cameras of the world, and keeps what they can see.</summary>
public sealed class Cameras : WorldPart
{
    static readonly AmbientData DefaultAmbient = new();

    readonly RenderList _visible = new();
    readonly CameraOutput _output = new();
    readonly MaskState _stencil = new();
    /// <summary>
    /// Filled and emptied within one LightingFor call. The distances are squared, which is enough
    /// for comparing them.
    /// </summary>
    readonly List<(LightRenderMode Mode, float Distance, Light Light)> _lamps = [];

    /// <summary>Null gives the default values; without any <see cref="Light"/>, everything is then fully lit.</summary>
    public AmbientData? Ambient { get; set; }

    /// <summary>Null in clear air.</summary>
    public FogData? Fog { get; set; }

    /// <summary>The scene's light maps, for <see cref="Renderer.LightmapIndex"/>.</summary>
    public Texture[] LightMaps { get; set; } = [];

    /// <summary>The first camera that draws to the screen; one with the tag "MainCamera" comes before all others.</summary>
    public Camera? Main
    {
        // A tagged camera wins even if it draws to a texture, so the search can't stop at the
        // first screen camera. The result is null when none is tagged and all have a target
        // texture.
        get
        {
            Camera? main = null;
            foreach (var camera in All)
            {
                if (camera.Object.Tag == "MainCamera") return camera;
                if (camera.TargetTexture is null) main ??= camera;
            }
            return main;
        }
    }

    /// <summary>
    /// OnDraw sorts this list in place by Depth, so the order in which Main searches follows the
    /// depths too.
    /// </summary>
    internal List<Camera> All { get; } = [];
    internal List<Renderer> Renderers { get; } = [];
    /// <summary>
    /// The order matters: the first sun in it is the one that LightingFor uses.
    /// </summary>
    internal List<Light> Lights { get; } = [];
    internal List<SpriteMask> Masks { get; } = [];
    internal List<Projector> Projectors { get; } = [];

    /// <summary>How many are enabled; without any, no renderer has to look for its group.</summary>
    internal int SortingGroups { get; set; }

    protected internal override int DrawOrder => 0;

    /// <summary>Replaces fog, ambient light and light maps with those of a scene; null restores the defaults.</summary>
    public void UseLightOf(SceneData? scene, Texture[] lightMaps) =>
        (Fog, Ambient, LightMaps) = (scene?.FogData, scene?.AmbientData, lightMaps);

    protected internal override void OnDraw(DrawQueue queue)
    {
        // An insertion sort: they are nearly always in order already, and equal ones keep theirs.
        for (int i = 1; i < All.Count; i++)
        {
            for (int j = i; j > 0 && All[j - 1].Depth > All[j].Depth; j--) (All[j - 1], All[j]) = (All[j], All[j - 1]);
        }
        for (int i = 0; i < All.Count; i++)
        {
            var camera = All[i];
            // A camera that clears nothing continues on the depth of the one before it, so both
            // must share it. If the first clears to a colour and the second clears nothing, both
            // are drawn with sharesDepth true: the first because of its successor, the second
            // because of itself.
            bool nextKeepsDepth = i + 1 < All.Count && All[i + 1].Clear == CameraClear.Nothing;
            if (camera.TargetTexture is not { IsDestroyed: true })
                Draw(camera, queue, camera.Clear == CameraClear.Nothing || nextKeepsDepth);
        }
    }

    internal bool AnySees(Renderer renderer)
    {
        foreach (var camera in All)
            if (camera.Accepts(renderer) && camera.Sees(renderer.Bounds)) return true;
        return false;
    }

    void Draw(Camera camera, DrawQueue queue, bool sharesDepth)
    {
        var pixels = camera.Get<PixelPerfectCamera>() is { IsRunning: true } running ? running : null;
        var toClip = pixels?.SnappedProjection(camera) ?? camera.FromWorld * camera.Projection;
        // Must come before the view is built, because UsesDepth reads HasSolids from this
        // collection.
        _visible.Collect(Renderers, camera, toClip, SortingGroups > 0);
        var view = new View
        {
            Projection = toClip,
            Viewport = camera.Rect,
            Target = camera.TargetTexture,
            Clear = camera.Clear == CameraClear.Color ? camera.BackgroundColor : null,
            ClearDepth = camera.Clear != CameraClear.Nothing,
            UsesDepth = (_visible.HasSolids || camera.Clear == CameraClear.Nothing) && camera.TargetTexture is not { Depth: 0 },
            Eye = camera.Viewpoint,
            Lighting = LightingFor(camera),
        };
        _output.Begin(queue, camera, view, sharesDepth);
        foreach (var renderer in _visible.Ordered)
        {
            // A renderer that throws is logged and the loop goes on, so the others and the closing
            // steps below still run.
            try
            {
                // Remembers where this renderer's vertices start, so that snapping moves its own
                // and not those queued earlier.
                int first = queue.Vertices.Length;
                Draw(renderer, camera, queue);
                pixels?.SnapVertices(queue.VerticesFrom(first));
            }
            catch (Exception e)
            {
                Log.Exception(e, renderer.ToString());
            }
        }
        _stencil.Finish(queue);
        _visible.Clear();
        _output.End(queue);
    }

    void Draw(Renderer renderer, Camera camera, DrawQueue queue)
    {
        // Comes before Material is read below: applying a light map can swap the renderer's
        // material for its own copy.
        renderer.UseLightMapOf(LightMaps);
        _stencil.Prepare(renderer, Masks, camera, queue);
        renderer.Draw(queue, camera.ReplacementMaterial ?? renderer.Material);
        // A replacement material stands for the renderer's whole look, so projectors add nothing
        // on top of it.
        if (!renderer.ReceiveShadows || camera.ReplacementMaterial is not null) return;
        foreach (var projector in Projectors) projector.DrawOnto(renderer, queue);
    }

    Lighting LightingFor(Camera camera)
    {
        // The camera's own Lighting object is filled anew each time, so every field has to be set
        // here, also when there is no sun.
        var lighting = camera.Lighting;
        Light? sun = null;
        foreach (var light in Lights)
        {
            if (light.Type == LightType.Sun) sun ??= light;
            else AddLamp(light, Vector3.DistanceSquared(light.Transform.Position, camera.Transform.Position));
        }
        var ambient = Ambient ?? DefaultAmbient;
        lighting.Ambient = Ambient is null && Lights.Count == 0 ? Vector3.One : Channels(ambient.Color);
        lighting.Rim = Channels(ambient.Rim);
        lighting.Fog = Fog;
        lighting.Sun = sun?.Radiance ?? default;
        lighting.SunWay = sun?.Transform.Forward ?? -Vector3.UnitY;
        lighting.SunMask = sun?.CullingMask ?? 0;
        // Without a sun the comparison with None is false, so the strength falls back to 1; a sun
        // with shadows off gives 0.
        lighting.ShadowStrength = sun?.Shadows == LightShadows.None ? 0 : sun?.ShadowStrength ?? 1;
        lighting.HasSoftShadows = sun?.Shadows != LightShadows.Hard;
        lighting.Lamps.Clear();
        foreach (var lamp in _lamps) lighting.Lamps.Add(lamp.Light.ToLamp());
        _lamps.Clear();
        return lighting;
    }

    /// <summary>Keeps the most important lamps, sorted.</summary>
    void AddLamp(Light light, float distance)
    {
        // Walks back from the end past every lamp that matters less: a higher mode, or the same
        // mode and farther away. With (Auto, 4), (Auto, 25) and (NotImportant, 1) in the list, a
        // new (Auto, 9) passes the last two and lands at index 1. Equal lamps keep their order.
        int at = _lamps.Count;
        while (at > 0
            && (_lamps[at - 1].Mode == light.RenderMode ? _lamps[at - 1].Distance > distance : _lamps[at - 1].Mode > light.RenderMode))
            at--;
        _lamps.Insert(at, (light.RenderMode, distance, light));
        // The list grows by one at a time, so removing this one entry, the least important,
        // restores the limit.
        if (_lamps.Count > Lighting.MaxLamps) _lamps.RemoveAt(Lighting.MaxLamps);
    }

    static Vector3 Channels(Color color) => new(color.R, color.G, color.B);
}
