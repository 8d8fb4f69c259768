using System.Numerics;

namespace Kelvarin.Engine;

/// <summary>The direction in which a slider's or scroll bar's value increases.</summary>
public enum Direction { LeftToRight, RightToLeft, BottomToTop, TopToBottom }

/// <summary>Helpers for the track along which a handle moves, which is the handle's parent.</summary>
static class HandleTrack
{
    public static bool IsVertical(Direction direction) => direction is Direction.BottomToTop or Direction.TopToBottom;
    static bool IsReversed(Direction direction) => direction is Direction.RightToLeft or Direction.TopToBottom;

    /// <summary>Anchors a part of the control to a range of the track, from 0 to 1 in the control's direction.</summary>
    public static void Anchor(RectTransform part, Direction direction, float from, float to)
    {
        if (IsReversed(direction)) (from, to) = (1 - to, 1 - from);
        (part.AnchorMin, part.AnchorMax) = IsVertical(direction)
            ? (part.AnchorMin with { Y = from }, part.AnchorMax with { Y = to })
            : (part.AnchorMin with { X = from }, part.AnchorMax with { X = to });
    }

    /// <summary>Returns a screen point's normalized position along the track, not clamped.</summary>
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
