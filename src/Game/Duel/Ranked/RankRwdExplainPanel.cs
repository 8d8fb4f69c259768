namespace Kelvarin.Game;

/// <summary>The season's rewards by rank, and the player's figures.</summary>
public sealed partial class RankRwdExplainPanel : Widget
{
    [Stored] Button _backBtn;
    [Stored] Transform _content;
    [Stored] Button _extraBtn;
    [Stored] Label _curBattleTimes, _curWinRate, _curSeasonTime, _seasonNumber;
    [Stored] Label _totalBattleTimes, _totalWinRate, _totalSeasonTime;
    [Stored] Label _extraDesc;
    [Stored] RankExtraExplainPanel _rankExtraExplainPanel;

    FreeUsedList<RankRewardInfoItem> _items = null!;

    /// <summary>The lowest tier whose season reward is a card.</summary>
    DuelDanCfg? _rwdCardDanCfg;

    DuelRankedCfg Cfg => Helper.getCfg<DuelRankedCfg>(AssetRoot);

    protected override void OnCreate()
    {
        _items = this.CreatePool<RankRewardInfoItem>();
        _backBtn.Clicked.Add(Hide);
        _extraBtn.Clicked.Add(OnExtraBtnClick);
    }

    protected override void OnWake()
    {
        var season = Cfg.SeasonAt(World.Clock.LocalNow.DateTime);
        _curSeasonTime.Text = $"{season}";
        _totalSeasonTime.Text = $"{Cfg.TotalStartTime}-{Cfg.TotalEndTime}";
        _seasonNumber.Text = $"{season.Number}";
    }

    public override void Show()
    {
        base.Show();
        _items.Recycle();
        foreach (var dan in Enum.GetValues<DanType>())
        {
            var cfg = Helper.getCfg<DuelDanCfgs>(AssetRoot)[dan]!;
            _items.Alloc(_content.Object).Display(cfg);
            if (cfg.SeasonRwd != SeasonRwdType.Card || _rwdCardDanCfg is not null) continue;
            _rwdCardDanCfg = cfg;
            _extraDesc.Text = string.Format(Cfg.RewardDescFmt, cfg.DanName);
        }
        RefreshBattleData();
    }

    public override void Hide()
    {
        base.Hide();
        _items.Recycle();
    }

    public async void RefreshBattleData()
    {
        var info = await Player.Current.Card.GetRankedGameInfoAsync().While(this.BeginRefresh());
        _curBattleTimes.Text = $"{info.SessionBattle}";
        _curWinRate.Text = WinRate(info.SessionWin, info.SessionBattle);
        _totalBattleTimes.Text = $"{info.TotalBattle}";
        _totalWinRate.Text = WinRate(info.TotalWin, info.TotalBattle);
    }

    static string WinRate(int wins, int battles) => battles == 0 ? "0%" : $"{(int)(wins * 100f / battles)}%";

    public void OnExtraBtnClick()
    {
        if (_rwdCardDanCfg is not { } dan) return;
        Hide();
        _rankExtraExplainPanel.Display(dan.SkinId);
    }
}
