using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Makes the tiles of the <see cref="Tilemap"/> on its object solid, each by its <see cref="Tile.ColliderType"/>. They are merged into
/// outlines, so a body slides along a wall without catching. A <see cref="CompositeCollider2D"/> merges several maps.
/// </summary>
public sealed partial class TilemapCollider2D : Collider2D, IContentValidator
{
    Tilemap? _map;

    /// <summary>Grows each tile's shape by this much on every side, which closes small gaps between tiles.</summary>
    [Stored] public float ExtrusionFactor { get; set => Change(ref field, value); }

    public IEnumerable<string> Validate()
    {
        if (Get<Tilemap>() is null) yield return "it needs a Tilemap on its object";
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        _map = Get<Tilemap>();
        _map?.Changed.Add(Invalidate);
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        _map?.Changed.Remove(Invalidate);
    }

    protected override void AddShapes(ShapeList2D shapes)
    {
        if (_map.Live() is not { } map) return;
        bool joinsRuns = map.Layout is { Layout: CellLayout.Rectangle, CellGap: { X: 0, Y: 0 } };
        foreach (var (cell, content) in map.Cells)
        {
            if (content.Tile.ColliderType == TileCollider.Sprite) AddSprite(shapes, map, cell, content);
            else if (content.Tile.ColliderType != TileCollider.Grid) continue;
            else if (!joinsRuns) AddCells(shapes, map, cell, cell);
            else if (!FillsCell(map, cell with { X = cell.X - 1 })) AddCells(shapes, map, cell, EndOfRun(map, cell));
        }
        if (Composite is null) shapes.Merge();
    }

    static bool FillsCell(Tilemap map, Vector2i cell) => map.GetTile(cell)?.ColliderType == TileCollider.Grid;

    static Vector2i EndOfRun(Tilemap map, Vector2i cell)
    {
        while (FillsCell(map, cell with { X = cell.X + 1 })) cell = cell with { X = cell.X + 1 };
        return cell;
    }

    /// <summary>One shape for a run of neighbours in a row: the left corners of the first and the right corners of the last.</summary>
    void AddCells(ShapeList2D shapes, Tilemap map, Vector2i first, Vector2i last)
    {
        var outline = map.Layout.Outline;
        Span<Vector2> points = stackalloc Vector2[outline.Length];
        for (int i = 0; i < points.Length; i++) points[i] = map.LocalPoint(outline[i].X < 0.5f ? first : last, outline[i]).AsVector2();
        shapes.AddInflated(points, ExtrusionFactor);
    }

    void AddSprite(ShapeList2D shapes, Tilemap map, Vector2i cell, TileCell content)
    {
        if (content.Tile.SpriteAt(0) is not { } sprite) return;
        var min = sprite.WorldArea.Min + new Vector2(sprite.Outset.X, sprite.Outset.Y) / sprite.Unit;
        var max = min + sprite.WorldSize;
        Vector2 Corner(float x, float y) => map.LocalSpritePoint(cell, content, new(x, y)).AsVector2();
        shapes.AddInflated([Corner(min.X, min.Y), Corner(max.X, min.Y), Corner(max.X, max.Y), Corner(min.X, max.Y)], ExtrusionFactor);
    }
}
