using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum SpriteDrawMode { Simple, Sliced, Tiled }

public enum SpriteTileMode
{
    /// <summary>The last tile is cut off.</summary>
    Continuous,

    /// <summary>Whole tiles only, stretched to fit.</summary>
    Adaptive,
}

public enum SpriteSortPoint { Pivot, Center }

/// <summary>A picture in the world, around its pivot. <see cref="Sprite.Unit"/> decides its size.</summary>
public sealed partial class SpriteRenderer : Renderer
{
    [Stored] public Sprite? Sprite { get; set; }
    [Stored] public Color Color { get; set; } = Color.White;
    [Stored] public bool FlipX { get; set; }
    [Stored] public bool FlipY { get; set; }
    [Stored] public SpriteDrawMode DrawMode { get; set; }

    /// <summary>In world units, for sliced and tiled sprites. Shadows and glows reach beyond it.</summary>
    [Stored] public Vector2 Size { get; set; } = Vector2.One;

    [Stored] public SpriteTileMode TileMode { get; set; }

    /// <summary>How far adaptive tiles stretch before another one is added, as a share of a tile.</summary>
    [Stored] public float AdaptiveModeThreshold { get; set; } = 0.5f;

    [Stored] public SpriteSortPoint SpriteSortPoint { get; set; }

    public override Bounds Bounds =>
        Sprite is { } sprite ? Bounds.FromRect(Area(sprite)).Transform(ToWorld) : new(Transform.Position, default);

    protected internal override Vector3 SortPoint => SpriteSortPoint == SpriteSortPoint.Pivot ? Transform.Position : Bounds.Center;
    protected override string DefaultShader => "sprite";

    Matrix4x4 ToWorld => FlipX || FlipY ? Matrix4x4.CreateScale(FlipX ? -1 : 1, FlipY ? -1 : 1, 1) * Transform.ToWorld : Transform.ToWorld;

    protected internal override void Draw(DrawQueue queue, Material? material)
    {
        if (Sprite is not { } sprite || Color.A <= 0) return;
        var (area, toWorld) = (Area(sprite), ToWorld);
        int first = queue.Vertices.Length;
        float? stretch = TileMode == SpriteTileMode.Adaptive ? AdaptiveModeThreshold : null;
        switch (DrawMode)
        {
            case SpriteDrawMode.Sliced: queue.Sliced(sprite, area, Color.Rgba, toWorld, material, true, 1 / sprite.Unit); break;
            case SpriteDrawMode.Tiled: queue.Tiled(sprite, area, Color.Rgba, toWorld, material, true, 1 / sprite.Unit, stretch); break;
            default: queue.Simple(sprite, area, Color.Rgba, toWorld, material); break;
        }
        if (material?.Has(ShaderTraits.Across) ?? false) MarkAcross(queue.VerticesFrom(first), sprite, area, toWorld);
    }

    /// <summary>Gives each vertex its position across the sprite without its outset.</summary>
    static void MarkAcross(Span<Vertex> vertices, Sprite sprite, Rect area, in Matrix4x4 toWorld)
    {
        var left = Vector3.Transform(new(area.X + sprite.Outset.X / sprite.Unit, 0, 0), toWorld);
        var across = Vector3.Transform(new(area.XMax - sprite.Outset.Z / sprite.Unit, 0, 0), toWorld) - left;
        foreach (ref var vertex in vertices) vertex.Custom = (Half)(Vector3.Dot(vertex.Position - left, across) / across.LengthSquared());
    }

    Rect Area(Sprite sprite)
    {
        if (DrawMode == SpriteDrawMode.Simple) return sprite.WorldArea;
        var before = new Vector2(sprite.Outset.X, sprite.Outset.Y) / sprite.Unit;
        var after = new Vector2(sprite.Outset.Z, sprite.Outset.W) / sprite.Unit;
        var pivot = (-sprite.WorldArea.Min - before) / sprite.WorldSize;
        return Rect.FromMinMax(-pivot * Size - before, (Vector2.One - pivot) * Size + after);
    }
}
