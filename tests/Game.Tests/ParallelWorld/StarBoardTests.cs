using Kelvarin.Game;

namespace Kelvarin.Tests;

public sealed class StarBoardTests
{
    sealed record Piece(char Color)
    {
        public (int I, int J) Cell { get; set; }
    }

    /// <param name="rows">From the top down, as on the screen; a dot is an empty cell. What is missing is empty.</param>
    static StarBoard<Piece> Board(string rows)
    {
        var board = new StarBoard<Piece>(piece => piece.Color, (piece, i, j) => piece.Cell = (i, j));
        foreach (var (i, row) in rows.Split('/').Reverse().Index())
            foreach (var (j, color) in row.Index())
                if (color != '.') board[i, j] = new(color) { Cell = (i, j) };
        return board;
    }

    static string Show(StarBoard<Piece> board) => string.Join('/',
        from i in Enumerable.Range(0, 10).Reverse()
        let row = string.Concat(Enumerable.Range(0, 10).Select(j => board[i, j]?.Color ?? '.')).TrimEnd('.')
        where row != ""
        select row);

    [Theory]
    [InlineData("r.b/...", "rb")]
    [InlineData("a.c/.b./d.e", "a.c/dbe")]
    [InlineData("a/./b/./c", "a/b/c")]
    [InlineData("..a...b/......c", ".b/ac")]
    [InlineData(".........a/b", "ba")]
    public void Pieces_fall_and_empty_columns_close(string before, string after)
    {
        var board = Board(before);
        board.AdjustMatrix();
        Assert.Equal(after, Show(board));
        for (int i = 0; i < 10; i++)
            for (int j = 0; j < 10; j++)
                if (board[i, j] is { } piece) Assert.Equal((i, j), piece.Cell);
    }

    [Theory]
    [InlineData("rrb/brb/rbr", 2, 0, 3)]
    [InlineData("rrb/brb/rbr", 0, 0, 1)]
    [InlineData("rrrr/r..r/rrrr", 1, 0, 10)]
    public void A_group_spreads_over_sides_but_not_corners(string rows, int i, int j, int size) =>
        Assert.Equal(size, Board(rows).GetSelectedStars(i, j).Count);

    [Theory]
    [InlineData("rb/br", 4)]
    [InlineData("rb/bb", null)]
    [InlineData("", 0)]
    public void It_is_over_when_no_two_touch(string rows, int? left)
    {
        List<Piece> pieces = [];
        Assert.Equal(left is not null, Board(rows).IsOver(pieces));
        if (left is not null) Assert.Equal(left, pieces.Count);
    }
}
