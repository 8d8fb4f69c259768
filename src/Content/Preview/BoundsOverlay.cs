using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>Outlines the areas of an object and its descendants, with a colour for each level.</summary>
sealed partial class BoundsOverlay : Graphic
{
    static readonly uint[] Colors =
        [.. ((string[])["#5CB8FF", "#3DD6A5", "#FFB454", "#FF6B5B", "#B98CFF"]).Select(c => Data.Color.Parse(c).Rgba)];

    public SceneObject? Shown { get; set; }

    protected override void Draw(DrawQueue queue, in Matrix4x4 world, Color color)
    {
        if (Shown.Live() is { } shown) Draw(queue, shown, 0);
    }

    static void Draw(DrawQueue queue, SceneObject at, int level)
    {
        if (!at.IsActive) return;
        if (at.Rect is { } rect)
        {
            const float line = 2;
            var (area, toWorld, color) = (rect.Rect, rect.ToWorld, Colors[level % Colors.Length]);
            queue.Simple(null, area with { Height = line }, color, toWorld, null);
            queue.Simple(null, area with { Y = area.YMax - line, Height = line }, color, toWorld, null);
            queue.Simple(null, area with { Width = line }, color, toWorld, null);
            queue.Simple(null, area with { X = area.XMax - line, Width = line }, color, toWorld, null);
        }
        foreach (var child in at.Children) Draw(queue, child, level + 1);
    }
}
