using System.Numerics;
using Kelvarin.Data;
using SkiaSharp;

namespace Kelvarin.Engine;

/// <summary>How a picture becomes a sprite; see the members of <see cref="Sprite"/>.</summary>
public readonly record struct SpriteShape(Vector4 Border, Vector2 Pivot, float PixelsPerUnit)
{
    public Vector4 Outset { get; init; }
    public float Unit { get; init; } = 1;

    public static SpriteShape Plain => new(default, new(0.5f), 1);
}

/// <summary>Makes textures and sprites from PNG, JPEG and WebP data. An unreadable picture shows as a striped square.</summary>
public sealed class Pictures : WorldPart
{
    /// <summary>Larger pictures get a texture of their own.</summary>
    const int MaxAtlasSide = 512;

    /// <summary>The size limit in pixels; a larger file is damaged or malicious.</summary>
    public const int LargestSide = 8192;

    /// <summary>Pages are half height, because software drivers are slow to create large textures.</summary>
    readonly Atlas _atlas = new("pictures", TextureFormat.Color, pageHeight: 1024);

    /// <summary>Pictures that are still being decoded, with their reserved areas in the atlas.</summary>
    readonly List<(Texture Picture, Texture Texture, Rect Area)> _pending = [];

    readonly Queue<Texture> _preloads = [];

    /// <summary>Before anything is drawn.</summary>
    protected internal override int DrawOrder => -1;

    /// <summary>
    /// Decodes a picture, on any thread. The main thread gets the size at once while the thread pool decodes the pixels.
    /// </summary>
    public static Texture Read(string name, byte[] file)
    {
        using var codec = Open(file);
        if (codec is null) return Missing(name, file.Length == 0 ? "the file is empty" : "it is no PNG, JPEG or WebP picture");
        var size = codec.Info;
        if (size.Width > LargestSide || size.Height > LargestSide) return Missing(name, $"{size.Width} x {size.Height} is too large");

        var texture = new Texture(name, size.Width, size.Height) { Filter = TextureFilter.Shrinkable };
        texture.Source = () => ReadPixels(name, file);
        if (Thread.CurrentThread.IsThreadPoolThread) _ = texture.Pixels;
        else texture.ReadAhead();
        return texture;
    }

    /// <summary>Decodes a picture that may be anything, on the calling thread. Null if it is unreadable or larger than a side.</summary>
    public static Texture? TryRead(string name, byte[] file, int maxSide)
    {
        using var codec = Open(file);
        if (codec is null || codec.Info.Width > maxSide || codec.Info.Height > maxSide) return null;
        var (pixels, result) = Decode(codec);
        return result == SKCodecResult.Success ? new Texture(name, codec.Info.Width, codec.Info.Height) { Pixels = pixels } : null;
    }

    /// <summary>
    /// Copies the file. Skia would call back to read a stream, and the exception for an impossible length in it would end the program.
    /// </summary>
    static SKCodec? Open(byte[] file)
    {
        using var data = SKData.CreateCopy(file);
        return SKCodec.Create(data);
    }

    static byte[] ReadPixels(string name, byte[] file)
    {
        using var codec = Open(file)!;
        var (pixels, result) = Decode(codec);
        if (result != SKCodecResult.Success) Stripe(pixels, codec.Info.Width, name, $"it is damaged ({result})");
        return pixels;
    }

    static unsafe (byte[] Pixels, SKCodecResult Result) Decode(SKCodec codec)
    {
        var info = new SKImageInfo(codec.Info.Width, codec.Info.Height, SKColorType.Rgba8888, SKAlphaType.Premul);
        byte[] pixels = new byte[info.BytesSize];
        fixed (byte* first = pixels) return (pixels, codec.GetPixels(info, (nint)first));
    }

    /// <summary>
    /// Takes ownership of the picture. Small ones move into the shared atlas and leave it when the sprite is disposed.
    /// </summary>
    public Sprite ToSprite(Texture picture, SpriteShape shape)
    {
        var (texture, area, isOwn) = (picture, new Rect(0, 0, picture.Width, picture.Height), true);
        bool isSmall = picture is { Width: <= MaxAtlasSide, Height: <= MaxAtlasSide, Format: TextureFormat.Color };
        if (isSmall && picture is { WrapX: TextureWrap.Edge, WrapY: TextureWrap.Edge, Filter: not TextureFilter.Sharp })
        {
            (texture, area) = _atlas.Reserve(picture.Width, picture.Height);
            isOwn = false;
            if (picture.IsRead) Move(picture, texture, area);
            else _pending.Add((picture, texture, area));
        }
        return new Sprite(picture.Name, texture, area)
        {
            Border = shape.Border,
            Outset = shape.Outset,
            Pivot = shape.Pivot,
            Unit = shape.Unit > 0 ? shape.Unit : 1,
            PixelsPerUnit = shape.PixelsPerUnit > 0 ? shape.PixelsPerUnit : 1,
            Ended = isOwn ? texture.Dispose : () =>
            {
                _pending.RemoveAll(late => late.Texture == texture && late.Area == area);
                _atlas.Remove(texture, area);
            },
        };
    }

    /// <summary>
    /// Uploads a picture that will soon be shown, so that the frame in which it appears needn't. Such pictures take their turns, one a
    /// frame, as they are decoded.
    /// </summary>
    public void Preload(Sprite sprite)
    {
        if (sprite.Texture is { Device: null, Source: not null } texture) _preloads.Enqueue(texture);
    }

    Texture? NextPreload()
    {
        while (_preloads.TryPeek(out var texture))
        {
            if (texture is { IsDestroyed: false, Device: null }) return texture.IsRead ? _preloads.Dequeue() : null;
            _preloads.Dequeue();
        }
        return null;
    }

    void Move(Texture picture, Texture texture, Rect area)
    {
        _atlas.Fill(texture, area, picture.Pixels, picture.Width * 4);
        picture.Dispose();
    }

    void MovePending()
    {
        foreach (var (picture, texture, area) in _pending) Move(picture, texture, area);
        _pending.Clear();
    }

    protected internal override void OnBeforeDraw() => MovePending();

    protected internal override void OnDraw(DrawQueue queue)
    {
        MovePending();
        queue.Preload = NextPreload();
    }

    static Texture Missing(string name, string reason)
    {
        var texture = new Texture(name, 64, 64);
        Stripe(texture.Pixels, texture.Width, name, reason);
        return texture;
    }

    static void Stripe(byte[] pixels, int width, string name, string reason)
    {
        Log.Error($"Picture \"{name}\" can't be shown: {reason}");
        uint ember = Color.Parse("#FF6B5B").Rgba, night = Color.Parse("#12172E").Rgba;
        for (int i = 0; i < pixels.Length / 4; i++)
            BitConverter.TryWriteBytes(pixels.AsSpan(i * 4), (i % width + i / width) / 8 % 2 == 0 ? ember : night);
    }
}
