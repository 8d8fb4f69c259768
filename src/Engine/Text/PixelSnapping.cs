using System.Numerics;

namespace Kelvarin.Engine;

/// <summary>
/// How a text maps to its target's pixels: pixels per unit, its corner in view space, and that corner snapped to the nearest pixel
/// (unchanged if the text is rotated).
/// </summary>
readonly record struct PixelSnapping(float Scale, Vector3 Corner, Vector3 Snapped)
{
    public static PixelSnapping Of(Vector2 point, in Matrix4x4 world, DrawQueue queue)
    {
        var corner = Vector3.Transform(new Vector3(point, 0), world);
        var view = queue.Views[^1];
        var projection = view.Projection;
        var size = view.Target is { } target
            ? new Vector2(target.Width, target.Height)
            : new Vector2(Screen.Width, Screen.Height) * queue.PixelScale;
        if (view.Viewport.Width > 0) size *= view.Viewport.Size;

        var clip = Vector4.Transform(corner, projection);
        if (clip.W <= 0) return new(queue.PixelScale, corner, corner);
        var toClip = world * projection;
        var half = size / 2 / clip.W;
        var right = new Vector2(toClip.M11, toClip.M12) * half;
        var up = new Vector2(toClip.M21, toClip.M22) * half;
        float scale = up.Length();
        // Absorb rounding errors, or one text would get glyphs for both 0.5 and 0.50000001 pixels per unit.
        if (MathF.Abs(scale - queue.PixelScale) < 1e-4f * queue.PixelScale) scale = queue.PixelScale;

        bool upright = toClip.M14 == 0 && toClip.M24 == 0 && projection is { M12: 0, M21: 0 }
            && Vector2.Distance(right, new(scale, 0)) < 1e-3f * scale && Vector2.Distance(up, new(0, scale)) < 1e-3f * scale;
        if (!upright) return new(scale, corner, corner);

        var pixel = (new Vector2(clip.X, clip.Y) / clip.W + Vector2.One) * size / 2;
        var offset = new Vector2(MathF.Round(pixel.X), MathF.Round(pixel.Y)) - pixel;
        offset /= new Vector2(projection.M11, projection.M22) * half;
        return new(scale, corner, corner + new Vector3(offset, 0));
    }
}
