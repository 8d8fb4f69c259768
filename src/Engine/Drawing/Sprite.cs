using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// A picture with its size, border and pivot. Small ones share the texture of an atlas (<see cref="Atlas"/>).
/// </summary>
public sealed class Sprite(string name, Texture texture, Rect area) : IStoredReference, IDisposable
{
    public string Name { get; set; } = name;
    public Texture Texture { get; } = texture;

    /// <summary>The place in the texture, in pixels from its upper left corner.</summary>
    public Rect Area { get; } = area;

    /// <summary>Natural size in logical units.</summary>
    public Vector2 Size => Area.Size / PixelsPerUnit;

    /// <summary>Pixels of the picture for one logical unit: 2 for art drawn at double size.</summary>
    public float PixelsPerUnit { get; init; } = 1;

    /// <summary>Left, bottom, right and top edge in logical units that keep their size when the picture is drawn sliced.</summary>
    public Vector4 Border { get; init; }

    /// <summary>
    /// How far soft shadows and glows reach beyond the picture's own area: left, bottom, right and top.
    /// It is included in <see cref="Size"/> and <see cref="Border"/>.
    /// </summary>
    public Vector4 Outset { get; init; }

    /// <summary>The size without the outset.</summary>
    public Vector2 NaturalSize => Size - new Vector2(Outset.X + Outset.Z, Outset.Y + Outset.W);

    /// <summary>0,0 is the lower left corner, 1,1 the upper right one.</summary>
    public Vector2 Pivot { get; init; } = new(0.5f);

    /// <summary>Logical units for one world unit, when a renderer shows it in the world.</summary>
    public float Unit { get; init; } = 1;

    /// <summary><see cref="NaturalSize"/> in world units.</summary>
    public Vector2 WorldSize => NaturalSize / Unit;

    /// <summary>The whole picture with its outset, in world units around its pivot.</summary>
    public Rect WorldArea => Rect.FromMinMax(-Pivot * Size / Unit, (Vector2.One - Pivot) * Size / Unit);

    public bool IsDestroyed { get; private set; }

    /// <summary>Texture coordinates: X and Y are the upper left corner.</summary>
    public Rect Uv =>
        new(Area.X / Texture.Width, Area.Y / Texture.Height, Area.Width / Texture.Width, Area.Height / Texture.Height);

    /// <summary>How opaque the pixel is at a place from 0,0 (lower left) to 1,1.</summary>
    public float AlphaAt(Vector2 place)
    {
        int x = (int)Math.Clamp(Area.X + place.X * Area.Width, Area.X, Area.XMax - 1);
        int y = (int)Math.Clamp(Area.Y + (1 - place.Y) * Area.Height, Area.Y, Area.YMax - 1);
        int pixel = y * Texture.Width + x;
        return (Texture.Format == TextureFormat.Color ? Texture.Pixels[pixel * 4 + 3] : Texture.Pixels[pixel]) / 255f;
    }

    /// <summary>Frees its texture or its area in the atlas.</summary>
    internal Action? Ended { get; init; }

    public void Dispose()
    {
        if (IsDestroyed) return;
        IsDestroyed = true;
        Ended?.Invoke();
    }
}
