using NetMsg.Card;

namespace Kelvarin.Game;

// Placeholders for the pages of the duel app that aren't built yet. Each says so, and leads back.

/// <summary>The lessons. Without them it hands out the first lesson's deck, so that a new player can duel.</summary>
public sealed partial class TutorialPanel : Frame
{
    [Stored] Button _starterDeckBtn;

    protected override void OnCreate() => _starterDeckBtn.Clicked.Add(TakeStarterDeck);

    public override void Show()
    {
        base.Show();
        DuelManager.Current.SetTitleText(DuelManager.Current.StrCfg.DuelTutorial);
        _starterDeckBtn.Object.IsActive = Player.Current.Card.TutorialProgress == TutorialProgress.Base;
    }

    async void TakeStarterDeck()
    {
        _starterDeckBtn.Object.IsActive = false;
        await Player.Current.Card.UpgradeCardTutoAsync(0).While(this);
        AudioManager.PlayNoWait(AudioChannelType.Foreground, "sound_reward");
        FrameStack.Close(this);
        DuelManager.Current.DuelMatchPanel.RefreshSportEntry();
    }
}
