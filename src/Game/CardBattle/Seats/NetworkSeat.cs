using Auxiliary.Utils;
using MatchType = Kelvarin.Rules.MatchType;

namespace Kelvarin.Game;

/// <summary>The seat of a normal, ranked or friend match between players. The matches differ only in their end panels.</summary>
public sealed class NetworkSeat(MatchType matchType, BattleInitData setup, MessageListener listener)
    : BattleSeat(host => new PvPAgent(setup, host, listener))
{
    protected override BattleOverPanel GetOverPanel(BoardRenderer board) => matchType switch
    {
        MatchType.Rank => board.RankOverAnim,
        MatchType.Friend => board.FriendOverAnim,
        _ => board.SportOverAnim,
    };
}
