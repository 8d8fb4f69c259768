using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>A sprite as the archive keeps it, with a picture of its own.</summary>
public sealed partial class SpriteData
{
    /// <summary>Pixels per unit; equal to the models' scale, so that sprites and models drawn at one size match.</summary>
    public const float DefaultUnit = 100;

    [Stored] public Texture2Data Texture2D = new();

    /// <summary>The part of the picture that is shown, in pixels from its upper left corner; empty means all of it.</summary>
    [Stored] public Rect Rect;

    /// <summary>In pixels from the lower left corner of that part; null means its centre.</summary>
    [Stored] public Vector2? Pivot;

    /// <summary>Left, bottom, right and top edge in pixels that keep their size when the sprite is drawn sliced.</summary>
    [Stored] public Vector4 Border;

    /// <summary>
    /// Left, bottom, right and top, in pixels; see <see cref="Sprite.Outset"/>. Less than 0 where a clear edge was cut off.
    /// </summary>
    [Stored] public Vector4 Outset;

    [Stored] public float PixelsPerUnit = 1;

    /// <summary>Logical units for one world unit.</summary>
    [Stored] public float Unit = DefaultUnit;

    /// <summary>Decodes the picture, on any thread; <see cref="ToSprite"/> takes ownership of it.</summary>
    public Texture ToTexture(string name)
    {
        var texture = Texture2D.ToTexture(name);
        return Rect == default ? texture : texture.Cut((int)Rect.X, (int)Rect.Y, (int)Rect.Width, (int)Rect.Height);
    }

    public Sprite ToSprite(Texture picture, Pictures pictures)
    {
        float scale = PixelsPerUnit > 0 ? PixelsPerUnit : 1;
        var pivot = Pivot is { } place ? place / new Vector2(picture.Width, picture.Height) : new Vector2(0.5f);
        return pictures.ToSprite(picture, new SpriteShape(Border / scale, pivot, scale) { Outset = Outset / scale, Unit = Unit });
    }
}
