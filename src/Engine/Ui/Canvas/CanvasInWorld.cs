/*
 * Lets cameras draw a canvas as a renderer: Bounds encloses the canvas rectangle in world space,
 * and Draw hands the canvas to a new CanvasPainter only while it runs, is a layer and isn't an
 * overlay.
 */
using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>The renderer through which cameras draw a canvas that isn't an overlay. The canvas adds it itself.</summary>
public sealed class CanvasInWorld : Renderer
{
    public override Bounds Bounds
    {
        get
        {
            Span<Vector3> corners = stackalloc Vector3[4];
            Object.Require<RectTransform>().GetWorldCorners(corners);
            var min = Vector3.Min(Vector3.Min(corners[0], corners[1]), Vector3.Min(corners[2], corners[3]));
            var max = Vector3.Max(Vector3.Max(corners[0], corners[1]), Vector3.Max(corners[2], corners[3]));
            // Centre and half size: corners at x 2 and 10 give 6 and 4.
            return new((min + max) / 2, (max - min) / 2);
        }
    }

    protected internal override void Draw(DrawQueue queue, Material? material)
    {
        if (Get<Canvas>() is { IsRunning: true, IsOverlay: false, IsLayer: true } canvas) new CanvasPainter(queue).Paint(canvas);
    }
}
