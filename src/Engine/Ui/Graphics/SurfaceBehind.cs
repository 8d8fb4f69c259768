using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Draws a background behind its children, from the top of the first active child to the bottom of the last.</summary>
public partial class SurfaceBehind : Graphic
{
    [Stored] public Sprite Sprite;

    /// <summary>How far the background extends beyond the children.</summary>
    [Stored, StoredName("Padding", Aliases = ["Room"])] public Padding Padding;

    protected internal override void Draw(DrawQueue queue, in Matrix4x4 world, Color color)
    {
        SceneObject? first = null, last = null;
        foreach (var child in Object.Children)
        {
            if (!child.IsActive) continue;
            first ??= child;
            last = child;
        }
        if (first?.Rect is not { } top || last?.Rect is not { } bottom) return;
        float high = top.LocalPosition.Y + top.Rect.YMax + Padding.Top, low = bottom.LocalPosition.Y + bottom.Rect.Y - Padding.Bottom;
        var (area, outset) = (RectTransform.Rect, Sprite.Outset);
        queue.Sliced(Sprite, new(area.X - Padding.Left - outset.X, low - outset.Y,
            area.Width + Padding.Horizontal + outset.X + outset.Z, high - low + outset.Y + outset.W),
            color.Rgba, world, Material);
    }
}
