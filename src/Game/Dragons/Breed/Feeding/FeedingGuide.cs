namespace Kelvarin.Game;

/// <summary>
/// Asks for the guide of the first feeding, as long as the food for it is there. Without it, the player has fed a dragon before.
/// </summary>
public sealed partial class FeedingGuide : Component
{
    [Stored] int _foodId, _count;

    protected override async void OnEnable()
    {
        if (Player.Instance is not { Guides: var done } player || done[GuideNameEnum.BreedGuide]) return;
        await player.Food.GetFoodInfoAsync().While(this);
        if (player.Food.GetCount(_foodId) >= _count) GuideManager.CheckGuide([GuideNameEnum.BreedGuide]);
        else for (var guide = GuideNameEnum.CanBreedGuide; guide <= GuideNameEnum.BreedGuide; guide++) done[guide] = true;
    }
}
