namespace Kelvarin.Game;

/// <summary>A placeholder for the panel that shows a tutorial quest's reward cards, with the member that the battle calls.</summary>
public sealed partial class TutoRewardPanel : Widget
{
    /// <param name="pick">Lets the player choose the reward.</param>
    public void Display(int quest, bool pick) => Show();
}
