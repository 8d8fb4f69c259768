using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum CellLayout
{
    Rectangle,

    /// <summary>Pointed at the top; odd rows are shifted right by half a cell.</summary>
    Hexagon,

    /// <summary>Diamonds: x runs to the upper right, y to the upper left.</summary>
    Isometric,
}

/// <summary>Which axes of the object the grid's x, y and z lie along.</summary>
public enum CellSwizzle { XYZ, XZY, YXZ, YZX, ZXY, ZYX }

/// <summary>The size and arrangement of cells, as a value. Its points are in the plane of the cells, before any swizzle.</summary>
public readonly record struct GridLayout(Vector2 CellSize, Vector2 CellGap, CellLayout Layout, CellSwizzle Swizzle)
{
    /// <summary>Squares of one unit: what a tile map without a <see cref="Grid"/> uses.</summary>
    public static GridLayout Default => new(Vector2.One, Vector2.Zero, CellLayout.Rectangle, CellSwizzle.XYZ);

    /// <summary>From the plane of the cells to the object's space.</summary>
    public Matrix4x4 SwizzleMatrix => Swizzle switch
    {
        CellSwizzle.XZY => Axes(Vector3.UnitX, Vector3.UnitZ, Vector3.UnitY),
        CellSwizzle.YXZ => Axes(Vector3.UnitY, Vector3.UnitX, Vector3.UnitZ),
        CellSwizzle.YZX => Axes(Vector3.UnitY, Vector3.UnitZ, Vector3.UnitX),
        CellSwizzle.ZXY => Axes(Vector3.UnitZ, Vector3.UnitX, Vector3.UnitY),
        CellSwizzle.ZYX => Axes(Vector3.UnitZ, Vector3.UnitY, Vector3.UnitX),
        _ => Matrix4x4.Identity,
    };

    /// <summary>The corners of a cell, counter-clockwise, as shares of its box.</summary>
    public ReadOnlySpan<Vector2> Outline => Layout switch
    {
        CellLayout.Hexagon => HexagonOutline,
        CellLayout.Isometric => DiamondOutline,
        _ => RectangleOutline,
    };

    static readonly Vector2[] RectangleOutline = [new(0, 0), new(1, 0), new(1, 1), new(0, 1)];
    static readonly Vector2[] DiamondOutline = [new(0.5f, 0), new(1, 0.5f), new(0.5f, 1), new(0, 0.5f)];
    static readonly Vector2[] HexagonOutline = [new(0.5f, 0), new(1, 0.25f), new(1, 0.75f), new(0.5f, 1), new(0, 0.75f), new(0, 0.25f)];

    /// <summary>
    /// A point of a cell, given as a share of the box around it: 0,0 is the lower left. Without gaps, neighbours get exactly the same
    /// numbers for a corner that they share.
    /// </summary>
    public Vector2 PointIn(Vector2i cell, Vector2 share)
    {
        var corner = Layout switch
        {
            CellLayout.Hexagon => new Vector2(cell.X + (cell.Y & 1) * 0.5f, cell.Y * 0.75f),
            CellLayout.Isometric => new Vector2(cell.X - cell.Y - 1, cell.X + cell.Y) / 2,
            _ => new Vector2(cell.X, cell.Y),
        };
        return (corner + share) * CellSize + corner * CellGap;
    }

    /// <summary>The cell under a point.</summary>
    public Vector2i CellAt(Vector2 point)
    {
        var at = point / Vector2.Max(CellSize + CellGap, new(1e-6f));
        if (Layout == CellLayout.Rectangle) return Floor(at);
        if (Layout == CellLayout.Isometric) return Floor(new(at.Y + at.X, at.Y - at.X));

        // In the lowest quarter of a row of hexagons, the row below reaches up between them.
        int row = (int)MathF.Floor(at.Y / 0.75f);
        float x = at.X - (row & 1) * 0.5f;
        if (at.Y - row * 0.75f < Math.Abs(x - MathF.Floor(x) - 0.5f) / 2) row--;
        return Floor(new(at.X - (row & 1) * 0.5f, row));
    }

    static Vector2i Floor(Vector2 point) => new((int)MathF.Floor(point.X), (int)MathF.Floor(point.Y));

    static Matrix4x4 Axes(Vector3 x, Vector3 y, Vector3 z) => new(x.X, x.Y, x.Z, 0, y.X, y.Y, y.Z, 0, z.X, z.Y, z.Z, 0, 0, 0, 0, 1);
}

/// <summary>Lays out the cells of the tile maps on its object and below it.</summary>
public sealed partial class Grid : Component
{
    GridLayout _layout = GridLayout.Default;

    /// <summary>In world units.</summary>
    [Stored]
    public Vector2 CellSize
    {
        get => _layout.CellSize;
        set => Layout = _layout with { CellSize = value };
    }

    /// <summary>The room between neighbouring cells.</summary>
    [Stored]
    public Vector2 CellGap
    {
        get => _layout.CellGap;
        set => Layout = _layout with { CellGap = value };
    }

    [Stored]
    public CellLayout CellLayout
    {
        get => _layout.Layout;
        set => Layout = _layout with { Layout = value };
    }

    [Stored]
    public CellSwizzle CellSwizzle
    {
        get => _layout.Swizzle;
        set => Layout = _layout with { Swizzle = value };
    }

    public GridLayout Layout
    {
        get => _layout;
        set
        {
            _layout = value;
            if (IsAwake) NotifyMaps();
        }
    }

    protected override void OnEnable() => NotifyMaps();
    protected override void OnDisable() => NotifyMaps();

    void NotifyMaps()
    {
        foreach (var map in Object.GetAllInChildren<Tilemap>()) map.RefreshLayout();
    }
}
