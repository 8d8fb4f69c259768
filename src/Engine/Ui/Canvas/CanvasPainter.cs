/*
 * Walks a canvas's objects depth first, drawing each graphic before its children. The public Paint
 * resets the clip and works out the alpha inherited from above the canvas; the private overloads
 * pass alpha down as an argument, while clip, growth and pixel snapping are fields that are saved
 * and restored around a subtree. Visible graphics and shape masks end in Draw, which takes their
 * matrix from PlaceOf. Masks and clips on the queue nest like the objects, so each one opened must
 * be closed at the same level.
 */
using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Walks a canvas's tree and adds its visible graphics to the draw queue.</summary>
struct CanvasPainter(DrawQueue queue)
{
    Rect? _clip;

    /// <summary>Whether the canvas is axis-aligned on screen, so that clipping can use a scissor rectangle instead of a mask.</summary>
    bool _isFlat;

    bool _snapsToPixels;

    /// <summary>The accumulated <see cref="RectTransform.Growth"/> of all ancestors.</summary>
    Matrix4x4? _growth;

    public void Paint(Canvas canvas)
    {
        (_clip, _isFlat) = (null, canvas.IsOverlay);
        queue.PictureScale = canvas.PictureScale;
        float alpha = 1;
        // Starts at the parent, because Paint applies the canvas object's own group. Alphas of 0.5
        // on the parent and 0.8 on the grandparent give 0.4, or 0.5 if the parent's group ignores
        // those above it.
        for (var at = canvas.Object.Parent; at is not null; at = at.Parent)
        {
            if (at.Rect?.Group is not { } group) continue;
            alpha *= group.Alpha;
            if (group.IgnoreParentGroups) break;
        }
        Paint(canvas.Object, alpha);
    }

    void Paint(SceneObject at, float alpha)
    {
        if (at.Transform is not RectTransform rect) PaintChildren(at, alpha);
        else if (rect.Growth == 1) Paint(rect, alpha);
        else
        {
            var outer = _growth;
            // The left matrix applies first, so the control is scaled around its own position and
            // then by its ancestors' growth.
            _growth = Matrix4x4.CreateScale(rect.Growth, rect.Position) * (outer ?? Matrix4x4.Identity);
            Paint(rect, alpha);
            _growth = outer;
        }
    }

    readonly Matrix4x4 PlaceOf(RectTransform rect) => _growth is { } growth ? rect.ToWorld * growth : rect.ToWorld;

    void Paint(RectTransform rect, float alpha)
    {
        if (rect.Group is { } group) alpha = (group.IgnoreParentGroups ? 1 : alpha) * group.Alpha;
        bool outerSnaps = _snapsToPixels;
        if (rect.Canvas is { } canvas) _snapsToPixels = canvas.SnapsToPixels;

        var shape = rect.ShapeMask is not null ? rect.Graphic : null;
        // On a flat canvas a RectMask becomes a clip further down; otherwise its rectangle is
        // drawn as a mask. A ShapeMask without a graphic masks nothing.
        bool isMask = shape is not null || rect.RectMask is not null && !_isFlat;
        if (isMask)
        {
            queue.BeginMask();
            DrawMask(shape, rect);
            queue.UseMask();
        }
        if (rect.Graphic is { } graphic && (shape is null || rect.ShapeMask!.ShowMaskGraphic)) Paint(graphic, rect, alpha);

        if (rect.RectMask is null || !_isFlat) PaintChildren(rect.Object, alpha);
        else
        {
            var outer = _clip;
            var area = rect.WorldBounds;
            // This overlap with the outer clip only decides what can be skipped; the queue gets
            // the plain area. An outer clip from 0 to 100 and an area from 80 to 150 leave 80 to
            // 100.
            _clip = outer is { } around ? around.Intersect(area) : area;
            // Skip subtrees that are clipped away completely.
            if (_clip is { Width: > 0, Height: > 0 })
            {
                queue.PushClip(area);
                PaintChildren(rect.Object, alpha);
                queue.PopClip();
            }
            _clip = outer;
        }

        if (isMask)
        {
            // The same shape is drawn again at the same place, since the children have restored
            // growth and snapping by now. That is why _snapsToPixels is reset only after this
            // block.
            queue.EndMask();
            DrawMask(shape, rect);
            queue.DropMask();
        }
        _snapsToPixels = outerSnaps;
    }

    readonly void DrawMask(Graphic? shape, RectTransform rect)
    {
        if (shape is null) queue.Simple(null, rect.Rect, uint.MaxValue, PlaceOf(rect));
        else Draw(shape, rect, Color.White);
    }

    /// <summary>Draws one graphic. If it throws, the rest of the canvas is still drawn.</summary>
    readonly void Draw(Graphic graphic, RectTransform rect, Color color, Shadow? shadow = null, Shadow? outline = null)
    {
        try
        {
            var place = PlaceOf(rect);
            // Texts choose their pixels themselves.
            if (_snapsToPixels && graphic is not Label) place = SnapToPixels(rect.Rect, place);
            shadow?.Draw(graphic, queue, place, color);
            outline?.Draw(graphic, queue, place, color);
            graphic.Draw(queue, place, color);
        }
        catch (Exception e)
        {
            Log.Exception(e, $"Drawing {graphic}");
        }
    }

    /// <summary>Moves the edges of an upright rectangle to whole pixels; each side keeps at least one.</summary>
    readonly Matrix4x4 SnapToPixels(Rect area, in Matrix4x4 place)
    {
        if (place.M12 != 0 || place.M21 != 0 || area.Width <= 0 || area.Height <= 0) return place;
        var (left, width) = Snap(area.X * place.M11 + place.M41, area.Width * place.M11);
        var (bottom, height) = Snap(area.Y * place.M22 + place.M42, area.Height * place.M22);
        var snapped = place;
        (snapped.M11, snapped.M22) = (width / area.Width, height / area.Height);
        (snapped.M41, snapped.M42) = (left - area.X * snapped.M11, bottom - area.Y * snapped.M22);
        return snapped;
    }

    /// <summary>A mirrored side has a negative length.</summary>
    readonly (float Start, float Length) Snap(float start, float length)
    {
        // Halves always go up, so that a line between two pixels keeps its width.
        float pixels = queue.PixelScale;
        // Rounds both edges rather than the length. With one pixel per unit, start 2.6 and length
        // 3 become 3 and 3; a length of 0.2 rounds to 0, and the next line makes it 1.
        float first = MathF.Floor(start * pixels + 0.5f), count = MathF.Floor((start + length) * pixels + 0.5f) - first;
        if (count == 0) count = MathF.Sign(length);
        return (first / pixels, count / pixels);
    }

    void PaintChildren(SceneObject at, float alpha)
    {
        var children = at.Children;
        for (int i = 0; i < children.Count; i++)
        {
            var child = children[i];
            // A child canvas that overrides sorting is skipped with its whole subtree; other
            // nested canvases are painted in place.
            if (child.IsActive && child.Rect?.Canvas is not { OverrideSorting: true }) Paint(child, alpha);
        }
    }

    readonly void Paint(Graphic graphic, RectTransform rect, float alpha)
    {
        var color = (graphic.StateColor ?? graphic.Color) * graphic.Tint;
        color = color.WithAlpha(color.A * alpha);
        // Must return before SuspendMasks, so that each suspension is resumed. Draw catches
        // exceptions, so a failing graphic gets its resume too.
        if (color.A <= 0.002f || graphic.Maskable && _clip is { } clip && graphic.IsOutside(clip)) return;
        if (!graphic.Maskable) queue.SuspendMasks();
        if (graphic.DrawsEffect) Draw(graphic, rect, color);
        else Draw(graphic, rect, color, rect.Shadow, rect.Outline);
        if (!graphic.Maskable) queue.ResumeMasks();
    }
}
