using System.Numerics;

namespace Kelvarin.Engine;

/// <summary>Which way a slider or a scroll bar grows.</summary>
public enum Direction { LeftToRight, RightToLeft, BottomToTop, TopToBottom }

/// <summary>The straight way along which a handle moves: the length of its parent.</summary>
static class HandleTrack
{
    public static bool IsVertical(Direction direction) => direction is Direction.BottomToTop or Direction.TopToBottom;
    static bool IsReversed(Direction direction) => direction is Direction.RightToLeft or Direction.TopToBottom;

    /// <summary>Ties a part of the control to a stretch of its parent, from 0 to 1 in the control's direction.</summary>
    public static void Anchor(RectTransform part, Direction direction, float from, float to)
    {
        if (IsReversed(direction)) (from, to) = (1 - to, 1 - from);
        (part.AnchorMin, part.AnchorMax) = IsVertical(direction)
            ? (part.AnchorMin with { Y = from }, part.AnchorMax with { Y = to })
            : (part.AnchorMin with { X = from }, part.AnchorMax with { X = to });
    }

    /// <summary>Where on the parent a point of the screen lies, from 0 to 1 and beyond.</summary>
    public static float? Find(RectTransform part, Direction direction, Vector2 screenPoint)
    {
        if (part.Parent is not RectTransform rail || !rail.TryGetLocal(screenPoint, out var point)) return null;
        var area = rail.Rect;
        float share = IsVertical(direction)
            ? area.Height > 0 ? (point.Y - area.Y) / area.Height : 0
            : area.Width > 0 ? (point.X - area.X) / area.Width : 0;
        return IsReversed(direction) ? 1 - share : share;
    }
}
