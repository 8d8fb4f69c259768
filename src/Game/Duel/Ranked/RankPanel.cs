using NetMsg.Card;

namespace Kelvarin.Game;

/// <summary>The ranked page: the player's rank, the ranked deck, and the way into a match, the ladder and the rewards.</summary>
public sealed partial class RankPanel : DeckEditPanel
{
    [Stored] Button _rankBoardBtn;
    [Stored] RankBoardPanel _rankBoardPanel;

    /// <summary>What the rank earns at the end of the season; the amounts are the texts below the icons.</summary>
    [Stored] Image _coinIcon, _duelIcon;
    [Stored] Image _danIcon;
    [Stored] Label _romanSuffix, _starCount;
    [Stored] Image[] _starIcons = [];
    [Stored] Button _checkBtn;
    [Stored] RankRwdExplainPanel _rankRwdExplainPanel;

    bool _isSigningUp;

    protected override DeckCardLimt DeckLimitCfg => Manager.DuelCfg.DecksCardLimt[Rules.MatchType.Rank.ToIndex()];

    DuelDanCfgs DanCfgs => Helper.getCfg<DuelDanCfgs>(AssetRoot);

    protected override async CoroutineTask<List<int>> GetDeckInfo() => [.. await Player.Current.Card.GetRankedGroupAsync(0)];

    protected override void OnCreate()
    {
        base.OnCreate();
        _checkBtn.Clicked.Add(_rankRwdExplainPanel.Show);
        _rankBoardBtn.Clicked.Add(_rankBoardPanel.Show);
    }

    protected override void OnWake()
    {
        base.OnWake();
        var money = Helper.getCfg<MoneyCfg>(AssetRoot);
        _coinIcon.Sprite = money.Gold.LoadSprite(AssetRoot);
        _duelIcon.Sprite = money.DuelCoin.LoadSprite(AssetRoot);
    }

    public override async void Show()
    {
        base.Show();
        Manager.SetTitleText(Manager.StrCfg.DuelRank);
        _rankBoardBtn.Object.IsActive = true;
        var info = await Player.Current.Card.GetRankedGameInfoAsync().While(this);
        if (!IsVisible) return;
        var dan = DanCfgs.CalculateDan(info.Score);
        RefreshRankInfo(dan);
        if (Player.Current.Persistent.RankedFirstIn) CanvasHelper.Popup<RankFirstInPanel>().Initialize();
        if (info.IsNewSession) CanvasHelper.AddPopup<InheritDanAnimPanel>().Display(dan);
    }

    public override void Hide()
    {
        base.Hide();
        _rankBoardBtn.Object.IsActive = false;
        TakeSignUpBack();
    }

    /// <summary>The server handles the withdrawal after the sign-up, whose answer then opens nothing.</summary>
    void TakeSignUpBack()
    {
        if (!_isSigningUp) return;
        _isSigningUp = false;
        this.BeginRefresh();
        Player.Instance?.Card.CancelRanked();
    }

    protected override CoroutineTask SaveDeck(List<int> deck) => Player.Current.Card.SetRankedGroup(0, deck);

    /// <inheritdoc cref="DeckEditPanel.SaveIfComplete"/>
    public CoroutineTask SyncCardGroup() => SaveIfComplete();

    public void RefreshRankInfo(Dan dan)
    {
        var cfg = DanCfgs[dan.Type]!;
        _coinIcon.Object.GetInChildren<Label>()!.Text = $"{cfg.CoinAmount}";
        _duelIcon.Object.GetInChildren<Label>()!.Text = $"{cfg.DuelAmount}";
        _danIcon.Sprite = cfg.DanIcon.LoadSprite(AssetRoot);
        _romanSuffix.Text = dan.RomanSuff;
        _romanSuffix.Object.IsActive = !string.IsNullOrWhiteSpace(dan.RomanSuff);
        DanStars.Show(_starIcons, _starCount, dan, AssetRoot);
    }

    protected override async void Fight()
    {
        if (_isSigningUp) return;
        _isSigningUp = true;
        var result = await Player.Current.Card.SignRankedAsync(0).While(this.BeginRefresh());
        _isSigningUp = false;
        if (result == SignRankedResult.Success) MatchingPanel.Instance.ShowRank();
        else _ = SimpleMsgBox.Instance.DisplayCaution(ReasonOf(result), isAutoHide: false);
    }

    string ReasonOf(SignRankedResult refusal)
    {
        var (cfg, texts) = (Manager.DuelCfg, Manager.StrCfg);
        if (refusal == SignRankedResult.NotInTime) return texts.RankNotInTime;
        if (Player.Current.Card.AppLevel < cfg.RankOpenLevel) return cfg.RankNeedLvl;
        return DeckLimitCfg.IsComplete(CardInDeck, Manager.CardCfgs) ? texts.RankInvalid : texts.RankDeckInvalid;
    }
}
