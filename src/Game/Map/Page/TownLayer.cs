namespace Kelvarin.Game;

/// <summary>Draws the generated town that lies under the map.</summary>
public sealed partial class TownLayer : Graphic, IContentValidator
{
    /// <summary>Half the width of a street, with what the blocks' round corners leave open.</summary>
    const float HalfStreet = 22;

    /// <summary>By <see cref="TownBlock"/>.</summary>
    [Stored] Sprite[] _blocks = [];
    [Stored] Sprite _avenue, _bridge, _boat;

    internal MapCamera? Camera { get; set; }

    public IEnumerable<string> Validate()
    {
        int kinds = Enum.GetValues<TownBlock>().Length;
        if (_blocks.Length != kinds) yield return $"_blocks needs a picture for each of the {kinds} kinds of block";
    }

    protected override void Draw(DrawQueue queue, in Matrix4x4 world, Color color)
    {
        if (Camera is null) return;
        var area = RectTransform.Rect;
        var view = new TownView(Camera, area);
        var origin = new Vector2(world.M41, world.M42);
        int first = queue.Vertices.Length;
        foreach (var cell in view) DrawStreets(queue, view, cell.Corner + origin, color.Rgba);
        foreach (var cell in view) DrawRiver(queue, view, cell, cell.Corner + origin);
        foreach (var cell in view) DrawAvenues(queue, view, cell, cell.Corner + origin);
        foreach (var cell in view)
        {
            var block = Town.BlockAt(cell.Column, cell.Row);
            if (block < TownBlock.River) DrawSprite(queue, _blocks[(int)block], cell.Corner + origin, view.Right, view.Down);
        }
        MapShade.Apply(queue.VerticesFrom(first), area with { X = area.X + origin.X, Y = area.Y + origin.Y });
    }

    /// <summary>Draws the streets above and to the left of a cell. The blocks cover the rest of the ground.</summary>
    static void DrawStreets(DrawQueue queue, in TownView view, Vector2 corner, uint color)
    {
        var (right, down) = (view.Right * TownView.Cell, view.Down * TownView.Cell);
        var (halfRight, halfDown) = (view.Right * HalfStreet, view.Down * HalfStreet);
        var quads = queue.Quads(null, null, 2);
        Set(quads, corner - halfRight - halfDown, right, halfDown * 2, default, color);
        Set(quads[4..], corner - halfRight + halfDown, halfRight * 2, down - halfDown * 2, default, color);
    }

    void DrawRiver(DrawQueue queue, in TownView view, in TownCell cell, Vector2 corner)
    {
        var block = Town.BlockAt(cell.Column, cell.Row);
        if (block < TownBlock.River) return;
        DrawSprite(queue, _blocks[(int)block], corner, view.Right, view.Down);
        uint hash = Town.Hash(cell.Column, cell.Row);
        if (block == TownBlock.River && hash % 3 == 0)
            DrawSprite(queue, _boat, corner + view.Right * 50 + view.Down * (60 + hash / 3 % 40), view.Right, view.Down);
    }

    /// <summary>Draws the avenues above and to the left of a cell, and the bridge of the latter.</summary>
    void DrawAvenues(DrawQueue queue, in TownView view, in TownCell cell, Vector2 corner)
    {
        // An avenue's picture has the street in its middle.
        float half = _avenue.NaturalSize.Y / 2;
        if (Town.IsAvenue(cell.Row)) DrawSprite(queue, _avenue, corner - view.Down * half, view.Right, view.Down);
        if (!Town.IsAvenue(cell.Column)) return;
        DrawSprite(queue, _avenue, corner + view.Right * half, view.Down, -view.Right);
        if (!Town.HasBridge(cell.Column, cell.Row)) return;
        var margin = (new Vector2(0, TownView.Cell) - _bridge.NaturalSize) / 2;
        DrawSprite(queue, _bridge, corner + view.Right * margin.X + view.Down * margin.Y, view.Right, view.Down);
    }

    /// <summary>Draws a picture with its upper left corner at a point, along two axes for one unit.</summary>
    static void DrawSprite(DrawQueue queue, Sprite sprite, Vector2 corner, Vector2 right, Vector2 down)
    {
        if (sprite.IsDestroyed) return;
        var (outset, size, uv) = (sprite.Outset, sprite.Size, sprite.Uv);
        var upperLeft = corner - right * outset.X - down * outset.W;
        Set(queue.Quads(sprite.Texture, null, 1), upperLeft, right * size.X, down * size.Y, uv, uint.MaxValue);
    }

    static void Set(Span<Vertex> quad, Vector2 upperLeft, Vector2 width, Vector2 height, Rect uv, uint color)
    {
        Set(ref quad[0], upperLeft + height, new(uv.X, uv.YMax), color);
        Set(ref quad[1], upperLeft, new(uv.X, uv.Y), color);
        Set(ref quad[2], upperLeft + width, new(uv.XMax, uv.Y), color);
        Set(ref quad[3], upperLeft + width + height, new(uv.XMax, uv.YMax), color);
    }

    static void Set(ref Vertex vertex, Vector2 point, Vector2 uv, uint color) =>
        (vertex.Position, vertex.Uv, vertex.Color) = (new(point, 0), uv, color);
}
