namespace Kelvarin.Game;

/// <summary>Asks for guides whenever its object is shown.</summary>
public sealed partial class CheckDialogueGuide : Component
{
    [Stored] public List<GuideNameEnum> GuideNames = [];

    protected override void OnEnable()
    {
        if (Player.Instance is not { IsInitialized: true, Guides: var done }) return;
        if (GuideNames.Contains(GuideNameEnum.EnterMap) && !done[GuideNameEnum.EnterMap] && done[GuideNameEnum.FirstWin])
        {
            // A player who has won a fight knows the map.
            done[GuideNameEnum.ClickMap] = true;
            done[GuideNameEnum.EnterMap] = true;
            return;
        }
        GuideManager.CheckGuide(GuideNames);
    }
}
