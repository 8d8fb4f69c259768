/*
 * Rasterises a picture's layers with Skia and, for sprites, trims the result. Draw replays the
 * layers in order on one canvas, where the begin of an effect opens a canvas layer and its end
 * closes it. Render calls Draw, lets Seen find the visible pixels, cuts them out and expresses
 * pivot, border and outset in pixels of the cut.
 */
using System.Globalization;
using System.Numerics;
using Kelvarin.Engine;
using SkiaSharp;
using Svg.Skia;

namespace Kelvarin.Content;

/// <summary>Makes sprites from drawings, on any thread.</summary>
static class PictureRenderer
{
    /// <summary>Alpha below this, out of 255, counts as invisible.</summary>
    const byte LeastAlpha = 3;

    /// <summary>The whole drawing with its margin.</summary>
    public static SKBitmap Draw(Picture picture)
    {
        // Size 192 with margin 72 makes 336 units, at density 1.25 420 pixels. Fractions are
        // rounded up so that the last edge isn't lost.
        var size = picture.Size + new Vector2(picture.Margin * 2);
        var pixels = size * picture.Density;
        var bitmap = new SKBitmap(
            new SKImageInfo((int)MathF.Ceiling(pixels.X), (int)MathF.Ceiling(pixels.Y), SKColorType.Rgba8888, SKAlphaType.Premul));
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear(SKColors.Transparent);
        canvas.Scale(picture.Density);
        // The view box starts at minus the margin, which moves the drawing's 0 0 inwards by that
        // much. All pieces share this head, so they line up.
        string head = string.Create(CultureInfo.InvariantCulture,
            $"<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"{size.X}\" height=\"{size.Y}\" "
                + $"viewBox=\"{-picture.Margin} {-picture.Margin} {size.X} {size.Y}\">");
        foreach (var layer in picture.Layers)
        {
            // Restore composites what was drawn since the matching SaveLayer through its filter,
            // so begins and ends must pair up.
            if (layer.IsEnd) canvas.Restore();
            else if (layer.Begin is { } effect) BeginEffect(canvas, effect);
            else
            {
                using var svg = new SKSvg();
                canvas.DrawPicture(svg.FromSvg($"{head}{layer.Svg}</svg>")
                    ?? throw new ContentException(picture.Location, $"\"{picture.Name}\" can't be drawn"));
            }
        }
        return bitmap;
    }

    static void BeginEffect(SKCanvas canvas, Effect effect)
    {
        var color = new SKColor((byte)(effect.Color.R * 255), (byte)(effect.Color.G * 255),
            (byte)(effect.Color.B * 255), (byte)(effect.Color.A * 255));
        // A blur replaces the group, while a drop shadow keeps it and paints beneath. Lengths are
        // in units of the drawing, as the canvas is already scaled.
        using var filter = effect.Kind == EffectKind.Blur
            ? SKImageFilter.CreateBlur(effect.Softness, effect.Softness)
            : SKImageFilter.CreateDropShadow(0, effect.Below, effect.Softness, effect.Softness, color);
        using var paint = new SKPaint { ImageFilter = filter };
        canvas.SaveLayer(paint);
    }

    public static SpriteData Render(Picture picture)
    {
        using var whole = Draw(picture);
        float margin = picture.Margin * picture.Density;
        var thing = SKRectI.Round(SKRect.Create(margin, margin, picture.Size.X * picture.Density, picture.Size.Y * picture.Density));
        var seen = Seen(whole);
        // A sliced sprite keeps the edges that its border is measured from.
        if (picture.IsSliced || seen.IsEmpty) seen.Union(thing);

        using var cut = new SKBitmap(seen.Width, seen.Height, whole.ColorType, whole.AlphaType);
        // The subset shares the pixels of the whole bitmap, which must stay alive until the
        // encoding is done.
        whole.ExtractSubset(cut, seen);
        using var file = cut.Encode(SKEncodedImageFormat.Png, 100);
        // How far the cut reaches beyond the declared size; negative where it was trimmed further
        // in. If that size spans 90 to 330 and the cut 100 to 320, left and right are -10, and a
        // pivot of 0.5 becomes 120 - 10 = 110, still the middle of 220 pixels.
        var outset = new Vector4(thing.Left - seen.Left, seen.Bottom - thing.Bottom, seen.Right - thing.Right, thing.Top - seen.Top);
        var border = new Vector4(picture.Border.Left, picture.Border.Bottom, picture.Border.Right, picture.Border.Top) * picture.Density;
        return new SpriteData
        {
            Texture2D = new() { Width = seen.Width, Height = seen.Height, Format = PictureFormat.File, Content = file.ToArray() },
            Pivot = picture.Pivot * picture.Size * picture.Density + new Vector2(outset.X, outset.Y),
            Border = picture.IsSliced ? border + outset : default,
            Outset = outset,
            PixelsPerUnit = picture.Density,
            Unit = picture.Unit,
        };
    }

    /// <summary>The bounds of the visible pixels, plus one transparent pixel where available, for soft edges.</summary>
    static SKRectI Seen(SKBitmap bitmap)
    {
        var pixels = bitmap.GetPixelSpan();
        int left = bitmap.Width, right = -1, top = -1, bottom = -1;
        for (int y = 0; y < bitmap.Height; y++)
        {
            // Rows are RowBytes apart, which may exceed width times 4. Alpha is the fourth byte of
            // a pixel in the Rgba8888 that Draw chooses.
            var row = pixels.Slice(y * bitmap.RowBytes, bitmap.Width * 4);
            int first = 0, last = bitmap.Width - 1;
            while (first < bitmap.Width && row[first * 4 + 3] < LeastAlpha) first++;
            // Skipping empty rows also guarantees that the search from the right below ends at a
            // visible pixel.
            if (first == bitmap.Width) continue;
            while (row[last * 4 + 3] < LeastAlpha) last--;
            (left, right, top, bottom) = (Math.Min(left, first), Math.Max(right, last), top < 0 ? y : top, y);
        }
        if (right < 0) return SKRectI.Empty;
        // Right and bottom are exclusive: + 2 is one past the last visible pixel, and one more for
        // the transparent border.
        return new(Math.Max(0, left - 1), Math.Max(0, top - 1), Math.Min(bitmap.Width, right + 2), Math.Min(bitmap.Height, bottom + 2));
    }
}
