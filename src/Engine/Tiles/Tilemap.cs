using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>The plane that a map's sprites lie in: the axes that their x and y point along.</summary>
public enum TileOrientation { XY, XZ, YX, YZ, ZX, ZY, Custom }

/// <summary>
/// Tiles in the cells of a <see cref="Grid"/>, written as rows of letters with a legend. <see cref="TilemapRenderer"/> draws them and
/// <see cref="TilemapCollider2D"/> makes them solid. A copy of the object starts from the rows again. See docs/tiles.md.
/// </summary>
public sealed partial class Tilemap : Component, IDrawsGizmos
{
    /// <summary>The letter of an empty cell, unless the legend gives it a tile.</summary>
    public const char Empty = '.';

    readonly Dictionary<Vector2i, TileCell> _cells = [];
    bool _areRowsRead;
    GridLayout? _layout;

    [Stored]
    public Tile[] Legend
    {
        get;
        set => Reload(ref field, value);
    } = [];

    /// <summary>One line for each row, the top row first. Blanks and empty lines don't count.</summary>
    [Stored]
    public string Rows
    {
        get;
        set => Reload(ref field, value);
    } = "";

    /// <summary>The cell of the first letter of the last row. When left out, the rows are centred on the object.</summary>
    [Stored]
    public Vector2i? Origin
    {
        get;
        set => Reload(ref field, value);
    }

    /// <summary>Where in its cell a sprite's pivot lies, as a share of the cell.</summary>
    [Stored]
    public Vector2 TileAnchor
    {
        get;
        set => Change(ref field, value);
    } = new(0.5f);

    /// <summary>Tints all tiles.</summary>
    [Stored] public Color Color { get; set; } = Color.White;

    /// <summary>Frames a second of tiles with <see cref="Tile.Frames"/>.</summary>
    [Stored] public float AnimationFrameRate { get; set; } = 1;

    [Stored]
    public TileOrientation Orientation
    {
        get;
        set => Change(ref field, value);
    }

    /// <summary>The rotation of every sprite for <see cref="TileOrientation.Custom"/>.</summary>
    [Stored]
    public Quaternion CustomOrientation
    {
        get;
        set => Change(ref field, value);
    } = Quaternion.Identity;

    /// <summary>Raised when cells or their layout have changed.</summary>
    public Signal Changed { get; } = new();

    /// <summary>Columns and lines of <see cref="Rows"/>.</summary>
    public Vector2i Size
    {
        get
        {
            ReadRows();
            return field;
        }
        private set;
    }

    /// <summary>That of the nearest enabled grid on or above its object.</summary>
    public GridLayout Layout => _layout ??= Object.GetInParents<Grid>() is { IsEnabled: true } grid ? grid.Layout : GridLayout.Default;

    /// <summary>From the plane of a sprite to the object's space.</summary>
    public Matrix4x4 OrientationMatrix => Orientation switch
    {
        TileOrientation.Custom => Matrix4x4.CreateFromQuaternion(CustomOrientation),
        // The planes are declared in the same order as the swizzles.
        _ => (GridLayout.Default with { Swizzle = (CellSwizzle)Orientation }).SwizzleMatrix,
    };

    /// <summary>Rises whenever <see cref="Changed"/> is due.</summary>
    internal int Version { get; private set; }

    internal Dictionary<Vector2i, TileCell> Cells
    {
        get
        {
            ReadRows();
            return _cells;
        }
    }

    /// <summary>What moves the middle of the rows onto the object, in the plane of the cells.</summary>
    Vector2 Centering =>
        Origin is null ? -(Layout.PointIn(default, default) + Layout.PointIn(new(Size.X - 1, Size.Y - 1), Vector2.One)) / 2 : default;

    /// <summary>The lines of a text of rows, without blanks; an empty line is an empty string.</summary>
    public static IEnumerable<string> SplitRows(string rows) =>
        rows.Split('\n').Select(line => string.Concat(line.Where(c => !char.IsWhiteSpace(c))));

    /// <summary>The tile of the legend with that letter, or null.</summary>
    public Tile? FindTile(char letter) => Array.Find(Legend, tile => tile.Letter is [var own] && own == letter);

    public Tile? GetTile(Vector2i cell) => Cells.TryGetValue(cell, out var found) ? found.Tile : null;

    /// <summary>Puts a tile into any cell, also outside the rows; null empties the cell.</summary>
    public void SetTile(Vector2i cell, Tile? tile)
    {
        if (GetTile(cell) == tile) return;
        Put(cell, tile);
        NotifyChanged();
    }

    /// <summary>Gives one cell a colour in place of its tile's.</summary>
    public void SetColor(Vector2i cell, Color color)
    {
        if (!Cells.TryGetValue(cell, out var found) || (found.Tile.Flags & TileFlags.LockColor) != 0) return;
        _cells[cell] = found with { Color = color };
        // Colliders needn't hear of it.
        Version++;
    }

    /// <summary>Gives one cell a transform in place of its tile's.</summary>
    public void SetTransform(Vector2i cell, Matrix3x2 transform)
    {
        if (!Cells.TryGetValue(cell, out var found) || (found.Tile.Flags & TileFlags.LockTransform) != 0) return;
        _cells[cell] = found with { Transform = transform };
        NotifyChanged();
    }

    /// <summary>The copy of <see cref="Tile.Object"/> that stands in a cell.</summary>
    public SceneObject? GetObject(Vector2i cell) => Cells.TryGetValue(cell, out var found) ? found.Object.Live() : null;

    /// <summary>The middle of a cell.</summary>
    public Vector3 CellToWorld(Vector2i cell) => Transform.ToWorldPoint(LocalPoint(cell, new(0.5f)));

    public Vector2i WorldToCell(Vector3 point)
    {
        var inPlane = Vector3.Transform(Transform.ToLocalPoint(point), Matrix4x4.Transpose(Layout.SwizzleMatrix));
        return Layout.CellAt(inPlane.AsVector2() - Centering);
    }

    public void DrawGizmos(Gizmos gizmos)
    {
        gizmos.Color = new(1, 1, 1, 0.14f);
        gizmos.Matrix = Transform.ToWorld;
        var outline = Layout.Outline;
        foreach (var cell in Cells.Keys)
            for (int i = 0; i < outline.Length; i++)
                gizmos.Line(LocalPoint(cell, outline[i]), LocalPoint(cell, outline[(i + 1) % outline.Length]));
    }

    protected override void OnEnable() => RefreshLayout();

    protected override void OnWake()
    {
        // Cells that were read before, for a collider or by code, still lack their objects.
        if (!_areRowsRead) ReadRows();
        else foreach (var cell in _cells.Keys.ToList()) SpawnObject(cell);
    }

    protected override void OnDestroy() => Clear();

    /// <summary>A point of a cell in the object's space; see <see cref="GridLayout.PointIn"/>.</summary>
    public Vector3 LocalPoint(Vector2i cell, Vector2 share) =>
        Vector3.Transform(new Vector3(Layout.PointIn(cell, share) + Centering, 0), Layout.SwizzleMatrix);

    /// <summary>A point of a cell's sprite, measured from its pivot, in the object's space.</summary>
    internal Vector3 LocalSpritePoint(Vector2i cell, in TileCell content, Vector2 point)
    {
        var offset = Vector3.Transform(new Vector3(Vector2.Transform(point, content.Transform), 0), OrientationMatrix);
        // A corner that all but meets one of the cell takes that one's very numbers. Neighbours then share it, and no crack can open.
        var inPlane = Vector3.Transform(offset, Matrix4x4.Transpose(Layout.SwizzleMatrix));
        var share = TileAnchor + inPlane.AsVector2() / Layout.CellSize;
        var rounded = Vector2.Round(share);
        bool isOnCorner = Math.Abs(inPlane.Z) < 1e-4f && Vector2.Distance(share, rounded) < 0.01f;
        return isOnCorner ? LocalPoint(cell, rounded) : LocalPoint(cell, TileAnchor) + offset;
    }

    internal void RefreshLayout()
    {
        var before = _layout;
        _layout = null;
        if (before is null || before == Layout) return;
        PlaceObjects();
        NotifyChanged();
    }

    void ReadRows()
    {
        if (_areRowsRead) return;
        _areRowsRead = true;
        Clear();
        string[] rows = [.. SplitRows(Rows).Where(row => row != "").Reverse()];
        Size = new(rows.Select(row => row.Length).DefaultIfEmpty().Max(), rows.Length);
        var (left, bottom) = Origin ?? default;
        for (int y = 0; y < rows.Length; y++)
            for (int x = 0; x < rows[y].Length; x++)
                Put(new(left + x, bottom + y), FindTile(rows[y][x]));
    }

    void Put(Vector2i cell, Tile? tile)
    {
        if (_cells.Remove(cell, out var old)) old.Object.Live()?.Destroy();
        if (tile is null) return;
        _cells[cell] = new TileCell(tile, tile.Color, tile.Transform, null);
        if (IsAwake) SpawnObject(cell);
    }

    void SpawnObject(Vector2i cell)
    {
        if (!_cells.TryGetValue(cell, out var content) || content.Object is not null) return;
        if (content.Tile.Object.Live() is not { } template) return;
        // Made under an inactive parent, so that it stands in its cell when it wakes.
        var holder = new SceneObject("tile", Object, active: false);
        var copy = template.Copy(holder);
        (copy.IsTransient, copy.IsActive) = (true, true);
        copy.Transform.LocalPosition = LocalPoint(cell, TileAnchor);
        _cells[cell] = content with { Object = copy };
        copy.SetParent(Object);
        holder.Destroy();
    }

    void PlaceObjects()
    {
        foreach (var (cell, content) in _cells) content.Object.Live()?.Transform.LocalPosition = LocalPoint(cell, TileAnchor);
    }

    void Clear()
    {
        var objects = _cells.Values.Select(content => content.Object).ToList();
        _cells.Clear();
        foreach (var placed in objects) placed.Live()?.Destroy();
    }

    void Reload<T>(ref T member, T value)
    {
        member = value;
        _areRowsRead = false;
        if (IsAwake) ReadRows();
        NotifyChanged();
    }

    void Change<T>(ref T member, T value)
    {
        member = value;
        if (IsAwake) PlaceObjects();
        NotifyChanged();
    }

    void NotifyChanged()
    {
        Version++;
        Changed.Invoke();
    }
}

/// <summary>What one cell holds: its tile, with the colour and transform that it has there, and the object placed for it.</summary>
readonly record struct TileCell(Tile Tile, Color Color, Matrix3x2 Transform, SceneObject? Object);
