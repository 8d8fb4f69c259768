using NetMsg.Card;

namespace Kelvarin.Game;

/// <summary>The player's mailable cards, of which some can be selected and mailed. Signing in earns the postage.</summary>
public sealed partial class PostCardPanel : Frame
{
    [Stored] Label _postMoneyNum, _ticketMoneyNum, _postDesc, _pageNum;

    /// <summary>Left and right.</summary>
    [Stored, Child<Button>(0), Child<Button>(1)] Transform _arrowsParent;
    [Stored] SceneObject _cardContainer;
    [Stored] PostCardPos[] _containerPos = [];

    /// <summary>Shown in place of the cards while there are none.</summary>
    [Stored] SceneObject _emptyPage;
    [Stored] Label _emptyHint;
    [Stored] Button _postBtn;
    [Stored] SignInButton _quickSignBtn, _adSignBtn;

    /// <summary>The selection on all pages.</summary>
    readonly List<MailableCard> _postCardIds = [];
    int _pageIndex;

    static BuyManager Manager => BuyManager.Current;
    static BuyCfg BuyCfg => Manager.BuyCfg;
    static CrazyShopping Shop => Player.Current.CrazyShopping;

    int PageCardsNum => _containerPos.Length;

    protected override void OnWake()
    {
        _postDesc.Text = BuyCfg.PostCardDesc;
        _emptyHint.Text = BuyCfg.PostNoCards;
        foreach (var place in _containerPos) place.Initialize(this);
        _arrowsParent.GetChildComponent<Button>(0)!.Clicked.Add(() => TurnPage(-1));
        _arrowsParent.GetChildComponent<Button>(1)!.Clicked.Add(() => TurnPage(1));
        _postBtn.Clicked.Add(OnPostClick);
        _quickSignBtn.Initialize(BuyCfg.QuickSignRwdNum, OnQuickSignClick);
        _adSignBtn.Initialize(BuyCfg.AdSignRwdNum, OnAdSignClick);
    }

    public override void Show()
    {
        base.Show();
        Manager.SetTitle(Manager.StrCfg.BuyTitlePostCard);
        RefreshCardItems();
        RefreshSignIn();
    }

    void TurnPage(int direction)
    {
        _pageIndex = Math.Max(0, _pageIndex + direction);
        RefreshCardItems();
    }

    /// <summary>Shows the current page, or the last one if the current page has become empty.</summary>
    public async void RefreshCardItems()
    {
        var cards = await Player.Current.Card.GetMailableCards().While(this.BeginRefresh());
        _emptyPage.IsActive = cards.Count == 0;
        _cardContainer.IsActive = _postDesc.Object.IsActive = cards.Count > 0;
        int pages = Math.Max(1, (cards.Count + PageCardsNum - 1) / PageCardsNum);
        _pageIndex = Math.Min(_pageIndex, pages - 1);
        foreach (var (i, place) in _containerPos.Index())
        {
            int index = _pageIndex * PageCardsNum + i;
            if (index < cards.Count) place.ShowCard(cards[index]);
            else place.HideCard();
        }
        _pageNum.Text = string.Format(BuyCfg.PageNumFmt, _pageIndex + 1, pages);
    }

    public bool PostCardsContain(MailableCard card) => _postCardIds.Exists(selected => selected.CardId == card.CardId);

    public bool IsLtPostNumLimit() => _postCardIds.Count < BuyCfg.PostCardNumLimit;

    public void OnPosSelectStateChange(MailableCard card, bool selected)
    {
        if (selected) _postCardIds.Add(card);
        else _postCardIds.RemoveAll(other => other.CardId == card.CardId);
    }

    public void ClearPostCards() => _postCardIds.Clear();

    void OnPostClick()
    {
        if (_postCardIds.Count == 0) FlyTip.Refuse(_emptyPage.IsActive ? BuyCfg.PostNoCards : BuyCfg.PostSelectNone);
        else Manager.ConfirmOrderPanel.Display([.. _postCardIds]);
    }

    async void RefreshSignIn()
    {
        _quickSignBtn.Refresh(await Shop.QuickSignTime.Get().While(this));
        _adSignBtn.Refresh(await Shop.AdTimes.Get().While(this) > 0 ? 0 : await Shop.AdSignTime.Get().While(this));
        _postMoneyNum.Text = string.Format(BuyCfg.PostMoneyFmt, await Shop.PostMoney.Get().While(this));
        _ticketMoneyNum.Text = string.Format(BuyCfg.PostTicketFmt, await Shop.Ticket.Get().While(this));
    }

    void OnQuickSignClick()
    {
        if (Player.Current.Persistent.SpecTips) OnSpecTipsConfirm();
        else Manager.MessagePanel.DisplaySpecTips();
    }

    /// <summary>Signs in.</summary>
    public void OnSpecTipsConfirm()
    {
        Manager.MessagePanel.DisplayReward(BuyCfg.QuickSignRwdNum);
        Shop.SignQuick();
        RefreshSignIn();
    }

    async void OnAdSignClick()
    {
        if (!await Shop.CheckAdTimes().While(this)) FlyTip.Refuse(Manager.StrCfg.AdSignNoTimes);
        else if (await AdvertPopup.PlayAsync().While(this)) OnAdComplete();
    }

    /// <summary>Pays for an advert that was watched to its end.</summary>
    async void OnAdComplete()
    {
        if (!await Shop.WatchAd().While(this)) return;
        RefreshSignIn();
        Manager.MessagePanel.DisplayReward(BuyCfg.AdSignRwdNum);
    }
}
