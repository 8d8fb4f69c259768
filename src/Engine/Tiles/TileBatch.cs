using System.Numerics;
using System.Runtime.InteropServices;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>The quads of a tile map in its object's space and in draw order, kept until the map changes.</summary>
sealed class TileBatch
{
    readonly List<Quad> _quads = [];
    readonly List<Chunk> _chunks = [];
    Bounds _bounds;

    /// <summary>Neighbouring quads of one row. <paramref name="Anchor"/> is the tile anchor of the first.</summary>
    public readonly record struct Chunk(int FirstQuad, int Count, Bounds Bounds, Vector3 Anchor);

    readonly record struct Quad(Tile Tile, Color Color, Vector3 LowerLeft, Vector3 UpperLeft, Vector3 UpperRight, Vector3 LowerRight);

    public IReadOnlyList<Chunk> Chunks => _chunks;

    /// <summary>The bounds of one chunk, or else of all.</summary>
    public Bounds BoundsOf(int firstChunk, int count) => count == 1 && firstChunk < _chunks.Count ? _chunks[firstChunk].Bounds : _bounds;

    public void Build(Tilemap? map, TileSortOrder order, int chunkSize)
    {
        _quads.Clear();
        _chunks.Clear();
        _bounds = default;
        if (map is null) return;
        float rowSign = order is TileSortOrder.TopLeft or TileSortOrder.TopRight ? -1 : 1;
        float columnSign = order is TileSortOrder.TopLeft or TileSortOrder.BottomLeft ? 1 : -1;
        var rows =
            from cell in map.Cells
            where cell.Value.Tile.SpriteAt(0) is not null
            let point = map.Layout.PointIn(cell.Key, default)
            orderby point.Y * rowSign, point.X * columnSign
            group cell by point.Y;
        foreach (var cells in rows.SelectMany(row => row.Chunk(chunkSize))) AddChunk(map, cells);
        if (_chunks.Count > 0) _bounds = Around(_chunks.SelectMany(chunk => (Vector3[])[chunk.Bounds.Min, chunk.Bounds.Max]));
    }

    public void Draw(DrawQueue queue, Material? material, Tilemap map, int firstChunk, int count)
    {
        var toWorld = map.Transform.ToWorld;
        var toClip = toWorld * queue.View.Projection;
        int frame = (int)Math.Abs(map.World.Clock.Time * map.AnimationFrameRate % int.MaxValue);
        foreach (ref readonly var chunk in CollectionsMarshal.AsSpan(_chunks).Slice(firstChunk, count))
        {
            if (!Camera.Sees(chunk.Bounds, toClip)) continue;
            foreach (ref readonly var quad in CollectionsMarshal.AsSpan(_quads).Slice(chunk.FirstQuad, chunk.Count))
            {
                if (quad.Tile.SpriteAt(frame) is not { IsDestroyed: false, Texture.IsDestroyed: false } sprite) continue;
                var (uv, color) = (sprite.Uv, (quad.Color * map.Color).Rgba);
                var vertices = queue.Quads(sprite.Texture, material, 1);
                Set(ref vertices[0], Vector3.Transform(quad.LowerLeft, toWorld), new(uv.X, uv.YMax), color);
                Set(ref vertices[1], Vector3.Transform(quad.UpperLeft, toWorld), new(uv.X, uv.Y), color);
                Set(ref vertices[2], Vector3.Transform(quad.UpperRight, toWorld), new(uv.XMax, uv.Y), color);
                Set(ref vertices[3], Vector3.Transform(quad.LowerRight, toWorld), new(uv.XMax, uv.YMax), color);
            }
        }
    }

    void AddChunk(Tilemap map, KeyValuePair<Vector2i, TileCell>[] cells)
    {
        int first = _quads.Count;
        foreach (var (cell, content) in cells)
        {
            var area = content.Tile.SpriteAt(0)!.WorldArea;
            Vector3 Corner(float x, float y) => map.LocalSpritePoint(cell, content, new(x, y));
            _quads.Add(new Quad(content.Tile, content.Color,
                Corner(area.X, area.Y), Corner(area.X, area.YMax), Corner(area.XMax, area.YMax), Corner(area.XMax, area.Y)));
        }
        var corners = _quads[first..].SelectMany(quad => (Vector3[])[quad.LowerLeft, quad.UpperLeft, quad.UpperRight, quad.LowerRight]);
        _chunks.Add(new Chunk(first, cells.Length, Around(corners), map.LocalPoint(cells[0].Key, map.TileAnchor)));
    }

    static Bounds Around(IEnumerable<Vector3> points) => Bounds.FromMinMax(points.Aggregate(Vector3.Min), points.Aggregate(Vector3.Max));

    static void Set(ref Vertex vertex, Vector3 position, Vector2 uv, uint color) =>
        (vertex.Position, vertex.Uv, vertex.Color) = (position, uv, color);
}
