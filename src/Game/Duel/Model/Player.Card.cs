using Logics.Players;

namespace Kelvarin.Game;

partial class Player
{
    public Card Card { get; } = new();
}
