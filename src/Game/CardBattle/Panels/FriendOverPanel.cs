using NetMsg.Card;

namespace Kelvarin.Game;

/// <summary>The end of a match between friends, which earns nothing.</summary>
public sealed partial class FriendOverPanel : BattleOverPanel
{
    public override void Display(BattleResult result)
    {
        base.Display(result);
        PlayResult(_normal, result);
    }
}
