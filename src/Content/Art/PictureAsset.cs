/*
 * Turns the pictures of the art library into assets of the build. PictureKind wraps each picture
 * in a TextureAsset or a PictureAsset, and both describe themselves from it. Reading CacheKey or
 * CacheKeySources evaluates the picture's layers, while Placeholder needs only its declared
 * values. Compile rasterises through PictureRenderer: a sprite is trimmed and goes through
 * BuildCache, a texture keeps its whole bitmap.
 */
using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;
using SkiaSharp;

namespace Kelvarin.Content;

/// <summary>A sprite, drawn in "content/art".</summary>
sealed class PictureAsset(Picture picture) : Asset("spr", picture.Name, picture.Location)
{
    /// <summary>Increment when the same drawing renders differently.</summary>
    const string Renderer = "1";

    readonly Lazy<Sprite> _standIn = new(() => new Sprite(
        picture.Name, new Texture(picture.Name, 1, 1), new Rect(0, 0, picture.Size.X, picture.Size.Y))
    {
        Pivot = picture.Pivot,
        Unit = picture.Unit,
        Border = new Vector4(picture.Border.Left, picture.Border.Bottom, picture.Border.Right, picture.Border.Top),
    });

    /// <summary>Empty: <see cref="CacheKey"/> detects which pictures a change in a shared part affects.</summary>
    public override IEnumerable<string> Files => [];

    /// <summary>Excludes the game's code hash, which changes many times a day.</summary>
    public override string CacheKey =>
        Renderer + picture.Hash + (picture.Unit == SpriteData.DefaultUnit ? "" : FormattableString.Invariant($" {picture.Unit}"));

    public override IEnumerable<string> CacheKeySources => picture.Sources;

    public override IStoredReference Placeholder => _standIn.Value;

    /// <summary>
    /// The key holds no name, so pictures that look alike and have the same unit share an entry.
    /// That works because Render stores no name; whatever else comes to affect its bytes must enter
    /// CacheKey.
    /// </summary>
    public override byte[] Compile() => BuildCache.Get($"picture {CacheKey}", () => Serializer.Write(PictureRenderer.Render(picture)));
}

/// <summary>A texture for materials or a light map, drawn like a picture.</summary>
sealed class TextureAsset(Picture picture) : Asset(picture.IsLightMap ? "lmt" : "tex2", picture.Name, picture.Location)
{
    readonly Lazy<Texture> _standIn = new(() => new Texture(picture.Name, 1, 1));

    public override IEnumerable<string> Files => [];
    /// <summary>
    /// The hash covers layers, size, border, pivot, density and margin, but not filter or wrap,
    /// which Compile stores too.
    /// </summary>
    public override string CacheKey => $"{picture.Hash} {picture.Filter} {picture.Wrap}";
    public override IEnumerable<string> CacheKeySources => picture.Sources;
    public override IStoredReference Placeholder => _standIn.Value;

    public override byte[] Compile()
    {
        // A texture's margin is 0, so size 256 at density 1.25 gives 320 pixels a side.
        using var drawn = PictureRenderer.Draw(picture);
        using var file = drawn.Encode(SKEncodedImageFormat.Png, 100);
        return Serializer.Write(new Texture2Data
        {
            FilterMode = picture.Filter,
            WrapMode = picture.Wrap,
            Width = drawn.Width,
            Height = drawn.Height,
            Format = PictureFormat.File,
            Content = file.ToArray(),
        });
    }
}

sealed class PictureKind : IAssetKind
{
    public IEnumerable<Asset> Find(Workspace workspace) =>
        workspace.Art.Pictures.Select(Asset (picture) =>
            picture.IsTexture ? new TextureAsset(picture) : new PictureAsset(picture));
}
