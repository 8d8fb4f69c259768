using System.Numerics;
using Kelvarin.Engine;
using SkiaSharp;

namespace Kelvarin.Content;

/// <summary>The texture of a model: a strip for each distinct paint, with one frame for each mood if the paint uses {mood}.</summary>
sealed class PaintAtlas
{
    /// <summary>Units around the shapes, which also keep neighbours from bleeding into each other in small mipmaps.</summary>
    const float Padding = 8;
    const int MinWidth = 512;

    sealed class Strip(Picture[] frames, Vector2 origin)
    {
        public Picture[] Frames => frames;

        /// <summary>The upper left corner of a frame, in the paint's space.</summary>
        public Vector2 Origin => origin;
        public Vector2 FrameSize { get; } = Vector2.Round(frames[0].Size * frames[0].Density, MidpointRounding.ToPositiveInfinity);
        public float Width => FrameSize.X * frames.Length;

        /// <summary>In the texture's pixels.</summary>
        public Vector2 Position { get; set; }
    }

    readonly Dictionary<Skin, Strip> _stripOfSkin = [];
    readonly Dictionary<string, Strip> _strips = [];
    readonly float _density;
    readonly Vector2 _size;

    public PaintAtlas(Workspace workspace, ModelSource model, SourceLocation location)
    {
        _density = model.Density;
        foreach (var skin in model.Skins.Where(skin => skin.Paint is not null))
        {
            var strip = NewStrip(workspace, skin);
            string key = string.Join(' ', strip.Frames.Select(frame => frame.Hash));
            _strips.TryAdd(key, strip);
            _stripOfSkin[skin] = _strips[key];
        }
        _size = Pack();
        if (Math.Max(_size.X, _size.Y) > Pictures.LargestSide)
            throw new ContentException(location, $"the paint needs {_size.X} by {_size.Y} pixels: lower the model's density");
    }

    public bool IsEmpty => _strips.Count == 0;

    /// <summary>Equal for atlases that give vertices the same texture coordinates.</summary>
    public string LayoutKey => string.Join(' ', _stripOfSkin.Values.Select(strip => $"{_size}{strip.Position}{strip.Origin}{strip.Width}"));

    /// <summary>Equal for atlases with the same pixels.</summary>
    public string ContentKey => string.Join(' ', _strips.Keys);

    /// <summary>The files of "content/art" that the paint uses.</summary>
    public IEnumerable<string> Sources => _strips.Values.SelectMany(strip => strip.Frames).SelectMany(frame => frame.Sources);

    /// <summary>The texture coordinates of a point of a skin, and how far they move from one mood to the next.</summary>
    public (Vector2 Uv, float MoodStep) Locate(Skin skin, Vector3 point)
    {
        if (!_stripOfSkin.TryGetValue(skin, out var strip)) return default;
        var pixel = (Vector3.Transform(point, skin.Paint!.FromModel).AsVector2() - strip.Origin) * _density;
        // Bare shapes can reach beyond the frame.
        pixel = Vector2.Clamp(pixel, new(2), strip.FrameSize - new Vector2(2));
        return ((strip.Position + pixel) / _size, strip.Frames.Length > 1 ? strip.FrameSize.X / _size.X : 0);
    }

    public Texture2Data Render()
    {
        using var bitmap = new SKBitmap(new SKImageInfo((int)_size.X, (int)_size.Y, SKColorType.Rgba8888, SKAlphaType.Premul));
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear(SKColors.Transparent);
        foreach (var strip in _strips.Values)
        {
            foreach (var (index, frame) in strip.Frames.Index())
            {
                using var drawn = PictureRenderer.Draw(frame);
                using var image = SKImage.FromBitmap(drawn);
                canvas.DrawImage(image, strip.Position.X + index * strip.FrameSize.X, strip.Position.Y, SKSamplingOptions.Default);
            }
        }
        using var file = bitmap.Encode(SKEncodedImageFormat.Png, 100);
        return new() { Width = bitmap.Width, Height = bitmap.Height, Format = PictureFormat.File, Content = file.ToArray() };
    }

    /// <summary>Each frame is a picture of the art library that covers the skin's painted shapes.</summary>
    Strip NewStrip(Workspace workspace, Skin skin)
    {
        var (paint, scope, _) = skin.Paint!.Source;
        var painted = skin.Solids.Where(shape => !shape.IsBare).Select(shape => shape.BoundsIn(skin.Paint.FromModel)).ToArray();
        if (painted.Length == 0) throw new ContentException(paint.Location, "this paint can't be seen: all shapes of its skin are bare");
        var origin = Vector2.Round(painted.Select(bounds => bounds.Min).Aggregate(Vector3.Min).AsVector2() - new Vector2(Padding));
        var size = Vector2.Round(painted.Select(bounds => bounds.Max).Aggregate(Vector3.Max).AsVector2() + new Vector2(Padding) - origin);

        var location = paint.Location;
        var moved = Element.Create("g", location, paint.Children, ("at", $"{-origin.X} {-origin.Y}"));
        var picture = Element.Create("picture", location, [moved],
            ("name", $"paint"), ("size", $"{size.X} {size.Y}"), ("density", $"{_density}"), ("room", $"0"));
        bool hasMoods = paint.Texts().Any(text => text.Contains("{mood}", StringComparison.Ordinal));
        var scopes = hasMoods ? ModelConventions.Moods.Select(mood => scope.With("mood", mood)) : [scope];
        return new([.. scopes.Select(inner => new Picture(workspace.Art, workspace.Palette, picture, inner, [location.File]))], origin);
    }

    /// <summary>Places the strips on shelves, the tallest first, and returns the texture's size.</summary>
    Vector2 Pack()
    {
        float width = _strips.Values.Select(strip => strip.Width).Append(MinWidth).Max();
        Vector2 next = default, size = Vector2.One;
        foreach (var strip in _strips.Values.OrderByDescending(strip => strip.FrameSize.Y))
        {
            if (next.X + strip.Width > width) next = new(0, size.Y);
            strip.Position = next;
            next.X += strip.Width;
            size = Vector2.Max(size, new(next.X, next.Y + strip.FrameSize.Y));
        }
        return size;
    }
}
