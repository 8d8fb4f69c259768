using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Base of everything that a canvas draws in an object's rectangle. An object has at most one.</summary>
public abstract partial class Graphic : UiComponent
{
    Material? _ownMaterial;
    Color _tint = Color.White;

    [Stored] public Color Color { get; set; } = Color.White;

    /// <summary>Whether pointers hit it, even when it is fully transparent.</summary>
    [Stored] public bool RaycastTarget { get; set; } = true;

    [Stored] public Material? Material { get; set; }

    /// <summary>Off, the masks above it don't cut it: a glow that leaves its list. They still limit where pointers hit it.</summary>
    [Stored] public bool Maskable { get; set; } = true;

    /// <summary>Whether it lies completely outside a <see cref="RectMask"/> above it.</summary>
    public bool IsCulled
    {
        get
        {
            for (var at = Object; Maskable && at.Rect?.Canvas is not { OverrideSorting: true } && at.Parent is { } parent; at = parent)
                if (parent.Rect is { RectMask: not null } mask && IsOutside(mask.WorldBounds)) return true;
            return false;
        }
    }

    /// <summary>Raised with the new <see cref="IsCulled"/>, before the frame is drawn.</summary>
    public Signal<bool> CullStateChanged => field ??= World.Part<CullWatcher>().Watch(this);

    /// <summary>Replaces its material with a private copy at the first call, and returns that. Null without a material.</summary>
    public Material? OwnMaterial()
    {
        if (Material != _ownMaterial) Material = _ownMaterial = Material?.Copy();
        return Material;
    }

    /// <summary>Multiplied with the colour; controls use it to show their state.</summary>
    internal Color Tint { get => _tint; set => _tint = value; }

    /// <summary>Overrides the colour while a control is in a certain state.</summary>
    internal Color? StateColor;

    /// <summary>The width that it asks for in a layout.</summary>
    protected internal virtual float PreferredWidth => 0;

    protected internal virtual float PreferredHeight(float width) => 0;

    /// <summary>Hit test for a point in local space that is already known to be inside the rectangle.</summary>
    protected internal virtual bool IsHit(Vector2 point) => true;

    /// <summary>How far it may draw outside its rectangle; used for culling under a mask.</summary>
    protected internal virtual float Overhang => 0;

    /// <summary>Whether it draws its own <see cref="Shadow"/> or <see cref="Outline"/>.</summary>
    protected internal virtual bool DrawsEffect => false;

    /// <summary>Adds the graphic to the queue. The colour already includes the tint and the canvas groups' alpha.</summary>
    protected internal abstract void Draw(DrawQueue queue, in Matrix4x4 world, Color color);

    /// <summary>Whether nothing that it draws can reach into this area of the world.</summary>
    internal bool IsOutside(Rect clip)
    {
        var area = RectTransform.WorldBounds;
        float margin = Overhang;
        return area.X - margin >= clip.XMax || area.XMax + margin <= clip.X || area.Y - margin >= clip.YMax || area.YMax + margin <= clip.Y;
    }

    /// <summary>Call this when the preferred size has changed.</summary>
    protected void InvalidateLayout()
    {
        if (IsAwake) RectTransform.InvalidateLayout();
    }

    protected override void OnEnable()
    {
        RectTransform.Graphic ??= this;
        RectTransform.InvalidateLayout();
    }

    protected override void OnDisable()
    {
        if (RectTransform.Graphic == this) RectTransform.Graphic = null;
        // Another graphic on the same object may take over.
        foreach (var component in Object.ComponentSpan)
            if (component is Graphic { IsRunning: true } other) RectTransform.Graphic ??= other;
        RectTransform.InvalidateLayout();
    }
}
