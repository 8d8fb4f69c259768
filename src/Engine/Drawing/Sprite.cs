using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// A picture with what drawing it needs to know. Many small ones share the texture of an atlas (<see cref="Atlas"/>).
/// </summary>
public sealed class Sprite(string name, Texture texture, Rect area) : IDisposable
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

    /// <summary>0,0 is the lower left corner, 1,1 the upper right one.</summary>
    public Vector2 Pivot { get; init; } = new(0.5f);

    public bool IsGone { get; private set; }

    /// <summary>Texture coordinates: X and Y are the upper left corner.</summary>
    public Rect Uv => new(Area.X / Texture.Width, Area.Y / Texture.Height, Area.Width / Texture.Width, Area.Height / Texture.Height);

    public void Dispose() => IsGone = true;
}
