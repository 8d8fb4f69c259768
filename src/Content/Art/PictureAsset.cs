using System.Numerics;
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Content;

/// <summary>A sprite, drawn in "content/art".</summary>
sealed class PictureAsset(Picture picture) : Asset("spr", picture.Name, picture.Place)
{
    readonly Lazy<Sprite> _standIn = new(() => new Sprite(picture.Name, new Texture(picture.Name, 1, 1), new Rect(0, 0, picture.Size.X, picture.Size.Y))
    {
        Pivot = picture.Pivot,
        Border = new Vector4(picture.Border.Left, picture.Border.Bottom, picture.Border.Right, picture.Border.Top),
    });

    public override IEnumerable<string> Files => picture.Files.Append(Palette.File);

    public override IStoredReference StandIn => _standIn.Value;

    public override byte[] Compile() => Serializer.Write(PictureRenderer.Render(picture));
}

sealed class PictureKind : IAssetKind
{
    public IEnumerable<Asset> Find(Workspace workspace) => new ArtBook(workspace).Pictures.Select(picture => new PictureAsset(picture));
}
