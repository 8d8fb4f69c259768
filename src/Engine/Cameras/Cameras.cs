using System.Numerics;
using System.Runtime.InteropServices;

namespace Kelvarin.Engine;

/// <summary>All cameras of the world and what they can see.</summary>
public sealed class Cameras : WorldPart
{
    readonly List<Camera> _cameras = [];
    readonly List<Renderer> _renderers = [];
    readonly List<Light> _lights = [];
    readonly List<Seen> _seen = [];

    /// <summary>
    /// Light without a source, for all solid things. It counts as soon as there is a <see cref="Light"/>; before, all is bright.
    /// </summary>
    public Vector3 AmbientLight { get; set; } = new(0.35f);

    /// <summary>Between the cameras and all solid things; none in clear air.</summary>
    public FogData? Fog { get; set; }

    /// <summary>The first camera that shows on the screen; one with the tag "MainCamera" comes before all others.</summary>
    public Camera? Main
    {
        get
        {
            Camera? main = null;
            foreach (var camera in _cameras)
            {
                if (camera.Object.Tag == "MainCamera") return camera;
                if (camera.TargetTexture is null) main ??= camera;
            }
            return main;
        }
    }

    protected internal override int DrawOrder => 0;

    protected internal override void OnDraw(DrawQueue queue)
    {
        // Nearly always in order already; equal ones keep theirs.
        for (int i = 1; i < _cameras.Count; i++)
            for (int j = i; j > 0 && _cameras[j - 1].Depth > _cameras[j].Depth; j--)
                (_cameras[j - 1], _cameras[j]) = (_cameras[j], _cameras[j - 1]);
        for (int i = 0; i < _cameras.Count; i++) Draw(_cameras[i], queue);
    }

    internal void Add(Camera camera) => _cameras.Add(camera);
    internal void Remove(Camera camera) => _cameras.Remove(camera);
    internal void Add(Renderer renderer) => _renderers.Add(renderer);
    internal void Remove(Renderer renderer) => _renderers.Remove(renderer);
    internal void Add(Light light) => _lights.Add(light);
    internal void Remove(Light light) => _lights.Remove(light);

    internal bool AnySees(Renderer renderer)
    {
        foreach (var camera in _cameras)
            if (IsOnLayer(renderer, camera) && camera.Sees(renderer.Bounds)) return true;
        return false;
    }

    /// <summary>One thing in view with all that decides its turn.</summary>
    readonly record struct Seen(Renderer Renderer, int Layer, int Order, float Distance, int Index) : IComparable<Seen>
    {
        public int CompareTo(Seen other)
        {
            int order = Layer.CompareTo(other.Layer);
            if (order == 0) order = Order.CompareTo(other.Order);
            if (order == 0) order = other.Distance.CompareTo(Distance);
            return order != 0 ? order : Index.CompareTo(other.Index);
        }
    }

    void Draw(Camera camera, DrawQueue queue)
    {
        if (camera.TargetTexture is { IsDestroyed: true }) return;
        var fromWorld = camera.FromWorld;
        var toClip = fromWorld * camera.Projection;
        var axis = camera.SortAxis == Vector3.Zero ? camera.Transform.Forward : camera.SortAxis;
        bool hasSolid = false;
        _seen.Clear();
        for (int i = 0; i < _renderers.Count; i++)
        {
            var renderer = _renderers[i];
            if (!IsOnLayer(renderer, camera) || !Camera.Sees(renderer.Bounds, toClip)) continue;
            hasSolid |= renderer.IsSolid;
            _seen.Add(new(renderer, renderer.Layer, renderer.SortingOrder, Vector3.Dot(renderer.Transform.Position, axis), i));
        }
        CollectionsMarshal.AsSpan(_seen).Sort();

        queue.Begin(new View
        {
            Projection = toClip,
            Viewport = camera.Rect,
            Target = camera.TargetTexture,
            Clear = camera.Clear == CameraClear.Color ? camera.BackgroundColor : null,
            ClearDepth = camera.Clear != CameraClear.Nothing,
            UsesDepth = hasSolid,
            Lighting = hasSolid ? LightFor(camera) : null,
        });
        foreach (ref readonly var seen in CollectionsMarshal.AsSpan(_seen))
        {
            try
            {
                seen.Renderer.Draw(queue, camera.ReplacementMaterial ?? seen.Renderer.Material);
            }
            catch (Exception e)
            {
                Log.Exception(e, seen.Renderer.ToString());
            }
        }
        _seen.Clear();
    }

    static bool IsOnLayer(Renderer renderer, Camera camera) => (camera.CullingMask >> renderer.Object.Layer & 1) != 0;

    Lighting? LightFor(Camera camera)
    {
        if (_lights.Count == 0 && Fog is null) return null;
        var lighting = camera.Lighting;
        var eye = camera.Transform.Position;
        (lighting.Ambient, lighting.Sun) = (_lights.Count == 0 ? Vector3.One : AmbientLight, default);
        (lighting.Fog, lighting.Eye) = (Fog, eye);
        Array.Clear(lighting.Lamps);
        bool hasSun = false;
        int count = 0;
        Span<float> distances = stackalloc float[Lighting.MostLamps];
        foreach (var light in _lights)
        {
            if (light.Type == LightType.Sun)
            {
                if (!hasSun) (lighting.Sun, lighting.SunWay) = (light.Strength, light.Transform.Forward);
                hasSun = true;
                continue;
            }
            var place = light.Transform.Position;
            float distance = Vector3.DistanceSquared(place, eye);
            int at = count;
            while (at > 0 && distances[at - 1] > distance) at--;
            if (at == Lighting.MostLamps) continue;
            for (int i = Math.Min(count, Lighting.MostLamps - 1); i > at; i--)
                (distances[i], lighting.LampPlaces[i], lighting.Lamps[i]) =
                    (distances[i - 1], lighting.LampPlaces[i - 1], lighting.Lamps[i - 1]);
            (distances[at], lighting.LampPlaces[at], lighting.Lamps[at]) =
                (distance, new(place, Math.Max(light.Range, 0.001f)), light.Strength);
            count = Math.Min(count + 1, Lighting.MostLamps);
        }
        return lighting;
    }
}
