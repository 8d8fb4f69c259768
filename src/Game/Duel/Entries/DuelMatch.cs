using NetMsg.Card;

namespace Kelvarin.Game;

/// <summary>The match tab: the entries to the lessons and to normal, friend and ranked matches.</summary>
public sealed partial class DuelMatch : Widget
{
    /// <summary>The two buttons of the normal entry overlap, and are told apart by their pictures.</summary>
    const float HitAlpha = 0.5f;

    [Stored] Button _tutorialBtn;
    [Stored] MatchEntryWidget _sportEntry, _rankEntry;

    Routine? _rankCountdown;

    static DuelManager Manager => DuelManager.Current;

    protected override void OnCreate()
    {
        _tutorialBtn.Clicked.Add(() => Manager.TutorialPanel.Show());
        _sportEntry.AddEntryButtonAction(() => Manager.SportPanel.Show(), () => Manager.FriendlyMatchPanel.Show());
        _sportEntry.SetEntryButtonThreshold(HitAlpha);
        _rankEntry.AddEntryButtonAction(() => Manager.RankPanel.Show());
    }

    public override void Show()
    {
        base.Show();
        Manager.SetTitleText(Manager.StrCfg.DuelMain);
        RefreshSportEntry();
        RefreshRankEntry();
    }

    /// <summary>Normal and friend matches open after the first lesson.</summary>
    public async void RefreshSportEntry()
    {
        var progress = await Player.Current.Card.GetTutoAsync().While(this.BeginRefresh());
        _sportEntry.SetEntryOpen(progress > TutorialProgress.Base, Manager.DuelCfg.SportCloseDesc);
    }

    void RefreshRankEntry()
    {
        var cfg = Manager.DuelCfg;
        _rankCountdown?.Stop();
        if (Player.Current.Card.AppLevel < cfg.RankOpenLevel)
        {
            _rankEntry.SetEntryOpen(false, cfg.RankNeedLvl);
            return;
        }
        int seconds = (int)cfg.TimeUntilRankOpens(World.Clock.LocalNow.TimeOfDay).TotalSeconds - 1;
        _rankEntry.SetEntryOpen(seconds <= 0, cfg.RankNeedTime);
        if (seconds > 0) _rankCountdown = Run(OpenRankEntryAfter(seconds));
    }

    /// <summary>Like every routine, it ends when the page is hidden.</summary>
    IEnumerator<Wait> OpenRankEntryAfter(int seconds)
    {
        yield return Wait.RealSeconds(seconds);
        _rankEntry.SetEntryOpen(true);
    }
}
