using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum SpriteDrawMode { Simple, Sliced, Tiled }

/// <summary>A picture in the world, around its pivot.</summary>
public sealed partial class SpriteRenderer : Renderer
{
    [Stored] public Sprite? Sprite { get; set; }
    [Stored] public Color Color { get; set; } = Color.White;
    [Stored] public bool FlipX { get; set; }
    [Stored] public bool FlipY { get; set; }
    [Stored] public SpriteDrawMode DrawMode { get; set; }

    /// <summary>In world units, for sliced and tiled sprites; a simple one has its natural size.</summary>
    [Stored] public Vector2 Size { get; set; } = Vector2.One;

    public override Bounds Bounds =>
        Sprite is { } sprite ? Bounds.FromRect(Area(sprite)).Transform(Place) : new(Transform.Position, default);

    protected internal override void Draw(DrawQueue queue, Material? material)
    {
        if (Sprite is not { } sprite || Color.A <= 0) return;
        var area = Area(sprite);
        switch (DrawMode)
        {
            case SpriteDrawMode.Sliced: queue.Sliced(sprite, area, Color.Rgba, Place, material); break;
            case SpriteDrawMode.Tiled: queue.Tiled(sprite, area, Color.Rgba, Place, material); break;
            default: queue.Simple(sprite, area, Color.Rgba, Place, material); break;
        }
    }

    Matrix4x4 Place => FlipX || FlipY
        ? Matrix4x4.CreateScale(FlipX ? -1 : 1, FlipY ? -1 : 1, 1) * Transform.ToWorld
        : Transform.ToWorld;

    Rect Area(Sprite sprite)
    {
        var size = DrawMode == SpriteDrawMode.Simple ? sprite.Size : Size;
        return new Rect(-sprite.Pivot.X * size.X, -sprite.Pivot.Y * size.Y, size.X, size.Y);
    }
}
