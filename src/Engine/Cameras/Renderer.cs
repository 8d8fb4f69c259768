using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>The passes of a camera, in drawing order.</summary>
public enum RenderPass { Solid, Sky, Transparent }

public enum ShadowCastingMode
{
    On,
    Off,

    /// <summary>Only shadow cameras see it: a simple shape that casts the shadow of a detailed one.</summary>
    ShadowsOnly,
}

/// <summary>
/// Something in the world that cameras see. They draw solids first, then the sky, then everything transparent by sorting layer,
/// sorting order and priority, and from far to near.
/// </summary>
public abstract partial class Renderer : Component
{
    Material? _material;
    Material?[] _moreMaterials = [];

    /// <summary>One bit for each material slot that holds a copy of its own.</summary>
    int _ownSlots;

    bool _hasIndexedLightMap;

    /// <summary>See <see cref="SortingLayers"/>.</summary>
    [Stored]
    public string SortingLayer
    {
        get;
        set => (field, Layer) = (value, SortingLayers.Named(value));
    } = "Default";

    [Stored] public int SortingOrder { get; set; }

    /// <summary>Among equal sorting orders, higher ones are drawn later whatever their distance.</summary>
    [Stored] public int Priority { get; set; }

    /// <summary>The first material. Others may share it; see <see cref="OwnMaterial"/>.</summary>
    [Stored]
    public Material? Material
    {
        get => _material;
        set => (_material, _ownSlots) = (value, _ownSlots & ~1);
    }

    /// <summary>One material for each sub-mesh; a slot may be empty. Getting it makes a new array.</summary>
    [Stored]
    public Material?[] Materials
    {
        get => _material is null && _moreMaterials.Length == 0 ? [] : [_material, .. _moreMaterials];
        set => (_material, _moreMaterials, _ownSlots) = value is [var first, .. var more] ? (first, more, 0) : (null, [], 0);
    }

    [Stored] public ShadowCastingMode ShadowCastingMode { get; set; }

    /// <summary>A <see cref="Projector"/> draws onto it. On by default for meshes only.</summary>
    [Stored] public bool ReceiveShadows { get; set; }

    /// <summary>Whether <see cref="SpriteMask"/>s cut it.</summary>
    [Stored] public MaskInteraction MaskInteraction { get; set; }

    /// <summary>Which of the scene's light maps lights it; -1 for none.</summary>
    [Stored] public int LightmapIndex { get; set; } = -1;

    /// <summary>Its part of the light map: scale in X and Y, offset in Z and W.</summary>
    [Stored] public Vector4 LightmapScaleOffset { get; set; } = new(1, 1, 0, 0);

    /// <summary>The box around it in the world.</summary>
    public abstract Bounds Bounds { get; }

    /// <summary>Whether any of it may be in a view.</summary>
    internal virtual bool IsSeen(in Matrix4x4 toClip) => Camera.Sees(Bounds, toClip);

    /// <summary>At least one camera has it in view, though something else may hide it.</summary>
    public bool IsVisible => IsRunning && World.Part<Cameras>().AnySees(this);

    internal int Layer { get; private set; } = SortingLayers.Named("Default");

    protected internal virtual RenderPass Pass => _material is { IsSolid: true } ? RenderPass.Solid : RenderPass.Transparent;

    /// <summary>The point in the world whose distance decides the drawing order of what isn't solid.</summary>
    protected internal virtual Vector3 SortPoint => Transform.Position;

    /// <summary>Added to that distance: a negative one draws it later, in front of its neighbours.</summary>
    protected internal virtual float SortBias => 0;

    /// <summary>The shader of <see cref="OwnMaterial"/> when there is no material to copy.</summary>
    protected virtual string DefaultShader => ShaderSource.DefaultName;

    protected int MaterialCount => 1 + _moreMaterials.Length;

    /// <summary>Replaces a slot's material with a private copy at the first call, so that its values can change.</summary>
    public Material OwnMaterial(int slot = 0)
    {
        ref var material = ref slot == 0 ? ref _material : ref _moreMaterials[slot - 1];
        if ((_ownSlots >> slot & 1) != 0) return material!;
        _ownSlots |= 1 << slot;
        return material = material?.Copy() ?? new Material(Object.Name, DefaultShader);
    }

    /// <summary>Multiplies its colour with a part of a texture: scale in X and Y, offset in Z and W. Null removes it.</summary>
    public void SetLightMap(Texture? texture, Vector4 scaleOffset)
    {
        for (int slot = 0; slot < MaterialCount; slot++)
        {
            if (slot > 0 && MaterialAt(slot) is null) continue;
            var own = OwnMaterial(slot);
            own.Set("_LightMap", texture);
            own.Set("_LightMapArea", new Vector4(scaleOffset.Z, scaleOffset.W, scaleOffset.X, scaleOffset.Y));
        }
    }

    /// <summary>Follows <see cref="LightmapIndex"/>, and lets go of a light map that the index no longer names.</summary>
    internal void UseLightMapOf(Texture[] lightMaps)
    {
        var texture = (uint)LightmapIndex < (uint)lightMaps.Length ? lightMaps[LightmapIndex] : null;
        if (texture is not null || _hasIndexedLightMap) SetLightMap(texture, LightmapScaleOffset);
        _hasIndexedLightMap = texture is not null;
    }

    protected Material? MaterialAt(int slot) => slot == 0 ? _material : _moreMaterials[slot - 1];

    /// <summary>
    /// Adds it to the queue in world space; <see cref="View.Eye"/> tells from where it is seen. The material is its own first one,
    /// unless a camera or a projector replaces it.
    /// </summary>
    protected internal abstract void Draw(DrawQueue queue, Material? material);

    protected override void OnEnable() => World.Part<Cameras>().Renderers.Add(this);
    protected override void OnDisable() => World.Part<Cameras>().Renderers.Remove(this);
}
