using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum GridCorner { UpperLeft, UpperRight, LowerLeft, LowerRight }

public enum GridAxis { Horizontal, Vertical }

public enum GridConstraint
{
    /// <summary>As many columns as fit.</summary>
    Flexible,
    FixedColumnCount,
    FixedRowCount,
}

/// <summary>Arranges children in a grid of equal cells.</summary>
public sealed partial class GridLayoutGroup : LayoutGroup
{
    /// <summary>The corner of the first cell.</summary>
    [Stored] public GridCorner StartCorner { get; set => Change(ref field, value); }

    /// <summary>The axis that is filled first.</summary>
    [Stored] public GridAxis StartAxis { get; set => Change(ref field, value); }

    [Stored] public Vector2 CellSize { get; set => Change(ref field, value); } = new(100);
    [Stored] public Vector2 Spacing { get; set => Change(ref field, value); }
    [Stored] public GridConstraint Constraint { get; set => Change(ref field, value); }
    [Stored] public int ConstraintCount { get; set => Change(ref field, Math.Max(1, value)); } = 2;

    internal override LayoutSize MeasureWidth()
    {
        int count = Count();
        int columns = Constraint switch
        {
            GridConstraint.FixedColumnCount => ConstraintCount,
            GridConstraint.FixedRowCount => Share(count, ConstraintCount),
            _ => (int)MathF.Ceiling(MathF.Sqrt(count)),
        };
        int least = Constraint == GridConstraint.Flexible ? Math.Min(count, 1) : columns;
        return new(Padding.Horizontal + Length(least, CellSize.X, Spacing.X),
            Padding.Horizontal + Length(columns, CellSize.X, Spacing.X), 0);
    }

    internal override LayoutSize MeasureHeight(float width) =>
        LayoutSize.Fixed(Padding.Down + Length(Cells(Count(), width).Rows, CellSize.Y, Spacing.Y));

    internal override void Arrange(Vector2 size)
    {
        int count = Count(), index = 0;
        var (columns, rows) = Cells(count, size.X);
        // Fewer children than cells in a line: the block is as wide as its content.
        int across = StartAxis == GridAxis.Horizontal ? Math.Min(columns, count) : Share(count, rows);
        int down = StartAxis == GridAxis.Horizontal ? rows : Math.Min(rows, count);
        float left = Padding.Left + (size.X - Padding.Horizontal - Length(across, CellSize.X, Spacing.X)) * HorizontalAlignment;
        float top = Padding.Top + (size.Y - Padding.Down - Length(down, CellSize.Y, Spacing.Y)) * VerticalAlignment;
        foreach (var child in Object.ChildSpan)
        {
            if (LayoutChildren(child) is not { } rect) continue;
            var (column, row) = StartAxis == GridAxis.Horizontal ? (index % columns, index / columns) : (index / rows, index % rows);
            if (StartCorner is GridCorner.UpperRight or GridCorner.LowerRight) column = across - 1 - column;
            if (StartCorner is GridCorner.LowerLeft or GridCorner.LowerRight) row = down - 1 - row;
            rect.Place(left + column * (CellSize.X + Spacing.X), top + row * (CellSize.Y + Spacing.Y), CellSize.X, CellSize.Y);
            index++;
        }
    }

    (int Columns, int Rows) Cells(int count, float width)
    {
        switch (Constraint)
        {
            case GridConstraint.FixedColumnCount:
                return (ConstraintCount, Math.Max(1, Share(count, ConstraintCount)));
            case GridConstraint.FixedRowCount:
                return (Math.Max(1, Share(count, ConstraintCount)), ConstraintCount);
            default:
                float step = CellSize.X + Spacing.X;
                int columns = step > 0 ? Math.Max(1, (int)((width - Padding.Horizontal + Spacing.X + 0.01f) / step)) : Math.Max(1, count);
                return (columns, Math.Max(1, Share(count, columns)));
        }
    }

    int Count()
    {
        int count = 0;
        foreach (var child in Object.ChildSpan)
            if (LayoutChildren(child) is not null) count++;
        return count;
    }

    static int Share(int count, int lines) => (count + lines - 1) / lines;
    static float Length(int cells, float size, float gap) => cells <= 0 ? 0 : cells * size + (cells - 1) * gap;
}
