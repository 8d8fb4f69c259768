/*
 * Paints a film frame by frame as RGBA bytes. The constructor decodes each distinct picture once,
 * and the parallel Paint calls then only read these shared slides. A frame is built from its
 * number alone: it finds the shots that are visible at that time, and each shot draws its layers
 * from back to front. Pictures is lazy, so the renderer must not be disposed before its frames
 * have been consumed.
 */
using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;
using SkiaSharp;

namespace Kelvarin.Content;

/// <summary>Renders the frames of a film in parallel.</summary>
sealed class FilmRenderer : IDisposable
{
    readonly record struct Slide(SKImage Image, float Density, Vector2 Middle);

    readonly Film _film;
    readonly Dictionary<string, Slide> _slides;

    /// <param name="picture">Gives the stored sprite of that name.</param>
    public FilmRenderer(Film film, Func<string, byte[]> picture)
    {
        _film = film;
        // The callback runs on several threads at once.
        _slides = film.Pictures.AsParallel()
            .Select(name => (name, data: Serializer.Read<SpriteData>(picture(name))))
            .ToDictionary(p => p.name, p =>
        {
            // A texture 100 wide with outsets of 10 (X) and 20 (Z) has its middle at 45.
            var texture = p.data.Texture2D;
            // The centre of the picture, excluding its shadow.
            var middle = new Vector2((texture.Width + p.data.Outset.X - p.data.Outset.Z) / 2,
                (texture.Height + p.data.Outset.W - p.data.Outset.Y) / 2);
            return new Slide(SKImage.FromEncodedData(texture.Content), p.data.PixelsPerUnit, middle);
        });
    }

    /// <summary>
    /// Order matters because the consumer gets bare pixels without frame numbers.
    /// </summary>
    public IEnumerable<byte[]> Pictures() =>
        ParallelEnumerable.Range(0, (int)(_film.Seconds * Film.Rate))
            .AsOrdered()
            .WithMergeOptions(ParallelMergeOptions.NotBuffered)
            .Select(Paint);

    byte[] Paint(int number)
    {
        using var bitmap = new SKBitmap(new SKImageInfo(_film.Width, _film.Height, SKColorType.Rgba8888, SKAlphaType.Premul));
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear(SKColors.Black);
        double time = number / (double)Film.Rate, begin = 0;
        foreach (var shot in _film.Shots)
        {
            double inside = time - begin;
            // With two 5-second shots, the second begins at 4.2 and fades in over the first until
            // 5. The first shot has nothing beneath it and starts opaque.
            if (inside >= 0 && inside < shot.Seconds) Paint(canvas, shot, inside, begin == 0 ? 1 : Math.Min(1, inside / Film.Fade));
            begin += shot.Seconds - Film.Fade;
        }
        // Fade in from black and out to black.
        double light = Math.Min(1, Math.Min(time, _film.Seconds - time) / Film.Fade);
        canvas.DrawColor(SKColors.Black.WithAlpha((byte)(255 * (1 - light))), SKBlendMode.SrcOver);
        // The pixels belong to the bitmap, which is disposed on return, so they are copied.
        return bitmap.GetPixelSpan().ToArray();
    }

    void Paint(SKCanvas canvas, Shot shot, double time, double alpha)
    {
        using var whole = new SKPaint { Color = SKColors.White.WithAlpha((byte)(255 * alpha)) };
        // The shot fades as one image; fading each layer by itself would let the lower ones shine
        // through.
        if (alpha < 1) canvas.SaveLayer(whole);
        foreach (var layer in shot.Layers) Paint(canvas, layer, (float)time, (float)(time / shot.Seconds));
        if (alpha < 1) canvas.Restore();
    }

    void Paint(SKCanvas canvas, FilmLayer layer, float time, float share)
    {
        // Time is a span within the shot: from 0.2 to 0.6, a share of 0.3 gives t = 0.25, eased to
        // about 0.16. Outside the span the first or last values hold, and the minimum avoids
        // division by zero.
        float t = Math.Clamp((share - layer.Time.X) / Math.Max(0.001f, layer.Time.Y - layer.Time.X), 0, 1), soft = t * t * (3 - 2 * t);
        float alpha = float.Lerp(layer.Alpha.X, layer.Alpha.Y, soft), swing = time * MathF.Tau / layer.Sway.Z;
        if (alpha <= 0) return;
        var place = Vector2.Lerp(layer.From, layer.To, soft)
            + new Vector2(MathF.Sin(swing) * layer.Sway.X, MathF.Cos(swing) * layer.Sway.Y);
        var slide = _slides[layer.Picture];
        canvas.Save();
        // Layers count upwards but the canvas downwards, hence the minus here and in the rotation.
        // The image is scaled and turned about its middle, then moved.
        canvas.Translate(_film.Width / 2f + place.X, _film.Height / 2f - place.Y);
        canvas.RotateDegrees(-float.Lerp(layer.Turn.X, layer.Turn.Y, soft));
        canvas.Scale(float.Lerp(layer.Scale.X, layer.Scale.Y, soft) / slide.Density);
        using var paint = new SKPaint { Color = SKColors.White.WithAlpha((byte)(255 * alpha)) };
        canvas.DrawImage(slide.Image, -slide.Middle.X, -slide.Middle.Y,
            new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear), paint);
        canvas.Restore();
    }

    public void Dispose()
    {
        foreach (var slide in _slides.Values) slide.Image.Dispose();
    }
}
