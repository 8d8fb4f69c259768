using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>A whole texture: a film, a camera's picture, something painted by code.</summary>
public partial class RawImage : Graphic
{
    [Stored] public Texture? Texture { get; set; }

    /// <summary>The part that is shown, from 0 to 1 with y upwards; beyond that the texture repeats.</summary>
    [Stored] public Rect UvRect { get; set; } = new(0, 0, 1, 1);

    protected internal override void Draw(DrawQueue queue, in Matrix4x4 world, Color color)
    {
        if (Texture is { IsDestroyed: true }) return;
        var area = RectTransform.Rect;
        var quad = queue.Quads(Texture, Material, 1);
        uint rgba = color.Rgba;
        Set(ref quad[0], new(area.X, area.Y, 0), new(UvRect.X, 1 - UvRect.Y), world, rgba);
        Set(ref quad[1], new(area.X, area.YMax, 0), new(UvRect.X, 1 - UvRect.YMax), world, rgba);
        Set(ref quad[2], new(area.XMax, area.YMax, 0), new(UvRect.XMax, 1 - UvRect.YMax), world, rgba);
        Set(ref quad[3], new(area.XMax, area.Y, 0), new(UvRect.XMax, 1 - UvRect.Y), world, rgba);
    }

    static void Set(ref Vertex vertex, Vector3 point, Vector2 uv, in Matrix4x4 world, uint color) =>
        (vertex.Position, vertex.Uv, vertex.Color) = (Vector3.Transform(point, world), uv, color);
}
