using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Something in the world that cameras see. They draw by sorting layer, then by sorting order, then from far to near.
/// </summary>
public abstract partial class Renderer : Component
{
    string _sortingLayer = "Default";
    bool _ownsMaterial;

    /// <summary>See <see cref="SortingLayers"/>.</summary>
    [Stored]
    public string SortingLayer
    {
        get => _sortingLayer;
        set => (_sortingLayer, Layer) = (value, SortingLayers.Named(value));
    }

    [Stored] public int SortingOrder { get; set; }

    /// <summary>Others may use the same one; see <see cref="OwnMaterial"/>.</summary>
    [Stored]
    public Material? Material
    {
        get;
        set => (field, _ownsMaterial) = (value, false);
    }

    internal int Layer { get; private set; } = SortingLayers.Named("Default");

    /// <summary>The box around it in the world.</summary>
    public abstract Bounds Bounds { get; }

    /// <summary>Hides what lies behind it.</summary>
    protected internal virtual bool IsSolid => false;

    /// <summary>At least one camera has it in view, though something else may hide it.</summary>
    public bool IsVisible => IsRunning && World.Part<Cameras>().AnySees(this);

    /// <summary>Its material as a copy that belongs to it alone, made at the first call, so that its values can change.</summary>
    public Material OwnMaterial()
    {
        if (_ownsMaterial && Material is not null) return Material;
        var own = Material?.Copy() ?? new Material(Object.Name, DefaultShader);
        (Material, _ownsMaterial) = (own, true);
        return own;
    }

    /// <summary>Lights it with a part of a texture, which was computed before: scale in X and Y of the area, offset in Z and W.</summary>
    public void SetLightMap(Texture texture, Vector4 scaleOffset)
    {
        var own = OwnMaterial();
        own.Set("_LightMap", texture);
        own.Set("_LightMapArea", new Vector4(scaleOffset.Z, scaleOffset.W, scaleOffset.X, scaleOffset.Y));
    }

    protected virtual string DefaultShader => "default";

    /// <summary>Puts it into the queue, in world space. The material is the camera's when that replaces all, otherwise its own.</summary>
    protected internal abstract void Draw(DrawQueue queue, Material? material);

    protected override void OnEnable() => World.Part<Cameras>().Add(this);
    protected override void OnDisable() => World.Part<Cameras>().Remove(this);
}
