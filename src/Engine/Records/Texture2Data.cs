using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum PictureFormat
{
    /// <summary>A PNG, JPEG or WebP file, which has its own size.</summary>
    File,

    /// <summary>The pixels as a <see cref="Texture"/> has them.</summary>
    Color,
    Coverage,

    /// <summary>No pixels: a <see cref="RenderTexture"/>.</summary>
    Render,
}

/// <summary>A texture as the archive keeps it.</summary>
public sealed partial class Texture2Data
{
    [Stored] public TextureFilter FilterMode = TextureFilter.Shrinkable;
    [Stored] public TextureWrap WrapMode = TextureWrap.Edge;

    /// <summary>Overrides of <see cref="WrapMode"/> for each axis.</summary>
    [Stored] public TextureWrap? WrapModeU;
    [Stored] public TextureWrap? WrapModeV;

    [Stored] public int Width;
    [Stored] public int Height;
    [Stored] public PictureFormat Format;
    [Stored] public byte[] Content = [];

    /// <summary>For a render texture: bits of the depth buffer.</summary>
    [Stored] public int Depth;

    /// <summary>Safe to call on any thread.</summary>
    public Texture ToTexture(string name)
    {
        var texture = Format switch
        {
            PictureFormat.File => Pictures.Read(name, Content),
            PictureFormat.Render => new RenderTexture(name, Width, Height, Depth),
            _ => FromPixels(name),
        };
        (texture.Filter, texture.WrapX, texture.WrapY) = (FilterMode, WrapModeU ?? WrapMode, WrapModeV ?? WrapMode);
        return texture;
    }

    Texture FromPixels(string name)
    {
        var (format, size) = Format == PictureFormat.Color ? (TextureFormat.Color, 4) : (TextureFormat.Coverage, 1);
        bool fits = Width is > 0 and <= Pictures.LargestSide && Height is > 0 and <= Pictures.LargestSide
            && Content.Length == Width * Height * size;
        return fits ? new Texture(name, Width, Height, format) { Pixels = Content }
            : throw new StoredException($"the texture \"{name}\" of {Width} x {Height} can't have {Content.Length} bytes");
    }
}
