namespace Kelvarin.Game;

/// <summary>The star game's board: finds groups, lets stars fall and closes empty columns. Knows cells only, not their motion.</summary>
/// <typeparam name="T">The pieces; null is an empty cell.</typeparam>
public sealed class StarBoard<T>(Func<T, int> colorOf, Action<T, int, int> onMoved) where T : class
{
    const int RowNum = PopStarCfg.RowNum, ColNum = PopStarCfg.ColNum;

    /// <summary>The neighbours of a cell, in the order in which a group spreads.</summary>
    static readonly (int I, int J)[] _neighbours = [(1, 0), (-1, 0), (0, -1), (0, 1)];

    readonly T?[,] _cells = new T?[RowNum, ColNum];

    /// <summary>Row 0 is the bottom, column 0 the left.</summary>
    public T? this[int i, int j]
    {
        get => _cells[i, j];
        set => _cells[i, j] = value;
    }

    public void Clear() => Array.Clear(_cells);

    /// <summary>Returns the cells of the piece's group from the piece outwards; only its own if it touches none of its colour.</summary>
    public List<(int I, int J)> GetSelectedStars(int i, int j)
    {
        List<(int, int)> group = [];
        var pending = new Queue<(int I, int J)>([(i, j)]);
        while (pending.TryDequeue(out var cell))
        {
            if (group.Contains(cell)) continue;
            foreach (var next in SameNeighbours(cell.I, cell.J))
                if (!group.Contains(next)) pending.Enqueue(next);
            group.Add(cell);
        }
        return group;
    }

    IEnumerable<(int I, int J)> SameNeighbours(int i, int j)
    {
        int color = colorOf(_cells[i, j]!);
        foreach (var (di, dj) in _neighbours)
        {
            var (ni, nj) = (i + di, j + dj);
            if (ni is >= 0 and < RowNum && nj is >= 0 and < ColNum && _cells[ni, nj] is { } other && colorOf(other) == color)
                yield return (ni, nj);
        }
    }

    /// <summary>Returns true if no group is left, with the remaining pieces row by row.</summary>
    public bool IsOver(List<T> left)
    {
        left.Clear();
        for (int i = 0; i < RowNum; i++)
        {
            for (int j = 0; j < ColNum; j++)
            {
                if (_cells[i, j] is not { } piece) continue;
                if (SameNeighbours(i, j).Any()) return false;
                left.Add(piece);
            }
        }
        return true;
    }

    /// <summary>Lets the pieces fall, and then closes empty columns to the left.</summary>
    public void AdjustMatrix()
    {
        for (int j = 0; j < ColNum; j++)
        {
            int free = 0;
            for (int i = 0; i < RowNum; i++)
                if (_cells[i, j] is not null) Move(i, j, free++, j);
        }

        int column = 0;
        for (int j = 0; j < ColNum; j++)
        {
            if (_cells[0, j] is null) continue;
            for (int i = 0; i < RowNum; i++) Move(i, j, i, column);
            column++;
        }
    }

    void Move(int fromI, int fromJ, int toI, int toJ)
    {
        if ((fromI, fromJ) == (toI, toJ) || _cells[fromI, fromJ] is not { } piece) return;
        (_cells[fromI, fromJ], _cells[toI, toJ]) = (null, piece);
        onMoved(piece, toI, toJ);
    }
}
