using System.Runtime.InteropServices;

namespace Kelvarin.Engine;

/// <summary>Detects frames that would look like the one on the screen, so that a still picture is not drawn again.</summary>
public sealed class FrameComparer
{
    /// <summary>A camera may show a texture that a later camera fills, so a change can take a second frame to appear.</summary>
    const int FramesUntilStill = 2;

    Snapshot _current = new(), _previous = new();
    int _equalFrames;

    /// <summary>Call once for each frame, after its queue is complete. False if the screen shows that frame already.</summary>
    public bool NeedsDrawing(DrawQueue queue)
    {
        (_previous, _current) = (_current, _previous);
        _current.Record(queue);
        bool isEqual = !_current.Accumulates && _current.IsEqualTo(_previous);
        _equalFrames = isEqual ? Math.Min(_equalFrames + 1, FramesUntilStill) : 0;
        return _equalFrames < FramesUntilStill;
    }

    /// <summary>Forces the next frame to be drawn, because the window has lost its pixels or changed its size.</summary>
    public void Invalidate() => _equalFrames = 0;

    /// <summary>A copy of a queue, with the state of every mutable object that it refers to.</summary>
    sealed class Snapshot
    {
        readonly List<View> _views = [];
        readonly List<DrawCall> _calls = [];
        readonly List<byte> _values = [];

        /// <summary>A view blends over what its target held before, so the same calls give a different picture each time.</summary>
        public bool Accumulates { get; private set; }

        public bool IsEqualTo(Snapshot other) =>
            AreEqual(_values, other._values) && AreEqual(_calls, other._calls) && AreEqual(_views, other._views);

        static bool AreEqual<T>(List<T> a, List<T> b) where T : IEquatable<T> =>
            CollectionsMarshal.AsSpan(a).SequenceEqual(CollectionsMarshal.AsSpan(b));

        public void Record(DrawQueue queue)
        {
            _views.Clear();
            _calls.Clear();
            _values.Clear();
            Accumulates = false;
            _calls.AddRange(queue.Calls);
            _values.AddRange(MemoryMarshal.AsBytes(queue.Vertices));
            _values.AddRange(MemoryMarshal.AsBytes(queue.Bones));
            for (int i = 0; i < queue.Views.Count; i++) AddView(queue.Views[i]);
            foreach (ref readonly var call in queue.Calls) AddResources(call);
        }

        void AddView(View view)
        {
            if (view is { Target: { } target, Clear: null, Replaces: false } && !IsTarget(target)) Accumulates = true;
            _views.Add(view);
            if (view.Lighting is not { } light) return;
            Add((light.Ambient, light.Rim, light.Sun, light.SunWay, light.SunMask, light.ShadowStrength));
            Add(light.HasSoftShadows);
            foreach (var lamp in light.Lamps) Add(lamp);
            if (light.Fog is { } fog) Add((fog.FogColor, fog.FogDensity, fog.FogStartDistance, fog.FogEndDistance, (int)fog.FogMode));
        }

        bool IsTarget(RenderTexture texture)
        {
            foreach (var earlier in _views)
                if (earlier.Target == texture) return true;
            return false;
        }

        void AddResources(in DrawCall call)
        {
            Add(call.Mesh?.IsDestroyed ?? false);
            foreach (var texture in call.Textures) AddTexture(texture);
            if (call.Material is not { } material) return;
            Add(material.IsDestroyed ? -1 : material.Version);
            foreach (var texture in material.TextureValues) AddTexture(texture);
        }

        void AddTexture(Texture? texture)
        {
            if (texture is null) return;
            Add((texture.IsDestroyed ? -1 : texture.Version, (int)texture.Filter, (int)texture.WrapX, (int)texture.WrapY));
        }

        /// <summary>For values without padding, whose bytes are equal whenever they are.</summary>
        void Add<T>(T value) where T : unmanaged => _values.AddRange(MemoryMarshal.AsBytes(new ReadOnlySpan<T>(in value)));
    }
}
