using Kelvarin.Engine;
using Kelvarin.Game;

namespace Kelvarin.Desktop.Tests;

public sealed class DeckTests
{
    [Fact]
    public void Clicks_that_come_before_the_deck_is_there_wait_for_it_and_start_one_match()
    {
        using var phone = new Phone();
        phone.Command("lessons 小灯 1");
        LoadScene.Load(LoadScene.Duel, silent: true);
        phone.Until(() => DuelManager.Instance is not null);
        phone.Settle();

        var page = DuelManager.Current.SportPanel;
        page.Show();
        var fight = page.Object.GetAllInChildren<Button>().First(button => button.Object.Name == "_fightBtn");
        int stamina = Player.Current.Stamina;
        fight.Clicked.Invoke();
        fight.Clicked.Invoke();
        phone.Until(() => CanvasHelper.Existing<MatchingPanel>() is { IsVisible: true });
        Assert.Equal(stamina - DuelManager.Current.DuelCfg.PowerCost, Player.Current.Stamina);
    }
}
