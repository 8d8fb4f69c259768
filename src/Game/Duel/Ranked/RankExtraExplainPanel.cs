namespace Kelvarin.Game;

/// <summary>Shows the card that high ranks earn at the end of a season.</summary>
public sealed partial class RankExtraExplainPanel : Widget
{
    [Stored] Label _topDesc, _bottomDesc;
    [Stored] Button _backBtn;
    [Stored] Transform _cardParent;
    [Stored] RankRwdExplainPanel _rankRwdExplainPanel;

    CardNormalItem? _card;

    DuelRankedCfg Cfg => Helper.getCfg<DuelRankedCfg>(AssetRoot);

    protected override void OnCreate() => _backBtn.Clicked.Add(OnBackBtnClick);

    protected override void OnWake() => _topDesc.Text = Cfg.ExtraTopDesc;

    public void Display(int skinId)
    {
        Show();
        var skin = Helper.getCfg<CardSkinCfgs>(AssetRoot)[skinId];
        _card ??= this.Instantiate<CardNormalItem>(_cardParent.Object);
        _card.DisplaySkin(skinId);
        _bottomDesc.Text = string.Format(Cfg.ExtraBottomDescFmt, skin.Name);
    }

    public void OnBackBtnClick()
    {
        Hide();
        _rankRwdExplainPanel.Show();
    }
}
