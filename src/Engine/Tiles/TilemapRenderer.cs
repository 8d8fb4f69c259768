using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>The corner of the map whose tiles are drawn first. With "Top", a tall tile covers the row behind it.</summary>
public enum TileSortOrder { TopLeft, TopRight, BottomLeft, BottomRight }

public enum TileRenderMode
{
    /// <summary>The map takes one place in the draw order.</summary>
    Chunk,

    /// <summary>Each row is sorted among sprites by its tile anchor, so that figures can stand behind a wall and before it.</summary>
    Individual,
}

/// <summary>Draws the <see cref="Tilemap"/> on its object. Tiles whose sprites share an atlas take one draw call.</summary>
public sealed partial class TilemapRenderer : Renderer, IContentValidator
{
    readonly TileBatch _batch = new();
    readonly List<TileRowRenderer> _rows = [];
    (Tilemap? Map, int Version, TileSortOrder Order, TileRenderMode Mode, int ChunkSize) _built;

    [Stored] public TileSortOrder SortOrder { get; set; }
    [Stored] public TileRenderMode Mode { get; set; }

    /// <summary>This many neighbours in a row are culled together. Their bounds always include sprites that overhang.</summary>
    [Stored] public int ChunkSize { get; set; } = 16;

    public override Bounds Bounds
    {
        get
        {
            if (Mode == TileRenderMode.Chunk) Rebuild();
            return _batch.BoundsOf(0, _batch.Chunks.Count).Transform(Transform.ToWorld);
        }
    }

    public IEnumerable<string> Validate()
    {
        if (Get<Tilemap>() is null) yield return "it needs a Tilemap on its object";
    }

    protected internal override void Draw(DrawQueue queue, Material? material)
    {
        if (Mode == TileRenderMode.Chunk) DrawChunks(queue, material, 0, _batch.Chunks.Count);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        UpdateRows();
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        foreach (var row in _rows) row.IsEnabled = false;
    }

    protected override void OnDestroy() => DestroyRows();

    protected override void OnLateFrame() => UpdateRows();

    /// <summary>Rows are objects, which can't be made while a camera is drawing.</summary>
    void UpdateRows()
    {
        Rebuild();
        foreach (var row in _rows)
        {
            (row.IsEnabled, row.Object.Layer, row.SortingOrder, row.Material) = (true, Object.Layer, SortingOrder, Material);
            row.MaskInteraction = MaskInteraction;
            if (row.SortingLayer != SortingLayer) row.SortingLayer = SortingLayer;
        }
    }

    internal Bounds BoundsOf(int firstChunk, int count) => _batch.BoundsOf(firstChunk, count).Transform(Transform.ToWorld);

    internal void DrawChunks(DrawQueue queue, Material? material, int firstChunk, int count)
    {
        if (_built.Map.Live() is { IsEnabled: true } map) _batch.Draw(queue, material, map, firstChunk, count);
    }

    void Rebuild()
    {
        var map = Get<Tilemap>();
        var wanted = (map, map?.Version ?? 0, SortOrder, Mode, ChunkSize);
        if (wanted == _built) return;
        _built = wanted;
        _batch.Build(map, SortOrder, Math.Max(ChunkSize, 1));
        DestroyRows();
        if (Mode != TileRenderMode.Individual) return;
        for (int i = 0; i < _batch.Chunks.Count; i++)
        {
            var row = new SceneObject("tiles", Object) { IsTransient = true };
            row.Transform.LocalPosition = _batch.Chunks[i].Anchor;
            _rows.Add((TileRowRenderer)row.Add(new TileRowRenderer { Owner = this, Chunk = i }));
        }
    }

    void DestroyRows()
    {
        foreach (var row in _rows) row.Object.Destroy();
        _rows.Clear();
    }
}

/// <summary>Stands for one chunk of a tile map in the camera's draw order.</summary>
sealed class TileRowRenderer : Renderer
{
    public TilemapRenderer Owner { get; init; } = null!;
    public int Chunk { get; init; }

    public override Bounds Bounds => Owner.BoundsOf(Chunk, 1);

    protected internal override void Draw(DrawQueue queue, Material? material) => Owner.DrawChunks(queue, material, Chunk, 1);
}
