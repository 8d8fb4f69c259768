using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum ImageType
{
    Simple,

    /// <summary>Nine-slice: the sprite's border keeps its size and the centre stretches.</summary>
    Sliced,
    Tiled,

    /// <summary>Shows only the fraction given by <see cref="Image.FillAmount"/>.</summary>
    Filled,
}

/// <summary>Draws a sprite, or a solid colour if it has none.</summary>
public partial class Image : Graphic
{
    Sprite? _sprite;

    [Stored]
    public Sprite? Sprite
    {
        get => _sprite;
        set
        {
            if (_sprite == value) return;
            _sprite = value;
            InvalidateLayout();
        }
    }

    /// <summary>Overrides the sprite while a control is in a certain state.</summary>
    internal Sprite? StateSprite;

    Sprite? Shown => StateSprite ?? _sprite;

    [Stored] public ImageType Type { get; set; }

    /// <summary>Whether a simple or filled image keeps its aspect ratio inside the rectangle.</summary>
    [Stored] public bool PreserveAspect { get; set; }

    /// <summary>Whether a sliced or tiled image draws its centre.</summary>
    [Stored] public bool FillCenter { get; set; } = true;

    [Stored] public FillMethod FillMethod { get; set; } = FillMethod.Radial360;

    /// <summary>The filled fraction, clamped to 0 to 1 when drawn.</summary>
    [Stored] public float FillAmount { get; set; } = 1;

    [Stored] public bool FillClockwise { get; set; } = true;

    /// <summary>The side or corner where the fill begins; see <see cref="Fill"/>.</summary>
    [Stored] public int FillOrigin { get; set; }

    /// <summary>Pointers pass through pixels with less alpha than this; 0 makes the whole rectangle hit.</summary>
    [Stored] public float AlphaHitTestMinimumThreshold { get; set; }

    /// <summary>Larger values draw the borders smaller.</summary>
    [Stored] public float PixelsPerUnitMultiplier { get; set; } = 1;

    public void SetNativeSize()
    {
        if (_sprite is not null) RectTransform.Size = NaturalSize;
    }

    Vector2 NaturalSize => (_sprite?.NaturalSize ?? default) * (Canvas?.PictureScale ?? 1);

    /// <summary>The sprite's natural width; a stretchable image asks for none.</summary>
    protected internal override float PreferredWidth =>
        _sprite is null || Type is ImageType.Sliced or ImageType.Tiled ? 0 : NaturalSize.X;

    protected internal override float PreferredHeight(float width) =>
        _sprite is null || Type is ImageType.Sliced or ImageType.Tiled ? 0 : NaturalSize.Y;

    protected internal override float Overhang =>
        Shown is { Outset: var outset } ? Math.Max(Math.Max(outset.X, outset.Y), Math.Max(outset.Z, outset.W)) : 0;

    protected internal override bool IsHit(Vector2 point)
    {
        if (AlphaHitTestMinimumThreshold <= 0 || Shown is not { IsDestroyed: false } sprite) return true;
        var area = PictureArea();
        if (!area.Contains(point)) return false;
        var at = (point - area.Min) / area.Size;
        if (Type == ImageType.Sliced) at = new(Unslice(at.X * area.Width, area.Width, sprite.Size.X, sprite.Border.X, sprite.Border.Z),
            Unslice(at.Y * area.Height, area.Height, sprite.Size.Y, sprite.Border.Y, sprite.Border.W));
        return sprite.AlphaAt(at) >= AlphaHitTestMinimumThreshold;
    }

    protected internal override void Draw(DrawQueue queue, in Matrix4x4 world, Color color)
    {
        float border = PixelsPerUnitMultiplier > 0 ? queue.PictureScale / PixelsPerUnitMultiplier : queue.PictureScale;
        switch (Type)
        {
            case ImageType.Sliced:
                queue.Sliced(Shown, PictureArea(), color.Rgba, world, Material, FillCenter, border);
                break;
            case ImageType.Tiled:
                queue.Tiled(Shown, PictureArea(), color.Rgba, world, Material, FillCenter, border);
                break;
            case ImageType.Filled:
                queue.Filled(Shown, PictureArea(), new Fill(FillMethod, FillOrigin, FillAmount, FillClockwise),
                    color.Rgba, world, Material);
                break;
            default:
                queue.Simple(Shown, PictureArea(), color.Rgba, world, Material);
                break;
        }
    }

    /// <summary>Returns the rectangle that the sprite is drawn into, including its outset.</summary>
    Rect PictureArea()
    {
        var area = RectTransform.Rect;
        if (Shown is not { } sprite) return area;
        if (PreserveAspect && (Type is ImageType.Simple or ImageType.Filled)) area = sprite.KeepAspect(area, RectTransform.Pivot);
        var (outset, scale) = (sprite.Outset, Vector2.One);
        if (outset == Vector4.Zero) return area;
        // When the whole sprite is stretched, its outset stretches too.
        if (Type is ImageType.Simple or ImageType.Filled && sprite.NaturalSize is { X: > 0, Y: > 0 } size) scale = area.Size / size;
        return new(area.X - outset.X * scale.X, area.Y - outset.Y * scale.Y,
            area.Width + (outset.X + outset.Z) * scale.X, area.Height + (outset.Y + outset.W) * scale.Y);
    }

    /// <summary>Maps a position on the sliced image to the normalized position on the sprite.</summary>
    static float Unslice(float at, float length, float size, float low, float high)
    {
        if (low + high >= length) return at / length;
        if (at <= low) return at / size;
        if (at >= length - high) return (size - (length - at)) / size;
        return (low + (at - low) / (length - low - high) * (size - low - high)) / size;
    }
}
