namespace Kelvarin.Game;

/// <summary>Picks a row of the board as a skill's target.</summary>
public sealed partial class RowButton : Button
{
    /// <summary>The row of the whole board, 0 to 3.</summary>
    [Stored] public int Row;
}
