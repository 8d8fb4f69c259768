using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>A surface behind its children, from the top of the first one that is seen to the bottom of the last.</summary>
public partial class SurfaceBehind : Graphic
{
    [Stored] public Sprite Sprite;

    /// <summary>How far it reaches over them.</summary>
    [Stored] public Padding Room;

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
        float high = top.LocalPosition.Y + top.Rect.YMax + Room.Top, low = bottom.LocalPosition.Y + bottom.Rect.Y - Room.Bottom;
        var (area, outset) = (RectTransform.Rect, Sprite.Outset);
        queue.Sliced(Sprite, new(area.X - Room.Left - outset.X, low - outset.Y,
            area.Width + Room.Horizontal + outset.X + outset.Z, high - low + outset.Y + outset.W),
            color.Rgba, world, Material);
    }
}
