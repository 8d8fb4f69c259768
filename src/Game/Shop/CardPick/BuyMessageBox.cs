using NetMsg.Card;

namespace Kelvarin.Game;

/// <summary>The shop's questions about cards: drawing one for diamonds, and exchanging one for diamonds.</summary>
public sealed partial class BuyMessageBox : Widget, IKeyLayer
{
    [Stored] RadioGroup _radioGroup;

    [Stored] MutexShowItem _pickOnceHint;
    [Stored] Label _diamondCostNum, _diamondCostHint;

    [Stored] MutexShowItem _Hint;
    [Stored] Label _hint;

    [Stored] MutexShowItem _resolveMailCard;
    [Stored] Label _resolveRwdNum, _resolveHint1, _resolveHint2;

    [Stored] Button _confirmBtn, _cancelBtn;

    static BuyManager Manager => BuyManager.Current;
    static PickCardCfg PickCfg => Manager.BuyCfg.PickCardCfg;
    static StringCfg Texts => Manager.StrCfg;

    protected override void OnCreate() => _cancelBtn.Clicked.Add(Hide);

    void Display(MutexShowItem page, Action onConfirm, bool canCancel)
    {
        Show();
        _confirmBtn.Clicked.Clear();
        _confirmBtn.Clicked.Add(onConfirm);
        _cancelBtn.Object.IsActive = canCancel;
        _radioGroup.NotifySelected(page);
    }

    public void DisplayDiamondCost()
    {
        Display(_pickOnceHint, OnPickOnceConfirm, canCancel: true);
        _diamondCostNum.Text = $"{Texts.SubSign}{PickCfg.DiamondCost}";
        _diamondCostHint.Text = string.Format(PickCfg.DiaCostHintFmt, PickCfg.DiamondCost);
    }

    public void DisplayeHint(string text, Action onConfirm)
    {
        Display(_Hint, onConfirm, canCancel: true);
        _hint.Text = text;
    }

    void OfferDiamonds() => DisplayeHint(PickCfg.DiamondLessHint, OpenRecharge);

    void OpenRecharge()
    {
        Hide();
        Manager.RechargePanel.Show();
    }

    async void OnPickOnceConfirm()
    {
        if (Player.Current.Diamond < PickCfg.DiamondCost)
        {
            OfferDiamonds();
            return;
        }
        Hide();
        if (await Player.Current.Card.ReqPickOnce(PickCfg.DiamondCost).While(this) is { } card)
            Manager.PickCardAnim.PlayPickOnceAnim(card);
        else OfferDiamonds();
    }

    public void DisplayMailCardResolve(MailableCard card)
    {
        var cfgs = Helper.getCfg<MailableCardCfgs>(AssetRoot);
        bool isPack = cfgs.Mailables[card.CfgId].Type == MailableCardType.GiftPack;
        int reward = isPack ? cfgs.PackResolveRwd : cfgs.CardResolveRwd;
        Display(_resolveMailCard, () => Resolve(card, reward), canCancel: true);
        _resolveRwdNum.Text = $"{Texts.AddSign}{reward}";
        _resolveHint1.Text = string.Format(Texts.ResolveMailCardFmt, reward);
        _resolveHint2.Text = isPack ? cfgs.PackResolveHint : cfgs.CardResolveHint;
    }

    void Resolve(MailableCard card, int reward)
    {
        Hide();
        Player.Current.Card.ResolveMailableCard(card.CardId, reward);
        Manager.PostCardPanel.OnPosSelectStateChange(card, false);
        Manager.PostCardPanel.RefreshCardItems();
        SimpleMsgBox.Instance.DisplayRwd(MsgBoxRwdType.DiamondRwd, reward);
    }
}
