using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum MaskInteraction { None, VisibleInsideMask, VisibleOutsideMask }

/// <summary>
/// An invisible shape that cuts the renderers whose <see cref="Renderer.MaskInteraction"/> asks for it. Several masks add up. Inside a
/// <see cref="SortingGroup"/> it cuts only that group's renderers.
/// </summary>
public sealed partial class SpriteMask : Component
{
    Material? _cutout;

    [Stored] public Sprite? Sprite { get; set; }

    /// <summary>Pixels with less alpha are outside the mask.</summary>
    [Stored] public float AlphaCutoff { get; set; } = 0.2f;

    /// <summary>It cuts only renderers that are sorted after the back layer and order, up to and including the front ones.</summary>
    [Stored] public bool IsCustomRangeActive { get; set; }

    [Stored] public string FrontSortingLayer { get; set; } = "Default";
    [Stored] public int FrontSortingOrder { get; set; }
    [Stored] public string BackSortingLayer { get; set; } = "Default";
    [Stored] public int BackSortingOrder { get; set; }

    internal bool Cuts(Renderer renderer)
    {
        if (SortingGroup.Around(Object) is { } group && renderer.Object != group.Object && !renderer.Object.IsDescendantOf(group.Object))
            return false;
        if (!IsCustomRangeActive) return true;
        var place = (renderer.Layer, renderer.SortingOrder);
        return place.CompareTo((SortingLayers.Named(BackSortingLayer), BackSortingOrder)) > 0
            && place.CompareTo((SortingLayers.Named(FrontSortingLayer), FrontSortingOrder)) <= 0;
    }

    internal void DrawShape(DrawQueue queue)
    {
        if (Sprite is not { } sprite) return;
        _cutout ??= new Material("sprite mask", "cutout");
        _cutout.Set("_Cutoff", AlphaCutoff);
        queue.Simple(sprite, sprite.WorldArea, uint.MaxValue, Transform.ToWorld, _cutout);
    }

    protected override void OnEnable() => World.Part<Cameras>().Masks.Add(this);
    protected override void OnDisable() => World.Part<Cameras>().Masks.Remove(this);
}

/// <summary>Keeps the stencil filled with the masks of the renderer that is drawn next; neighbours with the same masks share it.</summary>
sealed class MaskState
{
    List<SpriteMask> _drawn = [], _wanted = [];
    MaskInteraction _interaction;

    public void Prepare(Renderer renderer, List<SpriteMask> masks, Camera camera, DrawQueue queue)
    {
        if (renderer.MaskInteraction == MaskInteraction.None)
        {
            Finish(queue);
            return;
        }
        _wanted.Clear();
        foreach (var mask in masks)
            if (camera.SeesLayer(mask.Object.Layer) && mask.Cuts(renderer)) _wanted.Add(mask);
        if (renderer.MaskInteraction == _interaction && _wanted.SequenceEqual(_drawn)) return;

        Finish(queue);
        (_drawn, _wanted, _interaction) = (_wanted, _drawn, renderer.MaskInteraction);
        queue.BeginMask();
        foreach (var mask in _drawn) mask.DrawShape(queue);
        queue.UseMask(outside: _interaction == MaskInteraction.VisibleOutsideMask);
    }

    public void Finish(DrawQueue queue)
    {
        if (_interaction == MaskInteraction.None) return;
        _interaction = MaskInteraction.None;
        queue.EndMask();
        foreach (var mask in _drawn) mask.DrawShape(queue);
        queue.DropMask();
        _drawn.Clear();
    }
}
