namespace Kelvarin.Game;

/// <summary>
/// Asks for the guide of the first feeding, as long as the food for it is there. Without it, the player has fed a dragon before.
/// </summary>
public sealed partial class FeedingGuide : Component
{
    /// <summary>Steps of <see cref="BreedGuidePanel"/>.</summary>
    const int LookAtDragon = 11, GoHome = 12, NoHint = -1;

    const float HintSeconds = 6;

    [Stored] int _foodId, _count;
    [Stored] FoodPanel _foodPanel;
    [Stored] BreedGuidePanel _hints;

    protected override async void OnEnable()
    {
        if (Player.Instance is not { Guides: var done } player || done[GuideNameEnum.BreedGuide]) return;
        await player.Food.GetFoodInfoAsync().While(this);
        if (player.Food.GetCount(_foodId) >= _count)
        {
            GuideManager.CheckGuide([GuideNameEnum.BreedGuide]);
            if (GuideManager.IsGraphRunning) Run(ShowWayBack(done));
            else Run(SkipOnceFed(player));
        }
        else SkipGuides(done);
    }

    /// <summary>Who feeds the dragon before the guides ask for it isn't told later that it is hungry.</summary>
    IEnumerator<Wait> SkipOnceFed(Player player)
    {
        while (player.Food.GetCount(_foodId) >= _count) yield return Wait.Frame;
        SkipGuides(player.Guides);
    }

    static void SkipGuides(Player.Guide done)
    {
        for (var guide = GuideNameEnum.CanBreedGuide; guide <= GuideNameEnum.BreedGuide; guide++) done[guide] = true;
    }

    /// <summary>The guide leaves the player at the shelves, two steps from the phone.</summary>
    IEnumerator<Wait> ShowWayBack(Player.Guide done)
    {
        while (GuideManager.IsGraphRunning) yield return Wait.Frame;
        if (!done[GuideNameEnum.BreedGuide]) yield break;
        _hints.Display(LookAtDragon);
        while (_foodPanel.IsVisible) yield return Wait.Frame;
        _hints.Display(GoHome);
        yield return Wait.Seconds(HintSeconds);
        _hints.Display(NoHint);
    }
}
