using NetMsg.Player;

namespace Kelvarin.Game;

/// <summary>What is given, without the amount.</summary>
/// <param name="Args">The item's row first, for types that have a table.</param>
public readonly record struct Reward(RewardType Type, int[] Args);
