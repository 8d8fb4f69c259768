using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;
using Kelvarin.Game;
using SkiaSharp;

namespace Kelvarin.Content;

/// <summary>One texture of a character: the trimmed pictures of its layers, packed in rows.</summary>
sealed class CharacterSheet
{
    /// <summary>Clear pixels around each picture, enough for two mipmaps.</summary>
    const int Padding = 8;

    const int MinWidth = 1536;

    readonly List<(CharacterLayer Layer, Picture Picture)> _layers = [];
    readonly Lazy<byte[]> _texture;
    readonly Rect _canvas;

    public CharacterSheet(string name, Rect canvas) => (Name, _canvas, _texture) = (name, canvas, new(Render));

    public string Name { get; }

    public IEnumerable<Picture> Pictures => _layers.Select(entry => entry.Picture);

    /// <summary>The serialized texture.</summary>
    public byte[] Texture => _texture.Value;

    /// <summary>The picture must cover the whole canvas.</summary>
    public void Add(CharacterLayer layer, Picture picture) => _layers.Add((layer, picture));

    /// <summary>Sets the areas and texture coordinates of the layers. Safe to call repeatedly, from any thread.</summary>
    public void Pack() => _ = _texture.Value;

    byte[] Render()
    {
        SpriteData[] sprites = [.. Pictures.Select(picture => Serializer.Read<SpriteData>(new PictureAsset(picture).Compile()))];
        var (places, size) = Arrange(sprites);
        if (Math.Max(size.X, size.Y) > Engine.Pictures.LargestSide)
        {
            throw new ContentException(_layers[^1].Picture.Location,
                $"the texture \"{Name}\" is full: lower the density, or give some layers another texture=\"…\"");
        }
        using var sheet = new SKBitmap((int)size.X, (int)size.Y, SKColorType.Rgba8888, SKAlphaType.Premul);
        using var canvas = new SKCanvas(sheet);
        canvas.Clear(SKColors.Transparent);
        foreach (var (i, sprite) in sprites.Index())
        {
            using var image = SKBitmap.Decode(sprite.Texture2D.Content);
            canvas.DrawBitmap(image, places[i].X, places[i].Y, SKSamplingOptions.Default);
            var pixels = new Vector2(image.Width, image.Height);
            var corner = _canvas.Min - new Vector2(sprite.Outset.X, sprite.Outset.W) / sprite.PixelsPerUnit;
            _layers[i].Layer.Area = Rect.FromMinMax(corner, corner + pixels / sprite.PixelsPerUnit);
            _layers[i].Layer.Uv = Rect.FromMinMax(places[i] / size, (places[i] + pixels) / size);
        }
        using var file = sheet.Encode(SKEncodedImageFormat.Png, 100);
        return Serializer.Write(new Texture2Data { Width = sheet.Width, Height = sheet.Height, Content = file.ToArray() });
    }

    static (Vector2[] Places, Vector2 Size) Arrange(SpriteData[] sprites)
    {
        var places = new Vector2[sprites.Length];
        int width = Math.Max(MinWidth, sprites.Max(sprite => sprite.Texture2D.Width) + 2 * Padding);
        int x = Padding, y = Padding, nextRow = Padding;
        foreach (var (i, image) in sprites.Select(sprite => sprite.Texture2D).Index().OrderByDescending(entry => entry.Item.Height))
        {
            if (x + image.Width + Padding > width) (x, y) = (Padding, nextRow);
            places[i] = new(x, y);
            x += image.Width + Padding;
            nextRow = Math.Max(nextRow, y + image.Height + Padding);
        }
        return (places, new(RoundUp(width), RoundUp(nextRow)));
    }

    static int RoundUp(int pixels) => (pixels + Padding - 1) / Padding * Padding;
}
