using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;
using SkiaSharp;

namespace Kelvarin.Desktop.Gallery;

/// <summary>A rounded area: filled from top to bottom, with a line around it and a soft shadow below.</summary>
readonly record struct Shape(float Radius, Color Top, Color Bottom)
{
    public Color Line { get; init; }
    public float LineWidth { get; init; }

    /// <summary>How far the shadow falls; 0 is none.</summary>
    public float Shadow { get; init; }

    /// <summary>The least height that it is shown at; 0 for panels, which are high. The colours run evenly from there on.</summary>
    public float Height { get; init; }

    /// <summary>A faint light along the upper edge, as panels have.</summary>
    public bool HasRim { get; init; }
}

/// <summary>Draws the gallery's few pictures, each once.</summary>
static class Paint
{
    /// <summary>Pixels for one unit, so that pictures stay sharp in a large window.</summary>
    const int Density = 2;

    /// <summary>Clear room around each picture, which keeps its edges soft and its neighbours out.</summary>
    const float Margin = 4;

    static readonly Dictionary<object, Sprite> Painted = [];
    static readonly Atlas Atlas = new("gallery", TextureFormat.Color);

    /// <summary>A sprite to be drawn sliced, at any size.</summary>
    public static Sprite Sprite(this Shape shape)
    {
        if (Painted.TryGetValue(shape, out var known)) return known;
        // The middle is stretched, so it has to hold as much of the gradient as it can.
        // An edge without a corner needs some room as well, or the clear margin shines through when the picture is drawn small.
        float corner = Math.Max(shape.Radius, 8), width = corner * 2 + 2, height = Math.Max(
            corner * 2 + 2, shape.Height > 0 ? shape.Height : corner * 2 + 60), edge = shape.Shadow * 2 + Margin, border = edge + corner;
        return Painted[shape] = Draw("shape", new(width + edge * 2, height + edge * 2), new(border), new(edge), canvas =>
        {
            canvas.Translate(edge, edge);
            var area = SKRect.Create(width, height);
            using var paint = new SKPaint { IsAntialias = true };
            if (shape.Shadow > 0)
            {
                paint.Color = new SKColor(7, 10, 28, 100);
                paint.MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, shape.Shadow * 0.5f);
                var below = area;
                below.Offset(0, shape.Shadow * 0.5f);
                canvas.DrawRoundRect(below, shape.Radius, shape.Radius, paint);
                paint.MaskFilter = null;
            }
            paint.Color = SKColors.Black;
            paint.Shader = SKShader.CreateLinearGradient(default, new(0, height),
                [Skia(shape.Top), Skia(shape.Bottom)], SKShaderTileMode.Clamp);
            canvas.DrawRoundRect(area, shape.Radius, shape.Radius, paint);
            paint.Style = SKPaintStyle.Stroke;
            if (shape.HasRim)
            {
                paint.Shader = SKShader.CreateLinearGradient(default, new(0, shape.Radius),
                    [new(255, 255, 255, 40), SKColors.Transparent], SKShaderTileMode.Clamp);
                paint.StrokeWidth = 2.5f;
                area.Inflate(-1.25f, -1.25f);
                canvas.DrawRoundRect(area, shape.Radius - 1.25f, shape.Radius - 1.25f, paint);
            }
            if (shape.LineWidth <= 0) return;
            paint.Shader = null;
            (paint.Color, paint.StrokeWidth) = (Skia(shape.Line), shape.LineWidth);
            area.Inflate(-shape.LineWidth / 2, -shape.LineWidth / 2);
            canvas.DrawRoundRect(area, shape.Radius - shape.LineWidth / 2, shape.Radius - shape.LineWidth / 2, paint);
        });
    }

    /// <summary>
    /// A white sign of this size. Its path data fill a square of 48; it is stroked with round ends, or filled when the width is 0.
    /// </summary>
    public static Sprite Sign(string path, float size, float strokeWidth)
    {
        var key = (path, size, strokeWidth);
        if (Painted.TryGetValue(key, out var known)) return known;
        return Painted[key] = Draw("sign", new(size + Margin * 2), default, new(Margin), canvas =>
        {
            canvas.Translate(Margin, Margin);
            canvas.Scale(size / 48);
            using var line = SKPath.ParseSvgPathData(path);
            using var paint = new SKPaint
            {
                IsAntialias = true,
                Color = SKColors.White,
                Style = strokeWidth > 0 ? SKPaintStyle.Stroke : SKPaintStyle.Fill,
                StrokeWidth = strokeWidth,
                StrokeCap = SKStrokeCap.Round,
                StrokeJoin = SKStrokeJoin.Round,
            };
            canvas.DrawPath(line, paint);
        });
    }

    static Sprite Draw(string name, Vector2 size, Vector4 border, Vector4 outset, Action<SKCanvas> draw)
    {
        int width = (int)MathF.Ceiling(size.X * Density), height = (int)MathF.Ceiling(size.Y * Density);
        using var bitmap = new SKBitmap(width, height, SKColorType.Rgba8888, SKAlphaType.Premul);
        using var canvas = new SKCanvas(bitmap);
        canvas.Scale(Density);
        draw(canvas);
        var (texture, area) = Atlas.Add(width, height, bitmap.GetPixelSpan(), bitmap.RowBytes);
        texture.Filter = TextureFilter.Shrinkable;
        return new Sprite(name, texture, area) { PixelsPerUnit = Density, Border = border, Outset = outset };
    }

    static SKColor Skia(Color color) =>
        new(color.Rgba >> 24 << 24 | (color.Rgba & 255) << 16 | (color.Rgba & 0xff00) | color.Rgba >> 16 & 255);
}
