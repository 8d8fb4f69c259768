using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Something that a canvas draws into an object's area. An object has one.</summary>
public abstract partial class Graphic : UiComponent
{
    Material? _ownMaterial;
    Color _tint = Color.White;

    [Stored] public Color Color { get; set; } = Color.White;

    /// <summary>Catches pointers, also when it is fully transparent.</summary>
    [Stored] public bool RaycastTarget { get; set; } = true;

    [Stored] public Material? Material { get; set; }

    /// <summary>Replaces its material with a private copy at the first call, and returns that. Null without a material.</summary>
    public Material? OwnMaterial()
    {
        if (Material != _ownMaterial) Material = _ownMaterial = Material?.Copy();
        return Material;
    }

    /// <summary>Multiplied with the colour; controls show their states with it.</summary>
    internal Color Tint { get => _tint; set => _tint = value; }

    /// <summary>Shown instead of its colour while a control is in a certain state.</summary>
    internal Color? StateColor;

    /// <summary>What it would like to be as large as; a layout asks.</summary>
    protected internal virtual float PreferredWidth => 0;

    protected internal virtual float PreferredHeight(float width) => 0;

    /// <summary>Whether a point of its own space is on it. The area was tested before.</summary>
    protected internal virtual bool IsHit(Vector2 point) => true;

    /// <summary>How far it may reach over its area; further out it may be left away behind a mask.</summary>
    protected internal virtual float Overhang => 0;

    /// <summary>Its <see cref="Shadow"/> or <see cref="Outline"/> needs no help.</summary>
    protected internal virtual bool DrawsEffect => false;

    /// <summary>The colour has everything in it that lies above: tint and group alpha.</summary>
    protected internal abstract void Draw(DrawQueue queue, in Matrix4x4 world, Color color);

    /// <summary>Its size by itself has changed.</summary>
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
        // Another one may have waited behind it.
        foreach (var component in Object.ComponentSpan)
            if (component is Graphic { IsRunning: true } other) RectTransform.Graphic ??= other;
        RectTransform.InvalidateLayout();
    }
}
