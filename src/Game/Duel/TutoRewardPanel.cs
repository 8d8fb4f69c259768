namespace Kelvarin.Game;

/// <summary>Placeholder for the panel that shows the reward cards of a tutorial quest.</summary>
public sealed partial class TutoRewardPanel : Widget
{
    /// <param name="isReward">The player picks one of the cards, and the panel then returns to the duel app.</param>
    public void Display(int questId, bool isReward) => BattleOverPanel.LeaveBattle();
}
