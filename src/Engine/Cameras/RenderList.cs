using System.Numerics;
using System.Runtime.InteropServices;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>The renderers that a camera sees, in drawing order.</summary>
sealed class RenderList
{
    /// <summary>The group number of entries that are in no sorting group.</summary>
    const int Top = 0;

    readonly List<Entry> _entries = [];
    readonly List<Renderer> _ordered = [];
    readonly Dictionary<SortingGroup, int> _groups = [];

    /// <summary>For each group number, where its members begin in the sorted entries.</summary>
    readonly List<int> _starts = [];

    Vector3 _eye, _axis;
    bool _byDistance;

    /// <summary>A renderer, or with none the sorting group numbered <paramref name="Members"/>.</summary>
    readonly record struct Entry(Renderer? Renderer, int Members, int Group, RenderPass Pass,
        int Layer, int Order, int Priority, float Depth,
        int Index) : IComparable<Entry>
    {
        public int CompareTo(Entry other)
        {
            if (Group != other.Group) return Group - other.Group;
            if (Pass != other.Pass) return Pass - other.Pass;
            if (Layer != other.Layer) return Layer - other.Layer;
            if (Order != other.Order) return Order.CompareTo(other.Order);
            if (Priority != other.Priority) return Priority.CompareTo(other.Priority);
            int farFirst = other.Depth.CompareTo(Depth);
            return farFirst != 0 ? farFirst : Index - other.Index;
        }
    }

    public ReadOnlySpan<Renderer> Ordered => CollectionsMarshal.AsSpan(_ordered);

    /// <summary>A solid is on the camera's layers, in view or not.</summary>
    public bool HasSolids { get; private set; }

    public void Collect(List<Renderer> renderers, Camera camera, in Matrix4x4 toClip, bool hasGroups)
    {
        Clear();
        (_eye, _byDistance) = (camera.Transform.Position, camera.SortByDistance);
        _axis = camera.SortAxis == Vector3.Zero ? camera.Transform.Forward : camera.SortAxis;
        for (int i = 0; i < renderers.Count; i++)
        {
            var renderer = renderers[i];
            if (!camera.Accepts(renderer)) continue;
            var pass = renderer.Pass;
            HasSolids |= pass == RenderPass.Solid;
            if (!renderer.IsSeen(toClip)) continue;
            float depth = pass != RenderPass.Solid ? DepthOf(renderer.SortPoint) + renderer.SortBias
                : camera.SortSolids ? -FarthestDepthOf(renderer.Bounds) : 0;
            int group = hasGroups && pass == RenderPass.Transparent ? NumberOf(SortingGroup.Around(renderer.Object), i) : Top;
            _entries.Add(new(renderer, 0, group, pass, renderer.Layer, renderer.SortingOrder, renderer.Priority, depth, i));
        }

        var entries = CollectionsMarshal.AsSpan(_entries);
        entries.Sort();
        // Every group has a member, so the numbers have no gaps.
        for (int i = 0; i < entries.Length; i++)
            if (entries[i].Group == _starts.Count) _starts.Add(i);
        if (entries.Length > 0) AddMembers(Top);
    }

    /// <summary>Lets go of the renderers, which may be destroyed before the next frame.</summary>
    public void Clear()
    {
        _entries.Clear();
        _ordered.Clear();
        _groups.Clear();
        _starts.Clear();
        HasSolids = false;
    }

    float DepthOf(Vector3 point) => _byDistance ? Vector3.Distance(point, _eye) : Vector3.Dot(point, _axis);

    /// <summary>
    /// Solids that end near the camera go first, so that the depth test spares the pixels of those behind. The ground around it goes last.
    /// </summary>
    float FarthestDepthOf(in Bounds box) =>
        DepthOf(box.Center) + (_byDistance ? box.Extents.Length() : Vector3.Dot(box.Extents, Vector3.Abs(_axis)));

    int NumberOf(SortingGroup? group, int index)
    {
        if (group is null) return Top;
        if (_groups.TryGetValue(group, out int number)) return number;
        int outer = NumberOf(SortingGroup.Around(group.Object.Parent), index);
        _groups.Add(group, number = _groups.Count + 1);
        float depth = DepthOf(group.Transform.Position);
        _entries.Add(new(null, number, outer, RenderPass.Transparent, group.Layer, group.SortingOrder, 0, depth, index));
        return number;
    }

    void AddMembers(int group)
    {
        for (int i = _starts[group]; i < _entries.Count && _entries[i].Group == group; i++)
        {
            if (_entries[i].Renderer is { } renderer) _ordered.Add(renderer);
            else AddMembers(_entries[i].Members);
        }
    }
}
